// Records for costs and for granted rewards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

// Needed just as a Ref target, so a declaration will do. ReferenceType is a base class and must be
// fully defined.
struct GrantedRewardDto;

}

namespace Lexaro {

// An amount of one commodity, named by key. A price in several commodities needs several of these.
struct CommodityCost : Record {
    Text Key;
    int Amount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds nothing to ReferenceType except its own record type.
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
