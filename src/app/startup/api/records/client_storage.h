// The server's answer about the client's version, and records that the client keeps on this device.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "app/startup/api/enums/client_storage.h"

namespace Kindrel {

// Declarations are enough here, because the records below hold these types through Ref;
// client_storage.cpp includes more headers for its RECORD lists.
struct AchievementManifestResponseV2;
template <class...>
struct CommodityManifestResponse;

}

namespace Lexaro {

struct CommodityDto;
struct ManifestResponse;
struct UserMetagameObjectDto;

}

namespace Harbix {

struct VersionStatusResponse : Record {
    VersionStatus Status{};
    bool UpdateAvailable = false;
    Text DownloadUrl;
    Text Message;
    Text AcceptButtonText;
    Text CancelButtonText;
    // Starts as the time at which the object is made, so an answer that names no time carries the
    // moment of its construction.
    DateTime LastRefresh = DateTime::UtcNow();
    // Empty when the answer gives no date, which a plain DateTime couldn't tell from a real one.
    std::optional<DateTime> ClearLocalCacheDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

// A Ref stays null for a part that wasn't stored, so check each one before use.
struct CachedStartupConfigs : Record {
    Ref<CommodityManifestResponse<CommodityDto>> CommodityManifest;
    Ref<AchievementManifestResponseV2> AchievementsManafest;
    Ref<ManifestResponse> Metagame;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserMetagameInventory : Record {
    OrderedMap<Text, Ref<UserMetagameObjectDto>> UserMetagameObjectDtos;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
