// From what the server says of a message to the line that shows it.
#pragma once
#include "social/chat/chat_room_model.h"

namespace Lexaro {

struct ChatMessageDto;

class ChatRoomMessageFactories {
public:
    void SetServerTypes(std::vector<Text> types) { _availableMessageTypes = std::move(types); }
    bool HasServerTypes() const { return !_availableMessageTypes.empty(); }

    // Null for a type that the server has not announced, and for a message that makes no sense.
    Ref<ChatRoomMessageModel> Create(const ChatMessageDto& message, const ChatRoomModel& room) const;

    // ---- Lines of this device's own ----

    // null within a day
    static Ref<ChatRoomMessageModel> DaySeparator(
        const ChatRoomMessageModel* before, const ChatRoomMessageModel& next);
    static Ref<ChatRoomMessageModel> PendingMessages(DateTime firstUnread, int count);  // 0: not known yet
    static Ref<ChatRoomMessageModel> Welcome(const ChatRoomModel& room);
    static Text HiddenText();

private:
    std::vector<Text> _availableMessageTypes;
};

}
