/*
 * Turns the press of a booster into its effect. OnBoostPressed checks the booster, the board and
 * the payment, blocks the input and hands over to Execute, which picks the step for the type. Many
 * steps first wait for an advert, if one is due, and then for the player's tiles to return to the
 * rack. The paths share _inputBlock: a step either releases it itself or ends in FinishUse.
 * Callbacks that may come late hold the module weakly, as the match can close meanwhile.
 */
#include "match/hud/boosts/board_boost_module.h"

#include "framework/shell/api/navigation_model.h"
#include "match/hud/tile_swap.h"
#include "match/core/api/game_modes.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

static GameBoosts& Boosts() {
    return Service<ILexaroGameService>()->Boosts();
}

BoardBoostModule::BoardBoostModule(IBoardManager& manager, BoardModel& board, Node& panels)
    : _manager(manager), _board(board), _panelParent(&panels) {
    _connections += Boosts().Models.AddListener(
        [this](const ObservableListArgs<Ref<LexaroBoostModel>>& change) {
            if (change.action != ObservableActionType::INSERT) return;
            // Captures the type and not the model, so a press acts on the booster that the lookup
            // returns at that time. OnBoostPressed copes with a null result.
            change.item->RegisterCallback([self = Weak(this), type = change.item->BoostType] {
                if (self) self->OnBoostPressed(Boosts().GetBoostByType(type));
            });
        },
        true);
    _connections += _quickWord->OnCelebrating.Connect(
        [this](bool isCelebrating) { _manager.SetBoardDarken(isCelebrating); });
    _connections += _quickWord->OnRepurchase.Connect([this] {
        // A repurchase doesn't pass through OnBoostPressed, so it checks the board and blocks the
        // input itself.
        if (!IsReady()) return;
        _inputBlock = _manager.BlockInput();
        auto boost = Boosts().GetBoostByType(BoostType::QuickWordV2Boost);
        TryToWatchAd(boost, [self = Weak(this), boost] {
            if (self) self->RecallThen(TileAnimationType::RECALL, boost, &BoardBoostModule::RespinWheel);
        });
    });
}

// The converter is unloaded rather than just destroyed, because it also holds subscriptions to the
// rack's tiles.
void BoardBoostModule::DestroyBoostersVMs() {
    _wordSpyVm.Destroy();
    _quickWordWheelVM.Destroy();
    _converter.Unload();
}

// ---- Pressing a booster ----

bool BoardBoostModule::IsWaiting(bool isAboutLastTurn) const {
    using enum BoardManagerStates;
    return _manager.State() == READY_SELF_PLAYER ||
        (isAboutLastTurn && _manager.State() == READY_OPPONENT_PLAYER);
}

// Stricter than IsWaiting: a new press must also find the tiles at rest. RecallThen asks only
// IsWaiting before it runs a step.
bool BoardBoostModule::IsReady(bool isAboutLastTurn) const {
    return IsWaiting(isAboutLastTurn) && !_board.Tiles.IsBusy.Value();
}

static const char* UpsellTriggerOf(GameMode mode) {
    // The order decides: a mode that is a duel and also changes boards counts as "duels".
    if (GameModeExtensions::IsDuel(mode)) return "duels";
    if (GameModeExtensions::ChangesBoards(mode)) return "gauntlet";
    return "pvp";
}

// Whether the player can pay for a use. A player who can't is offered gems, but never
// while a clock is running.
static bool EnsureCanPay(const LexaroBoostModel& boost) {
    auto game = Service<ILexaroGameService>()->Game();
    Service<ILexaroPurchaseService> purchases;
    // Without an upsell to show or a connection, the answer is a plain yes or no from CanAfford.
    if (!game->ShouldShowUpsell() || !NetworkHealthHelper::IsInternetReachable()) {
        return purchases->CanAfford(*boost.PurchaseItemModel);
    }
    const GameMode mode = game->GameMode();
    return purchases->EnsureCanAfford(
        *boost.PurchaseItemModel, NavigationToUpsell::ARENA_BOOSTS, UpsellTriggerOf(mode));
}

