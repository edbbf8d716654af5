/*
 * Trades one rack tile for a blank through a panel with a single slot. BlankTileConversion opens
 * the panel and keeps the shared model's tile in step with that slot; the view model turns each
 * model change into a message, a price and the state of the convert button. The panel runs from
 * HIDDEN through INTRO to IDLE, then to OUTRO, either directly or by way of ACTION, and back to
 * HIDDEN. Entering ACTION or OUTRO calls back into BlankTileConversion, which converts the tile or
 * cleans up.
 */
#include "match/hud/boosts/blank_tile_converter.h"

#include "engine/parts.h"
#include "match/board/manager/timing.h"
#include "match/board/view/drop_targets.h"
#include "match/core/board_model.h"

namespace Lexaro {

using enum TileSwapStates;

void BlankTileConverterModel::Refresh(Ref<TileModel> tile) {
    Tile = std::move(tile);
    RaiseChange();
}

// Keeps the tile in a local, because Refresh(nullptr) empties the member before the recall.
void BlankTileConverterModel::ReturnSelectedTile() {
    auto tile = Tile;
    Refresh(nullptr);
    if (tile) tile->RecallToRack(TileAnimationType::RECALL);
}

// ---- The panel ----

void BlankTileConverterVM::Describe(PartFields& f) {
    PART_FIELDS(f, BlankTileConverterVM, _rackGrid);
}

void BlankTileConverterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _state, _costType, _iacCost, _messageType, _convertActive, _close, _convert, _nextState);
    ViewModel::Fields(binder);
}

void BlankTileConverterVM::OnModelBind() {
    ViewModel::OnModelBind();
    _rackGrid->Arrange(/*width=*/1, /*height=*/1, TileLayer::TILE_CONVERT_RACK);
    _close.Set({this, &BlankTileConverterVM::OnCloseClick});
    _convert.Set({this, &BlankTileConverterVM::OnConvertClick});
    _nextState.Set({this, &BlankTileConverterVM::NextState});
}

void BlankTileConverterVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& tile = Model()->Tile;
    const bool isBlank = tile && tile->IsBlank;
    const bool isGolden = tile && tile->Data && tile->Data->ScoreOverride;
    _convertActive.Set(tile && !isBlank);
    auto message = MessageType::SELECT_TILE;
    if (isBlank) {
        message = MessageType::BLANK_SELECTED;
    } else if (isGolden) {
        message = MessageType::SPECIAL_SELECTED;
    }
    _messageType.Set(message);
    if (_state != HIDDEN) return;  // the price doesn't change while the panel is open
    auto cost = TileSwapVM::CostOf(Model()->BoostModel);
    _costType.Set(cost.Type);
    _iacCost.Set(cost.Amount);
}

void BlankTileConverterVM::ChangeState(TileSwapStates state) {
    // Repeating a state does nothing, so its callback runs once per entry. The state is set before
    // the callbacks because ConvertTile may move on to OUTRO from inside onSwap.
    if (state == _state) return;
    _state.Set(state);
    if (state == OUTRO && _callbacks.beforeClose) _callbacks.beforeClose();
    if (state == ACTION && _callbacks.onSwap) _callbacks.onSwap();
}

// ACTION is not handled here; ShowConversion or ConvertTile ends it.
void BlankTileConverterVM::NextState() {
    if (_state == INTRO) {
        ChangeState(IDLE);
    } else if (_state == OUTRO) {
        ChangeState(HIDDEN);
    }
}

void BlankTileConverterVM::OnCloseClick() {
    if (_state == IDLE) ChangeState(OUTRO);
}

void BlankTileConverterVM::OnConvertClick() {
    if (_state == IDLE && _convertActive) ChangeState(ACTION);
}

// ---- On the board ----

void BlankTileConversion::Open(const Ref<LexaroBoostModel>& boost) {
    _manager.BoardModel()->ClearPendingTiles();  // the tile converted last may still be in the slot
    // The booster must be in the model before INTRO, since the panel reads the price only while
    // HIDDEN.
    _model->BoostModel = boost;
    _model->Refresh(nullptr);
    _panel.WhenLoaded(*_panelParent, [this](BlankTileConverterVM& panel) { OpenPanel(panel); });
}

void BlankTileConversion::OpenPanel(BlankTileConverterVM& panel) {
    auto& tiles = _manager.BoardModel()->Tiles;
    panel.Bind(_model);
    panel.RegisterCallbacks({.beforeClose = {this, &BlankTileConversion::OnBeforeClose},
        .onSwap = {this, &BlankTileConversion::ConvertTile}});
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::EXCHANGE_SALE);
    // Any move reads the slot afresh, so a tile entering and one leaving need no separate
    // handling.
    _panelConnections += tiles.OnTileMove.Connect(
        [this, &tiles](auto&) { _model->Refresh(tiles.GetTile(0, TileLayer::TILE_CONVERT_RACK)); });
    for (auto& tile : tiles.GetRackTiles()) {
        // If the player picks up another tile, the one in the slot goes back to the rack.
        _panelConnections += tile->OnDragState.Connect([this, heldTile = tile.Get()](bool isHeld) {
            if (isHeld && _model->Tile && _model->Tile.Get() != heldTile) _model->ReturnSelectedTile();
        });
    }
    panel.ChangeState(INTRO);
}

// The panel stays until the tile has left and the blank has come.
static Routine ShowConversion(BlankTileConverterVM& panel, Connection /*inputBlock*/) {
    co_await BoardTiming::PacedSeconds(BoardTiming::SwapActionTime);
    if (panel.State() == ACTION) panel.ChangeState(OUTRO);
}

void BlankTileConversion::ConvertTile() {
    auto* board = _manager.BoardModel();
    board->Tiles.CancelDrag();
    auto tile = _model->Tile;
    // If this fails, the tile is still in the model, so OUTRO sends it back to the rack.
    if (!tile || !board->Boosts.BlankTileBoost(*_model->BoostModel, tile)) return _panel->ChangeState(OUTRO);
    // With the model emptied, closing the panel finds no tile to recall.
    _model->Refresh(nullptr);
    _panel->Start(ShowConversion(*_panel, _manager.BlockInput()));
}

void BlankTileConversion::OnBeforeClose() {
    auto& tiles = _manager.BoardModel()->Tiles;
    tiles.CancelDrag();
    _model->ReturnSelectedTile();
    _panelConnections.Clear();
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
}

// Unlike the close button, this also works during INTRO and ACTION. During OUTRO it changes
// nothing but still returns true.
bool BlankTileConversion::Close() {
    if (!_panel || _panel->State() == HIDDEN) return false;
    _panel->ChangeState(OUTRO);
    return true;
}

void BlankTileConversion::Unload() {
    _panelConnections.Clear();
    _panel.Destroy();
}

}
