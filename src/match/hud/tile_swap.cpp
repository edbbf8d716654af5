/*
 * Runs the exchange panel as a state machine over a model of selected and recommended tiles. The
 * panel goes from INTRO to IDLE and from OUTRO to HIDDEN through NextState, and its buttons work
 * only in IDLE. The model matches the server's recommendations to rack tiles once, then works out
 * their positions again when the selection or the rack order changes, and the panel turns these
 * into highlights. A swap is only announced, through the callbacks; the panel doesn't change its
 * own state for it.
 */
#include "match/hud/tile_swap.h"

#include "base/strings.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "match/core/boost_model.h"
#include "match/hud/letter_count.h"
#include "match/board/view/drop_targets.h"
#include "match/core/api/game_service.h"
#include "match/core/board_model.h"
#include "modes/api/live_pvp_service.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

using enum TileSwapStates;

void TileSwapModel::Refresh(TileList selectedTiles, const TileList& rackTiles) {
    SelectedTiles = std::move(selectedTiles);
    UpdateRecommendedRackPositions(rackTiles);
    RaiseChange();
}

void TileSwapModel::ReturnTiles() {
    // Loops over a copy, so that it stays valid if a move leads to Refresh, which replaces
    // SelectedTiles.
    for (auto& tile : TileList(SelectedTiles)) tile->TryMoveRack(TileLayer::RACK, TileAnimationType::ANIMATE);
}

bool TileSwapModel::HasSpecialTile() const {
    return std::ranges::any_of(SelectedTiles, [](auto& tile) { return tile->HasSpecialTile(); });
}

void TileSwapModel::SetUpDataParcelDependencies(
    const Ref<SwapTilesV2UserContext>& userContext, const TileList& rackTiles) {
    RecommendedTileModels.clear();
    auto unmatchedTiles = rackTiles;
    for (auto& recommendedTile :
        userContext ? userContext->RecommendedTiles : std::vector<Ref<TransferTile>>()) {
        // Each rack tile can be matched once. If two recommended tiles have equal flags and the
        // rack holds one such tile, the first takes it and the second is left out.
        auto match = std::ranges::find_if(unmatchedTiles, [&](auto& tile) {
            return tile->Data && tile->Data->Flags() == recommendedTile->ToTile()->Flags();
        });
        if (match == unmatchedTiles.end()) continue;
        // Has to happen before the erase, which invalidates `match`.
        RecommendedTileModels.push_back(*match);
        unmatchedTiles.erase(match);
    }
    std::vector<Text> letters;
    // Names only the tiles that were found on the rack, so the message agrees with the highlights.
    for (auto& tile : RecommendedTileModels) {
        letters.push_back(ReadableWord(tile->Locale, tile->Content.View()));
    }
    if (userContext) {
        const LocalizableString message{userContext->Message, userContext->Message};
        RackContextMessage = Text(Format(message.Localize(), Join(letters, ", ")));
    } else {
        RackContextMessage = Text("");
    }
    UpdateRecommendedRackPositions(rackTiles);
}

void TileSwapModel::UpdateRecommendedRackPositions(const TileList& rackTiles) {
    RecommendedTileModelsPositions.clear();
    for (auto& tile : RecommendedTileModels) {
        // A tile that has left the rack remains in RecommendedTileModels, so it gets its position
        // back when it returns.
        if (std::ranges::find(rackTiles, tile) != rackTiles.end()) {
            RecommendedTileModelsPositions.push_back(tile->Index);
        }
    }
}

// ---- The panel ----

void TileSwapVM::Describe(PartFields& f) {
    PART_FIELDS(f, TileSwapVM, _rackGrid);
}

void TileSwapVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _close, _swap, _nextState, _swapActive, _showCloseButton, _isBoost,
        _specialSelected, _selectedCount, _costType, _iacCost, _message, _lexaroRulesType);
    ViewModel::Fields(binder);
}

void TileSwapVM::OnCreated() {
    _close.Set({this, &TileSwapVM::OnCloseClick});
    _swap.Set({this, &TileSwapVM::OnSwapClick});
    _nextState.Set({this, &TileSwapVM::NextState});
    _liveConnection =
        DomainEvents::RegisterDomainEventHandler<LivePVPIsConnectedChangedEvent>([this](auto& event) {
            // Acts like a tap on the close button, so it does nothing unless the panel is idle.
            if (!event.IsConnected) OnCloseClick();
        });
}