void BoardBoostModule::OnBoostPressed(const Ref<LexaroBoostModel>& boost) {
    using enum BoostStates;
    // Without a listing the press is dropped, even for a FREE booster; the payment check below
    // dereferences it.
    if (!boost || !boost->PurchaseItemModel) return;
    if (boost->BoostState == UNKNOWN || boost->BoostState == DISABLED) return;
    if (!IsReady(boost->IsAboutLastTurn())) return;
    // While the booster is in use, another press lays its word again.
    const bool looksForWord = boost->BoostType == BoostType::QuickWordV2Boost && boost->BoostState != IN_USE;
    const auto laidWord = _manager.PlayedTurn();
    // Refusing comes before payment and before the input block, so a word that can't be beaten
    // costs the player nothing and leaves nothing to release.
    if (looksForWord && laidWord && !_quickWord->CanBeat(*laidWord)) {
        return Boosts().OnUseRefused.Raise(BoostErrorMessageStates::NOTHING_BETTER);
    }
    // A booster paid for by an advert goes through the check as well; only FREE and IN_USE skip
    // it.
    const bool needsPayment = boost->BoostState != FREE && boost->BoostState != IN_USE;
    // The input isn't blocked yet, so a refresh is enough and FinishUse isn't needed.
    if (needsPayment && !EnsureCanPay(*boost)) return Boosts().Refresh();
    _inputBlock = _manager.BlockInput();
    _quickWord->CloseRespin();
    Execute(boost);
}

void BoardBoostModule::Execute(const Ref<LexaroBoostModel>& boost) {
    using enum BoostType;
    using enum TileAnimationType;
    using Self = BoardBoostModule;
    // First shows the advert, if the use is paid for by one.
    auto afterAdvert = [&](Step step) {
        TryToWatchAd(boost, [self = Weak(this), boost, step] {
            if (self) self->RecallThen(RECALL, boost, step);
        });
    };
    switch (boost->BoostType) {
        case SwapTileBoost:
        case SwapTilesV2Boost: return RecallThen(SNAP, boost, &Self::OpenTileSwap);
        case SwapAllTilesBoost: return RecallThen(SNAP, boost, &Self::SwapAllTiles);
        case BlankTileBoost: return RecallThen(SNAP, boost, &Self::OpenConverter);
        case WordRadarBoost:
        case WordHintBoost: return afterAdvert(&Self::ToggleRadar);
        case QuickWordBoost:
        case EducationQuickWordBoost: return afterAdvert(&Self::QuickWord);
        case WordSpyBoost:
        case EducationWordSpyBoost: return afterAdvert(&Self::ToggleWordSpy);
        case VadiRiveerBoost: return afterAdvert(&Self::UseFinder);
        case ScholarBoost: return afterAdvert(&Self::UseScholar);
        case QuickWordV2Boost: return afterAdvert(&Self::SpinWheel);
        case SwapBoard: return afterAdvert(&Self::ReplaceBoard);
        case EducationUndoBoost:
            // The undo goes without a recall, and so without the second IsWaiting check that
            // RecallThen makes.
            return TryToWatchAd(boost, [self = Weak(this), boost] {
                if (self) self->UndoAssessedMove(boost);
            });
        default:
            Log::Error("This board has no such booster", {{"boost_type", boost->BoostType}});
            // OnBoostPressed has already blocked the input, so even an unknown type must release
            // it.
            return FinishUse();
    }
}

// Runs the step from the callback of the recall. The board's state may have changed by then, so it
// is checked again first.
void BoardBoostModule::RecallThen(TileAnimationType anim, const Ref<LexaroBoostModel>& boost, Step step) {
    _manager.OnRecallPressed(
        [self = Weak(this), boost, step] {
            if (!self) return;
            if (self->IsWaiting(boost->IsAboutLastTurn())) (self.Get()->*step)(boost);
        },
        anim);
}

void BoardBoostModule::TryToWatchAd(const Ref<LexaroBoostModel>& boost, Action<> onSuccess, Action<> onFail) {
    // The player may have watched an advert earlier without using the booster afterwards.
    boost->WatchedAdvert = nullptr;
    if (!boost->CanShowAd()) return onSuccess();
    auto placement = GameModeExtensions::BoosterPlacementId(_board.GameMode());
    Service<IAdsService>()->ShowRewardedVideo(Text(placement),
        [self = Weak(this), boost, watchedAdvert = boost->PurchaseItemModel, onSuccess, onFail](
            bool isWatched) {
            if (!self || !self->_manager.BoardModel()) return;
            if (isWatched) {
                boost->WatchedAdvert = watchedAdvert;
                return onSuccess();
            }
            // Releases the input before onFail, so the caller's handler starts on an unblocked
            // board.
            self->FinishUse();
            if (onFail) onFail();
        });
}

