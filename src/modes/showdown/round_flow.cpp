/*
 * Decides which flow of a tournament comes next, from conditions on the lobby model alone.
 * Entering a state calls one method of the controller, and whatever that flow writes to the model
 * is checked against the transitions out of the current state at the next RaiseChange. A field
 * that is set without RaiseChange has no effect until some later change is raised. Regular rounds
 * form a loop through the top players or a buyback and the transition, while a loss without a
 * buyback and the jackpot's end both lead to the interstitial.
 */
#include "modes/showdown/round_flow.h"

namespace Lexaro {

using Lobby = ShowdownTournamentLobbyModel;

// Event is declared before GameplayModel, so it is already set when the initializer of
// GameplayModel reads it.
ShowdownTournamentLobbyModel::ShowdownTournamentLobbyModel(Ref<ShowdownEventModel> event)
    : Event(std::move(event)), GameplayModel(Make<ShowdownGameplayModel>(Event->RoundPreparationSeconds)) {
    GameplayModel->TotalRounds = Event->TotalRounds;
    _connections += GameplayModel->OnChange([this] { RaiseChange(); });
    _connections += TopPlayersModel->OnChange([this] { RaiseChange(); });
}

// With a cost of 5 gems, a player with 5 can buy back and one with 4 can't. A round without data
// or without a cost rules it out too.
bool ShowdownTournamentLobbyModel::CanBuyBack() const {
    auto* round = Round();
    return round && round->AllowsBuyback && round->BuybackCost && AvailableBuybacks > 0 &&
        PlayerGems >= round->BuybackCost->Amount;
}

bool ShowdownTournamentLobbyModel::HasEnoughTimeForSpectatorMode() const {
    return GameplayModel->Timer && GameplayModel->SecondsLeft() >= Event->MinSecondsLeftToSkipSpectatorMode;
}

namespace {

// Adapts a plain function to a state, so that each flow doesn't need a class of its own.
struct FlowState final : StateMachine<Lobby>::State {
    Function<void()> enter;

    explicit FlowState(Function<void()> onEnter) : enter(std::move(onEnter)) {}
    void OnEnter() override { enter(); }
};

}

ShowdownStateMachine::ShowdownStateMachine(Lobby& model, IShowdownTournamentLobbyController& flows)
    : _machine(model) {
    using Flows = IShowdownTournamentLobbyController;
    // The states keep references to `flows` and `model`, so both must outlive the machine.
    auto addState = [&](void (Flows::*start)()) -> auto& {
        return _machine.AddState<FlowState>([&flows, start] { (flows.*start)(); });
    };
    auto addRound = [&]() -> auto& {
        return _machine.AddState<FlowState>([&model, &flows] {
            // The result of the previous round must be gone before the state is checked again. A
            // leftover Won would end the new round at once.
            model.GameplayModel->GameStatus = GameStatus::Playing;
            flows.StartGoalPresentation();
        });
    };
    // Both rounds start in the same way. They are separate states because different transitions
    // lead out of them.
    auto& regularRound = addRound();
    auto& jackpotRound = addRound();
    auto& spectator = addState(&Flows::StartSpectatorState);
    auto& topPlayers = addState(&Flows::StartTopPlayersState);
    auto& transition = addState(&Flows::StartRoundTransitionState);
    auto& buyback = addState(&Flows::StartBuybackFlow);
    auto& eliminated = addState(&Flows::StartEliminationFlow);
    auto& rewards = addState(&Flows::StartGetRewardsFlow);
    auto& jackpotEnd = addState(&Flows::StartJackpotTopPlayersState);
    auto& interstitial = addState(&Flows::StartInterstitialFlow);

    static constexpr auto hasWon = [](const Lobby& m) {
        return m.GameplayModel->GameStatus == GameStatus::Won;
    };
    static constexpr auto hasLost = [](const Lobby& m) {
        return m.GameplayModel->GameStatus == GameStatus::Lost;
    };
    // The wait is over once the timer has been cleared and the player has joined the next game.
    // Either one alone is not enough.
    static constexpr auto isNextRoundDue = [](const Lobby& m) { return !m.CurrentStateTimer && m.Game; };
    static constexpr auto areRewardsClaimed = [](const Lobby& m) { return m.TournamentRewardsClaimed; };
    // The order matters for transitions from the same state: the narrower condition comes before
    // the general one. A win with enough time left meets both this condition and the next, and
    // must lead to the spectator state.
    _machine.AddTransition(
        regularRound, spectator, [](auto& m) { return hasWon(m) && m.HasEnoughTimeForSpectatorMode(); });
    _machine.AddTransition(regularRound, topPlayers, hasWon);
    _machine.AddTransition(regularRound, buyback, [](auto& m) { return hasLost(m) && m.CanBuyBack(); });
    _machine.AddTransition(regularRound, eliminated, hasLost);
    _machine.AddTransition(
        spectator, topPlayers, [](auto& m) { return !m.GameplayModel->IsGameInProgress(); });
    _machine.AddTransition(
        topPlayers, transition, [](auto& m) { return m.TopPlayersModel->TopPlayersAnimationFinished; });
    // An empty optional equals neither true nor false, so the machine stays in the buyback until
    // the player has decided.
    _machine.AddTransition(
        buyback, transition, [](auto& m) { return m.CurrentRoundBuybackPurchased == true; });
    _machine.AddTransition(
        buyback, eliminated, [](auto& m) { return m.CurrentRoundBuybackPurchased == false; });
    // This must precede the transition to a regular round, whose condition is also met when the
    // jackpot round is due.
    _machine.AddTransition(transition, jackpotRound,
        [](auto& m) { return isNextRoundDue(m) && m.GameplayModel->IsNextRoundJackpotRound(); });
    _machine.AddTransition(transition, regularRound, isNextRoundDue);
    _machine.AddTransition(eliminated, rewards, [](auto& m) { return m.OwnEliminationDismissed; });
    _machine.AddTransition(jackpotRound, jackpotEnd, hasWon);
    _machine.AddTransition(rewards, interstitial, areRewardsClaimed);
    _machine.AddTransition(jackpotEnd, interstitial, areRewardsClaimed);

    _machine.SetInitialState(model.Event->TotalRounds == 1 ? jackpotRound : regularRound);
    // The subscription comes last, so changes raised while the states are being set up don't drive
    // the machine.
    _modelChanges = model.OnChange([this] { _machine.ContextUpdate(); });
}

}
