/*
 * Shows the boosters as a row of buttons that share one message line and one tip. The bar copies
 * its list from the game's boosters and learns from board events whether it is the player's turn.
 * Each button turns its model into a shown state, adding the cases of a lost connection and a
 * missing advert, and passes presses on to the model. Buttons reach the bar through FindBar to
 * report the pointer and to clear or show texts. Messages and lasting tips go at the next touch.
 */
#include "match/hud/boosts/boost_bar.h"

#include "base/culture.h"
#include "education/api/onboarding_service.h"
#include "engine/next_touch.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/touch_manager.h"
#include "framework/binders/ui_raycast.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/board_key.h"
#include "match/hud/hints/hint_views.h"
#include "match/board/api/board_events.h"
#include "match/board/api/board_manager.h"
#include "match/core/api/game_service.h"
#include "match/core/connectivity_actions.h"
#include "match/core/game_boosts.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

using enum BoostStates;
using Why = BoostErrorMessageStates;

// A tip appears once the mouse or a finger has rested on a button for this long.
static constexpr double TipSeconds = 0.35, FingerTipSeconds = 0.5;
// The press animation of a button. Further presses are ignored until it ends.
static constexpr double PressSeconds = 0.25;

// ---- The bar ----

void BoostBarVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _boostModels, _isOnTurn, _isGameOver, _message, _guidedWords, _explained, _tip, _hasTip);
}

