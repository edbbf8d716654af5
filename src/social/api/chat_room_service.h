// The chat of each game, and whom the player does not want to hear.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/game.h"

namespace Engine {
class Node;
}

namespace Lexaro {

struct LexaroPlayerModel;

struct ChatRoomPendingMessageEvent : SingletonEvent<ChatRoomPendingMessageEvent> {
    Text RoomId;
    int UnreadCount = 0;
};

// These come once the server has agreed.
struct ChatRoomUserMuteStateChanged : SingletonEvent<ChatRoomUserMuteStateChanged> {
    int UserId = 0;
    bool IsMuted = false;
};

struct ChatRoomUserBlockStateChanged : SingletonEvent<ChatRoomUserBlockStateChanged> {
    int UserId = 0;
    bool IsBlocked = false;
};

struct ChatRoomRoomMuteStateChanged : SingletonEvent<ChatRoomRoomMuteStateChanged> {
    Text RoomId;
    bool IsMuted = false;
};

struct ChatRoomWhiteListChangedEvent : SingletonEvent<ChatRoomWhiteListChangedEvent> {};

class IChatRoomLexaroService : public virtual IBaseService {
public:
    virtual bool IsAvailable() const = 0;          // there is a chat at all
    virtual void OpenChatRoomPopup(GameMode) = 0;  // that of the open game
    // from his profile: mute, block, report
    virtual void OpenPlayerSettings(const Ref<LexaroPlayerModel>& player) = 0;

    // Against the clock there is no time to write: a keyboard of reactions opens on the board.
    virtual void ToggleQuickReactions(Engine::Node& parent, Action<> onClose) = 0;
    virtual bool AreQuickReactionsOpen() const = 0;
    virtual void UnloadQuickReactions() = 0;  // with the match, whose opponent they go to

    virtual bool HasRoom(const Text& roomId) const = 0;  // a game without opponents has none
    virtual int PendingMessagesToRead(const Text& roomId) const = 0;
    virtual bool IsSilenced(const Text& roomId) const = 0;  // the room is muted, or everybody in it
    virtual bool IsUserBlocked(int userId) const = 0;
    virtual std::vector<int> BlockedUsers() const = 0;
    virtual void UnBlockUser(int userId) = 0;
    virtual void UnMuteUser(int userId) = 0;
};

}
