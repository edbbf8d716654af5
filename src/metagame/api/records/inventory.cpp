#include "metagame/api/records/inventory.h"

#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

const RecordType LexaroInventoryResponse::record = RecordType::Of<LexaroInventoryResponse>("LexaroInventoryResponse", nullptr, {
    {1, "OwnedItems", &LexaroInventoryResponse::OwnedItems},
    {2, "UserMetagameObjects", &LexaroInventoryResponse::UserMetagameObjects},
});

const RecordType MetagameInventoryRequest::record = RecordType::Of<MetagameInventoryRequest>("MetagameInventoryRequest", nullptr, {
    {1, "Keys", &MetagameInventoryRequest::Keys},
});

const RecordType UserMetagameObjectsResponse::record = RecordType::Of<UserMetagameObjectsResponse>("UserMetagameObjectsResponse", nullptr, {
    {1, "UserMetagameObjects", &UserMetagameObjectsResponse::UserMetagameObjects},
});

const RecordType StorefrontEligibilityMapping::record = RecordType::Of<StorefrontEligibilityMapping>("StorefrontEligibilityMapping", nullptr, {
    {1, "Mapping", &StorefrontEligibilityMapping::Mapping},
    {2, "Rules", &StorefrontEligibilityMapping::Rules},
});

const RecordType StorefrontMappingEligibilityManifest::record = RecordType::Of<StorefrontMappingEligibilityManifest>("StorefrontMappingEligibilityManifest", nullptr, {
    {1, "EligibilityManifest", &StorefrontMappingEligibilityManifest::EligibilityManifest},
});

const RecordType AdRewardsResponseDto::record = RecordType::Of<AdRewardsResponseDto>("AdRewardsResponseDto", nullptr, {
    {1, "RequestId", &AdRewardsResponseDto::RequestId},
    {2, "ReferenceId", &AdRewardsResponseDto::ReferenceId},
});

}
