/*
 * Looks up the best move for the player's last turn, offers it if it scores more, and lays it over
 * the board on request. Offer() only sets a flag in the model, while Open() loads the panel and
 * asks for the move again, which ShowMove() then displays. The answers come through callbacks, so
 * ShowMove() first checks whether the scholar still waits for one. Close() takes back the tiles,
 * score pips, darkening, toast pause and input block.
 */
#include "match/board/manager/scholar_flow.h"

#include "framework/shell/api/trigger_service.h"
#include "match/hud/footer.h"
#include "match/board/manager/board_manager.h"
#include "match/board/view/board_vm.h"
#include "match/core/game_boosts.h"
#include "match/core/turn_data.h"

namespace Lexaro {

using enum LexaroScholarModel::VisualState;

void ScholarFlow::Withdraw() {
    Model->HasBetterMove = false;
    Model->RaiseChange();
}

void ScholarFlow::Offer() {
    auto playedTurn = _manager.Board.LastProcessedTurn();
    // Comes before the checks, so that an offer from an earlier turn is gone even if one of them
    // returns.
    Withdraw();
    if (!playedTurn || playedTurn->CurrentPlayer() != CurrentPlayer::SELF || _manager.Board.HasTurnToShow()) {
        return;
    }
    if (!_manager.GameService->Boosts().GetBoostByType(BoostType::ScholarBoost)) return;
    _manager.Board.Boosts.GetPreviousTurnBestMove(
        _manager.Guard([this, playedTurn](const Ref<LexaroTurnData>& best) {
            // An equal score is no better move: after a turn of 24 points, a best move of 24
            // offers nothing, one of 31 does.
            Model->HasBetterMove = best && best->PlayWordStatus == PlayWordStatus::VALID &&
                best->TurnScore > playedTurn->TurnScore;
            Model->RaiseChange();
        }));
}

void ScholarFlow::Open() {
    // Taken before the panel loads, so that the board is already blocked in the meantime.
    _inputBlock = _manager.BlockInput();
    _panel.WhenLoaded(
        *_manager.Views.Panels,
        [this](LexaroScholarVM& panel) {
            Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
            _manager.Panels.CloseAllVMs();
            _manager.Views.Footer->HideTrayTotally();
            _manager.Views.Board->ZoomOut();
            _manager.SetToastsPaused(true);
            panel.RegisterCallbacks(_manager.Guard([this] { OnClosePressed(); }));
            panel.Bind(Model);
            // Has to come before the request, because ShowMove() drops a move while the model
            // isn't visible.
            Model->Hydrate(/*turn=*/nullptr, /*noValidMoves=*/false, VISIBLE);
            _manager.Board.Boosts.GetPreviousTurnBestMove(
                _manager.Guard([this](const Ref<LexaroTurnData>& move) { ShowMove(move); }));
        },
        [this] { _inputBlock = {}; });
}

void ScholarFlow::ShowMove(const Ref<LexaroTurnData>& move) {
    // The scholar may have been closed before the answer came, or an earlier answer may already
    // have filled the words.
    if (!Model->IsVisible() || !Model->Words.empty()) return;
    if (!move || move->PlayWordStatus != PlayWordStatus::VALID) {
        return Model->Hydrate(/*turn=*/nullptr, /*noValidMoves=*/true, VISIBLE);
    }
    auto& board = _manager.Board;
    board.Boosts.CreateScholarTiles(*move);
    AnimatePlayedTiles(TileAnimationType::INTRO_FADEOUT);
    board.PreviousScorePip.ChangeState(ScorePipAnimationStates::HIDDEN);
    // The pip goes to the highest square index of the move, such as 114 for 112, 113 and 114. The
    // list mustn't be empty.
    board.CurrentScorePip.SetValues(std::ranges::max(move->CalculateTileIndicies(WordRequestType::ALL)),
        move->TurnScore, /*lastPlayed=*/false, BoardSubmitState::OK);
    _manager.SetBoardDarken(true);
    Model->Hydrate(move, /*noValidMoves=*/false, VISIBLE);
}

// Hides the tiles that the player laid in the last turn, or shows them again.
void ScholarFlow::AnimatePlayedTiles(TileAnimationType animation) {
    // Looked up anew for hiding and for showing, so no other turn may be processed in between.
    const auto playedTurn = _manager.Board.LastProcessedTurn();
    for (auto& tile : _manager.Board.Tiles.GetTilesOfLayer(TileLayer::BOARD)) {
        if (std::ranges::count(playedTurn->LaidSquares, tile->Index) > 0) {
            tile->SetAnimationState(animation, true);
        }
    }
}

bool ScholarFlow::Close() {
    if (!Model->IsVisible()) return false;
    auto& board = _manager.Board;
    board.CurrentScorePip.ClearValues();
    board.PreviousScorePip.ChangeState(ScorePipAnimationStates::IDLE);
    board.Boosts.RemoveGhostTiles();
    // Without words, ShowMove() laid no move and the played tiles weren't hidden.
    if (!Model->Words.empty()) AnimatePlayedTiles(TileAnimationType::INTRO_SHOW);
    Model->ChangeState(HIDDEN);
    _manager.SetBoardDarken(false);
    _manager.SetToastsPaused(false);
    _inputBlock = {};
    return true;
}

void ScholarFlow::OnClosePressed() {
    const bool wasOpen = Close();
    if (!wasOpen || _manager.Board.HasTurnToShow()) return;
    // The scholar was opened from the tray.
    _manager.Views.Footer->ShowTray(/*isAfterOurTurn=*/false);
}

}
