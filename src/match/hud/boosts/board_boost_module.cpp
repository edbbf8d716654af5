#include "match/hud/boosts/board_boost_module.h"

#include "framework/shell/api/navigation_model.h"
#include "match/hud/tile_swap.h"
#include "match/core/api/game_modes.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

static GameBoosts& Boosts() {
    return Service<ILexaroGameService>()->Boosts();
}

BoardBoostModule::BoardBoostModule(IBoardManager& manager, BoardModel& board, Node& panels)
    : _manager(manager), _board(board), _panels(&panels) {
    _connections += Boosts().Models.AddListener(
        [this](const ObservableListArgs<Ref<LexaroBoostModel>>& change) {
            if (change.action != ObservableActionType::INSERT) return;
            change.item->RegisterCallback([self = Weak(this), type = change.item->BoostType] {
                if (self) self->OnBoostPressed(Boosts().GetBoostByType(type));
            });
        },
        true);
    _connections += _quickWord->OnCelebrating.Connect(
        [this](bool isCelebrating) { _manager.SetBoardDarken(isCelebrating); });
    _connections += _quickWord->OnRepurchase.Connect([this] {
        if (!IsReady()) return;
        _hold = _manager.Hold();
        auto boost = Boosts().GetBoostByType(BoostType::QuickWordV2Boost);
        TryToWatchAd(boost, [self = Weak(this), boost] {
            if (self) self->AfterRecall(TileAnimationType::RECALL, boost, &BoardBoostModule::Respin);
        });
    });
}

void BoardBoostModule::DestroyBoostersVMs() {
    _wordSpyVm.Destroy();
    _quickWordWheelVM.Destroy();
    _converter.Unload();
}

// ---- Pressing a booster ----

bool BoardBoostModule::IsWaiting(bool looksBack) const {
    using enum BoardManagerStates;
    return _manager.State() == READY_SELF_PLAYER || (looksBack && _manager.State() == READY_OPPONENT_PLAYER);
}

bool BoardBoostModule::IsReady(bool looksBack) const {
    return IsWaiting(looksBack) && !_board.Tiles.IsBusy.Value();
}

static const char* UpsellTriggerOf(GameMode mode) {
    if (GameModeExtensions::IsDuel(mode)) return "duels";
    if (GameModeExtensions::ChangesBoards(mode)) return "gauntlet";
    return "pvp";
}

// Whether the player can pay for a use. A player who can't is offered gems, but never
// while a clock is running.
static bool CanPay(const LexaroBoostModel& boost) {
    auto game = Service<ILexaroGameService>()->Game();
    Service<ILexaroPurchaseService> purchases;
    if (!game->ShouldShowUpsell() || !NetworkHealthHelper::IsInternetReachable()) {
        return purchases->CanAfford(*boost.PurchaseItemModel);
    }
    const GameMode mode = game->GameMode();
    return purchases->CanAffordOrUpsell(
        *boost.PurchaseItemModel, NavigationToUpsell::ARENA_BOOSTS, UpsellTriggerOf(mode));
}

void BoardBoostModule::OnBoostPressed(const Ref<LexaroBoostModel>& boost) {
    using enum BoostStates;
    if (!boost || !boost->PurchaseItemModel) return;
    if (boost->BoostState == UNKNOWN || boost->BoostState == DISABLED) return;
    if (!IsReady(boost->LooksBack())) return;
    const bool needsPayment = boost->BoostState != FREE && boost->BoostState != IN_USE;
    if (needsPayment && !CanPay(*boost)) return Boosts().Refresh();
    _hold = _manager.Hold();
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
            if (self) self->AfterRecall(RECALL, boost, step);
        });
    };
    switch (boost->BoostType) {
        case SwapTileBoost:
        case SwapTilesV2Boost: return AfterRecall(SNAP, boost, &Self::OpenSwap);
        case SwapAllTilesBoost: return AfterRecall(SNAP, boost, &Self::SwapAll);
        case BlankTileBoost: return AfterRecall(SNAP, boost, &Self::OpenConverter);
        case WordRadarBoost:
        case WordHintBoost: return afterAdvert(&Self::Radar);
        case QuickWordBoost:
        case EducationQuickWordBoost: return afterAdvert(&Self::QuickWord);
        case WordSpyBoost:
        case EducationWordSpyBoost: return afterAdvert(&Self::Spy);
        case VadiRiveerBoost: return afterAdvert(&Self::Finder);
        case ScholarBoost: return afterAdvert(&Self::Scholar);
        case QuickWordV2Boost: return afterAdvert(&Self::Wheel);
        case SwapBoard: return afterAdvert(&Self::NextBoard);
        case EducationUndoBoost:
            return TryToWatchAd(boost, [self = Weak(this), boost] {
                if (self) self->Undo(boost);
            });
        default:
            Log::Error("This board has no such booster", {{"boost_type", boost->BoostType}});
            return Done();
    }
}

