// Knows the chat rooms and their unread messages, whom the player has muted or blocked, and which quick
// reactions the player has. ChatRoomLexaroService creates and shows the messages.
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/api/feature_enabled_helper.h"
#include "platform/foundation/clock.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/chat_room_service.h"
#include "social/chat/chat_room_model.h"

namespace Lexaro {

struct ChatRoomCountResponse;

struct ChatsOfPlayer {
    // A list from the server, with a copy on disk.
    template <class T>
    struct CachedList {
        const char* cacheName;
        std::vector<T> items{};

        bool Has(const T& item) const { return std::ranges::count(items, item) > 0; }
        void Set(const T& item, bool present);
        void Replace(std::vector<T> newItems);
    };

    // Replaced when the client restarts. After that, answers to older requests are ignored.
    Ref<Object> _session = Make<Object>();
    std::unique_ptr<FeatureEnabledHelper> _featureGate;
    OrderedMap<Text, Ref<ChatRoomModel>> _chatRooms;
    // When the player last read each room, the latest last. "" stands for all rooms that the player has never
    // opened.
    OrderedMap<Text, DateTime> _lastReadDates;
    // The key under which _lastReadDates is stored. If a chat is closed because another player signs in,
    // PlayerKey() already returns the keys of that player.
    Text _lastReadKey;
    CachedList<int> _blockedUsers{"BlockedUsersCache"}, _mutedUsers{"MutedUsersCache"};
    CachedList<int> _whiteListedUsers{"WhiteListedUsersCache"};  // still heard while all players are muted
    CachedList<Text> _mutedRooms{"MutedRoomsCache"};
    bool _globalMuteState = false;
    std::vector<Ref<ChatRoomQuickReactionModel>> _quickReactions;
    int _pendingChangeCount = 0;  // how many changes the server hasn't answered yet
    TickerTimeout _countTimer;  // asks for the unread messages of all rooms
    TickerTimeout _recountTimer;  // asks again for those in _roomsToRecount
    std::vector<Text> _roomsToRecount;
    DateTime _lastCountTime;  // by the device's time, which never goes back
};

class ChatRoomService final : public BaseService, OfPlayer<ChatsOfPlayer> {
public:
    bool FeatureEnabled() const {
        return _featureGate && _featureGate->IsEnabled() && !_featureGate->FeatureLocked();
    }
    void LoadChatRoomData();  // reads the copies on disk, and then asks the server

    // ---- Rooms ----

    Ref<ChatRoomModel> TryGetChatRoomModel(const Text& roomId) const { return _chatRooms.Get(roomId); }
    Ref<ChatRoomModel> GetOrCreateChatRoomModel(
        const Text& roomId, const ChatMembers& members, ChatRoomConfiguration configuration);
    void RemoveRoom(const Text& roomId);  // called when the player is no longer a member
    void SubscribeToPusherChannels(const std::vector<Ref<ChatRoomModel>>& rooms);
    // Subscribes to all channels again. One that the server has refused for a moment isn't tried again
    // otherwise.
    void RenewChannels();
    void UnsubscribeFromPusherChannel(ChatRoomModel& room);
    void AddUnreadMessages(ChatRoomModel& room, int messageCount);  // adds new messages to the unread ones
    // Marks as read what the player has seen, or, with `before`, what was written before then.
    void MarkAsRead(ChatRoomModel& room, std::optional<DateTime> before = {});

    // ---- Muted and blocked players. Changes take effect when the server has accepted them. ----

    const std::vector<int>& BlockedUsers() const { return _blockedUsers.items; }
    bool IsUserBlocked(int userId) const { return _blockedUsers.Has(userId); }
    bool IsUserMuted(int userId) const;  // true also if the player has muted everybody
    bool IsConversationMuted(const std::vector<int>& userIds) const;
    bool IsRoomMuted(const Text& roomId) const { return _mutedRooms.Has(roomId); }

    void SetUserBlocked(int userId, bool blocked);
    void SetUserMuted(int userId, bool muted);
    void SetConversationMuted(const std::vector<int>& userIds, bool muted);
    void SetRoomMuted(const Text& roomId, bool muted);
    void ReportUser(int userId, bool fromProfile);

    // ---- Quick reactions ----

    Ref<ChatRoomQuickReactionModel> GetQuickReactionByID(const Text& id) const;
    std::vector<Ref<ChatRoomQuickReactionModel>> GetAvailable(ChatRoomQuickReactionType type) const;

    // ---- Requests ----

    // Wraps the callback of a request. It isn't called any more after the client has restarted.
    template <class F>
    auto WithinSession(F callback) const {
        return [session = Weak<Object>(_session), callback = std::move(callback)](auto answer) {
            if (session) callback(answer);
        };
    }
    // Returns the callback for a request that changes something. The screen is covered until the server
    // answers. If the server refuses the change, the player is told.
    ResponseCallback BeginChange(Function<void()> onAccepted);
    const Service<INetworkRequestService> Requests{};

private:
    void Init() override;
    void LoadAllQuickReactions();
    template <class T, class Answer>
    void LoadList(CachedList<T>& list, TypedRequest<Answer> request, std::vector<T> Answer::* items,
        const char* failure);
    void LoadWhiteListedUsers();
    void LoadLastReadDates();
    void SaveLastReadDates();
    void RestoreLastReadDate(ChatRoomModel& room);  // takes it from _lastReadDates
    void RefreshNewMessagesCount();  // asks the server soon, and only once if it is called several times
    void RequestUnreadCounts(const std::vector<Text>& rooms);
    void ApplyUnreadCounts(const ChatRoomCountResponse& counts);
};

}