// Subscribes here and not in OnStarted, because the first turn may begin in the frame in
// which the board appears.
void BoostBarVM::OnCreated() {
    auto& boosts = Service<ILexaroGameService>()->Boosts();
    _connections += boosts.Models.AddListener(
        [this, &boosts](auto&) {
            // Boosters that look back at the last turn are left out of the bar.
            std::vector<Ref<LexaroBoostModel>> shownBoosts;
            for (auto boost : boosts.Models) {
                if (!boost->IsAboutLastTurn()) shownBoosts.push_back(boost);
            }
            // With the same boosters in the same order the list isn't touched, so the buttons
            // aren't rebuilt for nothing.
            if (std::ranges::equal(_boostModels, shownBoosts)) return;
            _boostModels.Clear();
            _boostModels.AddRange(shownBoosts);
        },
        true);
    _connections += boosts.OnUseRefused.Connect([this](Why reason) { ShowMessage(reason); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>(
        [this](const LexaroBoardStateEvent& change) {
            // The manager's present state wins; the one in the event serves only when there is no
            // manager.
            auto state = change.BoardManager ? change.BoardManager->State() : change.State;
            _isOnTurn.Set(state == BoardManagerStates::READY_SELF_PLAYER);
            // The marks on the board disappear at the end of the turn, and so does their explanation.
            if (!_isOnTurn && _explained != BoostType()) HideLine();
            _isGameOver.Set(state == BoardManagerStates::GAME_OVER);
        });
}

// Disabling the bar ends the routine that waits to remove the texts, so they are removed here. Otherwise the
// next match would begin with them.
void BoostBarVM::OnDisabled() {
    HideTip();
    _message.Set({});
    _explained.Set({});
}

void BoostBarVM::ShowLine(Why message, BoostType explained) {
    // The count of guided turns is needed only by the LOCKED message, so it is fetched just for
    // that.
    if (message == Why::LOCKED) _guidedWords.Set(Service<ILexaroOnboardingService>()->GuidedTurnCount());
    _message.Set(message);
    _explained.Set(explained);
    // Stops the routine of the previous line, which could otherwise clear the new one.
    _lineRoutine.Stop();
    _lineRoutine = Start(HideLineAtNextTouch());
}

Routine BoostBarVM::HideLineAtNextTouch() {
    co_await NextTouch();
    _message.Set({});
    _explained.Set({});
}

// Types that do much the same share a text. A type without one, such as EducationUndoBoost, gives
// null and so gets no tip.
static const char* TipKeyOf(BoostType type) {
    using enum BoostType;
    switch (type) {
        case EducationQuickWordBoost:
        case QuickWordBoost: return "BOOST_TIP_QUICK";
        case QuickWordV2Boost: return "BOOST_TIP_WORD";
        case SwapTileBoost:
        case SwapAllTilesBoost:
        case SwapTilesV2Boost: return "BOOST_TIP_SWAP";
        case BlankTileBoost: return "BOOST_TIP_BLANK";
        case WordRadarBoost: return "BOOST_TIP_RADAR";
        case EducationWordSpyBoost:
        case ScholarBoost:
        case WordHintBoost: return "BOOST_TIP_HINT";
        case WordSpyBoost: return "BOOST_TIP_SPY";
        case VadiRiveerBoost: return "BOOST_TIP_FINDER";
        case SwapBoard: return "BOOST_TIP_BOARD";
        default: return nullptr;
    }
}

// Removes the current tip first, even if the new booster has none. On success the text is ready
// but still hidden: the caller's routine decides when to set _hasTip.
bool BoostBarVM::PrepareTip(const LexaroBoostModel* boost) {
    _tipRoutine.Stop();
    _hasTip.Set(false);
    _lastingTip = {};
    const char* key = boost ? TipKeyOf(boost->BoostType) : nullptr;
    if (!key) return false;
    Text tip = LocalizableString{key}.Localize();
    if (boost->BoostState == IAC || boost->BoostState == OOC) {
        const int price = boost->PurchaseItemModel->FirstDebitQuantity();
        const int gems = Service<ILexaroProfileService>()->Self()->Gems;
        tip = Concat(tip, ' ', Format("BOOST_TIP_GEMS"_text.Localize(), price, gems));
    }
    const Text keyName = boost->ButtonNode ? BoardKey::NameOf(*boost->ButtonNode) : Text();
    // A booster that costs gems takes two key presses, because ShowPriceBeforeKey answers the
    // first with this tip. With a key named W, the tip ends in "(2 × W)"; in other states it ends
    // in "(W)".
    const char* presses = boost->BoostState == IAC ? "2 × " : "";
    if (!keyName.Empty()) tip = Concat(tip, " (", presses, keyName, ')');
    _tip.Set(tip);
    return true;
}

void BoostBarVM::ShowTip(const LexaroBoostModel* boost) {
    if (PrepareTip(boost)) _tipRoutine = Start(ShowTipWhileHovered(boost->ButtonNode));
}

// Returns false if this booster's tip is already up or it has no text. That lets a second key
// press go through to the booster.
bool BoostBarVM::ShowTipByKey(const LexaroBoostModel& boost) {
    if (_lastingTip == boost.BoostType || !PrepareTip(&boost)) return false;
    _tipRoutine = Start(ShowTipUntilNextTouch(boost.BoostType));
    return true;
}

void BoostBarVM::AwaitRestingFinger(const LexaroBoostModel& boost) {
    if (_lastingTip == boost.BoostType || !PrepareTip(&boost)) return;
    _tipRoutine = Start(ShowTipToRestingFinger(boost.ButtonNode, boost.BoostType));
}

void BoostBarVM::OnPointerLeft() {
    // A tip opened by key or by a resting finger has its type in _lastingTip and outlives the
    // pointer's leaving. It goes at the next touch.
    if (_lastingTip == BoostType()) HideTip();
}

Routine BoostBarVM::ShowTipWhileHovered(Weak<Node> button) {
    co_await Seconds(TipSeconds);
    _hasTip.Set(true);
    // OnPointerExit is only called when the pointer moves, but a page may also open over the button.
    co_await Until([button] { return !button || !IsUnderMouse(*button); });
    _hasTip.Set(false);
}

Routine BoostBarVM::ShowTipToRestingFinger(Weak<Node> button, BoostType type) {
    co_await Seconds(FingerTipSeconds);
    // The button may have gone during the wait, and the finger may have been lifted. Either way no
    // tip is shown.
    auto* touch = button ? button->Get<TouchManager>() : nullptr;
    // The finger may have come from elsewhere, for example with a tile.
    if (!touch || !touch->IsTouching()) co_return;
    // The touch has now been spent on the tip and should not count as a press as well.
    touch->InvalidateTouch();
    co_await ShowTipUntilNextTouch(type);
}

Routine BoostBarVM::ShowTipUntilNextTouch(BoostType type) {
    // Marks the tip as lasting, for OnPointerLeft and for the checks against showing the same tip
    // twice.
    _lastingTip = type;
    _hasTip.Set(true);
    co_await NextTouch();
    HideTip();
}

// ---- A button ----

void LexaroBoostVM::Describe(PartFields& f) {
    PART_FIELDS(f, LexaroBoostVM, _source, _bar);
}

void LexaroBoostVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _boostType, _boostState, _errorMessageStates, _iacCost, _iacSprite, _isAvailable,
        _isSwitchedOn, _isPutAway, _disableInput, _loadingPrices, _buttonPress, _onFirstTimeUse,
        _onTriggerTweakProactiveHint);
    ViewModel::Fields(binder);
}

