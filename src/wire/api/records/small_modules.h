// Records that tell whether a user is online, and why a request wasn't authorized.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/users.h"
#include "wire/api/enums/small_modules.h"

namespace Kindrel {

struct UnauthorizedResponse : Record {
    UnauthorizedRequestType Type{};
    std::optional<DateTime> ExpiresOn;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PresenceDto : Record {
    std::optional<DateTime> LastActivity;
    PresenceStatus Status{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
