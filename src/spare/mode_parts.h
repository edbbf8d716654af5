// Parts for game modes that no mode of this game uses: popups, view models and rules.
#pragma once
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popup_content.h"
#include "modes/api/arena_models.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "spare/errors.h"

namespace Lexaro {

// ---- Showdown: popups for quitting and for a reached goal. This game's stage shows both by itself. ----

class ShowdownQuitMatchVM final : public PopupContent {
public:
    struct Config : PopupConfig {
        Action<> Callback;
        explicit Config(Action<> callback)
            : PopupConfig("ShowdownQuitMatchPopupContent", "popups/showdown.ab"),
              Callback(std::move(callback)) {}
    };
    void Accept() override {
        PopupContent::Accept();
        if (auto& quit = ConfigAs<Config>().Callback) quit();
    }
};

class ShowdownGoalReachedPopup final : public PopupContent {};

// ---- Arenas ----

// Tells whether players can win additional card packs in a room because of pack mania.
class ArenaVureDuvidVM final : public ViewModel<LexaroArenaModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isVureDuvid);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _isVureDuvid.Set(Model()->IsVureDuvid());
    }

    Observable<bool> _isVureDuvid;
};

// ---- Adventures ----

// Tells whether the player is on a board of the adventures.
class IsPlayingAdventuresBinder final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isPlayingAdventures); }
    void OnStarted() override {
        _navigation = DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& to) {
            using enum NavigationViews;
            if (to.View == GAME_ARENA_ADVENTURES) {
                _isPlayingAdventures.Set(true);
            } else if (to.View == LOBBY_HOME || to.View == POPUP_ADVENTURES_LOBBY) {
                _isPlayingAdventures.Set(false);
            }
        });
    }
    void OnDisabled() override { _navigation = {}; }

    Observable<bool> _isPlayingAdventures;
    Connection _navigation;
};

// ---- Minigames ----

// The times at which the bonus lines of a score appear, one after the other, and then fly into the score.
struct ScoreEntryTimes {
    static constexpr double BetweenEntering = 0.3, BetweenFlights = 0.2, BeforeFlights = 0.4, FastSpeed = 2;
    double Enters, Flies;  // seconds from the beginning of the animation

    static ScoreEntryTimes Of(int place, int count, bool isFast) {
        const double speed = isFast ? FastSpeed : 1;
        return {BetweenEntering * place / speed,
            (BetweenEntering * count + BeforeFlights + BetweenFlights * place) / speed};
    }
};

// A word in the summary of a round.
struct ArenaWordModel {
    Text Word;
    bool IsSpecial = false;
    int Index = 0;

    bool operator==(const ArenaWordModel& other) const { return Word == other.Word; }
    bool operator<(const ArenaWordModel& other) const { return Index < other.Index; }
};

// Whether the client and the server have recorded the same moves. Actions that only the server adds, such as
// the end of the game, are ignored.
inline bool CheckIfGameIsInSync(const GameDetailDto& own, const GameDetailDto& servers) {
    auto moves = [](const GameDetailDto& game) {
        auto actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
        std::erase_if(actions, [](auto& action) {
            return action.template As<GameOverAction>() || action.template As<ThresholdRewardAction>();
        });
        return actions;
    };
    const auto ours = moves(own);
    const auto theirs = moves(servers);
    const bool isSame =
        std::ranges::equal(ours, theirs, [](auto& one, auto& other) { return Equal(one, other); });
    if (!isSame) {
        Log::Error(
            "Client/Server desync", {{"client_actions", ours.size()}, {"server_actions", theirs.size()}});
    }
    return isSame;
}

inline bool IsUnrecoverable(const Ref<Error>& error) {
    return Kindrel::Errors::Turns::GameNotPlayable.Is(error) ||
        Kindrel::Errors::Economy::CannotDebitMoreThanCurrentBalance.Is(error);
}

}