void LexaroBoostVM::OnStarted() {
    _source.Bind<Ref<LexaroBoostModel>>([this](const Ref<LexaroBoostModel>& boost) { Bind(boost); });
}

void LexaroBoostVM::OnModelBind() {
    ViewModel::OnModelBind();
    node->name = Concat("Boost_", EnumName(Model()->BoostType));
    // The bar needs this node to name the button's key in a tip and to see whether the mouse is
    // still over it.
    Model()->ButtonNode = node;
    _boostType.Set(Model()->BoostType);
    _buttonPress.Set({this, &LexaroBoostVM::OnButtonPress});
    _connections += Model()->OnFirstTimeUse.Connect([this] {
        _onFirstTimeUse.Raise();
        if (auto* bar = FindBar()) bar->ExplainMarks(_boostType);
    });
    _connections += Model()->OnProactiveHint.Connect([this] { _onTriggerTweakProactiveHint.Raise(); });
    // A loaded advert turns IAA_LOADING back into IAA. The model itself doesn't change then, so
    // the update is called by hand.
    _connections += DomainEvents::RegisterDomainEventHandler<RewardedVideoLoadedAdEvent>(
        [this](auto&) { OnModelUpdate(); });
    // Online is assumed until the watch reports otherwise. It is set before Start, so a report
    // made during Start isn't overwritten.
    _isOnline = true;
    _connectionWatch = std::make_shared<ConnectivityActionsController>(
        [this] { SetOnline(true); }, [this] { SetOnline(false); });
    _connectionWatch->Start();
}

void LexaroBoostVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    // These callbacks lead to OnModelUpdate, which dereferences the model, so they must end
    // together with the binding.
    _connections.Clear();
    _connectionWatch = nullptr;
}

void LexaroBoostVM::OnPointerEnter(PointerEvent& event) {
    auto* bar = FindBar();
    if (!bar || !Model()) return;
    if (event.pointer == Input::Mouse) {
        bar->ShowTip(Model().Get());
    } else {
        bar->AwaitRestingFinger(*Model());
    }
}

void LexaroBoostVM::OnPointerExit(PointerEvent&) {
    if (auto* bar = FindBar()) bar->OnPointerLeft();
}

// Returns true if the key press was answered with the price, so the booster should not be used
// yet. It reads the shown state: an offline booster is no longer IAC and gets no price tip.
bool LexaroBoostVM::ShowPriceBeforeKey() {
    const bool costsGems = _boostState == IAC && !_disableInput;
    auto* bar = FindBar();
    return costsGems && bar && bar->ShowTipByKey(*Model());
}

// Prefers the bar set in the parts and otherwise searches the parents. The result can be null, so
// callers check it.
BoostBarVM* LexaroBoostVM::FindBar() const {
    return _bar ? _bar.Get() : node->GetInParents<BoostBarVM>();
}

