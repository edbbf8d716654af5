/*
 * Lets the player put rack tiles aside in a panel and swaps them, either as a turn or with a
 * booster that leaves the turn with the player. The panel's swap button leads through
 * CheckSwapTiles() to DoSwapTiles(), which makes the turn and hands it to the routine ShowSwap().
 * The coach can interrupt this before the turn is made. From then until ShowSwap() is done with
 * the panel, _isSwapping keeps the tiles from being recalled and the panel from being closed by
 * Close().
 */
#include "match/hud/footer.h"
#include "match/hud/tile_swap.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/board/view/board_vm.h"
#include "match/core/api/game_modes.h"
#include "match/core/turn_data.h"

namespace Lexaro {

using enum BoardManagerStates;
using namespace BoardTiming;

TileExchange::TileExchange(BoardManager& manager)
    : BoardFlow(manager), Model(Make<TileSwapModel>(manager.Game->LexaroRulesType)) {
    auto& tiles = manager.Board.Tiles;
    _escrow = tiles.OnEscrowTiles.Connect(
        [this, &tiles](auto& tilesAside) { Model->Refresh(tilesAside, tiles.GetRackTiles()); });
}

// ---- The panel ----

void TileExchange::OnSwapPressed() {
    if (!_manager.IsIn(READY_SELF_PLAYER)) return;
    // The panel offers the tiles of the rack, so those laid on the board have to go back first.
    _manager.Turn.RecallTiles(nullptr, TileAnimationType::SNAP);
    _panel.WhenLoaded(*_manager.Views.Panels, [this](TileSwapVM& panel) { OpenPanel(panel); });
}

// Opens the panel with the tiles that had been put aside when the coach objected.
void TileExchange::ReopenForCoach(std::vector<Ref<TransferTile>> tilesAside, Action<> showAssessment) {
    // CheckSwapTiles() asks for an assessment only without a booster, so the reopened exchange is
    // an ordinary one that costs the turn.
    Model->SetBoost(nullptr);
    _panel.WhenLoaded(*_manager.Views.Panels, [this, tilesAside, showAssessment](TileSwapVM& panel) {
        OpenPanel(panel);
        // Has to follow OpenPanel(), which refreshes the model with no tiles aside. If a tile
        // can't be moved, the coach's assessment is shown all the same.
        if (!_manager.Board.Tiles.MoveToSwapRack(tilesAside)) {
            Log::Error("Could not move all tiles to the swap rack!", {{"game_id", _manager.Board.GameId()}});
        }
        MakeRoomForCoach();
        showAssessment();
    });
}

void TileExchange::OpenPanel(TileSwapVM& panel) {
    auto& tiles = _manager.Board.Tiles;
    auto coachingParcel = GetParcel<SwapTilesV2DataParcel>(_manager.Board.Rules().Game->Data);
    Model->SetUpDataParcelDependencies(
        coachingParcel ? coachingParcel->UserContexts.Get(_manager.Game->SelfUserId) : nullptr,
        tiles.GetRackTiles());
    Model->Refresh({}, tiles.GetRackTiles());
    panel.Bind(Model);
    panel.RegisterCallbacks({
        .beforeClose = _manager.Guard([this] { OnClosing(); }),
        .onClosed = _manager.Guard([this](bool) { OnClosed(); }),
        .onSwap = _manager.Guard([this] { CheckSwapTiles(); }),
        .onEnteredIntroState = nullptr,
        .onEnteredIdleState = nullptr,
    });
    // While this is set, TurnActions::LayTilesAgain() leaves its tiles on the rack.
    tiles.IsEscrowOpen = true;
    _manager.Views.Board->ZoomOut();
    _manager.UpdateBusyState();
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::EXCHANGE_SALE);
    panel.ChangeState(TileSwapStates::INTRO);
    _manager.Panels.UpdateBlackoutState();
    _manager.Views.Footer->HideBlackout();
}

void TileExchange::OnClosing() {
    auto& tiles = _manager.Board.Tiles;
    tiles.IsEscrowOpen = false;
    // Once the swap is made, the tiles aside have been given away and mustn't return to the rack.
    // Otherwise closing gives up the exchange, and a dragged tile is put down before the swap rack
    // is emptied.
    if (!_isSwapping) {
        tiles.CancelDrag();
        for (auto& tile : tiles.GetTilesOfLayer(TileLayer::TILE_SWAP_RACK)) {
            tile->RecallToRack(TileAnimationType::RECALL);
        }
    }
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
}

void TileExchange::OnClosed() {
    _manager.UpdateBusyState();
    _manager.Panels.UpdateBlackoutState();
}

void TileExchange::MakeRoomForCoach() {
    _panel->ChangeState(TileSwapStates::MOVE_ASSESSMENT);
    _manager.Panels.UpdateBlackoutState();
}

// While the coach comments on the exchange, the panel doesn't count: the coach's bubble is on top, and a
// tutorial about it would pause if the board were covered.
bool TileExchange::CoversBoard() const {
    return _panel && _panel->State() != TileSwapStates::HIDDEN &&
        _panel->State() != TileSwapStates::MOVE_ASSESSMENT;
}

