// Requests about chat messages, and what the server sends about them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Lexaro {

// The same record is used for the history, for the answers to sending and for the event about a
// message, so a change here reaches all of these paths. It does not name its room; the surrounding
// request or event does.
struct ChatMessageDto : Record {
    DateTime TimeStamp;
    int PlayerId = 0;
    Text Message;
    Text MessageType;
    Text MessageId;
    // A hidden message can still be part of a list, so check this before showing the text.
    bool IsHidden = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LastReadDto : Record {
    Text RoomId;
    // Marks how far the player has read in this room, which is what the server needs to count the
    // later messages.
    DateTime LastReadMessageDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Asks about several rooms at once, with one entry for each room to be counted, which saves a
// request per room.
struct ChatRoomCountRequest : Record {
    std::vector<Ref<LastReadDto>> LastSeenMessages;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UnreadCountDto : Record {
    Text RoomId;
    // Belongs to the RoomId beside it. Match answers by that id rather than by their position in
    // the list.
    int UnreadCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatRoomCountResponse : Record {
    std::vector<Ref<UnreadCountDto>> Unread;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds the room to the message, because ChatMessageDto alone does not say where it belongs.
struct ChatRoomMessageDomainEvent : Record {
    Text RoomId;
    Ref<ChatMessageDto> Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A message has been removed for everybody. Clients that show it replace it.
struct ChatRoomMessageHiddenEvent : Record {
    using ServerEventData = ChatRoomMessageHiddenEvent;
    Text RoomId;
    // Find the shown message by this id within RoomId. The request to hide it works with a time
    // instead.
    Text MessageId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Names the message by its room and TimeStamp and not by MessageId, so the sender has to keep the
// time that came with the message.
struct HideMessageRequest : Record {
    Text RoomId;
    DateTime TimeStamp;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InitResponse : Record {
    std::vector<Text> MessageTypes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MutedRoomsResponse : Record {
    std::vector<Text> MutedRooms;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReadMessagesRequest : Record {
    Text RoomId;
    // Left empty, this means that no number was given, which is different from asking for 0
    // messages. The same holds for Offset.
    std::optional<int> NumberOfMessages;
    std::optional<int> Offset;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ReadMessagesResponse : Record {
    std::vector<Ref<ChatMessageDto>> ChatMessages;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SendMessageRequest : Record {
    Text RoomId;
    Text Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Returns the message with the id, time and type that SendMessageRequest does not contain, so the
// client can show it without reading the room again.
struct SendMessageResponse : Record {
    Ref<ChatMessageDto> SentMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The reaction travels in a field of its own, but the answer holds an ordinary ChatMessageDto, so
// it can be shown like any other message.
struct SendQuickReactionRequest : Record {
    Text RoomId;
    Text QuickReaction;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SendQuickReactionResponse : Record {
    Ref<ChatMessageDto> SentMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
