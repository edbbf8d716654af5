// Loads the messages of chats, and opens the chats' screens. Messages that the player sends are shown at
// once. Those by others are collected for a moment and then shown together.
#pragma once
#include "framework/mvvm/of_player.h"
#include "social/chat/chat_room_service.h"
#include "social/chat/message_factories.h"

namespace Lexaro {

class ChatReactionsKeyboardVM;
struct ChatRoomMessageDomainEvent;
struct ChatRoomMessageHiddenEvent;
enum class MessageType : int32_t;

struct ChatTraffic {
    // The requests that send the player's messages. Only the first one is under way. Several at once could
    // reach the server in another order.
    std::deque<Function<void()>> _outbox;
    // The received messages that aren't shown yet, by chat.
    std::vector<std::pair<Ref<ChatRoomModel>, ChatLines>> _batchOfMessages;
    TickerTimeout _messagesBatchTimer, _refreshTimeout;
};

class ChatRoomLexaroService : public BaseService, OfPlayer<ChatTraffic>, public IChatRoomLexaroService {
public:
    static int PageSize();
    static int MaxPages();
    static bool IsEmojiSupportEnabled();

    // Loads the page before the messages that the room has. If the room is reset in the meantime, `onLoaded`
    // isn't called.
    void ReadMessages(const Ref<ChatRoomModel>& room, Function<void(bool success)> onLoaded);
    void ResetChatRoomModel(ChatRoomModel& room);

    // These return the lines that were added to the room: the message, and the date before it if the day has
    // changed.
    ChatLines SendMessage(const Ref<ChatRoomModel>& room, const Text& message);
    ChatLines SendQuickReaction(const Ref<ChatRoomModel>& room, const Text& reactionId);

    void AddReceivedMessageToBatch(const Ref<ChatRoomModel>& room, const Ref<ChatRoomMessageModel>& message);
    // The date of the first message that was received but isn't shown yet.
    std::optional<DateTime> FirstDateInBatch(const ChatRoomModel& room) const;
    void HideMessage(const Text& roomId, const Ref<ChatRoomMessageModel>& message, Function<void()> onHidden);

    // ---- For other features ----

    bool IsAvailable() const override { return _roomService->FeatureEnabled(); }
    void OpenChatRoomPopup(GameMode mode) override;
    void OpenPlayerSettings(const Ref<LexaroPlayerModel>& player) override;
    void ToggleQuickReactions(Node& parent, Action<> onClose) override;
    bool AreQuickReactionsOpen() const override;
    void UnloadQuickReactions() override;
    bool HasRoom(const Text& roomId) const override {
        return bool(_roomService->TryGetChatRoomModel(roomId));
    }
    int PendingMessagesToRead(const Text& roomId) const override;
    bool IsSilenced(const Text& roomId) const override;
    bool IsUserBlocked(int userId) const override { return _roomService->IsUserBlocked(userId); }
    std::vector<int> BlockedUsers() const override { return _roomService->BlockedUsers(); }
    void UnBlockUser(int userId) override { _roomService->SetUserBlocked(userId, false); }
    void UnMuteUser(int userId) override { _roomService->SetUserMuted(userId, false); }

private:
    void Init() override;
    void RefreshActiveChatsRooms();
    void EnsureMessageTypes(Function<void()> nextStep);
    void AddPage(ChatRoomModel& room, const std::vector<Ref<ChatMessageDto>>& page);
    void AddUnsentMessages(ChatRoomModel& room);
    ChatLines AppendMessages(ChatRoomModel& room, const ChatLines& messages);
    ChatLines ShowOwnMessage(ChatRoomModel& room, MessageType type, const Text& message);
    template <class Answer>
    void SendShownMessage(
        const Ref<ChatRoomModel>& room, TypedRequest<Answer> request, const ChatLines& shown);
    void ConfirmMessage(
        ChatRoomModel& room, const Ref<ChatRoomMessageModel>& line, const Ref<ChatMessageDto>& sent);
    void ReceiveMessage(const ChatRoomMessageDomainEvent& event);
    void ShowMessage(ChatRoomModel& room, const Ref<ChatRoomMessageModel>& line);
    bool CanReadMessage(const Text& roomId, const ChatMessageDto& message) const;
    void LoadBatchedMessages();
    void ShowAsHidden(const ChatRoomMessageHiddenEvent& event);

    Service<ChatRoomService> _roomService;
    ChatRoomMessageFactories _factories;
    int _ownMessageCount = 0;  // numbers the player's messages until the server gives them an id
    Weak<ChatReactionsKeyboardVM> _reactionsPanel;
    Connection _reactionsPanelLoad;
};

}
