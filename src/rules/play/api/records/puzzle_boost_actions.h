// Actions with which players use boosts in word puzzles.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/records/boost_actions.h"

namespace Lexaro {

struct VariablePrice;

// The numbers are fixed one by one, so a new result should get a new number and not shift the
// present ones.
enum class DailyPuzzleHintResult : int32_t {
    SUCCESS = 0,
    NO_SUITABLE_WORD_FOUND = 1,
    ALL_SIZES_HINTED = 2,
    // The client reports these two by itself, before the hint is used.
    NO_INTERNET_CONNECTION = 3,
    CANNOT_AFFORD = 4,
    // The starting value of DailyPuzzleHintBoostAction::Result. It has to be set explicitly, since
    // an enum that is merely zeroed would read as SUCCESS.
    UNDEFINED = 5,
};

// IsFreebie is separate from the test in BoostCostLogic, which takes a use as free when
// BoostListing is empty and doesn't look at this flag.
struct DailyPuzzleHintBoostAction : BoostUsageAction {
    Ref<VariablePrice> Price;
    bool IsFreebie = false;
    bool IsPriceOverridden = false;
    DailyPuzzleHintResult Result = DailyPuzzleHintResult::UNDEFINED;  // neither stored nor sent

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The constructor fills in the listing, so BoostCostLogic looks up a price for this boost and
// doesn't treat it as a free one.
struct ShowdownGilderAction : BoostUsageAction {
    ShowdownGilderAction() {
        BoostListing = "Showdown_GilderBoost";
        // Has to stay equal to StoreFrontContexts::GameBoostsShowdown, or the price would be
        // looked up in another part of the store.
        BoostStorefrontContext = "GameBoosts_RARADID_SHOWDOWN";
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Differs from the other two showdown actions in its listing, while the part of the store is the
// same.
struct ShowdownQuickWordAction : BoostUsageAction {
    ShowdownQuickWordAction() {
        BoostListing = "Showdown_QuickwordBoost";
        BoostStorefrontContext = "GameBoosts_RARADID_SHOWDOWN";
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownVortexAction : BoostUsageAction {
    ShowdownVortexAction() {
        BoostListing = "Showdown_VortexBoost";
        BoostStorefrontContext = "GameBoosts_RARADID_SHOWDOWN";
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Sets neither listing nor context, so whoever creates the action has to. In BoostCostLogic an
// empty listing means a free use, and an empty context stands for ModernGameBoosts.
struct RaradidHintBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RaradidRespinBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RaradidUpgradeBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveHintBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveUpgradeBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveVortexBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
