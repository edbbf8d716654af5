// What a player goes through after each round. The machine has no timers and sends nothing: a state starts a flow, the flow
// changes the model, and every change of the model may move the machine on.
#pragma once
#include "framework/mvvm/state_machine.h"
#include "modes/showdown/field.h"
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

// A change of the round or of its best players is one of this, too.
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
    std::optional<DateTime> CurrentStateTimer;  // when it ends, if that is known
    // of the round that the server has let him into; none between two
    Ref<GameDetailDto> Game;
    Ref<ShowdownLevelDto> Level;  // of the last that was presented

    std::optional<bool> CurrentRoundBuybackPurchased;  // none: he has not decided
    int AvailableBuybacks = 0, PlayerGems = 0;
    bool OwnEliminationDismissed = false, TournamentRewardsClaimed = false;

    void SetCurrentState(GameplayStates state) { CurrentState = state, RaiseChange(); }
    const ShowdownRoundDto* Round() const { return Event->Round(GameplayModel->CurrentRound); }
    bool CanBuyBack() const;
    bool HasEnoughTimeForSpectatorMode() const;

private:
    Connections _connections;
};

class IShowdownTournamentLobbyController {
public:
    virtual ~IShowdownTournamentLobbyController() = default;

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

// Begins with the first round's goal, and follows the model from then on.
class ShowdownStateMachine {
public:
    ShowdownStateMachine(ShowdownTournamentLobbyModel& model, IShowdownTournamentLobbyController& flows);
    void Stop() { _following = {}; }

private:
    StateMachine<ShowdownTournamentLobbyModel> _machine;
    Connection _following;
};

}
