#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"

namespace Kindrel {

struct Message;

}

namespace Lexaro {

struct ChatGetRequest : Record {
    int RecipientUserId = 0;
    std::optional<int> BeforeMessageId;
    std::optional<int> AfterMessageId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatMessageDomainEvent : Record {
    Ref<::Kindrel::Message> Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatsListRequest : Record {
    std::vector<Ref<ChatGetRequest>> Requests;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatsListResponse : Response {
    OrderedMap<int, std::vector<Ref<Message>>> Chats;
    OrderedMap<int, int> UnreadCounts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MuteListResponse : Response {
    std::vector<int> MutedUsers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MuteUserRequest : Record {
    int MutedUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WhiteListResponse : Response {
    std::vector<int> WhitelistedUsers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
