// The chat of each game.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct ChatRoomPendingMessageEvent : SingletonEvent<ChatRoomPendingMessageEvent> {
    Text RoomId;
    int UnreadCount = 0;
};

class IChatRoomLexaroService : public virtual IBaseService {
public:
    virtual int PendingMessagesToRead(const Text& /*roomId*/) const { return 0; }
};

}
