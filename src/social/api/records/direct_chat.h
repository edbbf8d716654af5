// Records about players who are muted, or heard although all others are muted.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"

namespace Kindrel {

// A declaration is enough for the Ref below. Code that looks into the message must include the
// header that defines it.
struct Message;

}

namespace Lexaro {

struct ChatMessageDomainEvent : Record {
    Ref<::Kindrel::Message> Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds ids alone, so names and pictures have to come from elsewhere.
struct MuteListResponse : Response {
    std::vector<int> MutedUsers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Mutes one player per request; for several, send several requests.
struct MuteUserRequest : Record {
    int MutedUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Derives from Response like MuteListResponse, and both lists start empty.
struct WhiteListResponse : Response {
    std::vector<int> WhitelistedUsers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
