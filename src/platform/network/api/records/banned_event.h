// The event that locks out a player.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

// The server has locked out this player or this device. It pushes this event, or refuses a request.
struct BannedEvent : Record {
    using ServerEventData = BannedEvent;
    UnauthorizedRequestType BanType{};
    std::optional<DateTime> BannedUntilUtc;  // absent: for ever

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
