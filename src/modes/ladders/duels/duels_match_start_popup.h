// The duels screen. It loads the ladder, moves the player up to the current position, finds an opponent, and
// leads to the duel.
#pragma once
#include "metagame/api/profile_model.h"
#include "modes/api/records/settings.h"
#include "modes/ladders/duels/duels_matchmaking.h"
#include "modes/ladders/duels/duels_styles.h"
#include "modes/ladders/duels/duels_track.h"
#include "modes/ladders/ladder_entry.h"
#include "modes/ladders/ladder_screen.h"
#include "rules/play/api/enums/boosts.h"
#include "sdk/ads/api/placement.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

class DuelsMatchStartPopup final : public LadderScreen {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("Duels_MatchStartPopup", "lobby/duels/shared.ab") { UnloadBanner = true; }
    };
    // In the order in which the screen usually goes through them.
    enum class DuelsAnimationState : int32_t {
        NONE = 0,
        INIT = 1,
        CHECK_FTUE_AND_DYNAMIC_CONTENT = 2,
        GRAB_DATA = 3,
        DATA_RECEIVED = 4,
        TWEEN_TO_POSITION = 8,
        COLLECTING_REWARD = 9,
        IDLE = 10,
        SEARCHING_FOR_OPPONENT = 11,
        CONFIRMATION = 12,
        INVALID_OPPONENT = 13,
        OPPONENT_FOUND = 14,
        OUTRO = 15,
    };
    using enum DuelsAnimationState;
    enum class DuelsMatchingState : int32_t { SEARCHING = 0, OPPONENT_INVALID = 1, REQUEUING = 2 };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Cancel() override;  // if a search is running, only ends the search
    void OnClose() override;
    DuelsAnimationState State() const { return _state; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override {
        LadderScreen::OnTick();
        _entry.Update();
    }
    void OnDestroyed() override;
    void ChangeState(DuelsAnimationState state);

    // ---- The ladder ----
    void Reload();
    Routine Load();
    void ShowLadder();
    void OnWalkEnded(DuelsTrack::Outcome outcome);
    bool CheckEventExpired();
    void OnEventExpired();
    void OnNetworkHealth(bool isReachable);

    // ---- Starting a duel ----
    void StartGame();
    void WatchRewardedVideo();
    void SearchForOpponent(Ref<LineItemAdjustmentDto> cost);
    void OnGameCreated(const GameDetailDto& game);
    void OnOpponentFound(int userId);
    void OnAntesResolved() { Run(EnterBoard()); }
    void OnSearchFailed(Ref<Error> error);
    Routine AwaitConfirmation();
    Routine EnterBoard();
    // From the beginning of the search until the board has taken over the duel.
    bool IsMatching() const { return _state >= SEARCHING_FOR_OPPONENT && _state != OUTRO; }
    bool AbandonMatch();  // returns false if there is neither a search nor a match
    void PublishInteraction(InteractionType type, const Text& button = nullptr);
    // Replaces the routine that is running. The new one goes on while another popup covers the screen.
    void Run(Routine routine);

    Weak<DuelsTrack> _track;
    Weak<DuelsBackground> _background;
    float _delayForDuelsNavigation = 1;

    Ref<DuelsLeaderboardModel> _duelsModel;
    LadderEntry _entry{{GameMode::DUEL, "duels", AdsPlacement::DUELS_COOLDOWN_REWARDED,
        Settings::DuelsCooldownAdsThreshold, CharmGroups::UnlimitedDuels}};
    std::unique_ptr<DuelsMatchmaking> _matchmaking;
    Routines _routines;

    Observable<DuelsAnimationState> _state;
    Observable<DuelsMatchingState> _matchingState;
    Observable<Ref<LexaroPlayerModel>> _self, _opponent;
    Observable<Text> _opponentName, _winStreaks, _turnsAmount, _turnTime;
    Observable<DuelsWinStreakLevel> _winStreakLevel, _opponentWinStreakLevel;
    Observable<std::optional<DateTime>> _eventExpireTime;
    Observable<BoostType> _boostHint;
    Observable<bool> _refreshingLeaderboard{true}, _showSearchingUser, _cancelButtonVisible;
    Observable<Action<>> _startGame{{this, &DuelsMatchStartPopup::StartGame}};
    Observable<Action<>> _eventExpired{{this, &DuelsMatchStartPopup::OnEventExpired}};
    Observable<Action<>> _watchRewardedVideo{{this, &DuelsMatchStartPopup::WatchRewardedVideo}};
    Observable<Action<>> _gameInfo;
};
ENUM_NAMES(DuelsMatchStartPopup::DuelsAnimationState, NONE, INIT, CHECK_FTUE_AND_DYNAMIC_CONTENT, GRAB_DATA,
    DATA_RECEIVED, TWEEN_TO_POSITION, COLLECTING_REWARD, IDLE, SEARCHING_FOR_OPPONENT, CONFIRMATION,
    INVALID_OPPONENT, OPPONENT_FOUND, OUTRO)
ENUM_NAMES(DuelsMatchStartPopup::DuelsMatchingState, SEARCHING, OPPONENT_INVALID, REQUEUING)

}
