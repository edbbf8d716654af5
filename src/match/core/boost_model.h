// One booster of a match: what it costs, whether it can be used now and why not, and whether it is switched on.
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
    IAC = 2,  // for currency
    IN_USE = 3,
    DISABLED = 4,
    OOC = 5,  // the player is out of currency, and may be offered more
    OOC_DISABLED = 6,
    IAA = 8,  // for an advert
    IAA_LOADING = 9,
    OFFLINE = 10,
};
ENUM_NAMES(BoostStates, UNKNOWN, FREE, IAC, IN_USE, DISABLED, OOC, OOC_DISABLED, IAA, IAA_LOADING, OFFLINE)

enum class BoostErrorMessageStates : int32_t {
    UNKNOWN = 0,  // nothing to be said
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
};
ENUM_NAMES(BoostErrorMessageStates, UNKNOWN, NO_CURRENCY, NO_VALID_MOVES, NOT_ENOUGH_TILES, ALREADY_USED,
    WORD_RADAR_ON, WORD_RADAR_OFF, WORD_ON_BOARD, OFFLINE, NOT_AVAILABLE, MAX_ON_RACK, LOCKED)

// How the game stands for one booster.
struct BoostSituation {
    bool Toggleable = false;  // what it did in this turn can be hidden and shown again
    int MaxUsesPerTurn = 0;
    int BoostsThisTurn = 0;
    int FreebiesLeft = 0;
    bool CanSwap = true;
    bool IsBagEmpty = false;
    bool CantAfford = false;
    int PossibleMoves = -1;  // not known yet
    bool QuickWordOnBoard = false;
    bool IsPrepared = true;  // the server has said what it needs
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
    // what pays for one use; null until the store has answered
    Ref<::Lexaro::PurchaseItemModel> PurchaseItemModel;
    // by a video, for the use that follows: another price may hold by then
    Ref<::Lexaro::PurchaseItemModel> Paid;
    bool IsFree = false;  // the next use
    bool ToggleStatus = false;
    bool FirstTimeUsedInThisTurn = false;  // the last press found it not in use yet
    bool QuickWordOnBoard = false;  // the word that it laid lies there still
    bool IsDisabled = false;  // from outside, whatever its state
    Weak<Node> vmReference;  // its button
    Signal<> OnFirstTimeUse;
    Signal<> OnProactiveHint;  // its button is to catch the eye

    void Hydrate(const BoostSituation& now);
    void SetPurchaseItemModel(Ref<::Lexaro::PurchaseItemModel> item);
    void SetDisabled(bool disabled);

    void RegisterCallback(Function<void()> onButtonPress) { _onButtonPress = std::move(onButtonPress); }
    void OnButtonPress();
    void RefreshIsFirstTimeUsedThisTurn() { FirstTimeUsedInThisTurn = BoostState != BoostStates::IN_USE; }
    // of one use, with what pays for it; null for a booster of another game
    Ref<BoostUsageAction> CreateAction();

    bool IsVideoAd() const { return IsPaidBy(PurchaseType::IAA); }
    bool IsSoftCurrency() const { return IsPaidBy(PurchaseType::IAC); }
    bool IsHardCurrency() const { return IsPaidBy(PurchaseType::IAP); }
    bool CanShowAd() const {
        return IsVideoAd() &&
            (FirstTimeUsedInThisTurn || BoostType == ::Lexaro::BoostType::EducationUndoBoost);
    }
    bool LaysWord() const;
    Text HintTrigger() const;  // of the hint that offers it as it can be had now; or none
    // At a turn that is over: it has a button of its own, and needs not be used on the player's turn.
    bool LooksBack() const {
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
    void TakeBaseState(const BoostSituation& now);
    void Set(BoostStates state, ::Lexaro::BoostErrorMessageStates error);

    Function<void()> _onButtonPress;
};

}
