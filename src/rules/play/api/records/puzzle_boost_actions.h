#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/records/boost_actions.h"

namespace Lexaro {

struct VariablePrice;

struct DailyPuzzleHintBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;
    Ref<VariablePrice> Price;
    bool IsFreebie = false;
    bool IsPriceOverridden = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownGilderAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownQuickWordAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ShowdownVortexAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RaradidHintBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RaradidRespinBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RaradidUpgradeBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveHintBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveUpgradeBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveVortexBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