void BoardBoostModule::AfterRecall(TileAnimationType anim, const Ref<LexaroBoostModel>& boost, Step step) {
    _manager.OnRecallPressed(
        [self = Weak(this), boost, step] {
            if (!self) return;
            if (self->IsWaiting(boost->LooksBack())) (self.Get()->*step)(boost);
        },
        anim);
}

void BoardBoostModule::TryToWatchAd(const Ref<LexaroBoostModel>& boost, Action<> onSuccess, Action<> onFail) {
    // The player may have watched an advert earlier without using the booster afterwards.
    boost->Paid = nullptr;
    if (!boost->CanShowAd()) return onSuccess();
    auto placement = GameModeExtensions::BoosterPlacementId(_board.GameMode());
    Service<IAdsService>()->ShowRewardedVideo(Text(placement),
        [self = Weak(this), boost, paid = boost->PurchaseItemModel, onSuccess, onFail](bool isWatched) {
            if (!self || !self->_manager.BoardModel()) return;
            if (isWatched) {
                boost->Paid = paid;
                return onSuccess();
            }
            self->Done();
            if (onFail) onFail();
        });
}

void BoardBoostModule::Done() {
    _hold = {};
    _manager.SetBottomInfoPanel();
    Boosts().Refresh();
}

// ---- The boosters, one by one ----

void BoardBoostModule::OpenSwap(const Ref<LexaroBoostModel>& boost) {
    _hold = {};
    _manager.TileSwapModel()->SetBoost(boost);
    _manager.OnSwapPressed();
}

void BoardBoostModule::SwapAll(const Ref<LexaroBoostModel>& boost) {
    _manager.TileSwapModel()->SetBoost(boost);
    _board.Tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::EXCHANGE_ESCROW);
    _manager.CheckSwapTiles();
    _hold = {};
}

void BoardBoostModule::NextBoard(const Ref<LexaroBoostModel>& boost) {
    _board.Boosts.SwapBoardBoost(*boost);
    Done();
}

void BoardBoostModule::Undo(const Ref<LexaroBoostModel>& boost) {
    const bool isUndone = _board.OpenAssessment() && _board.Boosts.UndoBoost(*boost);
    Done();
    if (isUndone) _manager.EducationMoveAssessmentUndo();
}

void BoardBoostModule::Radar(const Ref<LexaroBoostModel>& boost) {
    _board.Boosts.RadarBoost(*boost);
    Done();
}

void BoardBoostModule::DisableRadarBoost() {
    auto radar = Boosts().GetBoostByType(BoostType::WordRadarBoost);
    if (!radar || radar->BoostState != BoostStates::IN_USE || !radar->ToggleStatus) return;
    _board.Boosts.HideRadar();
    radar->ToggleStatus = false;
    Boosts().Refresh();
}

void BoardBoostModule::QuickWord(const Ref<LexaroBoostModel>& boost) {
    _board.Boosts.QuickWordBoost(*boost);
    Done();
}

void BoardBoostModule::Spy(const Ref<LexaroBoostModel>& boost) {
    _wordSpyVm.Use(
        *_panels,
        [this, boost](WordSpyVM& view) {
            view.Bind(_wordSpy.Model);
            _wordSpy.UseWordSpy(*boost);
            Done();
        },
        [this] { Done(); });
}

void BoardBoostModule::Finder(const Ref<LexaroBoostModel>& boost) {
    _manager.OnVadiRiveerPressed(*boost);
    Done();
}

void BoardBoostModule::Scholar(const Ref<LexaroBoostModel>& boost) {
    if (!_board.Boosts.Use(*boost)) return Done();
    Boosts().Refresh();
    _manager.OnLexaroScholarPressed();
    _hold = {};
}

bool BoardBoostModule::LoadWheel() {
    _quickWordWheelVM.Use(
        *_panels, [this](QuickWordWheelVM& view) { view.Bind(PairOf(_quickWord->Model, _quickWord.Get())); });
    return bool(_quickWordWheelVM);
}

void BoardBoostModule::Wheel(const Ref<LexaroBoostModel>& boost) {
    _quickWord->Use(boost, LoadWheel(), [this] { Done(); });
}

void BoardBoostModule::Respin(const Ref<LexaroBoostModel>& boost) {
    _quickWord->Respin(boost, LoadWheel(), [this] { Done(); });
}

}
