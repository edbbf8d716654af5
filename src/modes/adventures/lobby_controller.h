// Controls the lobby of adventures. It counts up the levels that the player has won, claims their rewards and
// starts the next level.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/rewards_controller.h"
#include "modes/adventures/lobby_models.h"
#include "modes/adventures/play_controller.h"
#include "modes/adventures/tree_climb_controller.h"

namespace Lexaro {

void LaunchAdventuresFtue(FtueSequences sequence);  // the tutorials decide whether it runs now

// Shows the header with the player's currencies in front of popups.
class CurrencyHeaderHold {
public:
    void SetHeld(bool isHeld);

private:
    bool _isHeld = false;
};

class AdventuresLobbyController final : public IController, public Tracked {
public:
    AdventuresLobbyController(AdventuresTreeclimbController& climb, Ref<AdventuresPlayController> play);

    const Ref<AdventuresLobbyModel> Model = Make<AdventuresLobbyModel>();
    AdventuresTreeclimbController& Climb;
    const Ref<AdventuresPlayController> Play;

    Ref<ProgressModel> CurrentStageProgress() const;  // null if there is no current stage
    Text PendingGameId() const;  // the game of the current level, if the player has begun it

    // ---- The lobby's popup ----

    // The popup calls the next three when it opens, when its intro is complete, and when it goes.
    void LobbyOpened(PopupContent& popup);
    void OnIntroComplete();
    void CloseLobby();
    bool IsPopupOpen() const { return _openPopup != nullptr; }
    bool IsOpenIn(const PopupContent& popup) const { return _openPopup == &popup; }
    bool IsClaiming() const { return _isClaiming; }  // the player can't close the popup meanwhile

    // ---- The lobby's buttons ----

    void OnPlayButtonClicked();
    void OpenLanguagePopup();
    void OpenInfoPopup();
    void OpenRewardsPopup();

    // Opens the level that the player has begun, or starts the next one. Can be called from any screen.
    void OpenGame();
    bool IsAwaitingLevel() const { return _isAwaitingLevel; }  // while the server is creating a level
    // Leaves the level that the server is creating in the lobby, instead of opening it.
    void StopAwaitingLevel() { _isAwaitingLevel = false; }
    void ShowRewards(RewardsController::Rewards rewards, Answer<> callback);
    void Reset();

private:
    void OnTreeClimbModelChange();
    void UpdateLevel();
    Ref<AdventuresStageModel> GetStage(int level) const;
    void UpdatePlayButtons();
    void UpdateHeader();
    bool OpenEventOverPopup();

    // Begins to count up the levels that were won, unless the popup's intro is still running.
    void CheckLevel();
    void StopCounting();
    Routine CountUpLevels();
    Routine ClaimRewards(Ref<AdventuresStageModel> stage);
    Routine CompleteRun();
    Routine ShowWelcome();
    void LaunchLobbyFtue();
    bool IsInFront() const { return _openPopup && _openPopup->node->ActiveInHierarchy(); }
    Routine LeaveEmptyBoard();

    Routine CreateGame();
    void JoinGame(const Text& gameId);

    PopupContent* _openPopup = nullptr;  // the popup that shows the lobby; it tells the lobby when it goes
    CurrencyHeaderHold _header;
    RewardsController _rewards;
    bool _isShown = false;  // the popup's intro is complete
    bool _isClaiming = false;
    bool _hasAdventureChanged = false;  // the adventure has changed while rewards were being claimed
    bool _isAwaitingLevel = false;
    bool _isBoardGone = false;  // the last level's board, behind the lobby, has been unloaded
    Text _creationFunnel = " ";
    Routines _routines;
    RoutineHandle _countingRoutine, _leavingRoutine, _creationRoutine;
    Connections _connections;
};

}
