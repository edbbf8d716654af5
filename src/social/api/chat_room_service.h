// Opens the chats of games, and tells which players and chats the player has muted or blocked.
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

// The next three events are raised once the server has accepted the change.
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

// While all players are muted, those on this list are still heard.
struct ChatRoomWhiteListChangedEvent : SingletonEvent<ChatRoomWhiteListChangedEvent> {};

class IChatRoomLexaroService : public virtual IBaseService {
public:
    virtual bool IsAvailable() const = 0;          // false while the chat is switched off or locked
    virtual void OpenChatRoomPopup(GameMode) = 0;  // for the open game
    // Opens the options to mute, block or report the player whose profile is open.
    virtual void OpenPlayerSettings(const Ref<LexaroPlayerModel>& player) = 0;

    // Opens or closes the panel with quick reactions on the board. It replaces the chat in games against the
    // clock, where there is no time to write.
    virtual void ToggleQuickReactions(Engine::Node& parent, Action<> onClose) = 0;
    virtual bool AreQuickReactionsOpen() const = 0;
    // Called when the match is closed, because the panel belongs to its chat.
    virtual void UnloadQuickReactions() = 0;

    virtual bool HasRoom(const Text& roomId) const = 0;  // false for games without opponents
    virtual int PendingMessagesToRead(const Text& roomId) const = 0;
    // Whether the chat is muted, or all its other members are.
    virtual bool IsSilenced(const Text& roomId) const = 0;
    virtual bool IsUserBlocked(int userId) const = 0;
    virtual std::vector<int> BlockedUsers() const = 0;
    virtual void UnBlockUser(int userId) = 0;
    virtual void UnMuteUser(int userId) = 0;
};

}
