#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/records/boost_actions.h"

namespace Lexaro {

struct VariablePrice;

struct DailyPuzzleHintBoostAction : BoostUsageAction {
    Ref<VariablePrice> Price;
    bool IsFreebie = false;
    bool IsPriceOverridden = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownGilderAction : BoostUsageAction {
    ShowdownGilderAction() {
        BoostListing = "Showdown_GilderBoost";
        BoostStorefrontContext = "GameBoosts_RARADID_SHOWDOWN";
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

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
