#include "match/hud/boosts/blank_tile_converter.h"

#include "engine/parts.h"
#include "match/board/view/drop_targets.h"
#include "match/core/board_model.h"

namespace Lexaro {

using enum TileSwapStates;

void BlankTileConverterModel::Refresh(Ref<TileModel> tile) {
    Tile = std::move(tile);
    RaiseChange();
}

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
    FIELDS(binder, _state, _costType, _iacCost, _messageType, _convertActive, _close, _convert, _nextState);
    ViewModel::Fields(binder);
}

void BlankTileConverterVM::OnModelBind() {
    ViewModel::OnModelBind();
    _rackGrid->Arrange(1, 1, TileLayer::TILE_CONVERT_RACK);
    _close.Set({this, &BlankTileConverterVM::OnCloseClick});
    _convert.Set({this, &BlankTileConverterVM::OnConvertClick});
    _nextState.Set({this, &BlankTileConverterVM::NextState});
}

void BlankTileConverterVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& tile = Model()->Tile;
    bool isBlank = tile && tile->IsBlank, isGolden = tile && tile->Data && tile->Data->ScoreOverride;
    _convertActive.Set(tile && !isBlank);
    _messageType.Set(isBlank ? MessageType::BLANK_SELECTED
            : isGolden       ? MessageType::SPECIAL_SELECTED
                             : MessageType::SELECT_TILE);
    if (_state != HIDDEN) return;  // the price that was asked stays
    auto cost = TileSwapVM::CostOf(Model()->BoostModel);
    _costType.Set(cost.Type);
    _iacCost.Set(cost.Amount);
}

void BlankTileConverterVM::ChangeState(TileSwapStates state) {
    if (state == _state) return;
    _state.Set(state);
    auto callback = state == OUTRO ? _callbacks.beforeClose : state == ACTION ? _callbacks.onSwap : nullptr;
    if (callback) callback();
}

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
    _manager.BoardModel()->ClearPendingTiles();  // the tile that was converted last still holds the slot
    _model->BoostModel = boost;
    _model->Refresh(nullptr);
    _panel.Use(*_panels, [this](BlankTileConverterVM& panel) { Show(panel); });
}

void BlankTileConversion::Show(BlankTileConverterVM& panel) {
    auto& tiles = _manager.BoardModel()->Tiles;
    panel.Bind(_model);
    panel.RegisterCallbacks({.beforeClose = {this, &BlankTileConversion::WillClose},
        .onSwap = {this, &BlankTileConversion::Convert}});
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::EXCHANGE_SALE);
    _manager.SetUIButtonsDisabled(true);
    _whileOpen += tiles.OnTileMove.Connect(
        [this, &tiles](auto&) { _model->Refresh(tiles.GetTile(0, TileLayer::TILE_CONVERT_RACK)); });
    for (auto& tile : tiles.GetRackTiles()) {
        // Who picks up another tile has changed his mind.
        _whileOpen += tile->OnDragState.Connect([this, held = tile.Get()](bool isHeld) {
            if (isHeld && _model->Tile && _model->Tile.Get() != held) _model->ReturnSelectedTile();
        });
    }
    panel.ChangeState(INTRO);
}

void BlankTileConversion::Convert() {
    auto* board = _manager.BoardModel();
    board->Tiles.CancelDrag();
    if (auto tile = _model->Tile; tile && board->Boosts.BlankTileBoost(*_model->BoostModel, tile)) {
        _model->Refresh(nullptr);
    }
    _panel->ChangeState(OUTRO);
}

void BlankTileConversion::WillClose() {
    auto& tiles = _manager.BoardModel()->Tiles;
    tiles.CancelDrag();
    _model->ReturnSelectedTile();
    _whileOpen.Clear();
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
    _manager.SetUIButtonsDisabled(false);
}

bool BlankTileConversion::Close() {
    if (!_panel || _panel->State() == HIDDEN) return false;
    _panel->ChangeState(OUTRO);
    return true;
}

void BlankTileConversion::Unload() {
    _whileOpen.Clear();
    _panel.Destroy();
}

}
