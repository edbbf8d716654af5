#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"

namespace Lexaro {

struct PeerDataMessageDto : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PeerDataRequest : Record {
    std::vector<int> TargetPlayers;
    Text Channel;
    bool RequiresFeedback = false;
    Ref<PeerDataMessageDto> Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PeerDataUpdaterEvent : Record {
    int InformedBy = 0;
    Text Channel;
    bool RequiresFeedback = false;
    Ref<PeerDataMessageDto> Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ValueContextMessageDto : PeerDataMessageDto {
    Text Value;
    Text Context;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TimeEvent : Record {
    DateTime ServerTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionDomainEvent : Record {
    int SenderId = 0;
    Text GameId;
    Text QuickReaction;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionMarkSeenRequest : Record {
    Text GameId;
    int SenderId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionModel : Record {
    int SenderId = 0;
    Text QuickReaction;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionRequest : Record {
    Text GameId;
    int OpponentId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionResponse : Response {
    Text GameId;
    std::vector<Ref<QuickReactionModel>> QuickReactions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionSeenDomainEvent : Record {
    int SenderId = 0;
    Text GameId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionSendRequest : Record {
    Text GameId;
    int RecipientId = 0;
    Text QuickReaction;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
