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
    _core->Initialize();
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomMessageDomainEvent>(
        [this](auto& pushed) { Receive(pushed); });
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>(
        [](auto& e) { GameChats::CreateChatRooms(e.GameDtos); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameCreateEvent>(
        [](auto& e) { GameChats::CreateChatRooms({e.Game}); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (!e.IsPausedByAd && !e.IsPaused) RefreshActiveChatsRooms();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<NewsMissedEvent>([this](auto&) {
        _missedNews = TickerTimeout(SecondsToRejoin, [this] { RefreshActiveChatsRooms(); });
    });
    RefreshActiveChatsRooms();
}

void Chat::RefreshActiveChatsRooms() {
    WithMessageTypes([] {});
    _core->RenewChannels();
    GameChats::CreateChatRooms(Service<IGameDataService>()->Games());
    _core->LoadChatRoomData();
}

// Asks the server for the types of messages, unless they are known, and then calls `then`. At the start,
// there may have been no connection.
void Chat::WithMessageTypes(Function<void()> then) {
    if (_factories.HasServerTypes()) return then();
    auto take = _core->Petition([this, then = std::move(then)](const Ref<ResponseOf<InitResponse>>& answer) {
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
        then();
    });
    _core->Requests->SendNetworkRequest(Api::ListMessageTypes(), std::move(take));
}

// ---- History ----

void Chat::ReadMessages(const Ref<ChatRoomModel>& room, Function<void(bool)> done) {
    auto request = Make<ReadMessagesRequest>();
    request->RoomId = room->RoomId;
    request->NumberOfMessages = PageSize();
    request->Offset = room->RealMessagesCount;
    auto take = _core->Petition([this, room, resets = room->Resets, done = std::move(done)](
                                    const Ref<ResponseOf<ReadMessagesResponse>>& answer) {
        if (room->Resets != resets) return;
        const bool success = answer->IsSuccess && _factories.HasServerTypes();
        if (success && answer->Data) AddPage(*room, answer->Data->ChatMessages);
        done(success);
    });
    WithMessageTypes([this, request, take = std::move(take)]() mutable {
        _core->Requests->SendNetworkRequest(Api::ReadMessages(request), std::move(take));
    });
}

void Chat::AddPage(ChatRoomModel& room, const std::vector<Ref<ChatMessageDto>>& page) {
    room.IsAtBeginning = int(page.size()) < PageSize();
    ChatLines lines;
    auto addDateBefore = [&](const ChatRoomMessageModel& next) {
        if (auto day = _factories.DaySeparator(lines.empty() ? nullptr : lines.back().Get(), next)) {
            lines.push_back(day);
        }
    };
    for (size_t i = 0; i < page.size(); ++i) {
        auto line = _factories.Create(*page[i], room);
        if (line && room.ContainMessage(*line)) continue;
        // Messages that can't be shown are counted, too: the next page begins after so many.
        ++room.RealMessagesCount;
        if (!line) continue;
        addDateBefore(*line);
        // Only messages by players count as unread. PlayerId is 0 for messages by the server, even for those
        // about a player, who is their line->SenderId.
        const int sender = page[i]->PlayerId;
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
    auto first =
        std::ranges::find_if(room.Messages, [](auto& line) { return line->Timestamp != DateTime::Min(); });
    if (first != room.Messages.end()) addDateBefore(**first);
    room.Messages.insert(first, lines.begin(), lines.end());
}

void Chat::ResetChatRoomModel(ChatRoomModel& room) {
    room.Messages.clear();
    room.RealMessagesCount = 0;
    room.IsAtBeginning = false;
    room.PendingMessageModel = nullptr;
    ++room.Resets;
    std::erase_if(_batchOfMessages, [&](auto& waiting) { return waiting.first.Get() == &room; });
}

// When a chat stays open over midnight, its "Today" has to become "Yesterday".
static void RenameDays(const ChatRoomModel& room) {
    for (auto& line : room.Messages) {
        if (line->MessageViewTemplate != MessageViewTemplate::TIMESTAMP) continue;
        line->Message = ReadableChatRoomFormatDatetime(line->LocalTimestamp());
        line->RaiseChange();
    }
}

ChatLines Chat::Append(ChatRoomModel& room, const ChatLines& messages) {
    ChatLines added;
    for (auto& message : messages) {
        // A page that was loaded in the meantime may have the message already.
        if (room.ContainMessage(*message)) continue;
        const auto* last = room.Messages.empty() ? nullptr : room.Messages.back().Get();
        auto day = _factories.DaySeparator(last, *message);
        if (day) RenameDays(room);
        for (auto& line : {day, message}) {
            if (line) added.push_back(room.Messages.emplace_back(line));
        }
        ++room.RealMessagesCount;
    }
    return added;
}

// ---- Sending ----

ChatLines Chat::ShowOwn(ChatRoomModel& room, MessageType type, const Text& message) {
    ChatMessageDto own;
    ++_ownMessages;
    own.MessageId = Concat("own-", _ownMessages);
    own.MessageType = EnumName(type);
    own.PlayerId = Service<ILexaroProfileService>()->Self()->UserId;
    own.Message = message;
    own.TimeStamp = Clock::Instance()->ServerTime();
    auto line = _factories.Create(own, room);
    if (!line) return {};
    auto added = Append(room, {line});
    ChatRoomNewMessageSentEvent::Raise(line, room.RoomId);
    return added;
}

// Takes the server's answer to a message that is shown already.
auto Chat::Confirmation(const Ref<ChatRoomModel>& room, const ChatLines& shown) {
    return _core->Petition([room, line = shown.empty() ? nullptr : shown.back()](const auto& answer) {
        if (!line) return;
        if (auto sent = answer->Data ? answer->Data->SentMessage : nullptr) {
            line->MessageId = sent->MessageId;
            line->Timestamp = sent->TimeStamp;  // HideMessage needs the server's date
        } else {
            line->IsUnsent = true;
            if (room->ContainMessage(*line)) --room->RealMessagesCount;
        }
        line->RaiseChange();
    });
}

ChatLines Chat::SendMessage(const Ref<ChatRoomModel>& room, const Text& message) {
    if (room->RoomId.Empty() || Trim(message).empty()) {
        Log().Error("ChatRoom Id is empty or null");
        return ChatLines();
    }
    auto request = Make<SendMessageRequest>();
    request->RoomId = room->RoomId;
    request->Message = message;
    auto shown = ShowOwn(*room, MessageType::TEXT, message);
    _core->Requests->SendNetworkRequest(Api::SendMessage(request), Confirmation(room, shown));
    return shown;
}

ChatLines Chat::SendQuickReaction(const Ref<ChatRoomModel>& room, const Text& reactionId) {
    auto request = Make<SendQuickReactionRequest>();
    request->RoomId = room->RoomId;
    request->QuickReaction = reactionId;
    auto shown = ShowOwn(*room, MessageType::QUICK_REACTION, reactionId);
    _core->Requests->SendNetworkRequest(Api::SendQuickReaction(request), Confirmation(room, shown));
    return shown;
}

void Chat::HideMessage(
    const Text& roomId, const Ref<ChatRoomMessageModel>& message, Function<void()> hidden) {
    auto request = Make<HideMessageRequest>();
    request->RoomId = roomId;
    request->TimeStamp = message->Timestamp;
    _core->Requests->SendNetworkRequest(
        Api::HideMessage(request), _core->Waiting([message, hidden = std::move(hidden)] {
            message->Message = ChatRoomMessageFactories::HiddenText();
            message->IsHidden = true;
            hidden();
        }));
}

// ---- Receiving ----

bool Chat::CanReadMessage(const Text& roomId, const ChatMessageDto& message) const {
    if (message.MessageType != EnumName(MessageType::TEXT) &&
        message.MessageType != EnumName(MessageType::QUICK_REACTION)) {
        return true;
    }
    const int sender = message.PlayerId;
    return !GetIsSelf(sender) && !_core->IsUserMuted(sender) && !_core->IsUserBlocked(sender) &&
        !_core->IsRoomMuted(roomId);
}

void Chat::Receive(const ChatRoomMessageDomainEvent& pushed) {
    if (!pushed.Message) return Log().Error("Received a null message in ChatRoomMessageDomainEvent");
    auto room = _core->TryGetChatRoomModel(pushed.RoomId);
    if (!room) {
        return Log()
            .WithDimension("chat_room_id", pushed.RoomId)
            .Error("Received a message for a non existing ChatRoom");
    }
    if (!CanReadMessage(pushed.RoomId, *pushed.Message)) return;
    auto line = _factories.Create(*pushed.Message, *room);
    if (!line) return;
    if (!GetIsSelf(pushed.Message->PlayerId)) return AddReceivedMessageToBatch(room, line);
    // What the player has done, such as sending an invitation, is shown at once and doesn't count as unread.
    const auto added = Append(*room, {line});
    if (!added.empty()) ChatRoomNewMessagesReceivedEvent::Raise(added, room->RoomId);
}

void Chat::AddReceivedMessageToBatch(
    const Ref<ChatRoomModel>& room, const Ref<ChatRoomMessageModel>& message) {
    if (!_messagesBatchTimer) {
        const float delay = Settings::ChatRoomBatchedMessagesDelay();
        _messagesBatchTimer = TickerTimeout(delay, [this] { LoadBatchedMessages(); });
    }
    auto waiting = std::ranges::find(_batchOfMessages, room, [](auto& entry) { return entry.first; });
    if (waiting == _batchOfMessages.end()) {
        _batchOfMessages.push_back({room, {message}});
    } else {
        waiting->second.push_back(message);
    }
}

std::optional<DateTime> Chat::FirstInBatch(const ChatRoomModel& room) const {
    std::optional<DateTime> first;
    for (auto& [waiting, messages] : _batchOfMessages) {
        for (auto& message : messages) {
            if (waiting.Get() == &room && !room.ContainMessage(*message)) {
                first = std::min(first.value_or(message->Timestamp), message->Timestamp);
            }
        }
    }
    return first;
}

void Chat::LoadBatchedMessages() {
    for (auto& [room, messages] : std::exchange(_batchOfMessages, {})) {
        const auto added = Append(*room, messages);
        if (added.empty()) continue;
        // Like on the server, messages without a sender don't count as unread.
        const auto sentByPlayers =
            std::ranges::count_if(added, [](auto& line) { return line->SenderId > 0; });
        _core->CountArrivals(*room, int(sentByPlayers));
        ChatRoomNewMessagesReceivedEvent::Raise(added, room->RoomId);
        if (room->Config.ToastCallback) room->Config.ToastCallback(*messages.front(), room);
    }
}

// ---- For other features ----

int Chat::PendingMessagesToRead(const Text& roomId) const {
    auto room = _core->TryGetChatRoomModel(roomId);
    return room ? room->PendingMessagesToRead : 0;
}

bool Chat::IsSilenced(const Text& roomId) const {
    auto room = _core->TryGetChatRoomModel(roomId);
    return room && (_core->IsRoomMuted(roomId) || _core->IsConversationMuted(room->UserIds()));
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
    if (AreQuickReactionsOpen()) return _reactions->ToggleVM();
    auto controller = GameChats::CreateChatRoomController(GameMode::DUEL);
    if (!controller) return;
    // The panel was loaded earlier in this match.
    if (_reactions) {
        _reactions->Bind(controller);
        _reactions->CloseAction = onClose;
        _reactions->node->SetSiblingIndex(std::numeric_limits<int>::max());
        return _reactions->ToggleVM();
    }
    _reactionsLoad = Service<IAssetService>()->CreateGameObjectAsync(
        {"Lexaro_ReactionsChat", "gamemodes/lexaro/prefabs.ab"},
        [=, this](Node* panel) {
            if (!panel) return;
            _reactions = panel->Get<ChatReactionsKeyboardVM>();
            _reactions->CloseAction = onClose;
            _reactions->Bind(controller);
        },
        &parent, "GameBoard");
}

void Chat::UnloadQuickReactions() {
    _reactionsLoad = {};
    if (auto panel = std::exchange(_reactions, nullptr)) panel->node->Destroy();
}

bool Chat::AreQuickReactionsOpen() const {
    return _reactions && _reactions->State() == ChatReactionsKeyboardVM::ChatState::OPENED;
}

}