bool TileExchange::Close() {
    if (!_panel || _panel->State() == TileSwapStates::HIDDEN) return false;
    // During a swap, ShowSwap() closes the panel itself. The result is still true, because the
    // panel is open.
    if (!_isSwapping) _panel->ChangeState(TileSwapStates::OUTRO);
    return true;
}

void TileExchange::ForceHide() {
    // Cleared first, so that OnClosing() recalls the tiles even in the middle of a swap.
    _isSwapping = false;
    if (!_panel || _panel->State() == TileSwapStates::HIDDEN) return;
    OnClosing();
    _panel->ForceHide();
}

// ---- The exchange ----

void TileExchange::CheckSwapTiles() {
    if (_isSwapping) return;
    // The state or the clock may have changed while the panel was open.
    if (!_manager.IsIn(READY_SELF_PLAYER) || _manager.IsOutOfTime()) {
        Cancel();
        return _manager.OutOfTime();
    }
    if (!Model->IsBoost()) return DoSwapTiles(BoardGameplayAttemptFlags::AssessMove);
    // The callback owns the input block, so the board stays blocked for as long as the callback is
    // kept. After the ad, the swap goes ahead without asking for an assessment.
    _manager.Boosters.TryToWatchAd(Model->BoostModel,
        _manager.Guard(
            [this, inputBlock = _manager.BlockInput()] { DoSwapTiles(BoardGameplayAttemptFlags::None); }),
        _manager.Guard([this] { Cancel(); }));
}

void TileExchange::DoSwapTiles(BoardGameplayAttemptFlags flags) {
    // Nothing has been played yet, so the tiles stay aside and the player can still decide
    // otherwise.
    if (_manager.Coaching.ShowObjection(AssessMoveKind::Swap, flags)) return MakeRoomForCoach();
    auto& board = _manager.Board;
    auto inputBlock = _manager.BlockInput();
    BoardTiles::TileList tilesAside;
    for (auto tile : board.Tiles.Tiles) {
        if (tile->IsPlayable && tile->VisualState == TileVisualState::EXCHANGE_ESCROW) {
            tilesAside.push_back(tile);
        }
    }
    auto turn = board.SwapTurn(tilesAside, Model->BoostModel);
    // Only closes the panel and returns the tiles: the player's turn goes on, whereas the other
    // errors reset the board.
    if (turn->PlayWordStatus == PlayWordStatus::ERROR_NO_TILES) return Cancel();
    // The rules refuse what the board allowed, so the board is out of date.
    if (turn->HasErrorStatus()) return _manager.Sync.ResetBoard();
    _manager.Turn.HasPlayedTurn = true;
    // Set before the panel can close, or OnClosing() would recall the swapped tiles.
    _isSwapping = true;
    _manager.SetUIButtonsDisabled(true);
    board.Tiles.IsEscrowOpen = false;
    board.Tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
    board.UpdateRack(turn);
    _manager.StartInState(ShowSwap(turn, std::move(inputBlock)));
}

// Both parameters are taken by value because the routine outlives its caller. The unnamed one
// blocks input until the routine is over.
Routine TileExchange::ShowSwap(Ref<LexaroTurnData> turn, Connection /*inputBlock*/) {
    // With an open panel this takes 1.75 + 1 = 2.75 seconds before pacing. With a hidden one, the
    // turn ends or goes on at once.
    if (_panel && _panel->State() != TileSwapStates::HIDDEN) {
        _panel->ChangeState(TileSwapStates::ACTION);
        co_await PacedSeconds(SwapActionTime);
        if (turn->TurnType != TurnType::BOOST) {  // a booster doesn't cost the turn
            _manager.Turn.CommittedTurn = turn;
            _manager.SetBottomInfoPanel();
            _manager.GameService->RefreshUI();
        }
        _panel->ChangeState(TileSwapStates::OUTRO);
        co_await PacedSeconds(SwapOutroTime);
    }
    // Has to be cleared before the player's turn goes on, since TurnActions::OnReshuffle() does
    // nothing during a swap.
    _isSwapping = false;
    _manager.Board.ClearPendingTiles();
    if (turn->TurnType != TurnType::BOOST) co_return _manager.Turn.EndWithoutWord(turn);
    // What the coach needs to know about the new rack comes from the server.
    if (GameModeExtensions::IsCoached(_manager.Game->GameMode())) {
        Awaited<void> refreshed;
        _manager.Refresh(BoardManagerRefreshFlags::PendingServerRefresh, refreshed.Callback());
        // Waits at most 3 seconds; then the turn goes on without the answer.
        co_await Until([refreshed] { return refreshed.Ready(); }, ResultsLimit);
    }
    _manager.Reenter(READY_SELF_PLAYER);
}

void TileExchange::Cancel() {
    ForceHide();
    // Needed here too, because ForceHide() returns early if the panel is already hidden.
    _manager.Board.Tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
}

}
