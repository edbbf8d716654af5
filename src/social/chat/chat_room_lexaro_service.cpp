/*
 * Moves messages between the server and the lists of lines in the rooms. History comes in through
 * ReadMessages and AddPage. Live messages by others wait in a short batch until
 * LoadBatchedMessages appends them. Own messages are shown at once, wait for their turn in _outbox
 * and are settled by ConfirmMessage when the server has answered. Live and own messages both pass
 * through AppendMessages, which skips duplicates and keeps RealMessagesCount right, since the
 * offset of the next page depends on it. Init has to run first, because it registers the handlers
 * that feed these paths.
 */
#include "social/chat/chat_room_lexaro_service.h"

#include "base/strings.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/profile_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/pusher_service.h"
#include "social/api/enums/chat_rooms.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/chat_routes.h"
#include "social/api/records/settings.h"
#include "social/chat/chat_views.h"
#include "social/chat/game_chats.h"
#include "social/chat/user_settings.h"

namespace Lexaro {

using Chat = ChatRoomLexaroService;
using LexaroPlayerServiceHelper::GetIsSelf;

int Chat::PageSize() {
    return Settings::ChatRoomPageSize();
}
int Chat::MaxPages() {
    return Settings::ChatRoomMaxPagesToLoad();
}
bool Chat::IsEmojiSupportEnabled() {
    return Settings::ChatRoomEmojiEnabled();
}

// ---- The start ----

void Chat::Init() {
    _roomService->Initialize();
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomMessageDomainEvent>(
        [this](auto& event) { ReceiveMessage(event); });
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomMessageHiddenEvent>(
        [this](auto& event) { ShowAsHidden(event); });
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>(
        [](auto& e) { GameChats::CreateChatRooms(e.GameDtos); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameCreateEvent>(
        [](auto& e) { GameChats::CreateChatRooms({e.Game}); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (!e.IsPausedByAd && !e.IsPaused) RefreshActiveChatsRooms();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<NewsMissedEvent>([this](auto&) {
        // The channels of the chats are subscribed a moment later than the player's own. Before that,
        // RenewChannels would request them a second time.
        static constexpr float SecondsToRejoin = 1;
        // Another missed event within this second replaces the timeout, so the rooms are refreshed
        // once, a second after the last event.
        _refreshTimeout = TickerTimeout(SecondsToRejoin, [this] { RefreshActiveChatsRooms(); });
    });
    RefreshActiveChatsRooms();
}

void Chat::RefreshActiveChatsRooms() {
    // The empty step means that the lines below don't wait for the types. This is just another try
    // in case an earlier one has failed.
    EnsureMessageTypes([] {});
    _roomService->RenewChannels();
    GameChats::CreateChatRooms(Service<IGameDataService>()->Games());
    _roomService->LoadChatRoomData();
}

// Asks the server for the types of messages, unless they are known, and then calls `nextStep`. At the start,
// there may have been no connection.
void Chat::EnsureMessageTypes(Function<void()> nextStep) {
    // The next step runs at once if the types are known, otherwise after the answer has arrived.
    if (_factories.HasServerTypes()) return nextStep();
    auto onAnswer = _roomService->WithinSession(
        [this, then = std::move(nextStep)](const Ref<ResponseOf<InitResponse>>& answer) {
            if (auto& error = answer->Error) {
                Log()
                    .WithDimension("error_code", error->ErrorCode)
                    .WithDimension("error_message", error->Message)
                    .Error("Get message factories from server result in error");
            } else if (!answer->Data || answer->Data->MessageTypes.empty()) {
                Log().Error("Get message factories from server result failed");
            } else {
                _factories.SetServerTypes(answer->Data->MessageTypes);
            }
            // Runs after an error, too, so that the caller isn't left waiting. ReadMessages checks
            // for the types itself and then reports a failure.
            then();
        });
    _roomService->Requests->SendNetworkRequest(Api::ListMessageTypes(), std::move(onAnswer));
}

// ---- History ----

void Chat::ReadMessages(const Ref<ChatRoomModel>& room, Function<void(bool)> onLoaded) {
    auto request = Make<ReadMessagesRequest>();
    request->RoomId = room->RoomId;
    request->NumberOfMessages = PageSize();
    // Counts messages, not lines. After 20 messages with two day separators and a welcome, the
    // next page begins at 20, not at 23.
    request->Offset = room->RealMessagesCount;
    auto onAnswer =
        _roomService->WithinSession([this, room, resets = room->ResetCount, done = std::move(onLoaded)](
                                        const Ref<ResponseOf<ReadMessagesResponse>>& answer) {
            // The list was cleared while the request was on its way, so the page would no longer
            // fit. The callback isn't called in this case.
            if (room->ResetCount != resets) return;
            const bool success = answer->IsSuccess && _factories.HasServerTypes();
            if (success && answer->Data) AddPage(*room, answer->Data->ChatMessages);
            done(success);
        });
    EnsureMessageTypes([this, request, take = std::move(onAnswer)]() mutable {
        _roomService->Requests->SendNetworkRequest(Api::ReadMessages(request), std::move(take));
    });
}

void Chat::AddPage(ChatRoomModel& room, const std::vector<Ref<ChatMessageDto>>& page) {
    // A page that isn't full is the last one. With a page size of 20, 13 messages end the history,
    // while exactly 20 lead to one more request, which may come back empty.
    room.IsAtBeginning = int(page.size()) < PageSize();
    ChatLines lines;
    auto addDateBefore = [&](const ChatRoomMessageModel& next) {
        if (auto day = _factories.DaySeparator(lines.empty() ? nullptr : lines.back().Get(), next)) {
            lines.push_back(day);
        }
    };
    // The page has to run from the oldest message to the newest, because the lines are put above
    // the existing ones in this order.
    for (size_t i = 0; i < page.size(); ++i) {
        auto line = _factories.Create(*page[i], room);
        // A message that arrived live is in the room and was counted by AppendMessages, so it must
        // not be counted twice.
        if (line && room.ContainMessage(*line)) continue;
        // Messages that can't be shown are counted, too: the next page begins after so many.
        ++room.RealMessagesCount;
        if (!line) continue;
        addDateBefore(*line);
        // Only messages by players count as unread. PlayerId is 0 for messages by the server, even for those
        // about a player, who is their line->SenderId.
        const int sender = page[i]->PlayerId;
        // The heading goes directly above the first unread message, below the day separator. Once
        // the room has one, older pages don't add another.
        const bool isFirstUnread = !room.PendingMessageModel && sender > 0 && !GetIsSelf(sender) &&
            line->Timestamp > room.LastReadDateTime;
        if (isFirstUnread) {
            room.PendingMessageModel =
                _factories.PendingMessages(line->Timestamp, room.PendingMessagesToRead);
            lines.push_back(room.PendingMessageModel);
        }
        lines.push_back(line);
    }
    // The welcome has no date, and stays above all messages.
    auto firstDated =
        std::ranges::find_if(room.Messages, [](auto& line) { return line->Timestamp != DateTime::Min(); });
    // The day may change just where this page meets the lines loaded before, so the old top line
    // is compared with the last new one. This changes only the local list, so the iterator stays
    // valid for the insertion.
    if (firstDated != room.Messages.end()) addDateBefore(**firstDated);
    room.Messages.insert(firstDated, lines.begin(), lines.end());
    // Has to come after the insertion, because a refused message finds its place by the dates
    // around it.
    AddUnsentMessages(room);
}

// Puts the messages that the server has refused between the others, by their time.
void Chat::AddUnsentMessages(ChatRoomModel& room) {
    for (auto& unsent : room.UnsentMessages) {
        if (room.ContainMessage(*unsent)) continue;
        // Looks for a later date, not an equal one, so a refused message goes below a line of the
        // same time.
        auto next = std::ranges::find_if(
            room.Messages, [&](auto& line) { return line->Timestamp > unsent->Timestamp; });
        const auto* previous = next == room.Messages.begin() ? nullptr : std::prev(next)->Get();
        // For example, if the loaded lines begin at 10:00, a refused message from 9:30 waits here
        // until an older page is added or the beginning is reached.
        const bool isOldest = !previous || previous->Timestamp == DateTime::Min();
        if (isOldest && !room.IsAtBeginning) continue;  // it belongs to a page that isn't loaded yet
        auto day = _factories.DaySeparator(previous, *unsent);
        // Inserting may move the list in memory, so the returned position is used from here on.
        // The separator then goes in front of the message, which gives the order previous line,
        // day, message.
        next = room.Messages.insert(next, unsent);
        if (day) room.Messages.insert(next, day);
    }
}

void Chat::ResetChatRoomModel(ChatRoomModel& room) {
    room.Messages.clear();
    room.RealMessagesCount = 0;
    room.IsAtBeginning = false;
    room.PendingMessageModel = nullptr;
    // Tells answers that are still on their way that they are out of date, see ReadMessages.
    // UnsentMessages isn't cleared, because the server doesn't have these messages; AddPage puts
    // them back.
    ++room.ResetCount;
    std::erase_if(_batchOfMessages, [&](auto& batch) { return batch.first.Get() == &room; });
}

// When a chat stays open over midnight, its "Today" has to become "Yesterday".
static void RefreshDayNames(const ChatRoomModel& room) {
    for (auto& line : room.Messages) {
        if (line->MessageViewTemplate != MessageViewTemplate::TIMESTAMP) continue;
        line->Message = ReadableChatRoomFormatDatetime(line->LocalTimestamp());
        line->RaiseChange();
    }
}

ChatLines Chat::AppendMessages(ChatRoomModel& room, const ChatLines& messages) {
    // Holds the lines that were really added, separators included. It stays empty if all messages
    // were in the room before.
    ChatLines added;
    for (auto& message : messages) {
        // A page that was loaded in the meantime may have the message already.
        if (room.ContainMessage(*message)) continue;
        const auto* last = room.Messages.empty() ? nullptr : room.Messages.back().Get();
        auto day = _factories.DaySeparator(last, *message);
        // A new separator means that the day has changed since the last line, so the names of the
        // earlier days may be out of date.
        if (day) RefreshDayNames(room);
        for (auto& line : {day, message}) {
            if (line) added.push_back(room.Messages.emplace_back(line));
        }
        // Just the message counts, not its separator, because the server knows nothing of
        // separators.
        ++room.RealMessagesCount;
    }
    return added;
}

// ---- Sending ----

ChatLines Chat::ShowOwnMessage(ChatRoomModel& room, MessageType type, const Text& message) {
    // Messages that have arrived already stand above this one. Without an open chat, there is only the speech
    // bubble on the board, where this one would replace them before they are seen.
    if (Service<IPopupsService>()->IsPopupOpen()) LoadBatchedMessages();
    // The message is put together like one from the server, so that the same factory can turn it
    // into a line.
    ChatMessageDto ownMessage;
    ++_ownMessageCount;
    // A provisional id, such as "own-1", until ConfirmMessage replaces it with the server's.
    ownMessage.MessageId = Concat("own-", _ownMessageCount);
    ownMessage.MessageType = EnumName(type);
    ownMessage.PlayerId = Service<ILexaroProfileService>()->Self()->UserId;
    ownMessage.Message = message;
    ownMessage.TimeStamp = Clock::Instance()->ServerTime();
    auto line = _factories.Create(ownMessage, room);
    // A message that can't be shown is still sent, since the callers go on with the empty list.
    if (!line) return {};
    auto added = AppendMessages(room, {line});
    ChatRoomNewMessageSentEvent::Raise(line, room.RoomId);
    return added;
}

// Sends a message that is shown already, after all earlier ones.
template <class Answer>
void Chat::SendShownMessage(
    const Ref<ChatRoomModel>& room, TypedRequest<Answer> request, const ChatLines& shown) {
    auto onAnswer = _roomService->WithinSession(
        [this, room, line = shown.empty() ? nullptr : shown.back()](const Ref<ResponseOf<Answer>>& answer) {
            // The front of the queue is the request that has just been answered. It stays there
            // while it is on its way, so that SendShownMessage can see that it has to wait.
            _outbox.pop_front();
            if (!_outbox.empty()) _outbox.front()();
            if (line) ConfirmMessage(*room, line, answer->Data ? answer->Data->SentMessage : nullptr);
        });
    // The request and its callback are moved out when the entry runs, so an entry can be run only
    // once.
    _outbox.push_back([this, request = std::move(request), take = std::move(onAnswer)]() mutable {
        _roomService->Requests->SendNetworkRequest(std::move(request), std::move(take));
    });
    // A size of 1 means that nothing else is on its way. If three messages are written quickly,
    // the first is sent at once, and the second and third each wait for the answer before them,
    // which keeps their order.
    if (_outbox.size() == 1) _outbox.front()();
}

// Called when the server has answered. `sent` is null if it has refused the message.
void Chat::ConfirmMessage(
    ChatRoomModel& room, const Ref<ChatRoomMessageModel>& line, const Ref<ChatMessageDto>& sent) {
    if (sent) {
        // The server's id has to be set before ShowMessage looks for duplicates. Otherwise a copy
        // that came with the history wouldn't be recognised, and the message would appear twice.
        line->MessageId = sent->MessageId;
        line->Timestamp = sent->TimeStamp;  // HideMessage needs the server's date
    }
    ShowMessage(room, line);  // the others may have been loaded again in the meantime, without this one
    if (!sent) {
        line->IsUnsent = true;
        room.UnsentMessages.push_back(line);
        // AppendMessages has counted the line, but the server doesn't have it. With 20 loaded
        // messages and a refused one, the count goes from 21 back to 20, so the next page doesn't
        // skip a message.
        --room.RealMessagesCount;
    }
    line->RaiseChange();
}

ChatLines Chat::SendMessage(const Ref<ChatRoomModel>& room, const Text& message) {
    if (room->RoomId.Empty() || Trim(message).empty()) {
        Log().Error("ChatRoom Id is empty or null");
        return ChatLines();
    }
    auto request = Make<SendMessageRequest>();
    request->RoomId = room->RoomId;
    request->Message = message;
    // Shown before the request is made, so the player sees the message without waiting for the
    // server.
    auto shown = ShowOwnMessage(*room, MessageType::TEXT, message);
    SendShownMessage(room, Api::SendMessage(request), shown);
    return shown;
}

ChatLines Chat::SendQuickReaction(const Ref<ChatRoomModel>& room, const Text& reactionId) {
    auto request = Make<SendQuickReactionRequest>();
    request->RoomId = room->RoomId;
    request->QuickReaction = reactionId;
    auto shown = ShowOwnMessage(*room, MessageType::QUICK_REACTION, reactionId);
    SendShownMessage(room, Api::SendQuickReaction(request), shown);
    return shown;
}

void Chat::HideMessage(
    const Text& roomId, const Ref<ChatRoomMessageModel>& message, Function<void()> onHidden) {
    auto request = Make<HideMessageRequest>();
    request->RoomId = roomId;
    request->TimeStamp = message->Timestamp;
    // The line changes in the callback, so the old text stays on the screen until then.
    _roomService->Requests->SendNetworkRequest(
        Api::HideMessage(request), _roomService->BeginChange([message, hidden = std::move(onHidden)] {
            message->Message = ChatRoomMessageFactories::HiddenText();
            message->IsHidden = true;
            hidden();
        }));
}

// ---- Receiving ----

bool Chat::CanReadMessage(const Text& roomId, const ChatMessageDto& message) const {
    if (message.MessageType != EnumName(MessageType::TEXT) &&
        message.MessageType != EnumName(MessageType::QUICK_REACTION)) {
        // Other types pass without a look at the sender, even in a muted room. Texts and reactions
        // by the player are refused below, since ShowOwnMessage has shown them already.
        return true;
    }
    const int sender = message.PlayerId;
    // What is written in a muted room is loaded with its history at the next visit.
    return !GetIsSelf(sender) && !_roomService->IsUserMuted(sender) && !_roomService->IsUserBlocked(sender) &&
        !_roomService->IsRoomMuted(roomId);
}

void Chat::ReceiveMessage(const ChatRoomMessageDomainEvent& event) {
    if (!event.Message) return Log().Error("Received a null message in ChatRoomMessageDomainEvent");
    auto room = _roomService->TryGetChatRoomModel(event.RoomId);
    if (!room) {
        return Log()
            .WithDimension("chat_room_id", event.RoomId)
            .Error("Received a message for a non existing ChatRoom");
    }
    if (!CanReadMessage(event.RoomId, *event.Message)) return;
    auto line = _factories.Create(*event.Message, *room);
    if (!line) return;
    if (!GetIsSelf(event.Message->PlayerId)) return AddReceivedMessageToBatch(room, line);
    // What the player has done, such as sending an invitation, is shown at once and doesn't count as unread.
    ShowMessage(*room, line);
}

void Chat::ShowMessage(ChatRoomModel& room, const Ref<ChatRoomMessageModel>& line) {
    const auto added = AppendMessages(room, {line});
    // A message that was in the room already raises no event, so views don't draw it again.
    if (!added.empty()) ChatRoomNewMessagesReceivedEvent::Raise(added, room.RoomId);
}

void Chat::AddReceivedMessageToBatch(
    const Ref<ChatRoomModel>& room, const Ref<ChatRoomMessageModel>& message) {
    // The first waiting message starts the timer, and later ones don't restart it, so a steady
    // flow can't put off the update. If the delay were 2 seconds, messages at 0, 1 and 1.9 would
    // all appear at 2.
    if (!_messagesBatchTimer) {
        const float delay = Settings::ChatRoomBatchedMessagesDelay();
        _messagesBatchTimer = TickerTimeout(delay, [this] { LoadBatchedMessages(); });
    }
    // There is one entry for each room, in the order in which the rooms got their first waiting
    // message.
    auto batch = std::ranges::find(_batchOfMessages, room, [](auto& entry) { return entry.first; });
    if (batch == _batchOfMessages.end()) {
        _batchOfMessages.push_back({room, {message}});
    } else {
        batch->second.push_back(message);
    }
}

std::optional<DateTime> Chat::FirstDateInBatch(const ChatRoomModel& room) const {
    std::optional<DateTime> first;
    for (auto& [waitingRoom, messages] : _batchOfMessages) {
        for (auto& message : messages) {
            // A waiting message that has also come with a page is on the screen already, so it
            // doesn't count as waiting.
            if (waitingRoom.Get() == &room && !room.ContainMessage(*message)) {
                first = std::min(first.value_or(message->Timestamp), message->Timestamp);
            }
        }
    }
    return first;
}

void Chat::LoadBatchedMessages() {
    // The batch is emptied before the loop, so what arrives while listeners react goes into a new
    // one. If the timer fires after ShowOwnMessage has loaded the batch early, there is simply
    // nothing to do.
    for (auto& [room, messages] : std::exchange(_batchOfMessages, {})) {
        const auto added = AppendMessages(*room, messages);
        if (added.empty()) continue;
        // Like on the server, messages without a sender don't count as unread.
        const auto sentByPlayers =
            std::ranges::count_if(added, [](auto& line) { return line->SenderId > 0; });
        // The count is updated before the event, so listeners that ask for it get the new number.
        _roomService->AddUnreadMessages(*room, int(sentByPlayers));
        ChatRoomNewMessagesReceivedEvent::Raise(added, room->RoomId);
        // One toast for each room and batch, with the message that arrived first, however many are
        // waiting.
        if (room->Config.ToastCallback) room->Config.ToastCallback(*messages.front(), room);
    }
}

void Chat::ShowAsHidden(const ChatRoomMessageHiddenEvent& event) {
    auto room = _roomService->TryGetChatRoomModel(event.RoomId);
    if (!room) return;
    LoadBatchedMessages();  // the message may be one of them
    const auto shown =
        std::ranges::find(room->Messages, event.MessageId, [](auto& line) { return line->MessageId; });
    // A message on a page that isn't loaded needs no change here. One that HideMessage has dealt
    // with is marked already and raises no second signal.
    if (shown == room->Messages.end() || (*shown)->IsHidden) return;
    auto& line = **shown;
    // The message may have been a quick reaction. As the replacement is a text, the line needs a
    // text template on the side of its sender.
    line.MessageViewTemplate =
        GetIsSelf(line.SenderId) ? MessageViewTemplate::TEXT_SELF : MessageViewTemplate::TEXT_OPPONENT;
    line.Message = ChatRoomMessageFactories::HiddenText();
    line.IsHidden = true;
    room->MessageHidden.Raise();
}

// ---- For other features ----

int Chat::PendingMessagesToRead(const Text& roomId) const {
    auto room = _roomService->TryGetChatRoomModel(roomId);
    // An unknown room has nothing to read, so the result is 0 rather than an error.
    return room ? room->PendingMessagesToRead : 0;
}

bool Chat::IsSilenced(const Text& roomId) const {
    auto room = _roomService->TryGetChatRoomModel(roomId);
    return room && (_roomService->IsRoomMuted(roomId) || _roomService->IsConversationMuted(room->UserIds()));
}

void Chat::OpenChatRoomPopup(GameMode mode) {
    auto controller =
        GameModeExtensions::IsModern(mode) ? GameChats::CreateChatRoomController(mode) : nullptr;
    if (!controller) return;
    LogInfo()
        .WithDimension("chat_room_id", controller->Room->RoomId)
        .Message("Chat Room Id in the open ChatRoom Popup action");
    Service<IPopupsService>()->OpenPopup(Make<ChatRoomPopupConfig>(controller));
}

void Chat::OpenPlayerSettings(const Ref<LexaroPlayerModel>& player) {
    OpenChatRoomSettingsPopup({.User = player, .FromProfile = true});
}

void Chat::ToggleQuickReactions(Node& parent, Action<> onClose) {
    // There are three cases: an open panel is toggled shut, a loaded one is bound to the current
    // duel and toggled, and otherwise the panel is loaded first.
    if (AreQuickReactionsOpen()) return _reactionsPanel->ToggleVM();
    auto controller = GameChats::CreateChatRoomController(GameMode::DUEL);
    if (!controller) return;
    // The panel was loaded earlier in this match.
    if (_reactionsPanel) {
        // The controller is made anew for this call, so the panel mustn't keep the one from its
        // last use.
        _reactionsPanel->Bind(controller);
        _reactionsPanel->CloseAction = onClose;
        _reactionsPanel->node->SetSiblingIndex(std::numeric_limits<int>::max());
        return _reactionsPanel->ToggleVM();
    }
    _reactionsPanelLoad = Service<IAssetService>()->CreateGameObjectAsync(
        {"Lexaro_ReactionsChat", "gamemodes/lexaro/prefabs.ab"},
        [=, this](Node* panel) {
            // If loading fails, the pointer stays null, and the next call tries to load the panel
            // again.
            if (!panel) return;
            _reactionsPanel = panel->Get<ChatReactionsKeyboardVM>();
            _reactionsPanel->CloseAction = onClose;
            _reactionsPanel->Bind(controller);
        },
        &parent, "GameBoard");
}

void Chat::UnloadQuickReactions() {
    _reactionsPanelLoad = {};
    // The pointer is cleared before the node is destroyed, so AreQuickReactionsOpen can't look at
    // a panel that is gone.
    if (auto panel = std::exchange(_reactionsPanel, nullptr)) panel->node->Destroy();
}

bool Chat::AreQuickReactionsOpen() const {
    // Also false while the panel is still being loaded.
    return _reactionsPanel && _reactionsPanel->State() == ChatReactionsKeyboardVM::ChatState::OPENED;
}

}
