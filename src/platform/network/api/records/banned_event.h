#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

// The server shuts this player, or this device, out. It says so in an answer, or pushes it.
struct BannedEvent : Record {
    using ServerEventData = BannedEvent;
    UnauthorizedRequestType BanType{};
    std::optional<DateTime> BannedUntilUtc;  // none: for good

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