// Assigning an empty Connection drops the input block. The refresh comes last and brings the
// buttons up to date with the use, or with its failure.
void BoardBoostModule::FinishUse() {
    _inputBlock = {};
    _manager.SetBottomInfoPanel();
    Boosts().Refresh();
}

// ---- The boosters, one by one ----

void BoardBoostModule::OpenTileSwap(const Ref<LexaroBoostModel>& boost) {
    _inputBlock = {};
    // The swap model must know the booster before the swap starts. The block is already gone here,
    // whereas SwapAllTiles holds it until CheckSwapTiles has returned.
    _manager.TileSwapModel()->SetBoost(boost);
    _manager.OnSwapPressed();
}

void BoardBoostModule::SwapAllTiles(const Ref<LexaroBoostModel>& boost) {
    _manager.TileSwapModel()->SetBoost(boost);
    _board.Tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::EXCHANGE_ESCROW);
    _manager.CheckSwapTiles();
    _inputBlock = {};
}

void BoardBoostModule::ReplaceBoard(const Ref<LexaroBoostModel>& boost) {
    _board.Boosts.SwapBoardBoost(*boost);
    FinishUse();
}

void BoardBoostModule::UndoAssessedMove(const Ref<LexaroBoostModel>& boost) {
    // Without a current objection, UndoBoost isn't called at all. The result is kept so that the
    // input is released before the manager reacts to the undo.
    const bool isUndone = _board.CurrentObjection() && _board.Boosts.UndoBoost(*boost);
    FinishUse();
    if (isUndone) _manager.EducationMoveAssessmentUndo();
}

void BoardBoostModule::ToggleRadar(const Ref<LexaroBoostModel>& boost) {
    _board.Boosts.RadarBoost(*boost);
    FinishUse();
}

void BoardBoostModule::DisableRadarBoost() {
    auto radar = Boosts().GetBoostByType(BoostType::WordRadarBoost);
    // Acts only while the marks are switched on. Just the toggle is cleared here, not the IN_USE
    // state, and a button in that condition is shown as put away.
    if (!radar || radar->BoostState != BoostStates::IN_USE || !radar->ToggleStatus) return;
    _board.Boosts.HideRadar();
    radar->ToggleStatus = false;
    Boosts().Refresh();
}

void BoardBoostModule::QuickWord(const Ref<LexaroBoostModel>& boost) {
    _board.Boosts.QuickWordBoost(*boost);
    FinishUse();
}

void BoardBoostModule::ToggleWordSpy(const Ref<LexaroBoostModel>& boost) {
    _wordSpyVm.WhenLoaded(
        *_panelParent,
        [this, boost](WordSpyVM& view) {
            // The view is bound before the word spy runs, so it is attached when the model
            // changes. Both callbacks end in FinishUse, so the input is released whichever one
            // runs.
            view.Bind(_wordSpy.Model);
            _wordSpy.UseWordSpy(*boost);
            FinishUse();
        },
        [this] { FinishUse(); });
}

void BoardBoostModule::UseFinder(const Ref<LexaroBoostModel>& boost) {
    _manager.OnVadiRiveerPressed(*boost);
    FinishUse();
}

void BoardBoostModule::UseScholar(const Ref<LexaroBoostModel>& boost) {
    // A refused use ends at once. A successful one opens the scholar first and drops the block
    // last, without resetting the bottom panel through FinishUse.
    if (!_board.Boosts.UseOnce(*boost)) return FinishUse();
    Boosts().Refresh();
    _manager.OnLexaroScholarPressed();
    _inputBlock = {};
}

bool BoardBoostModule::LoadWheel() {
    // Returns without waiting: if the wheel isn't there yet, it is bound once it has loaded.
    _quickWordWheelVM.WhenLoaded(*_panelParent,
        [this](QuickWordWheelVM& view) { view.Bind(PairOf(_quickWord->Model, _quickWord.Get())); });
    return bool(_quickWordWheelVM);
}

void BoardBoostModule::SpinWheel(const Ref<LexaroBoostModel>& boost) {
    // The wheel is requested before Use starts. FinishUse is only handed over, so the input stays
    // blocked until the controller calls it.
    _quickWord->Use(boost, LoadWheel(), [this] { FinishUse(); });
}

void BoardBoostModule::RespinWheel(const Ref<LexaroBoostModel>& boost) {
    _quickWord->Respin(boost, LoadWheel(), [this] { FinishUse(); });
}

}
