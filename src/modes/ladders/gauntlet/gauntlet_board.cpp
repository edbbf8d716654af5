// Runs a gauntlet level, in which each word is laid on a new board. GauntletTransitionVM animates the change
// of boards. Without the animation, the new board appears at once.
#include "framework/shell/api/popups_service.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/hud/api/score_events.h"
#include "match/hud/header_model.h"
#include "match/hud/messages.h"
#include "modes/api/gauntlet_service.h"
#include "modes/ladders/gauntlet/gauntlet_popups.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

namespace {

class GauntletBoardManager final : public BoardManager {
    using enum BoardManagerStates;

public:
    GauntletBoardManager(::Lexaro::BoardModel& board, BoardViews views);

    void StartRound() override { Start(BeginLevel()); }
    void OnTurnEnded() override;
    void RoundExtended() override { GauntletTurnEvent::Raise(Board.Rules().Game); }
    Routine ShowResults() override;

private:
    void StateChanged() override;
    Routine BeginLevel();
    Routine AwaitNextBoard();
    Routine AwaitTransition();
    void OnTransitionFinished();
    void ReportWin();
    void AnnounceEnd();

    bool _isInTransition = false, _isWon = false, _isEndAnnounced = false;
    Connections _listeners;
};

GauntletBoardManager::GauntletBoardManager(::Lexaro::BoardModel& board, BoardViews views)
    : BoardManager(board, std::move(views)) {
    _listeners += DomainEvents::RegisterDomainEventHandler<GauntletTurnEvent>(
        [this](auto&) { StartInState(AwaitNextBoard()); });
    _listeners += DomainEvents::RegisterDomainEventHandler<GauntletTransitionStartEvent>([this](auto&) {
        _isInTransition = true;
        Views.Message->StopDelayedMessage();  // the new board brings its own
        Board.Tiles.UpdateTileAnimationState(TileLayer::RACK, TileAnimationType::GAUNTLET_OFF_TRANSITION);
    });
    _listeners += DomainEvents::RegisterDomainEventHandler<GauntletTransitionFinishedEvent>(
        [this](auto&) { OnTransitionFinished(); });
    _listeners += DomainEvents::RegisterDomainEventHandler<GauntletRoundOverTransitionFinishedEvent>(
        [this](auto&) { ReportWin(); });
    _listeners += DomainEvents::RegisterDomainEventHandler<GameScoreUpdatedEvent>([this](auto& event) {
        if (!_isInTransition || !event.IsAdditive) return;
        Hud.Header->UncountedBonus -= event.Score;
        Hud.Header->RaiseChange();
    });
}

void GauntletBoardManager::StateChanged() {
    if (IsIn(UNLOAD)) {
        _listeners.Clear();
        // The player may have left while more boards were offered, so before ShowResults.
        if (Board.IsGameOver()) AnnounceEnd();
    }
    if (IsIn(TILES_ANIMATE)) {
        // The bonus for each board that wasn't needed is added when the transition shows it.
        auto end = Board.Rules().Classic->Actions.back().As<GameOverAction>();
        Hud.Header->UncountedBonus = end ? end->BonusScore : 0;
    }
    BoardManager::StateChanged();
    if (IsIn(READY_SELF_PLAYER) && _isInTransition) StartInState(AwaitTransition());
}

// Deals the tiles when the level's card has gone. Nobody would see it behind the card.
Routine GauntletBoardManager::BeginLevel() {
    Service<IPopupsService> popups;
    if (popups->IsPopupOpen()) {
        co_await Until([&] { return !popups->IsPopupOpen(); }, BoardTiming::LoadingLimit);
    }
    BoardManager::StartRound();
}

// ---- From board to board ----

void GauntletBoardManager::OnTurnEnded() {
    Turn.CommittedTurn = nullptr;
    GauntletTurnEvent::Raise(Board.Rules().Game);
}

// Usually the transition resets the board, which ends this routine. Otherwise the routine resets it.
Routine GauntletBoardManager::AwaitNextBoard() {
    // After a round extension, it is already the player's turn.
    const auto inputBlock = BlockInput();
    co_await NextFrame();
    if (_isInTransition) co_await Until([this] { return _isWon; }, BoardTiming::TransitionLimit);
    _isInTransition = false;
    if (Board.IsGameOver()) {
        Reenter(READY_SELF_PLAYER);  // the last board stays, and the round ends
    } else {
        Sync.ResetBoard();
    }
}

// Locks the new board while the picture of the last one still covers it. The new tiles are dealt afterwards.
Routine GauntletBoardManager::AwaitTransition() {
    const auto inputBlock = BlockInput();
    Board.Tiles.UpdateTileAnimationState(TileLayer::RACK, TileAnimationType::INTRO_HIDE);
    co_await Until([this] { return !_isInTransition; }, BoardTiming::TransitionLimit);
    if (_isInTransition) OnTransitionFinished();
}

void GauntletBoardManager::OnTransitionFinished() {
    _isInTransition = false;
    Board.Tiles.UpdateTileAnimationState(TileLayer::RACK, TileAnimationType::NEW_TILE);
    Sync.ShowTurnMessage();
}

// ---- The end ----

void GauntletBoardManager::ReportWin() {
    if (_isWon) return;
    _isWon = true;
    Service<IGauntletService>()->WonGame();
}

void GauntletBoardManager::AnnounceEnd() {
    const auto reason = Board.Rules().Game->GameOverReason;
    if (reason == GameOverReason::TARGET_SCORE_REACHED) ReportWin();
    if (_isEndAnnounced) return;
    _isEndAnnounced = true;
    GauntletGameFinalizedEvent::Raise(reason);
}

Routine GauntletBoardManager::ShowResults() {
    auto game = Board.Rules().Game;
    if (game->GameOverReason == GameOverReason::TARGET_SCORE_REACHED) {
        // The transition is still adding the bonus for the boards that weren't needed.
        if (_isInTransition) co_await Until([this] { return _isWon; }, BoardTiming::TransitionLimit);
        ReportWin();
    }
    co_await Exit.AwaitResults();
    auto target = GetParcel<TargetScoreDataParcel>(game->Data);
    auto onOpened = Guard([this](bool hasOpened) {
        if (!hasOpened) Exit.NavigateHome();
    });
    Service<IGauntletService>()->OpenMatchSummary(
        game->GameOverReason, game->Players.front()->Score, target ? target->TargetScore : 0, onOpened);
    AnnounceEnd();
}

}

void RegisterGauntletBoard() {
    BoardManagerFactory::Register<GauntletBoardManager>(GameMode::GAUNTLET);
}

}
