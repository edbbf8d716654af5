#include "social/leaderboards/weekly_boards.h"

#include "base/culture.h"
#include "base/order.h"
#include "engine/parts.h"
#include "framework/binders/auto_scroll.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/delayed_callback.h"
#include "metagame/api/player_model.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/clock.h"
#include "platform/services/disk_based_cache.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/players.h"

namespace Lexaro {

namespace {

struct WeeklyBoardRow : Object {
    Ref<LexaroPlayerModel> Player;
    int Place = 0;
    int64_t Score = 0;
    int Movement = 0;  // places gained since the player last looked
};

class WeeklyBoardRowVM final : public ViewModel<WeeklyBoardRow> {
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
        _score.Set(Format("{0:N0}", row.Score));
        _trend.Set(Sign(row.Movement <=> 0));
        _isSelf.Set(row.Player->IsSelf());
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name, _score;
    Observable<int> _place, _trend;
    Observable<bool> _isSelf;
};

class WeeklyBoardsVM final : public ViewModel<WeeklyBoardsModel> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _rows, _fewRows, _areLeaderboardsAvailable, _isUnavailable, _isPlayerAlone, _isPrimaryStatistic, _isPrevious,
            _isPreviousAvailable, _primaryStatisticLocalized, _secondaryStatisticLocalized, _toolTipDesc, _endDate, _hasMainButton,
            _mainButtonLocalized, _mainButtonClick, _onPrimaryClick, _onSecondaryClick, _onPreviousClick, _onRetry);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _isPrimaryStatistic.Set(Model()->OpensWithMain);
        LoadModel();
    }

    // ---- From the disk, and from the server when that is too old ----

    CacheKey KeyOf(std::string_view period) const { return {Concat(Model()->CacheName, '-', period, "-cache"), 1}; }
    WeeklyBoards Kept(std::string_view period) const { return Service<DiskBasedCache>()->Get<WeeklyBoards>(KeyOf(period)); }

    static constexpr double SecondsBetweenWeeks = 2;

    void LoadModel() {
        const DateTime now = Clock::Instance()->ServerTime();
        const WeeklyBoards current = Kept("current"), previous = Kept("previous");
        const bool isOver = !current || now >= current->End;
        if (isOver || (now - current->LastRefresh).TotalSeconds() >= Model()->StaleSeconds) Fetch("current");
        const bool isLastMissing = !previous || (current && current->Start > previous->End.AddSeconds(SecondsBetweenWeeks));
        if (isOver || isLastMissing) Fetch("previous");
        _isUnavailable.Set(false);
        Show();
    }

    void Fetch(Text period) {
        Model()->Ask(period, [self = Weak(this), period](const WeeklyBoards& boards, const Ref<Error>& error) {
            if (self) self->Take(period, boards, error);
        });
    }
    void Take(const Text& period, const WeeklyBoards& boards, const Ref<Error>& error) {
        const bool isCurrent = period == "current";
        if (boards && boards->Main && boards->LiveOps) {
            if (isCurrent) Service<DiskBasedCache>()->Set(KeyOf("last"), Kept(period));
            Service<DiskBasedCache>()->Set(KeyOf(period), boards);
            Show();
        } else if (isCurrent && !Kept(period)) {
            _isUnavailable.Set(true);
            if (Model()->OnUnavailable) Model()->OnUnavailable(error);
        }
    }

    // ---- On the screen ----

    const SocialLeaderBoard& BoardOf(const WeeklyBoards& boards) const { return *(_isPrimaryStatistic ? boards->Main : boards->LiveOps); }

    // Who has as much as another has his place.
    static int PlaceOf(const SocialLeaderBoard& board, int userId) {
        auto item = std::ranges::find(board.Items, userId, [](auto& entry) { return entry->User->UserId; });
        if (item == board.Items.end()) return 0;
        return 1 + int(std::ranges::count_if(board.Items, [&](auto& other) { return other->Score > (*item)->Score; }));
    }

    void Show() {
        const WeeklyBoards boards = Kept(_isPrevious ? "previous" : "current"), last = _isPrevious ? nullptr : Kept("last");
        _isPreviousAvailable.Set(bool(Kept("previous")));
        _areLeaderboardsAvailable.Set(bool(boards));
        if (!boards) return;
        if (!_isPrevious && boards->End > Clock::Instance()->ServerTime()) _periodOver.Start(boards->End);
        _endDate.Set(boards->End);
        _primaryStatisticLocalized.Set({boards->Main->Title, {}});
        _secondaryStatisticLocalized.Set({boards->LiveOps->Title, {}});
        auto& board = BoardOf(boards);
        _toolTipDesc.Set({board.KpiDescription, board.KpiDescription});
        _hasMainButton.Set(!board.DeepLink.Empty() && !_isPrevious);
        _mainButtonLocalized.Set({board.ActionText.OrIfEmpty("GENERIC_CTA_PLAYNOW"), "Play now!"});
        _rows.Clear();
        _fewRows.Clear();
        int own = -1;
        for (auto& item : board.Items) {
            auto row = Make<WeeklyBoardRow>();
            row->Player = Make<LexaroPlayerModel>(*item->User);
            row->Place = PlaceOf(board, item->User->UserId);
            row->Score = item->Score;
            const int before = last && last->End == boards->End ? PlaceOf(BoardOf(last), item->User->UserId) : 0;
            row->Movement = before ? before - row->Place : 0;
            if (row->Player->IsSelf()) own = _rows.Count();
            if (row->Player->IsSelf() || _fewRows.Count() < FewRows - (own < 0)) _fewRows.Add(row);
            _rows.Add(row);
        }
        _isPlayerAlone.Set(_rows.Count() == 1);
        _scrolling.Stop();
        const auto scrolls = node->GetInChildren<ScrollRect>();
        if (own >= 0 && !scrolls.empty() && IsActiveAndEnabled()) _scrolling = Start(ScrollToRow(scrolls.front(), own, _rows.Count()));
    }

    void GoAndPlay() {
        const WeeklyBoards boards = Kept("current");
        if (!boards) return;
        DynamicLinkEvent link;
        link.Path = BoardOf(boards).DeepLink;
        DomainEvents::Raise(link);
    }
    void Choose(Observable<bool>& choice, bool value) {
        choice.Set(value);
        Show();
    }

    static constexpr int FewRows = 5;  // the best, and the player among them or after them

    DelayedCallback _periodOver{[this] { LoadModel(); }};
    RoutineHandle _scrolling;
    ObservableList<Ref<WeeklyBoardRow>> _rows{true}, _fewRows{true};
    Observable<bool> _areLeaderboardsAvailable, _isUnavailable, _isPlayerAlone, _isPrimaryStatistic, _isPrevious, _isPreviousAvailable, _hasMainButton;
    Observable<Action<>> _mainButtonClick{{this, &WeeklyBoardsVM::GoAndPlay}}, _onRetry{{this, &WeeklyBoardsVM::LoadModel}};
    Observable<LocalizableString> _mainButtonLocalized, _primaryStatisticLocalized, _secondaryStatisticLocalized, _toolTipDesc;
    Observable<std::optional<DateTime>> _endDate;
    Observable<Action<>> _onPrimaryClick{[this] { Choose(_isPrimaryStatistic, true); }};
    Observable<Action<>> _onSecondaryClick{[this] { Choose(_isPrimaryStatistic, false); }};
    Observable<Action<>> _onPreviousClick{[this] { Choose(_isPrevious, !_isPrevious); }};
};

}

void RegisterWeeklyBoards() { REGISTER_PARTS(WeeklyBoardRowVM, WeeklyBoardsVM); }

}
