#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

struct GrantedRewardDto;

}

namespace Lexaro {

struct CommodityCost : Record {
    Text Key;
    int Amount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScalingCost : Record {
    int ScalingCheckpoint = 0;
    int Cost = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityScalingCost : Record {
    Text Key;
    int InitialCost = 0;
    std::vector<Ref<ScalingCost>> CostVariations;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroReferenceType : ReferenceType {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardsGrantedDomainEvent : Record {
    std::vector<Ref<GrantedRewardDto>> GrantedRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
