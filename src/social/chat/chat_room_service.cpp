/*
 * Keeps the state behind the chats: whom and what the player has blocked or muted, the table of
 * rooms, their unread counts and the quick reactions. Lists are taken from the disk cache first
 * and then replaced by the server's answer, while changes by the player reach the lists after the
 * server has accepted them. Unread counts come from the server, which is sent the read date of
 * each room, so a room needs its read date before it is counted. New subscriptions, accepted
 * changes and partly read rooms lead to a new count, and results travel on as events and model
 * changes.
 */
#include "social/chat/chat_room_service.h"

#include "app/popups/api/toasts.h"
#include "base/json.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/loading_screen_service.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/network/api/pusher_service.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/chat_routes.h"
#include "social/api/records/direct_chat.h"
#include "social/api/records/settings.h"
#include "social/api/social_interaction_event.h"
#include "social/chat/message_factories.h"

namespace Lexaro {

// Part of the key under which the lists are cached and older read dates are looked up. With
// another number, whatever was saved under 2 is no longer found.
static constexpr int CACHE_VERSION = 2;
// The server sends this instead of a count if the player is no longer a member of the room.
static constexpr int CHATROOM_NEED_TO_BE_REMOVED = -1;

// Needs the player's profile to exist, so it can't be used before the profile service has one.
static LexaroProfileModel& Self() {
    return *Service<ILexaroProfileService>()->Self();
}

// ---- Models ----

std::vector<int> ChatRoomModel::UserIds() const {
    std::vector<int> ids;
    for (auto& user : Users) ids.push_back(user->UserId);
    return ids;
}

// Starts from the earliest date, so a room with only own messages and date lines yields
// DateTime::Min(). MarkAsRead relies on that to tell that there is nothing to mark.
DateTime ChatRoomModel::LastDateOfOthers() const {
    DateTime last;
    for (auto& line : Messages) {
        // This device's clock may have dated the player's own messages, and the dates above them.
        const bool isSkipped = line->MessageViewTemplate == MessageViewTemplate::TIMESTAMP ||
            LexaroPlayerServiceHelper::GetIsSelf(line->SenderId);
        if (!isSkipped) last = std::max(last, line->Timestamp);
    }
    return last;
}

// The new count is stored before anything is raised, so listeners already read the new value.
// Going from 3 to 5 also rewrites the line above the unread messages. Going from 5 to 0 leaves
// that line's text as it is, so the player can still see where the new messages began, but the
// events are raised.
void ChatRoomModel::SetPendingMessagesToRead(int count) {
    const int before = std::exchange(PendingMessagesToRead, count);
    if (before == count) return;
    if (PendingMessageModel && count > 0) {
        PendingMessageModel->Message =
            ChatRoomMessageFactories::PendingMessages(PendingMessageModel->Timestamp, count)->Message;
        PendingMessageModel->RaiseChange();
    }
    RaiseChange();
    ChatRoomPendingMessageEvent::Raise(RoomId, count);
}

Text ChatRoomQuickReactionModel::Phrase() const {
    return LocalizableString{Key, Name}.Localize();
}

// ---- The start ----

void ChatRoomService::Init() {
    // Remembered because the profile event is also raised for other changes. The handler below
    // compares the flag with it and does nothing if it is the same.
    _globalMuteState = Self().PrivacyChatGlobalMute;
    _featureGate = std::make_unique<FeatureEnabledHelper>(FeatureGate{.IsOn = Settings::ChatRoomEnabled,
        .Name = "chatroom",
        .Lock = FeatureLocks::CHAT_ROOM,
        .InStreamline = true});
    LoadAllQuickReactions();

    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        const bool before = std::exchange(_globalMuteState, Self().PrivacyChatGlobalMute);
        if (before == _globalMuteState) return;
        LoadWhiteListedUsers();
        RefreshNewMessagesCount();
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroFavoriteStateChangedEvent>([this](auto& e) {
            // While all players are muted, friends are still heard.
            if (!_globalMuteState || _whiteListedUsers.Has(e.UserID) == e.IsFavorite) return;
            // This changes the list and its cached copy on this device. No request is sent from
            // here.
            _whiteListedUsers.Set(e.UserID, e.IsFavorite);
            ChatRoomWhiteListChangedEvent::Raise();
        });
}

// The read dates come first because they determine what counts as unread. The lists don't depend
// on each other, so their answers may arrive in any order.
void ChatRoomService::LoadChatRoomData() {
    LoadLastReadDates();
    LoadList(
        _blockedUsers, Api::ListBlockedUsers(), &BlockListIdsResponse::Ids, "UpdateBlockedListFromServer()");
    LoadList(_mutedUsers, Api::ListMutedUsers(), &MuteListResponse::MutedUsers, "UpdateMuteListFromServer");
    LoadList(
        _mutedRooms, Api::ListMutedRooms(), &MutedRoomsResponse::MutedRooms, "UpdateMuteRoomListFromServer");
    LoadWhiteListedUsers();
}

// While players aren't muted globally, IsUserMuted doesn't consult this list, so the request is
// saved. The profile handler in Init calls this again when the setting changes.
void ChatRoomService::LoadWhiteListedUsers() {
    if (!Self().PrivacyChatGlobalMute) return;
    LoadList(_whiteListedUsers, Api::ListHeardUsers(), &WhiteListResponse::WhitelistedUsers,
        "UpdateWhiteListedUsersListFromServer");
}

// ---- Lists ----

template <class T>
void ChatsOfPlayer::CachedList<T>::Replace(std::vector<T> newItems) {
    items = std::move(newItems);
    Service<DiskBasedCache>()->Set(CacheKey(cacheName, CACHE_VERSION), items);
}

// Removing the item first prevents duplicates and moves an item that is added again to the end:
// adding 4 to 4, 7 gives 7, 4. LoadList compares the order too, so even this counts as a change by
// the player.
template <class T>
void ChatsOfPlayer::CachedList<T>::Set(const T& item, bool present) {
    auto newItems = items;
    std::erase(newItems, item);
    if (present) newItems.push_back(item);
    Replace(std::move(newItems));
}

// Fills the list from the cache at once, then asks the server. The list is captured by reference
// and must therefore outlive the request, which holds for the service's own members. The pointer
// to a member selects the field of the answer that holds the items. After a failure, the cached
// items stay in use.
template <class T, class Answer>
void ChatRoomService::LoadList(
    CachedList<T>& list, TypedRequest<Answer> request, std::vector<T> Answer::* items, const char* failure) {
    list.items = Service<DiskBasedCache>()->Get<std::vector<T>>(CacheKey(list.cacheName, CACHE_VERSION));
    auto onAnswer = WithinSession(
        [this, &list, items, failure, before = list.items](const Ref<ResponseOf<Answer>>& answer) {
            if (answer->Error) {
                return Log().WithDimension("error_message", answer->Error->Message).Error(failure);
            }
            // If the player has changed the list in the meantime, this answer is out of date.
            if (answer->IsSuccess && list.items == before) {
                // A successful answer without data means an empty list, and the cached copy is
                // emptied with it.
                list.Replace(answer->Data ? (*answer->Data).*items : std::vector<T>());
            }
        });
    Requests->SendNetworkRequest(std::move(request).At(NetworkRequestPriority::Low), std::move(onAnswer));
}

// An entry in the muted list wins over the white list. If all players are muted, somebody who is
// in neither list is muted as well.
bool ChatRoomService::IsUserMuted(int userId) const {
    return _mutedUsers.Has(userId) || (Self().PrivacyChatGlobalMute && !_whiteListedUsers.Has(userId));
}

// A group counts as muted when nobody in it is heard: with users 5 and 9, muting 5 alone isn't
// enough. For an empty list the result is true.
bool ChatRoomService::IsConversationMuted(const std::vector<int>& userIds) const {
    return std::ranges::all_of(userIds, [this](int id) { return IsUserMuted(id); });
}

static void ShowNotification(LocalizableString message, const Text& parameter = {}) {
    auto toast = Make<LexaroToastModel>();
    toast->ToastType = ToastType::Notification;
    toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
    toast->Message = std::move(message);
    toast->MessageParameters = parameter;
    Service<IToastService>()->ShowToast(toast);
}

// The loading screen stays until the server has answered all changes.
ResponseCallback ChatRoomService::BeginChange(Function<void()> onAccepted) {
    // Two changes in a row raise the count to 1 and then 2, and the screen is opened once. The
    // answers lower it to 1 and then 0, and only the last one closes it. So the returned callback
    // has to be given to exactly one request, or the count never gets back to 0.
    ++_pendingChangeCount;
    if (_pendingChangeCount == 1) Service<ILoadingScreenService>()->StartLoading(this);
    return WithinSession([this, agreed = std::move(onAccepted)](const Ref<Response>& answer) {
        --_pendingChangeCount;
        if (_pendingChangeCount == 0) Service<ILoadingScreenService>()->StopLoading(this);
        if (answer->IsSuccess) {
            // The change is applied here and not when it is requested, so a refusal leaves nothing
            // to undo. The unread counts are requested afterwards.
            agreed();
            RefreshNewMessagesCount();
        } else {
            ShowNotification("CHAT_CHANGE_FAILED"_text);
        }
    });
}

// Outside a match there are no game details, and UNDEFINED and MODERN are reported instead. For
// player 12 and target 34 the flow is 12_34, and the action's id consists of the action, the
// server time and that flow.
static void PublishInteraction(const Text& action, int targetUserId) {
    auto game = Service<ILexaroTurnService>()->GameDetailDto();
    const Text type = EnumName(game ? game->GameType : GameType::UNDEFINED);
    const Text mode = EnumName(game ? game->GameMode : GameMode::MODERN);
    const Text flow = Concat(Self().UserId, '_', targetUserId);
    const Text actionId =
        Concat(action, '_', Clock::Instance()->ServerTime().Format("MM/dd/yyyy HH:mm:ss"), '_', flow);
    SocialInteractionEvent event(
        Self().UserId, Concat(targetUserId), "chat", action, actionId, Concat(type, '_', mode), flow);
    event.GameType = type;
    event.GameMode = mode;
    AnalyticsModule().Publish(event);
}

// Asking for the state that already holds sends nothing. Otherwise the work is done when the
// server agrees, and the values are captured by copy because this method has returned by then.
void ChatRoomService::SetUserBlocked(int userId, bool blocked) {
    if (IsUserBlocked(userId) == blocked) return;
    auto onAnswer = BeginChange([=, this] {
        if (blocked) PublishInteraction("block", userId);
        // The list changes before the event is raised, so that listeners who call IsUserBlocked
        // get the new answer.
        _blockedUsers.Set(userId, blocked);
        Service<ILexaroPlayerService>()->ToggleUserBlocked(userId, blocked);
        Service<ILexaroProfileService>()->ToggleUserBlocked(userId, blocked);
        ChatRoomUserBlockStateChanged::Raise(userId, blocked);
    });
    if (!blocked) return Requests->SendNetworkRequest(Api::UnblockUser(userId), std::move(onAnswer));
    auto request = Make<BlockListRequest>();
    request->BuddyId = userId;
    Requests->SendNetworkRequest(Api::BlockUser(request), std::move(onAnswer));
}

// Returns early only if both lists already fit. If user 5 is in neither list, unmuting 5 still
// sends a request, because 5 isn't on the white list yet. Once that is accepted, a second call
// does nothing.
void ChatRoomService::SetUserMuted(int userId, bool muted) {
    // Unmuting a player also puts the player on the white list, which counts while all players are muted.
    if (IsUserMuted(userId) == muted && _whiteListedUsers.Has(userId) != muted) return;
    auto onAnswer = BeginChange([=, this] {
        _mutedUsers.Set(userId, muted);
        _whiteListedUsers.Set(userId, !muted);
        ChatRoomUserMuteStateChanged::Raise(userId, muted);
        ChatRoomWhiteListChangedEvent::Raise();
    });
    if (!muted) return Requests->SendNetworkRequest(Api::UnmuteUser(userId), std::move(onAnswer));
    auto request = Make<MuteUserRequest>();
    request->MutedUserId = userId;
    Requests->SendNetworkRequest(Api::MuteUser(request), std::move(onAnswer));
}

// Sends a request for each user whose state has to change. They can succeed or fail separately, so
// a group may end up partly muted. BeginChange keeps one loading screen for all of them.
void ChatRoomService::SetConversationMuted(const std::vector<int>& userIds, bool muted) {
    for (int userId : userIds) SetUserMuted(userId, muted);
}

// Works by the id alone, so the room needn't be in the table. Muted rooms are kept apart from
// muted users, and neither changes the other.
void ChatRoomService::SetRoomMuted(const Text& roomId, bool muted) {
    if (IsRoomMuted(roomId) == muted) return;
    auto onAnswer = BeginChange([=, this] {
        _mutedRooms.Set(roomId, muted);
        ChatRoomRoomMuteStateChanged::Raise(roomId, muted);
    });
    Requests->SendNetworkRequest(
        muted ? Api::MuteRoom(roomId) : Api::UnmuteRoom(roomId), std::move(onAnswer));
}

void ChatRoomService::ReportUser(int userId, bool fromProfile) {
    // Published without waiting for the answer, unlike a block, which is published once the server
    // has accepted it. Reporting changes no list, so it doesn't go through BeginChange and shows
    // no loading screen.
    PublishInteraction("report", userId);
    Requests->SendNetworkRequest(fromProfile ? Api::ReportProfile(userId) : Api::ReportUser(userId),
        WithinSession([userId](const Ref<Response>& answer) {
            if (answer->IsSuccess) {
                ShowNotification(
                    "CHAT_REPORTED"_text, Service<ILexaroPlayerService>()->GetPlayer(userId)->DisplayName());
            } else {
                ShowNotification("CHAT_CHANGE_FAILED"_text);
            }
        }));
}

// ---- Rooms ----

Ref<ChatRoomModel> ChatRoomService::GetOrCreateChatRoomModel(
    const Text& roomId, const ChatMembers& members, ChatRoomConfiguration configuration) {
    // A room that exists keeps the configuration it was created with, since that is constant. The
    // one passed now merely decides whether the channel is subscribed below.
    auto room = TryGetChatRoomModel(roomId);
    if (!room) {
        room = Make<ChatRoomModel>(roomId, members, configuration);
        _chatRooms.Add(roomId, room);
        // Must happen before the room is counted, because the request for the counts contains this
        // date.
        RestoreLastReadDate(*room);
    } else if (members.size() > 1 && members != room->Users) {
        // Only a list of at least two members gets here. A call that names one member or none
        // can't shrink a group that is already known.
        room->Users = members;
        room->RaiseChange();
    }
    if (configuration.MessageChannelSubscriptionMethod == EMessageChannelSubscriptionMethod::Persistant) {
        SubscribeToPusherChannels({room});
    }
    return room;
}

// The server only pushes messages that are written after a channel was subscribed. So the unread messages are
// counted again then.
void ChatRoomService::SubscribeToPusherChannels(const std::vector<Ref<ChatRoomModel>>& rooms) {
    std::vector<Text> channels;
    for (auto& room : rooms) {
        // The flag is set when the channel is requested, not when the answer arrives. A second
        // call in the meantime therefore doesn't request the same channel again.
        if (!std::exchange(room->IsSubscribedToPusher, true)) {
            channels.push_back(ChatRoomIdGenerator::GetChannelName(room->RoomId));
        }
    }
    if (channels.empty()) return;
    Service<IPusherService>()->SubscribeBatch(
        channels, [this, session = Weak<Object>(_session)](const Ref<Error>& error, const Text& channel) {
            // Nothing is raised if the session has ended or the channel was given up before it was
            // ready. Other errors do continue: SubscriptionSettled is also raised after a failure,
            // so that nobody waits for it forever, but the messages aren't counted again.
            if (!session || PusherErrors::EarlyUnsubscribe.Is(error)) return;
            if (!error) RefreshNewMessagesCount();
            const size_t prefixLength = ChatRoomIdGenerator::GetChannelName("").Size();
            // The channel's name is a prefix followed by the room's id. If the prefix has 8
            // characters, the id begins at index 8. The room may have been removed since the
            // request, so it is looked up again.
            if (auto room = TryGetChatRoomModel(channel.View().substr(prefixLength))) {
                room->SubscriptionSettled.Raise();
            }
        });
}

// Clears the flags first, because SubscribeToPusherChannels skips rooms whose flag is set. Rooms
// without a requested channel are left alone.
void ChatRoomService::RenewChannels() {
    std::vector<Ref<ChatRoomModel>> rooms;
    for (auto& [id, room] : _chatRooms) {
        if (std::exchange(room->IsSubscribedToPusher, false)) rooms.push_back(room);
    }
    SubscribeToPusherChannels(rooms);
}

// The flag ensures that a channel is given up once at most, and clearing it allows a later
// subscription.
void ChatRoomService::UnsubscribeFromPusherChannel(ChatRoomModel& room) {
    if (std::exchange(room.IsSubscribedToPusher, false)) {
        Service<IPusherService>()->Unsubscribe(ChatRoomIdGenerator::GetChannelName(room.RoomId));
    }
}

// ---- Unread messages ----

// On a new device, all messages that were written before the first start count as read.
void ChatRoomService::LoadLastReadDates() {
    _lastReadKey = PlayerKey("chat:last-read");
    try {
        // If the text can't be read, the error is logged and the dates stay as they were. If they
        // then lack the common date, the block below sets them up anew.
        _lastReadDates =
            FromJson<OrderedMap<Text, DateTime>>(PlayerPrefsProxy::GetString(_lastReadKey, "{}").View());
    } catch (const Exception& unreadable) {
        Log::Error(unreadable);
    }
    if (!_lastReadDates.Contains("")) {
        // Earlier versions saved the dates in the cache.
        _lastReadDates =
            Service<DiskBasedCache>()->Get<OrderedMap<Text, DateTime>>({"LastReadDateTimes", CACHE_VERSION});
        _lastReadDates.Set("", Clock::Instance()->ServerTime());
        // Saved at once so that the next start finds this common date. A new and later one would
        // make unread messages in rooms that were never opened count as read.
        SaveLastReadDates();
    }
    // Rooms may have been created before the dates were loaded, so they get their dates now, ahead
    // of the count.
    for (auto& [id, room] : _chatRooms) RestoreLastReadDate(*room);
    RefreshNewMessagesCount();
}

void ChatRoomService::RestoreLastReadDate(ChatRoomModel& room) {
    const DateTime now = Clock::Instance()->ServerTime();
    const DateTime commonDate = _lastReadDates.Get("");  // for all rooms that the player has never opened
    // A date in the near future was saved while the clock was ahead. The right one isn't known, so a day ago
    // is used. If the date is further away, the clock is probably wrong now, and the date stays.
    const bool wasClockAhead = commonDate > now && commonDate < now.AddDays(7);
    // If the common date is 2 days ahead, it becomes the time one day ago. If it is 10 days ahead,
    // it stays.
    if (wasClockAhead) {
        _lastReadDates.Set("", now.AddDays(-1));
        SaveLastReadDates();
    }
    room.LastReadDateTime = _lastReadDates.Get(room.RoomId, _lastReadDates.Get(""));
}

void ChatRoomService::SaveLastReadDates() {
    // The common entry is included in this number, so at most 299 rooms keep a date of their own.
    constexpr size_t MaxRooms = 300;  // most of them belong to matches that ended long ago
    while (_lastReadDates.Count() > MaxRooms) {
        // The entry "" isn't a room. If it comes first, the oldest room is the second entry.
        const size_t oldest = _lastReadDates.EntryAt(0).first.Empty() ? 1 : 0;
        const auto [room, date] = _lastReadDates.EntryAt(oldest);
        _lastReadDates.Remove(room);
        // The date may have been saved while the clock was ahead.
        const DateTime past = std::min(date, Clock::Instance()->ServerTime());
        // From now on, the date under "" counts for the removed room, too. It must not be older than the
        // room's own date, or messages that the player has read there would be new again.
        _lastReadDates.Set("", std::max(past, _lastReadDates.Get("")));
    }
    PlayerPrefsProxy::PutString(_lastReadKey, ToJson(_lastReadDates));
}

// The room gets the date of the newest message that the player has seen, not the current time. Otherwise, if
// the clock is ahead, messages that are written later would count as read.
void ChatRoomService::MarkAsRead(ChatRoomModel& room, std::optional<DateTime> before) {
    room.LastSeenDate = std::max(room.LastSeenDate, room.LastDateOfOthers());
    DateTime seenDate = room.LastSeenDate;
    // Lies just before the given date, so that the message with that date, which the player hasn't
    // been shown, stays unread.
    if (before) seenDate = *before - TimeSpan(1);
    // If nobody else has written and no date was given, the room keeps the read date it had.
    if (seenDate > DateTime::Min()) room.LastReadDateTime = seenDate;
    // Removing the entry before setting it moves the room to the end of the map. SaveLastReadDates
    // drops entries from the front, so the rooms that were read longest ago go first.
    _lastReadDates.Remove(room.RoomId);
    _lastReadDates.Set(room.RoomId, room.LastReadDateTime);
    SaveLastReadDates();
    room.SetPendingMessagesToRead(0);
    // The messages since then are still unread.
    if (before) RefreshNewMessagesCount();
}

// A message that arrives shortly after a count may have been counted already, so the server has to count
// again. To ask less often in a lively room, it does so once for all messages of these seconds.
void ChatRoomService::AddUnreadMessages(ChatRoomModel& room, int messageCount) {
    static constexpr double RecountSeconds = 3;
    if (_countTimer) return;  // the next count will include these messages
    // If the last count was requested 1.2 seconds ago, 1.8 seconds are left and the room is noted
    // for a recount. After 3 seconds or more, the number is simply added on this device without
    // asking the server.
    const double secondsLeft =
        RecountSeconds - (Clock::Instance()->DeviceTime() - _lastCountTime).TotalSeconds();
    if (secondsLeft <= 0) return room.SetPendingMessagesToRead(room.PendingMessagesToRead + messageCount);
    if (!std::ranges::count(_roomsToRecount, room.RoomId)) _roomsToRecount.push_back(room.RoomId);
    // A timer that is already running isn't restarted, so a steady stream of messages can't put
    // off the recount.
    if (!_recountTimer) {
        _recountTimer =
            TickerTimeout(secondsLeft, [this] { RequestUnreadCounts(std::exchange(_roomsToRecount, {})); });
    }
}

// Calls that come while the timer is pending are merged into one request. The rooms are collected
// when it fires, so rooms added in between are included.
void ChatRoomService::RefreshNewMessagesCount() {
    if (!_countTimer) _countTimer = TickerTimeout(0, [this] { RequestUnreadCounts(_chatRooms.Keys()); });
}

void ChatRoomService::RequestUnreadCounts(const std::vector<Text>& rooms) {
    auto request = Make<ChatRoomCountRequest>();
    for (auto& id : rooms) {
        const auto room = TryGetChatRoomModel(id);
        if (!room) continue;
        auto& lastRead = *request->LastSeenMessages.emplace_back(Make<LastReadDto>());
        lastRead.RoomId = id;
        lastRead.LastReadMessageDate = room->LastReadDateTime;
    }
    if (request->LastSeenMessages.empty()) return;
    // Taken when the request is sent, since messages that arrive from now on may already be part
    // of the answer. AddUnreadMessages measures its waiting time from here.
    _lastCountTime = Clock::Instance()->DeviceTime();
    auto onCounted = [this, request](const Ref<ResponseOf<ChatRoomCountResponse>>& answer) {
        if (!answer->IsSuccess || !answer->Data) {
            return Log()
                .WithDimension("response_error", answer->Error ? answer->Error->Message : Text())
                .Error("OnGetNewMessagesCountResponse");
        }
        // The request is kept to compare its dates with the present ones. If it was sent with
        // 10:00 and the player has since read up to 10:04, an answer of 3 unread messages is
        // dropped for that room, or read messages would show up as new.
        for (auto& requestedRoom : request->LastSeenMessages) {
            auto room = TryGetChatRoomModel(requestedRoom->RoomId);
            const bool wasReadMeanwhile =
                room && room->LastReadDateTime != requestedRoom->LastReadMessageDate;
            if (wasReadMeanwhile) {
                std::erase_if(
                    answer->Data->Unread, [&](auto& count) { return count->RoomId == room->RoomId; });
            }
        }
        ApplyUnreadCounts(*answer->Data);
    };
    Requests->SendNetworkRequest(Api::CountMessages(request), WithinSession(std::move(onCounted)));
}

// Rooms that the answer doesn't mention keep their count, and ids that aren't in the table are
// ignored.
void ChatRoomService::ApplyUnreadCounts(const ChatRoomCountResponse& counts) {
    for (auto& count : counts.Unread) {
        if (count->UnreadCount == CHATROOM_NEED_TO_BE_REMOVED) {
            RemoveRoom(count->RoomId);
        } else if (auto room = TryGetChatRoomModel(count->RoomId)) {
            room->SetPendingMessagesToRead(count->UnreadCount);
        }
    }
}

void ChatRoomService::RemoveRoom(const Text& roomId) {
    const auto room = TryGetChatRoomModel(roomId);
    if (!room) return;
    // Done while the room is still in the table, so that listeners of the event can find it. The
    // local reference keeps the model alive until the end of the method.
    room->SetPendingMessagesToRead(0);
    UnsubscribeFromPusherChannel(*room);
    _chatRooms.Remove(roomId);
    _lastReadDates.Remove(roomId);
}

// ---- Quick reactions ----

void ChatRoomService::LoadAllQuickReactions() {
    // Builds new models each time, emotes before phrases. Locked reactions are included but not
    // marked as available, so GetQuickReactionByID finds them while GetAvailable leaves them out.
    // The mark reflects the inventory at this moment and doesn't follow later changes.
    _quickReactions.clear();
    for (auto type : {MetagameObjectType::QuickEmote, MetagameObjectType::QuickPhrase}) {
        for (auto& object : Self().MetagameInventory->Get(type)) {
            auto& reaction = *_quickReactions.emplace_back(Make<ChatRoomQuickReactionModel>());
            reaction.Type = type == MetagameObjectType::QuickEmote ? ChatRoomQuickReactionType::EMOTE
                                                                   : ChatRoomQuickReactionType::PHRASE;
            reaction.Key = object->Dto->Key;
            reaction.Name = object->Dto->Name;
            reaction.Available = object->Status() == MetagameObjectStatus::UNLOCKED ||
                object->Status() == MetagameObjectStatus::OWNED;
        }
    }
}

// Compares the id with the key that is sent in messages. The result is null for an unknown id, so
// callers have to test it.
Ref<ChatRoomQuickReactionModel> ChatRoomService::GetQuickReactionByID(const Text& id) const {
    auto found = std::ranges::find(_quickReactions, id, [](auto& reaction) { return reaction->Key; });
    return found == _quickReactions.end() ? nullptr : *found;
}

std::vector<Ref<ChatRoomQuickReactionModel>> ChatRoomService::GetAvailable(
    ChatRoomQuickReactionType type) const {
    // Filters a copy of the list. The order stays the same, and the models are shared with the
    // service rather than duplicated.
    auto available = _quickReactions;
    std::erase_if(available, [&](auto& reaction) { return reaction->Type != type || !reaction->Available; });
    return available;
}

}
