#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/users.h"
#include "wire/api/enums/small_modules.h"

namespace Kindrel {

struct Achievement;

struct UnauthorizedResponse : Record {
    UnauthorizedRequestType Type{};
    std::optional<DateTime> ExpiresOn;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct IncentivizedVideoEvent : Record {
    using ServerEventData = IncentivizedVideoEvent;
    Text IncentivizedVideoCategoryKey;
    int64_t NewViewsCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PresenceDto : Record {
    std::optional<DateTime> LastActivity;
    PresenceStatus Status{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GeoInfoResponse : Record {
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
    Ref<::Kindrel::Achievement> Achievement;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
