// Charms, which give a player an advantage for a limited time.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct BuffDto;

}

namespace Lexaro {

// The numbers for a charm's effect, kept apart from the general BuffDto. CharmVariantDto holds the
// two side by side.
struct CharmsBuffMetadata : Record {
    float Multiplier = 0;
    Text TargetCommodityKey;
    int RewardedVideoExtensionSeconds = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Describes a kind of charm, while UserCharmDto is one that a player has. Several user charms can
// therefore point to variants with the same Id.
struct CharmVariantDto : Record {
    Ref<BuffDto> Buff;
    Ref<CharmsBuffMetadata> Metadata;
    Text Id;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserCharmDto : Record {
    Text InboxRewardId;
    // IsActive is stored separately and isn't worked out from this time, so the two have to be set
    // together. A charm can also have no expiration.
    std::optional<DateTime> Expiration;
    bool IsActive = false;
    Ref<CharmVariantDto> CharmVariant;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The alias ServerEventData names the struct itself, which lets generic code ask an event type for
// its payload type.
struct CharmInboxTokenGrantedEvent : Record {
    using ServerEventData = CharmInboxTokenGrantedEvent;
    std::vector<Ref<UserCharmDto>> GrantedCharms;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CharmRequest : Record {
    Text CharmId;
    // Leaving this empty is different from sending 0, so set it just when a duration is really
    // meant.
    std::optional<int> DurationSeconds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CharmVariantsManifestResponse : Record {
    std::vector<Ref<CharmVariantDto>> CharmVariants;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserCharmsResponse : Record {
    std::vector<Ref<UserCharmDto>> UserCharms;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
