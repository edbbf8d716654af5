#include "modes/showdown/round_flow.h"

namespace Lexaro {

using Lobby = ShowdownTournamentLobbyModel;

ShowdownTournamentLobbyModel::ShowdownTournamentLobbyModel(Ref<ShowdownEventModel> event)
    : Event(std::move(event)), GameplayModel(Make<ShowdownGameplayModel>(Event->RoundPreparationSeconds)) {
    GameplayModel->TotalRounds = Event->TotalRounds;
    _connections += GameplayModel->OnChange([this] { RaiseChange(); });
    _connections += TopPlayersModel->OnChange([this] { RaiseChange(); });
}

bool ShowdownTournamentLobbyModel::CanBuyBack() const {
    auto* round = Round();
    return round && round->AllowsBuyback && round->BuybackCost && AvailableBuybacks > 0 &&
        PlayerGems >= round->BuybackCost->Amount;
}

bool ShowdownTournamentLobbyModel::HasEnoughTimeForSpectatorMode() const {
    return GameplayModel->Timer && GameplayModel->SecondsLeft() >= Event->MinSecondsLeftToSkipSpectatorMode;
}

namespace {

struct Step final : StateMachine<Lobby>::State {
    Function<void()> enter;

    explicit Step(Function<void()> onEnter) : enter(std::move(onEnter)) {}
    void OnEnter() override { enter(); }
};

}

ShowdownStateMachine::ShowdownStateMachine(Lobby& model, IShowdownTournamentLobbyController& flows)
    : _machine(model) {
    using Flows = IShowdownTournamentLobbyController;
    auto state = [&](void (Flows::*start)()) -> auto& {
        return _machine.AddState<Step>([&flows, start] { (flows.*start)(); });
    };
    auto play = [&]() -> auto& {
        return _machine.AddState<Step>([&model, &flows] {
            model.GameplayModel->GameStatus = GameStatus::Playing;
            flows.StartGoalPresentation();
        });
    };
    auto& regularRound = play();
    auto& jackpotRound = play();
    auto& spectator = state(&Flows::StartSpectatorState);
    auto& topPlayers = state(&Flows::StartTopPlayersState);
    auto& transition = state(&Flows::StartRoundTransitionState);
    auto& buyback = state(&Flows::StartBuybackFlow);
    auto& eliminated = state(&Flows::StartEliminationFlow);
    auto& rewards = state(&Flows::StartGetRewardsFlow);
    auto& jackpotEnd = state(&Flows::StartJackpotTopPlayersState);
    auto& interstitial = state(&Flows::StartInterstitialFlow);

    static constexpr auto won = [](const Lobby& m) { return m.GameplayModel->GameStatus == GameStatus::Won; };
    static constexpr auto lost = [](const Lobby& m) {
        return m.GameplayModel->GameStatus == GameStatus::Lost;
    };
    static constexpr auto isDue = [](const Lobby& m) { return !m.CurrentStateTimer && m.Game; };
    static constexpr auto claimed = [](const Lobby& m) { return m.TournamentRewardsClaimed; };
    _machine.AddTransition(
        regularRound, spectator, [](auto& m) { return won(m) && m.HasEnoughTimeForSpectatorMode(); });
    _machine.AddTransition(regularRound, topPlayers, won);
    _machine.AddTransition(regularRound, buyback, [](auto& m) { return lost(m) && m.CanBuyBack(); });
    _machine.AddTransition(regularRound, eliminated, lost);
    _machine.AddTransition(
        spectator, topPlayers, [](auto& m) { return !m.GameplayModel->IsGameInProgress(); });
    _machine.AddTransition(
        topPlayers, transition, [](auto& m) { return m.TopPlayersModel->TopPlayersAnimationFinished; });
    _machine.AddTransition(
        buyback, transition, [](auto& m) { return m.CurrentRoundBuybackPurchased == true; });
    _machine.AddTransition(
        buyback, eliminated, [](auto& m) { return m.CurrentRoundBuybackPurchased == false; });
    _machine.AddTransition(transition, jackpotRound,
        [](auto& m) { return isDue(m) && m.GameplayModel->IsNextRoundJackpotRound(); });
    _machine.AddTransition(transition, regularRound, isDue);
    _machine.AddTransition(eliminated, rewards, [](auto& m) { return m.OwnEliminationDismissed; });
    _machine.AddTransition(jackpotRound, jackpotEnd, won);
    _machine.AddTransition(rewards, interstitial, claimed);
    _machine.AddTransition(jackpotEnd, interstitial, claimed);

    _machine.SetInitialState(model.Event->TotalRounds == 1 ? jackpotRound : regularRound);
    _following = model.OnChange([this] { _machine.ContextUpdate(); });
}

}
