// Creates the lines of a chat, most of them from messages that the server sends.
#pragma once
#include "social/chat/chat_room_model.h"

namespace Lexaro {

struct ChatMessageDto;

class ChatRoomMessageFactories {
public:
    void SetServerTypes(std::vector<Text> types) { _availableMessageTypes = std::move(types); }
    bool HasServerTypes() const { return !_availableMessageTypes.empty(); }

    // Returns null if the server hasn't listed the type of the message, or if its content is invalid.
    Ref<ChatRoomMessageModel> Create(const ChatMessageDto& message, const ChatRoomModel& room) const;

    // ---- Lines that only this device shows ----

    // Returns the line with the date that separates messages of different days. Null if both are from the
    // same day, or if there is no message before.
    static Ref<ChatRoomMessageModel> DaySeparator(
        const ChatRoomMessageModel* previous, const ChatRoomMessageModel& next);
    // `count` is 0 while the number of unread messages isn't known.
    static Ref<ChatRoomMessageModel> PendingMessages(DateTime firstUnread, int count);
    static Ref<ChatRoomMessageModel> Welcome(const ChatRoomModel& room);
    static Text HiddenText();

private:
    std::vector<Text> _availableMessageTypes;
};

}
