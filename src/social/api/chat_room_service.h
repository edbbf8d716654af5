// The chat of each game.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/game.h"

namespace Engine {
class Node;
}

namespace Lexaro {

struct ChatRoomPendingMessageEvent : SingletonEvent<ChatRoomPendingMessageEvent> {
    Text RoomId;
    int UnreadCount = 0;
};

struct ChatRoomUserMuteStateChanged : SingletonEvent<ChatRoomUserMuteStateChanged> {
    int UserId = 0;
};

class IChatRoomLexaroService : public virtual IBaseService {
public:
    virtual bool IsAvailable() const { return false; }  // there is a chat at all
    virtual void OpenChatRoomPopup(GameMode) {}  // that of the open game

    // Against the clock there is no time to write: a keyboard of reactions opens on the board.
    virtual void ToggleQuickReactions(Engine::Node& /*parent*/, Action<> /*onClose*/) {}
    virtual bool AreQuickReactionsOpen() const { return false; }

    virtual int PendingMessagesToRead(const Text& /*roomId*/) const { return 0; }
    virtual bool IsSilenced(const Text& /*roomId*/) const { return false; }  // the room is muted, or everybody in it
    virtual bool IsUserBlocked(int /*userId*/) const { return false; }
    virtual std::vector<int> BlockedUsers() const { return {}; }
    virtual void UnBlockUser(int /*userId*/) {}
    virtual void UnMuteUser(int /*userId*/) {}
};

}
