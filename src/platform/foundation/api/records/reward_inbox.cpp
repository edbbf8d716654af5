#include "platform/foundation/api/records/reward_inbox.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType RewardInboxItemTypeV2::record = RecordType::Of<RewardInboxItemTypeV2>("RewardInboxItemTypeV2", nullptr, {
    {1, "InternalValue", &RewardInboxItemTypeV2::InternalValue},
});

const RecordType RewardInboxEntryDto::record = RecordType::Of<RewardInboxEntryDto>("RewardInboxEntryDto", nullptr, {
    {1, "RewardId", &RewardInboxEntryDto::RewardId},
    {2, "Title", &RewardInboxEntryDto::Title},
    {3, "Metadata", &RewardInboxEntryDto::Metadata},
    {4, "ItemType", &RewardInboxEntryDto::ItemType},
    {5, "Rewards", &RewardInboxEntryDto::Rewards},
    {6, "Created", &RewardInboxEntryDto::Created},
    {7, "Expiration", &RewardInboxEntryDto::Expiration},
    {8, "ReferenceType", &RewardInboxEntryDto::ReferenceType},
    {9, "ReferenceId", &RewardInboxEntryDto::ReferenceId},
});

const RecordType AddRewardInboxRequest::record = RecordType::Of<AddRewardInboxRequest>("AddRewardInboxRequest", nullptr, {
    {1, "Entry", &AddRewardInboxRequest::Entry},
});

const RecordType RedeemScratcherResponse::record = RecordType::Of<RedeemScratcherResponse>("RedeemScratcherResponse", nullptr, {
    {1, "Adjustments", &RedeemScratcherResponse::Adjustments},
});

const RecordType RewardInboxResponse::record = RecordType::Of<RewardInboxResponse>("RewardInboxResponse", nullptr, {
    {1, "UnclaimedRewards", &RewardInboxResponse::UnclaimedRewards},
    {2, "Version", &RewardInboxResponse::Version},
});

const RecordType ScratcherManifestResponse::record = RecordType::Of<ScratcherManifestResponse>("ScratcherManifestResponse", nullptr, {
    {1, "ScratcherInventoryAdjustments", &ScratcherManifestResponse::ScratcherInventoryAdjustments},
});

}