void LexaroBoostVM::SetOnline(bool isOnline) {
    _isOnline = isOnline;
    OnModelUpdate();
}

void LexaroBoostVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& boost = *Model();
    auto error = boost.BoostErrorMessageStates;
    // A booster already paid for stays usable without a connection. One that is used up, or whose
    // word is on the board, keeps its own message instead of the offline one.
    const bool isPaidFor =
        boost.BoostState == IN_USE || error == Why::ALREADY_USED || error == Why::WORD_ON_BOARD;
    const bool isOffline = !_isOnline && !isPaidFor;
    _disableInput.Set(boost.IsDisabled || isOffline);
    const bool lacksAdvert = boost.BoostState == IAA && !Service<IAdsService>()->IsRewardedVideoLoaded();
    auto shownState = boost.BoostState;
    auto shownError = error;
    // Being offline outranks a missing advert. A booster in state IAA shows OFFLINE without a
    // connection, IAA_LOADING when online with no advert loaded, and IAA once there is one.
    if (isOffline) {
        shownState = OFFLINE;
        shownError = Why::OFFLINE;
    } else if (lacksAdvert) {
        shownState = IAA_LOADING;
        shownError = Why::NOT_AVAILABLE;
    }
    // Must be set before the three values below, which are derived from the shown state and not
    // from the model's.
    _boostState.Set(shownState);
    _isAvailable.Set(
        _boostState == FREE || _boostState == IAC || _boostState == IAA || _boostState == IN_USE);
    _isSwitchedOn.Set(_boostState == IN_USE && boost.ToggleStatus);
    // In use with the toggle off means put away, unless the booster is used up.
    _isPutAway.Set(_boostState == IN_USE && !boost.ToggleStatus && error != Why::ALREADY_USED);
    _errorMessageStates.Set(shownError);
    _loadingPrices.Set(!boost.PurchaseItemModel);
    // Only a price in a currency has an icon to look up; otherwise the previous sprite is left in
    // place.
    if (auto listing = boost.PurchaseItemModel; listing && listing->IsCurrencyPurchase()) {
        _iacSprite.Set(Service<ICommodityIconService>()->GetCostSprite(listing->FirstDebit().CommodityKey));
    }
    _iacCost.Set(
        boost.PurchaseItemModel ? Format("{0:N0}", boost.PurchaseItemModel->FirstDebitQuantity()) : "");
    if (auto* hints = node->Get<HintsBinder>()) hints->_trigger = boost.HintTrigger();
}

void LexaroBoostVM::OnButtonPress() {
    // After a press at 10.0 s, one at 10.2 s is ignored and one at 10.25 s counts. Ignored presses
    // don't move _lastPressTime, so rapid tapping can't extend the pause.
    if (Frame::Now() < _lastPressTime + PressSeconds) return;
    _lastPressTime = Frame::Now();
    if (auto* bar = FindBar()) {
        bar->HideTip();
        bar->HideLine();  // this press may remove the marks on the board that are being explained
    }
    // Remembered now, because the press can change the shown state before the call returns.
    const bool wasAvailable = _isAvailable;
    Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
    // OOC isn't available but is passed on all the same, so that the payment check can offer gems.
    // A DISABLED booster leads to the onboarding service instead.
    if (!_disableInput && (_isAvailable || _boostState == OOC)) {
        Model()->OnButtonPress();
    } else if (!_disableInput && _boostState == DISABLED) {
        Service<ILexaroOnboardingService>()->TryShowBoostersFtue();
    }
    // Handling the press may have unbound this button.
    if (!Model()) return;
    // A button that was available has done its work. If it is OOC now, the gems were spent
    // elsewhere meanwhile.
    if (_boostState != OOC && wasAvailable) return;
    auto* bar = FindBar();
    // The old line was cleared at the start of the press, so a message found here came from the
    // press itself and is kept.
    if (bar && !_isAvailable && !bar->HasMessage()) bar->ShowMessage(_errorMessageStates);
}

}
