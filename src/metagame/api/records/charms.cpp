/*
 * Registers the names and numbered fields of the charm records, from the buff metadata up to the
 * responses that list a player's charms; the records refer to one another through Ref.
 */
#include "metagame/api/records/charms.h"

#include "platform/foundation/api/records/buffs.h"

namespace Lexaro {

RECORD(CharmsBuffMetadata, Multiplier = 1, TargetCommodityKey = 2, RewardedVideoExtensionSeconds = 3);
RECORD(CharmVariantDto, Buff = 1, Metadata = 2, Id = 3);
RECORD(UserCharmDto, InboxRewardId = 1, Expiration = 2, IsActive = 3, CharmVariant = 4);
RECORD(CharmInboxTokenGrantedEvent, GrantedCharms = 1);
RECORD(CharmRequest, CharmId = 1, DurationSeconds = 2);
RECORD(CharmVariantsManifestResponse, CharmVariants = 1, Version = 2);
RECORD(UserCharmsResponse, UserCharms = 1);

}
