#include "metagame/api/records/costs.h"

#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

const RecordType CommodityCost::record = RecordType::Of<CommodityCost>("CommodityCost", nullptr, {
    {1, "Key", &CommodityCost::Key},
    {2, "Amount", &CommodityCost::Amount},
});

const RecordType LexaroReferenceType::record = RecordType::Of<LexaroReferenceType>("LexaroReferenceType", &ReferenceType::record, {});

const RecordType RewardsGrantedDomainEvent::record = RecordType::Of<RewardsGrantedDomainEvent>("RewardsGrantedDomainEvent", nullptr, {
    {1, "GrantedRewards", &RewardsGrantedDomainEvent::GrantedRewards},
});

}
