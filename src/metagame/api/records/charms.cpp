#include "metagame/api/records/charms.h"

#include "platform/foundation/api/records/buffs.h"

namespace Lexaro {

const RecordType CharmsBuffMetadata::record = RecordType::Of<CharmsBuffMetadata>("CharmsBuffMetadata", nullptr, {
    {1, "Multiplier", &CharmsBuffMetadata::Multiplier},
    {2, "TargetCommodityKey", &CharmsBuffMetadata::TargetCommodityKey},
    {3, "RewardedVideoExtensionSeconds", &CharmsBuffMetadata::RewardedVideoExtensionSeconds},
});

const RecordType CharmVariantDto::record = RecordType::Of<CharmVariantDto>("CharmVariantDto", nullptr, {
    {1, "Buff", &CharmVariantDto::Buff},
    {2, "Metadata", &CharmVariantDto::Metadata},
    {3, "Id", &CharmVariantDto::Id},
});

const RecordType UserCharmDto::record = RecordType::Of<UserCharmDto>("UserCharmDto", nullptr, {
    {1, "InboxRewardId", &UserCharmDto::InboxRewardId},
    {2, "Expiration", &UserCharmDto::Expiration},
    {3, "IsActive", &UserCharmDto::IsActive},
    {4, "CharmVariant", &UserCharmDto::CharmVariant},
});

const RecordType CharmInboxTokenGrantedEvent::record = RecordType::Of<CharmInboxTokenGrantedEvent>("CharmInboxTokenGrantedEvent", nullptr, {
    {1, "GrantedCharms", &CharmInboxTokenGrantedEvent::GrantedCharms},
});

const RecordType CharmRequest::record = RecordType::Of<CharmRequest>("CharmRequest", nullptr, {
    {1, "CharmId", &CharmRequest::CharmId},
    {2, "DurationSeconds", &CharmRequest::DurationSeconds},
});

const RecordType CharmVariantsManifestResponse::record = RecordType::Of<CharmVariantsManifestResponse>("CharmVariantsManifestResponse", nullptr, {
    {1, "CharmVariants", &CharmVariantsManifestResponse::CharmVariants},
    {2, "Version", &CharmVariantsManifestResponse::Version},
});

const RecordType UserCharmsResponse::record = RecordType::Of<UserCharmsResponse>("UserCharmsResponse", nullptr, {
    {1, "UserCharms", &UserCharmsResponse::UserCharms},
});

}
