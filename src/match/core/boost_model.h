// One booster of a match: what it costs, whether it can be used now, and whether it is switched on.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/model_base.h"
#include "match/core/api/rules_types.h"
#include "metagame/api/purchase_service.h"
#include "rules/play/api/enums/boosts.h"

namespace Engine {
class Node;
}

namespace Lexaro {

struct BoostUsageAction;

enum class BoostStates : int32_t {
    UNKNOWN = 0,
    FREE = 1,
    IAC = 2,  // costs currency
    IN_USE = 3,
    DISABLED = 4,
    OOC = 5,  // the player lacks the currency, but may be offered more
    OOC_DISABLED = 6,  // the player lacks the currency
    IAA = 8,  // costs watching an advert
    IAA_LOADING = 9,
    OFFLINE = 10,
};
ENUM_NAMES(BoostStates, UNKNOWN, FREE, IAC, IN_USE, DISABLED, OOC, OOC_DISABLED, IAA, IAA_LOADING, OFFLINE)

enum class BoostErrorMessageStates : int32_t {
    UNKNOWN = 0,  // no message
    NO_CURRENCY = 1,
    NO_VALID_MOVES = 2,
    NOT_ENOUGH_TILES = 3,
    ALREADY_USED = 4,
    WORD_RADAR_ON = 5,
    WORD_RADAR_OFF = 6,
    WORD_ON_BOARD = 7,
    OFFLINE = 8,
    NOT_AVAILABLE = 9,
    MAX_ON_RACK = 10,
    LOCKED = 11,
    NOTHING_BETTER = 12,  // than the word that the player has laid
};
ENUM_NAMES(BoostErrorMessageStates, UNKNOWN, NO_CURRENCY, NO_VALID_MOVES, NOT_ENOUGH_TILES, ALREADY_USED,
    WORD_RADAR_ON, WORD_RADAR_OFF, WORD_ON_BOARD, OFFLINE, NOT_AVAILABLE, MAX_ON_RACK, LOCKED, NOTHING_BETTER)

// The state of the match, as far as one booster depends on it.
struct BoostSituation {
    bool Toggleable = false;  // what the booster shows can be hidden and shown again
    int MaxUsesPerTurn = 0;
    int BoostsThisTurn = 0;
    int FreebiesLeft = 0;
    bool CanSwap = true;
    bool IsBagEmpty = false;
    bool CantAfford = false;
    int PossibleMoves = -1;  // -1: not counted yet
    bool QuickWordOnBoard = false;
    bool IsPrepared = true;  // the server has sent the data for its use
    bool HasMaxBlanks = false;
    bool IsOnboardingFtue = false;
};

class LexaroBoostModel : public ModelBase {
public:
    LexaroBoostModel(::Lexaro::LexaroRulesType rules, ::Lexaro::BoostType type);

    const ::Lexaro::BoostType BoostType;
    const ::Lexaro::LexaroRulesType LexaroRulesType;
    const Text CommodityKey;

    BoostStates BoostState{};
    ::Lexaro::BoostErrorMessageStates BoostErrorMessageStates{};
    // What one use costs. Null until the store has answered.
    Ref<::Lexaro::PurchaseItemModel> PurchaseItemModel;
    // The advert that the player has watched for the next use. PurchaseItemModel may change before that use.
    Ref<::Lexaro::PurchaseItemModel> WatchedAdvert;
    bool IsFree = false;  // the next use costs nothing
    bool ToggleStatus = false;  // in use, and what it shows isn't hidden
    bool FirstTimeUsedInThisTurn = false;  // it wasn't in use yet when last pressed
    bool QuickWordOnBoard = false;  // the word that it has laid is still there
    bool IsDisabled = false;  // by the match, whatever BoostState says
    Weak<Node> ButtonNode;  // its button
    Signal<> OnFirstTimeUse;  // raised by CreateAction()
    Signal<> OnProactiveHint;  // the button should catch the player's eye

    void Hydrate(const BoostSituation& situation);
    void SetPurchaseItemModel(Ref<::Lexaro::PurchaseItemModel> item);
    void SetDisabled(bool disabled);

    void RegisterCallback(Function<void()> onButtonPress) { _onButtonPress = std::move(onButtonPress); }
    void OnButtonPress();
    void RefreshIsFirstTimeUsedThisTurn() { FirstTimeUsedInThisTurn = BoostState != BoostStates::IN_USE; }
    // The action for one use, with what pays for it. This uses up the watched advert. Null for boosters that
    // only other games have.
    Ref<BoostUsageAction> CreateAction();

    bool IsVideoAd() const { return IsPaidBy(PurchaseType::IAA); }
    bool IsSoftCurrency() const { return IsPaidBy(PurchaseType::IAC); }
    bool IsHardCurrency() const { return IsPaidBy(PurchaseType::IAP); }
    bool CanShowAd() const {
        return IsVideoAd() &&
            (FirstTimeUsedInThisTurn || BoostType == ::Lexaro::BoostType::EducationUndoBoost);
    }
    bool LaysWord() const;
    // The trigger of the hint that offers the booster for its present price, or null.
    Text HintTrigger() const;
    // Whether the booster is about a turn that is over. It has a button outside the bar, and can also be used
    // during the opponent's turn.
    bool IsAboutLastTurn() const {
        return BoostType == ::Lexaro::BoostType::ScholarBoost ||
            BoostType == ::Lexaro::BoostType::EducationUndoBoost;
    }

    bool Equals(const LexaroBoostModel& other) const { return BoostType == other.BoostType; }
    int CompareTo(const LexaroBoostModel& other) const;
    std::string ToString() const;

private:
    bool IsPaidBy(PurchaseType type) const {
        return !IsFree && PurchaseItemModel && PurchaseItemModel->PurchaseType == type;
    }
    void ApplyBaseState(const BoostSituation& situation);
    void SetState(BoostStates state, ::Lexaro::BoostErrorMessageStates error);

    Function<void()> _onButtonPress;
};

}
