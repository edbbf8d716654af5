// The order of what the player sees in a tournament, as a state machine. Each state starts a flow of the
// controller, the flow changes the model, and each change of the model can lead to the next state. The
// machine has no timers and sends no requests.
#pragma once
#include "framework/mvvm/state_machine.h"
#include "modes/showdown/players.h"
#include "modes/showdown/gameplay.h"

namespace Lexaro {

// What the screen shows.
enum class GameplayStates : int32_t {
    PREPARATION = 0,
    GOAL_PRESENTATION = 1,
    PLAYING = 2,
    SPECTATOR = 4,
    TOP_PLAYERS = 6,
    PLAYER_ELIMINATION = 7,
    WAITING_NEXT_ROUND = 8,
    REWARDS = 9,
    OWN_ELIMINATION = 10,
};
ENUM_NAMES(GameplayStates, PREPARATION, GOAL_PRESENTATION, PLAYING, SPECTATOR, TOP_PLAYERS,
    PLAYER_ELIMINATION, WAITING_NEXT_ROUND, REWARDS, OWN_ELIMINATION)

// The state of a tournament. It also reports the changes of GameplayModel and TopPlayersModel as its own.
class ShowdownTournamentLobbyModel : public ModelBase {
public:
    explicit ShowdownTournamentLobbyModel(Ref<ShowdownEventModel> event);

    const Ref<ShowdownEventModel> Event;
    const Ref<ShowdownGameplayModel> GameplayModel;
    const Ref<ShowdownTopPlayersModel> TopPlayersModel = Make<ShowdownTopPlayersModel>();
    GameLocale SelectedLanguage{};
    AssetConfig LobbyLogo;
    std::optional<int> Shard;

    GameplayStates CurrentState = GameplayStates::PREPARATION;
    std::optional<DateTime> CurrentStateTimer;  // when the state ends, if that is known
    Ref<GameDetailDto> Game;  // of the round that the player has joined; null between two rounds
    Ref<ShowdownLevelDto> Level;  // of the round whose goal was shown last

    std::optional<bool> CurrentRoundBuybackPurchased;  // empty until the player has decided
    int AvailableBuybacks = 0, PlayerGems = 0;
    bool OwnEliminationDismissed = false, TournamentRewardsClaimed = false;

    void SetCurrentState(GameplayStates state) {
        CurrentState = state;
        RaiseChange();
    }
    const ShowdownRoundDto* Round() const { return Event->Round(GameplayModel->CurrentRound); }
    bool CanBuyBack() const;
    bool HasEnoughTimeForSpectatorMode() const;

private:
    Connections _connections;
};

class IShowdownTournamentLobbyController {
public:
    virtual ~IShowdownTournamentLobbyController() = default;

    // ShowdownStateMachine calls these when it enters the state.
    virtual void StartGoalPresentation() = 0;
    virtual void StartSpectatorState() = 0;
    virtual void StartTopPlayersState() = 0;
    virtual void StartRoundTransitionState() = 0;
    virtual void StartBuybackFlow() = 0;
    virtual void StartEliminationFlow() = 0;
    virtual void StartGetRewardsFlow() = 0;
    virtual void StartJackpotTopPlayersState() = 0;
    virtual void StartInterstitialFlow() = 0;
};

// Starts with the goal of the first round. After that, it reacts to the changes of the model.
class ShowdownStateMachine {
public:
    ShowdownStateMachine(ShowdownTournamentLobbyModel& model, IShowdownTournamentLobbyController& flows);
    void Stop() { _modelChanges = {}; }

private:
    StateMachine<ShowdownTournamentLobbyModel> _machine;
    Connection _modelChanges;
};

}
