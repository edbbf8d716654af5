// Runs the lobby of adventures: counts up the levels that were won, claims what they bring, and starts the next.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/rewards_controller.h"
#include "modes/adventures/lobby_models.h"
#include "modes/adventures/play_controller.h"
#include "modes/adventures/tree_climb_controller.h"

namespace Lexaro {

void LaunchAdventuresFtue(FtueSequences sequence);  // the tutorials decide whether it runs

// Keeps the counters of currencies in front of popups.
class CurrencyHeaderHold {
public:
    void Set(bool held);

private:
    bool _isHeld = false;
};

class AdventuresLobbyController final : public IController, public Tracked {
public:
    AdventuresLobbyController(AdventuresTreeclimbController& climb, Ref<AdventuresPlayController> play);

    const Ref<AdventuresLobbyModel> Model = Make<AdventuresLobbyModel>();
    AdventuresTreeclimbController& Climb;
    const Ref<AdventuresPlayController> Play;

    Ref<ProgressModel> CurrentStageProgress() const;  // or null
    Text PendingGameId() const;  // of an unfinished level of this adventure; or none

    // ---- Its popup ----

    void LobbyOpened(PopupContent& popup);
    void OnIntroComplete();
    void CloseLobby();
    bool IsPopupOpen() const { return _openIn != nullptr; }
    bool IsOpenIn(const PopupContent& popup) const { return _openIn == &popup; }
    bool IsClaiming() const { return _isClaiming; }  // then the player stays

    // ---- Its buttons ----

    void OnPlayButtonClicked();
    void OpenLanguagePopup();
    void OpenInfoPopup();
    void OpenRewardsPopup();

    void OpenGame();  // from anywhere: the unfinished level, or a new try at the next
    bool IsAwaitingLevel() const { return _awaitsLevel; }  // which the server is making
    void ForgetLevel() { _awaitsLevel = false; }  // it waits in the lobby then
    void ShowRewards(RewardsController::Rewards rewards, Answer<> callback);
    void Reset();

private:
    void OnTreeClimbModelChange();
    void UpdateLevel();
    Ref<AdventuresStageModel> GetStage(int level) const;
    void OfferToPlay();
    void UpdateHeader();
    bool OpenEventOverPopup();

    void CheckLevel();
    void StopCounting();
    Routine CountUp();
    Routine Claim(Ref<AdventuresStageModel> stage);
    Routine CompleteRun();
    Routine Greet();
    void LaunchLobbyFtue();
    bool IsInFront() const { return _openIn && _openIn->node->ActiveInHierarchy(); }
    Routine LeaveEmptyBoard();

    Routine CreateGame();
    void JoinGame(const Text& gameId);

    PopupContent* _openIn = nullptr;  // it tells when it goes
    CurrencyHeaderHold _header;
    RewardsController _rewards;
    bool _isShown = false;  // the popup has come in
    bool _isClaiming = false;
    bool _isStale = false;  // the adventure has changed while levels were being counted
    bool _awaitsLevel = false;
    bool _isBoardGone = false;  // the lobby stands over the last level's, which has been unloaded
    Text _creationFunnel = " ";
    Routines _routines;
    RoutineHandle _counting, _leaving, _creating;
    Connections _connections;
};

}