void TileSwapVM::OnModelBind() {
    ViewModel::OnModelBind();
    if (_rackGrid) _rackGrid->Arrange(BoardTiles::RackPositions, 1, TileLayer::TILE_SWAP_RACK);
    _lexaroRulesType.Set(Model()->LexaroRulesType);
    auto* board = Service<ILexaroGameService>()->BoardModel();
    if (!board) return;
    _rackOrderConnection = board->Tiles.OnRackReordered.Connect([this, board] {
        // The connection can outlast the model, hence the check.
        if (!Model()) return;
        Model()->UpdateRecommendedRackPositions(board->Tiles.GetRackTiles());
        ShowHighlights();
    });
}

void TileSwapVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _isBoost.Set(Model()->IsBoost());
    _specialSelected.Set(Model()->HasSpecialTile());
    _message.Set(Model()->RackContextMessage);
    RefreshSwapButton();
    ShowHighlights();
    // The cost is taken over only while the panel is hidden, so it doesn't change before the
    // player's eyes.
    if (_state == HIDDEN) ShowCost();
}

void TileSwapVM::RefreshSwapButton() {
    // The model may still be missing here, because ChangeState can run before one is bound.
    _selectedCount.Set(Model() ? int(Model()->SelectedTiles.size()) : 0);
    _swapActive.Set(_state == IDLE && _selectedCount > 0);
}

void TileSwapVM::ShowHighlights() {
    if (!_rackGrid) return;
    auto& recommended = Model()->RecommendedTileModelsPositions;
    int index = 0;
    for (auto* slot : _rackGrid->node->GetInChildren<TileSwapDropTarget>(true)) {
        // Slots go by their order among the children: the positions 1 and 4 highlight the second
        // and the fifth slot.
        slot->SetHighlighted(std::ranges::count(recommended, index) > 0);
        ++index;
    }
}

TileSwapVM::Cost TileSwapVM::CostOf(const Ref<LexaroBoostModel>& boost) {
    // A boost with no purchase item counts as free. The amount is empty just for FREE; a video ad
    // carries its quantity too.
    if (!boost || boost->IsFree || !boost->PurchaseItemModel) return {CostType::FREE, ""};
    return {boost->IsVideoAd() ? CostType::VIDEO_AD : CostType::GEMS,
        Format("{0:N0}", boost->PurchaseItemModel->FirstDebitQuantity())};
}

void TileSwapVM::ShowCost() {
    Cost cost = CostOf(Model()->BoostModel);
    _iacCost.Set(cost.Amount);
    _costType.Set(cost.Type);
}

void TileSwapVM::ChangeState(TileSwapStates state) {
    // Setting the same state again runs no callback a second time.
    if (state == _state) return;
    _state.Set(state);
    // State and button are up to date before the callbacks, which may look at the panel or change
    // its state again.
    RefreshSwapButton();
    // After a swap, going straight to HIDDEN reports true to `onClosed`, while going through OUTRO
    // reports false.
    if (state == OUTRO) _isSwapping = false;
    if (state == HIDDEN && _callbacks.onClosed) _callbacks.onClosed(_isSwapping);
    if (state == INTRO && _callbacks.onEnteredIntroState) _callbacks.onEnteredIntroState();
    if (state == IDLE && _callbacks.onEnteredIdleState) _callbacks.onEnteredIdleState();
    if (state == OUTRO && _callbacks.beforeClose) _callbacks.beforeClose();
}

void TileSwapVM::ForceHide() {
    // Cleared first, so `onClosed` gets false. Unlike OnCloseClick, this works in any state and
    // leaves the selected tiles where they are.
    _isSwapping = false;
    ChangeState(HIDDEN);
}

void TileSwapVM::NextState() {
    if (_state == INTRO) {
        ChangeState(IDLE);
    } else if (_state == OUTRO) {
        ChangeState(HIDDEN);
    }
}

void TileSwapVM::OnCloseClick() {
    // Also keeps a second tap during OUTRO from returning the tiles again.
    if (_state != IDLE) return;
    Model()->ReturnTiles();
    ChangeState(OUTRO);
}

void TileSwapVM::OnSwapClick() {
    if (!_swapActive) return;
    // Set before the callback, which may hide the panel and so cause `onClosed` to report this
    // flag.
    _isSwapping = true;
    if (_callbacks.onSwap) _callbacks.onSwap();
}

}
