// A room's two rankings of the week, and those of the week before.
#include "app/lobby/api/navigation_service.h"
#include "app/startup/api/config_settings_service.h"
#include "base/order.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/delayed_callback.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "platform/services/disk_based_cache.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/players.h"
#include "social/rooms/register.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

namespace {

struct RoomLeaderboardRow : Object {
    Ref<LexaroPlayerModel> Player;
    int Place = 0;
    int Score = 0;
    int Movement = 0;  // places gained since the player last looked
};

class RoomLeaderboardRowVM final : public ViewModel<RoomLeaderboardRow> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _player, _name, _place, _score, _trend, _isSelf);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& row = *Model();
        _player.Set(row.Player);
        _name.Set(row.Player->DisplayNameOrYou());
        _place.Set(row.Place);
        _score.Set(row.Score);
        _trend.Set(Sign(row.Movement <=> 0));
        _isSelf.Set(row.Player->IsSelf());
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name;
    Observable<int> _place, _score, _trend;
    Observable<bool> _isSelf;
};

class GameRoomLeaderboardPopup final : public RoomPopup {
public:
    void ProcessConfig() override {
        RoomPopup::ProcessConfig();
        LoadModel();
    }
    void OnOutroAfterAcceptComplete() override { Service<INavigationService>()->Navigate(NavigationViews::POPUP_GAME_ROOM_LOBBY, Room().Id); }

private:
    using Boards = Ref<SocialLeaderboardResponse>;
    static constexpr int DEFAULT_SECONDS_TO_REFRESH_LEADERBOARDS = 14400;

    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _rows, _areLeaderboardsAvailable, _isPrimaryStatistic, _isPrevious, _isPreviousAvailable,
            _primaryStatisticLocalized, _secondaryStatisticLocalized, _toolTipDesc, _endDate, _onPrimaryClick,
            _onSecondaryClick, _onPreviousClick);
        RoomPopup::Fields(binder);
    }

    // ---- From the disk, and from the server when that is too old ----

    CacheKey KeyOf(std::string_view period) const { return {Concat("game-room-", Room().Id, "-leaderboards-", period, "-cache"), 1}; }
    Boards Kept(std::string_view period) const { return Service<DiskBasedCache>()->Get<Boards>(KeyOf(period)); }

    void LoadModel() {
        const DateTime now = Clock::Instance()->ServerTime();
        Service<IConfigSettingsService> settings;
        const int staleTime = settings->GetSetting("game-rooms-leaderboard-stale-time", DEFAULT_SECONDS_TO_REFRESH_LEADERBOARDS);
        const Boards current = Kept("current"), previous = Kept("previous");
        const bool isOver = !current || now >= current->End;
        if (isOver || (now - current->LastRefresh).TotalSeconds() >= staleTime) Fetch("current");
        if (isOver || !previous) Fetch("previous");
        Show();
    }

    void Fetch(Text period) {
        auto& route = period == "current" ? Api::GetRoomStandings : Api::GetLastRoomStandings;
        AskAboutRoom(this, route(Room().Id), [=, this](const Boards& boards, const Ref<Error>& error) {
            const bool isCurrent = period == "current";
            if (boards && boards->Main && boards->LiveOps) {
                if (isCurrent) Service<DiskBasedCache>()->Set(KeyOf("last"), Kept(period));
                Service<DiskBasedCache>()->Set(KeyOf(period), boards);
                Show();
            } else if (isCurrent && !Kept(period)) {
                Cancel();
                OpenRoomErrorPopup(error);
            }
        });
    }

    // ---- On the screen ----

    const SocialLeaderBoard& BoardOf(const Boards& boards) const { return *(_isPrimaryStatistic ? boards->Main : boards->LiveOps); }

    // Who has as much as another has his place.
    static int PlaceOf(const SocialLeaderBoard& board, int userId) {
        auto item = std::ranges::find(board.Items, userId, [](auto& entry) { return entry->User->UserId; });
        if (item == board.Items.end()) return 0;
        return 1 + int(std::ranges::count_if(board.Items, [&](auto& other) { return other->Score > (*item)->Score; }));
    }

    void Show() {
        const Boards boards = Kept(_isPrevious ? "previous" : "current"), last = _isPrevious ? nullptr : Kept("last");
        _isPreviousAvailable.Set(bool(Kept("previous")));
        _areLeaderboardsAvailable.Set(bool(boards));
        if (!boards) return;
        if (!_isPrevious && boards->End > Clock::Instance()->ServerTime()) _periodOver.Start(boards->End);
        _endDate.Set(boards->End);
        _primaryStatisticLocalized.Set({boards->Main->Title, "Tournament points"});
        _secondaryStatisticLocalized.Set({boards->LiveOps->Title, "Tournament wins"});
        auto& board = BoardOf(boards);
        _toolTipDesc.Set({board.KpiDescription, board.KpiDescription});
        _rows.Clear();
        for (auto& item : board.Items) {
            auto row = Make<RoomLeaderboardRow>();
            row->Player = Make<LexaroPlayerModel>(*item->User);
            row->Place = PlaceOf(board, item->User->UserId);
            row->Score = int(item->Score);
            const int before = last && last->End == boards->End ? PlaceOf(BoardOf(last), item->User->UserId) : 0;
            row->Movement = before ? before - row->Place : 0;
            _rows.Add(row);
        }
    }
    void Choose(Observable<bool>& choice, bool value) {
        choice.Set(value);
        Show();
    }

    DelayedCallback _periodOver{[this] { LoadModel(); }};
    ObservableList<Ref<RoomLeaderboardRow>> _rows{true};
    Observable<bool> _areLeaderboardsAvailable, _isPrimaryStatistic, _isPrevious, _isPreviousAvailable;
    Observable<LocalizableString> _primaryStatisticLocalized, _secondaryStatisticLocalized, _toolTipDesc;
    Observable<std::optional<DateTime>> _endDate;
    Observable<Action<>> _onPrimaryClick{[this] { Choose(_isPrimaryStatistic, true); }};
    Observable<Action<>> _onSecondaryClick{[this] { Choose(_isPrimaryStatistic, false); }};
    Observable<Action<>> _onPreviousClick{[this] { Choose(_isPrevious, !_isPrevious); }};
};

}

void RegisterRoomLeaderboard() {
    REGISTER_PARTS(GameRoomLeaderboardPopup, RoomLeaderboardRowVM);
}

}
