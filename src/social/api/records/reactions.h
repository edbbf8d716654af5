// Messages that players in a game send each other through the server, and other events.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"

namespace Lexaro {

// Carries data between the players of a game as records, where a shared base message type lets one
// envelope hold different payloads. A request names its target players, and the updater event has
// the same channel, feedback flag and message but an InformedBy number in place of the targets.
// The remaining records are standalone events.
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
    // Overrides the base's version, so code that holds this message through a
    // Ref<PeerDataMessageDto> still gets the descriptor that includes Value and Context.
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

struct QuickReactionSeenDomainEvent : Record {
    int SenderId = 0;
    Text GameId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
