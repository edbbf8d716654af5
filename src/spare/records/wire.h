// Records of wire/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "wire/api/records/loot.h"

namespace Kindrel {

// These two are held only through Ref, so naming them is enough; LootItemWrapper and LootResult
// have to come in with the includes above.
struct Achievement;
struct LootGeneratorDto;

struct RequestAccountRecoveryByEmail : Record {
    Text Email;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SignInWithFirebaseUpdateRequest : Record {
    Text FirebaseToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ImageAssetDto : Record {
    Text AssetType;
    Text Key;
    Text Url;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ImageAssetResponse : Record {
    // Given for the response as a whole and again in each ImageAssetDto; they are separate
    // strings, so filling one doesn't fill the other.
    Text AssetType;
    Text Version;
    std::vector<Ref<ImageAssetDto>> ImageAssets;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DebugConsumeLootRequest : Record {
    Ref<LootItemWrapper> Generator;
    Ref<LootResult> Loot;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DebugGenerateLootRequest : Record {
    Ref<LootItemWrapper> Generator;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DebugLootGeneratorResponse : Record {
    Ref<LootGeneratorDto> Generator;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ObjectivesDto : Record {
    // Each entry is an objective already serialised to raw bytes, so reading this record leaves a
    // second decoding step for each entry.
    std::vector<Bytes> SerializedObjectives;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The alias ServerEventData names the struct itself, so template code given this type can find its
// event data type under a fixed name. It must change along with the struct's name.
struct IncentivizedVideoEvent : Record {
    using ServerEventData = IncentivizedVideoEvent;
    Text IncentivizedVideoCategoryKey;
    int64_t NewViewsCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GeoInfoResponse : Record {
    // An int keeps no leading zeros: 020 would be held as 20.
    int AreaCode = 0;
    Text City;
    Text CountryCode;
    Text CountryName;
    Text Region;
    Text RegionName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementReadyEvent : Record {
    using ServerEventData = AchievementReadyEvent;
    // Qualified because the member has the same name as its type.
    Ref<::Kindrel::Achievement> Achievement;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
