/*
 * Decides for one booster whether it can be used, at what price and with which message, and makes
 * the action that uses it. The table of kinds holds what differs between boosters, and the methods
 * ask it for traits instead of listing types. Hydrate picks a base state from the situation and
 * then lets a row of checks override it, and CreateAction later relies on the IsFree that this
 * left behind.
 */
#include "match/core/boost_model.h"

#include "match/api/triggers.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/boost_costs.h"

namespace Lexaro {

namespace {

using Type = BoostType;
using Why = BoostErrorMessageStates;

// Values are bits to be combined. Switches and Lays include NeedsMove, so they are 6 and 10, and a
// booster with either of them also needs a possible move.
enum Trait {
    Swaps = 1,
    NeedsMove = 2,
    Switches = 4 | NeedsMove,  // what it shows can be hidden again
    Lays = 8 | NeedsMove,      // lays a word
};

struct BoostKind {
    Type type;
    int order;  // of its button
    int traits;
    Ref<BoostUsageAction> (*createAction)();

    // All bits of the trait must be there. QuickWordV2Boost has only NeedsMove: 2 & 10 is 2, which
    // isn't 0 but isn't Lays either.
    bool Has(Trait trait) const { return (traits & trait) == trait; }
};

// Gives all makers the same return type, so that their addresses fit into one column of the table.
template <class A>
Ref<BoostUsageAction> New() {
    return Make<A>();
}

// Each line: booster, place of its button in the bar, traits, what makes its action.
constexpr BoostKind BoostKinds[] = {
    {Type::SwapTileBoost, 2, Swaps, New<SwapTilesBoostAction>},
    {Type::SwapTilesV2Boost, 2, Swaps, New<SwapTilesV2BoostAction>},
    {Type::SwapAllTilesBoost, 1, Swaps, New<SwapTilesBoostAction>},
    {Type::WordRadarBoost, 4, Switches, New<WordRadarAction>},
    {Type::WordHintBoost, 3, Switches, New<WordHintAction>},
    {Type::QuickWordBoost, 0, Lays, New<QuickWordAction>},
    {Type::ScholarBoost, 5, 0, New<ScholarBoostAction>},
    {Type::VadiRiveerBoost, 0, Switches | Lays, New<VadiRiveerRadarAction>},
    {Type::BlankTileBoost, 3, 0, New<BlankTileBoostAction>},
    {Type::WordSpyBoost, 4, Switches, New<WordSpyAction>},
    {Type::SwapBoard, 6, 0, New<SwapBoardAction>},
    {Type::QuickWordV2Boost, 0, NeedsMove, New<QuickWordV2Action>},
    {Type::EducationQuickWordBoost, 0, Lays, New<EducationQuickWordBoostAction>},
    {Type::EducationWordSpyBoost, 4, Switches, New<EducationWordSpyBoostAction>},
    {Type::EducationUndoBoost, 0, 0, New<EducationUndoBoostAction>},
};

// A type that isn't in the table gets no traits and no maker. The constructor and CreateAction
// recognize it by that null maker.
BoostKind KindOf(Type type) {
    auto* found = std::ranges::find(BoostKinds, type, &BoostKind::type);
    return found == std::end(BoostKinds) ? BoostKind{type, 0, 0, nullptr} : *found;
}

}

LexaroBoostModel::LexaroBoostModel(::Lexaro::LexaroRulesType rules, Type type)
    : BoostType(type),
      LexaroRulesType(rules),
      CommodityKey(KindOf(type).createAction ? BoostCommodityMapping::GetListedKey(type) : Text("")) {}

bool LexaroBoostModel::LaysWord() const {
    return KindOf(BoostType).Has(Lays);
}

Text LexaroBoostModel::HintTrigger() const {
    using enum BoostStates;
    using namespace Triggers;
    // Gives a trigger only while the booster has one of the three prices. In any other state, such
    // as in use or disabled, the result is null.
    auto triggerForPrice = [this](const Trigger& free, const Trigger& video, const Trigger& gems) -> Text {
        switch (BoostState) {
            case FREE: return free;
            case IAA: return video;
            case IAC: return gems;
            default: return nullptr;
        }
    };
    switch (BoostType) {
        case Type::SwapTileBoost:
        case Type::SwapTilesV2Boost:
            return triggerForPrice(HintTileSwapFree, HintTileSwapVideo, HintTileSwapGems);
        case Type::QuickWordBoost:
        case Type::QuickWordV2Boost:
            return triggerForPrice(HintQuickWordFree, HintQuickWordVideo, HintQuickWordGems);
        case Type::WordRadarBoost:
            return triggerForPrice(HintWordRadarFree, HintWordRadarVideo, HintWordRadarGems);
        case Type::VadiRiveerBoost: return HintVadiRiveer;
        case Type::BlankTileBoost: return HintBlankTile;
        case Type::EducationQuickWordBoost: return HintCoachsQuickWord;
        case Type::EducationWordSpyBoost: return HintCoachsWordSpy;
        default: return nullptr;
    }
}

// Doesn't raise a change. Hydrate may pass through several states, and listeners should hear only
// of the last.
void LexaroBoostModel::SetState(BoostStates state, Why error) {
    BoostState = state;
    BoostErrorMessageStates = error;
}

// If several things speak against using the booster, the player is told the last one.
void LexaroBoostModel::Hydrate(const BoostSituation& situation) {
    using enum BoostStates;
    const BoostKind kind = KindOf(BoostType);
    QuickWordOnBoard = situation.QuickWordOnBoard;
    // This has to come first, since the checks below read the state it sets. With too few tiles to
    // swap during onboarding, the message goes from NOT_ENOUGH_TILES to LOCKED.
    ApplyBaseState(situation);
    if (!situation.CanSwap && kind.Has(Swaps)) SetState(DISABLED, Why::NOT_ENOUGH_TILES);
    if (!situation.IsPrepared) SetState(DISABLED, Why::NOT_AVAILABLE);
    if (situation.PossibleMoves == 0 && kind.Has(NeedsMove)) SetState(DISABLED, Why::NO_VALID_MOVES);
    // Applies only if the state is still IN_USE, so a booster disabled above keeps the reason
    // given there.
    if (QuickWordOnBoard && kind.Has(Lays) && BoostState == IN_USE) SetState(DISABLED, Why::WORD_ON_BOARD);
    // Lack of currency doesn't matter for a booster already in use, and mustn't hide the reason
    // why another is disabled.
    if (situation.CantAfford && BoostState != IN_USE && BoostState != DISABLED) {
        ToggleStatus = false;
        SetState(LexaroRulesTypeExtensions::WithOocEnabled(LexaroRulesType) ? OOC : OOC_DISABLED,
            Why::NO_CURRENCY);
    }
    if (BoostType == Type::BlankTileBoost && situation.HasMaxBlanks) SetState(DISABLED, Why::MAX_ON_RACK);
    // The letter that the blank replaces goes into the bag. If that is empty, the player would draw it again.
    if (BoostType == Type::BlankTileBoost && situation.IsBagEmpty) SetState(DISABLED, Why::NOT_ENOUGH_TILES);
    // Holds for free uses as well: without a purchase item the booster is disabled.
    if (!PurchaseItemModel) SetState(DISABLED, Why::OFFLINE);
    if (situation.IsOnboardingFtue) SetState(DISABLED, Why::LOCKED);
    RaiseChange();
}

void LexaroBoostModel::ApplyBaseState(const BoostSituation& situation) {
    using enum BoostStates;
    const bool isFinder = BoostType == Type::VadiRiveerBoost;  // its two messages are the other way round
    IsFree = false;
    // Being in use goes before freebies, so a booster that is switched on can still be switched
    // off when free uses are left.
    if (situation.BoostsThisTurn > 0 && situation.Toggleable) {
        auto error = Why::ALREADY_USED;
        if (KindOf(BoostType).Has(Switches)) {
            // With ToggleStatus true, the message is WORD_RADAR_ON for most switches and
            // WORD_RADAR_OFF for the finder.
            error = ToggleStatus != isFinder ? Why::WORD_RADAR_ON : Why::WORD_RADAR_OFF;
        }
        SetState(IN_USE, error);
    } else if (situation.FreebiesLeft > 0) {
        SetState(FREE, Why::UNKNOWN);
        IsFree = true;
        ToggleStatus = false;
    } else if (situation.BoostsThisTurn < situation.MaxUsesPerTurn) {
        // BoostState is still the one from the last call here, so this must stay before SetState.
        // The finder keeps its toggle unless it was disabled.
        if (!isFinder || BoostState == DISABLED) ToggleStatus = false;
        SetState(IsVideoAd() ? IAA : IAC, Why::UNKNOWN);
    } else {
        SetState(situation.Toggleable ? IN_USE : DISABLED, Why::ALREADY_USED);
    }
}

void LexaroBoostModel::SetPurchaseItemModel(Ref<::Lexaro::PurchaseItemModel> item) {
    PurchaseItemModel = std::move(item);
    // The item may come after the state was set, so a paid state is turned into the video one
    // here, without waiting for the next Hydrate.
    if (BoostState == BoostStates::IAC && IsVideoAd()) BoostState = BoostStates::IAA;
}

void LexaroBoostModel::SetDisabled(bool disabled) {
    // Kept apart from BoostState, so Hydrate doesn't undo it.
    IsDisabled = disabled;
    RaiseChange();
}

// A press isn't a use yet: the match may turn it down, or the player may close the booster's panel again.
void LexaroBoostModel::OnButtonPress() {
    RefreshIsFirstTimeUsedThisTurn();
    if (_onButtonPress) _onButtonPress();
}

Ref<BoostUsageAction> LexaroBoostModel::CreateAction() {
    auto createAction = KindOf(BoostType).createAction;
    if (!createAction) return nullptr;
    auto action = createAction();
    // SwapTileBoost makes the same class of action, and this flag is what tells the two apart.
    if (BoostType == Type::SwapAllTilesBoost) action.As<SwapTilesBoostAction>()->IsFullRackSwap = true;
    // A watched advert pays for one action. Taking it out here means that the next action falls
    // back to PurchaseItemModel.
    const auto watchedAdvert = std::exchange(WatchedAdvert, nullptr);
    // A free use carries no listing, even if an item is known.
    if (const auto& item = watchedAdvert ? watchedAdvert : PurchaseItemModel; item && !IsFree) {
        action->BoostListing = item->Name;
        action->BoostStorefrontContext = item->StorefrontContext;
    }
    OnFirstTimeUse.Raise();
    return action;
}

int LexaroBoostModel::CompareTo(const LexaroBoostModel& other) const {
    // Several boosters share a place in the bar, such as WordHintBoost and BlankTileBoost with 3.
    // The type's own number then decides, so different types never compare as equal.
    int byOrder = KindOf(BoostType).order - KindOf(other.BoostType).order;
    return byOrder ? byOrder : int(BoostType) - int(other.BoostType);
}

std::string LexaroBoostModel::ToString() const {
    return Concat("Boost ", EnumName(BoostType), " Availability ", EnumName(BoostState));
}

}
