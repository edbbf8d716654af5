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

}
