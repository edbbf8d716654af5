// The chat's memory: which rooms there are and how much is unread in each, whom the player has muted or blocked, and which
// quick reactions he has. It neither builds nor shows messages; ChatRoomLexaroService does.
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
    // The server's list, with a copy on the disk.
    template <class T>
    struct KeptList {
        const char* cacheName;
        std::vector<T> items{};

        bool Has(const T& item) const { return std::ranges::count(items, item) > 0; }
        void Set(const T& item, bool present);
        void Replace(std::vector<T> all);
    };

    Ref<Object> _session = Make<Object>();  // answers to what he has asked reach nobody else
    std::unique_ptr<FeatureEnabledHelper> _gate;
    OrderedMap<Text, Ref<ChatRoomModel>> _chatRooms;
    // the latest last; "" stands for all rooms that he has never opened
    OrderedMap<Text, DateTime> _lastReadDates;
    // where they are kept: when a chat is left by a change of accounts, the next player is known already
    Text _lastReadKey;
    KeptList<int> _blockedUsers{"BlockedUsersCache"}, _mutedUsers{"MutedUsersCache"};
    KeptList<int> _whiteListedUsers{"WhiteListedUsersCache"};  // who is still heard when all are muted
    KeptList<Text> _mutedRooms{"MutedRoomsCache"};
    bool _globalMuteState = false;
    std::vector<Ref<ChatRoomQuickReactionModel>> _quickReactions;
    int _awaitedChanges = 0;
    TickerTimeout _countTimer, _recountTimer;
    std::vector<Text> _uncertain;  // rooms that the latter is for
    DateTime _lastCounted;  // by the device, whose time never goes back
    Connections _connections;
};

class ChatRoomService final : public BaseService, OfPlayer<ChatsOfPlayer> {
public:
    bool FeatureEnabled() const { return _gate && _gate->IsEnabled() && !_gate->FeatureLocked(); }
    void LoadChatRoomData();  // from the disk, then from the server

    // ---- Rooms ----

    Ref<ChatRoomModel> TryGetChatRoomModel(const Text& roomId) const { return _chatRooms.Get(roomId); }
    Ref<ChatRoomModel> GetOrCreateChatRoomModel(
        const Text& roomId, const ChatMembers& members, ChatRoomConfiguration configuration);
    void RemoveRoom(const Text& roomId);  // the player is no longer in it
    void SubscribeToPusherChannels(const std::vector<Ref<ChatRoomModel>>& rooms);
    // the server may have refused one for a moment, and then nobody asks for it any more
    void RenewChannels();
    void UnsubscribeFromPusherChannel(ChatRoomModel& room);
    void CountArrivals(ChatRoomModel& room, int messages);
    // what he has seen of it, or what was written before that time
    void MarkAsRead(ChatRoomModel& room, std::optional<DateTime> before = {});

    // ---- Who is heard. Changes hold once the server has agreed. ----

    const std::vector<int>& BlockedUsers() const { return _blockedUsers.items; }
    bool IsUserBlocked(int userId) const { return _blockedUsers.Has(userId); }
    bool IsUserMuted(int userId) const;  // also with everybody else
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

    // ---- The server ----

    // For a request's callback.
    template <class F>
    auto Petition(F callback) const {
        return [session = Weak<Object>(_session), callback = std::move(callback)](auto answer) {
            if (session) callback(answer);
        };
    }
    // for a change that the player waits for; he is told of a failure
    ResponseCallback Waiting(Function<void()> agreed);
    const Service<INetworkRequestService> Requests{};

private:
    void Init() override;
    void LoadAllQuickReactions();
    template <class T, class Answer>
    void Load(
        KeptList<T>& list, TypedRequest<Answer> request, std::vector<T> Answer::* items, const char* failure);
    void LoadWhiteListedUsers();
    void LoadLastReadDates();
    void KeepLastReadDates();
    DateTime LastReadOf(const Text& roomId);
    void RefreshNewMessagesCount();  // soon, and once for all who ask until then
    void AskForCounts(const std::vector<Text>& rooms);
    void TakeCounts(const ChatRoomCountResponse& counts);
};

}
