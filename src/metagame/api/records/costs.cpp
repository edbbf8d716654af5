#include "metagame/api/records/costs.h"

#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

const RecordType CommodityCost::record = RecordType::Of<CommodityCost>("CommodityCost", nullptr, {
    {1, "Key", &CommodityCost::Key},
    {2, "Amount", &CommodityCost::Amount},
});

const RecordType ScalingCost::record = RecordType::Of<ScalingCost>("ScalingCost", nullptr, {
    {1, "ScalingCheckpoint", &ScalingCost::ScalingCheckpoint},
    {2, "Cost", &ScalingCost::Cost},
});

const RecordType CommodityScalingCost::record = RecordType::Of<CommodityScalingCost>("CommodityScalingCost", nullptr, {
    {1, "Key", &CommodityScalingCost::Key},
    {2, "InitialCost", &CommodityScalingCost::InitialCost},
    {3, "CostVariations", &CommodityScalingCost::CostVariations},
});

const RecordType LexaroReferenceType::record = RecordType::Of<LexaroReferenceType>("LexaroReferenceType", &ReferenceType::record, {});

const RecordType RewardsGrantedDomainEvent::record = RecordType::Of<RewardsGrantedDomainEvent>("RewardsGrantedDomainEvent", nullptr, {
    {1, "GrantedRewards", &RewardsGrantedDomainEvent::GrantedRewards},
});

}
