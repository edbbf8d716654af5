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
        [this, &tiles](auto& aside) { Model->Refresh(aside, tiles.GetRackTiles()); });
}

// ---- The panel ----

void TileExchange::OnSwapPressed() {
    if (!_manager.IsIn(READY_SELF_PLAYER)) return;
    _manager.Turn.Recall(nullptr, TileAnimationType::SNAP);
    _panel.Use(*_manager.Views.Panels, [this](TileSwapVM& panel) { Open(panel); });
}

// Opens the panel with the tiles that had been put aside when the coach objected.
void TileExchange::Reopen(std::vector<Ref<TransferTile>> aside, Action<> showAssessment) {
    Model->SetBoost(nullptr);
    _panel.Use(*_manager.Views.Panels, [this, aside, showAssessment](TileSwapVM& panel) {
        Open(panel);
        if (!_manager.Board.Tiles.MoveToSwapRack(aside)) {
            Log::Error("Could not move all tiles to the swap rack!", {{"game_id", _manager.Board.GameId()}});
        }
        LeaveToCoach();
        showAssessment();
    });
}

void TileExchange::Open(TileSwapVM& panel) {
    auto& tiles = _manager.Board.Tiles;
    auto advice = GetParcel<SwapTilesV2DataParcel>(_manager.Board.Rules().Game->Data);
    Model->SetUpDataParcelDependencies(
        advice ? advice->UserContexts.Get(_manager.Game->SelfUserId) : nullptr, tiles.GetRackTiles());
    Model->Refresh({}, tiles.GetRackTiles());
    panel.Bind(Model);
    panel.RegisterCallbacks({
        .beforeClose = _manager.Guard([this] { WillClose(); }),
        .closed = _manager.Guard([this](bool) { Closed(); }),
        .onSwap = _manager.Guard([this] { CheckSwapTiles(); }),
        .onEnteredIntroState = nullptr,
        .onEnteredIdleState = nullptr,
    });
    tiles.IsEscrowOpen = true;
    _manager.Views.Board->ZoomOut();
    _manager.TellBusy();
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::EXCHANGE_SALE);
    panel.ChangeState(TileSwapStates::INTRO);
    _manager.Panels.UpdateBlackoutState();
    _manager.Views.Footer->HideBlackout();
}

void TileExchange::WillClose() {
    auto& tiles = _manager.Board.Tiles;
    tiles.IsEscrowOpen = false;
    if (!_isSwapping) {
        tiles.CancelDrag();
        for (auto& tile : tiles.GetTilesOfLayer(TileLayer::TILE_SWAP_RACK)) {
            tile->RecallToRack(TileAnimationType::RECALL);
        }
    }
    tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
}

void TileExchange::Closed() {
    _manager.TellBusy();
    _manager.Panels.UpdateBlackoutState();
}

void TileExchange::LeaveToCoach() {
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
    if (_isSwapping || _panel->State() == TileSwapStates::OUTRO) return true;
    WillClose();
    _panel->ChangeState(TileSwapStates::OUTRO);
    return true;
}

void TileExchange::ForceHide() {
    _isSwapping = false;
    if (!_panel || _panel->State() == TileSwapStates::HIDDEN) return;
    WillClose();
    _panel->ForceHide();
}

// ---- The exchange ----

void TileExchange::CheckSwapTiles() {
    if (_isSwapping) return;
    if (!_manager.IsIn(READY_SELF_PLAYER) || _manager.IsOutOfTime()) {
        Cancel();
        return _manager.OutOfTime();
    }
    if (!Model->IsBoost()) return DoSwapTiles(BoardGameplayAttemptFlags::AssessMove);
    _manager.Boosters.TryToWatchAd(Model->BoostModel,
        _manager.Guard([this, hold = _manager.Hold()] { DoSwapTiles(BoardGameplayAttemptFlags::None); }),
        _manager.Guard([this] { Cancel(); }));
}

void TileExchange::DoSwapTiles(BoardGameplayAttemptFlags flags) {
    if (_manager.Coaching.Objects(AssessMoveKind::Swap, flags)) return LeaveToCoach();
    auto& board = _manager.Board;
    auto hold = _manager.Hold();
    BoardTiles::TileList aside;
    for (auto tile : board.Tiles.Tiles) {
        if (tile->IsPlayable && tile->VisualState == TileVisualState::EXCHANGE_ESCROW) aside.push_back(tile);
    }
    auto turn = board.SwapTurn(aside, Model->BoostModel);
    if (turn->PlayWordStatus == PlayWordStatus::ERROR_NO_TILES) return Cancel();
    // The rules refuse what the board allowed, so the board is out of date.
    if (turn->HasErrorStatus()) return _manager.Sync.Reset();
    _manager.Turn.TurnPlayed = true;
    _isSwapping = true;
    _manager.SetUIButtonsDisabled(true);
    board.Tiles.IsEscrowOpen = false;
    board.Tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
    board.UpdateRack(turn);
    _manager.StartInState(ShowSwap(turn, std::move(hold)));
}

Routine TileExchange::ShowSwap(Ref<LexaroTurnData> turn, Connection /*inputBlock*/) {
    if (_panel && _panel->State() != TileSwapStates::HIDDEN) {
        _panel->ChangeState(TileSwapStates::ACTION);
        co_await Dwell(SwapAction);
        _panel->ChangeState(TileSwapStates::OUTRO);
        co_await Dwell(SwapOutro);
    }
    _isSwapping = false;
    _manager.Board.ClearPendingTiles();
    if (turn->TurnType != TurnType::BOOST) co_return _manager.Turn.End(turn);
    // What the coach needs to know about the new rack comes from the server.
    if (GameModeExtensions::IsCoached(_manager.Game->GameMode())) {
        auto known = std::make_shared<bool>();
        _manager.Refresh(BoardManagerRefreshFlags::PendingServerRefresh, [known] { *known = true; });
        co_await Until([known] { return *known; }, ResultsLimit);
    }
    _manager.SetUIButtonsDisabled(false);
    _manager.Reenter(READY_SELF_PLAYER);
}

void TileExchange::Cancel() {
    ForceHide();
    _manager.Board.Tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
}

}
