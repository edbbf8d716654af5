/*
 * Keeps one chat in step between its room model, the services and the views bound to it. History
 * comes in through ReadPage, which ends in ReadMessagesFinished. What the player writes goes out
 * through SendDraft or QuickReactionPressed and ends in OnSent, which also counts messages for the
 * spam cooldown. Mutes, pauses and missed news arrive through the handlers in the constructor.
 * These paths share _isFirstPageLoaded: until it is set, nothing is marked as read and Reload has
 * no effect, so a view has to call ReadFirstPage first.
 */
#include "social/chat/chat_room_controller.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "framework/mvvm/client_events.h"
#include "platform/network/api/pusher_service.h"
#include "social/chat/user_settings.h"

namespace Lexaro {

Ref<ChatRoomConfig> ChatRoomController::DefaultConfig(std::string_view kind) {
    auto config = Make<ChatRoomConfig>();
    config->UseSpamControl = true;
    config->SpamConfig = Make<SpamControlConfig>();
    // With these numbers, the third message within 5 seconds starts a cooldown of 10 seconds.
    config->SpamConfig->NumMessagesToCheckSpam = 3;
    config->SpamConfig->SecondsIntervalToCheckSpam = 5;
    config->SpamConfig->CooldownSeconds = 10;
    if (kind.empty()) return config;

    auto screen = [](Text name) {
        auto asset = Make<ChatAssetConfig>();
        asset->AssetBundle = "popups/chatroom.ab";
        asset->AssetName = std::move(name);
        return asset;
    };
    config->HeaderAssetConfig = screen(Concat("ChatHeader", kind));
    config->ContentAssetConfig = screen(Concat("ChatContent", kind));
    config->KeyboardAssetConfig = screen("ChatKeyboardVersus");
    config->EmojisEnabled = true;
    config->ShowWelcomeMessage = true;
    // Has an effect only if MessageLimit is USE_LIMIT, see ShownMessages.
    config->MessageLimitAmount = 20;
    return config;
}

// Finds the messages that follow another one by the same sender, so that the name is shown only once.
static void MarkRepeatedSenders(const ChatLines& lines) {
    using enum MessageViewTemplate;
    auto isByOther = [](auto& line) {
        return std::ranges::count(
                   std::array{TEXT_OPPONENT, PHRASE_OPPONENT, EMOTE_OPPONENT}, line.MessageViewTemplate) > 0;
    };
    for (size_t i = 0; i < lines.size(); ++i) {
        auto& line = *lines[i];
        // A mark that is set stays. The other lines are checked again at each call, because an
        // older page may have put a new neighbour above them.
        if (line.HasSameSender) continue;
        auto* previous = i > 0 ? lines[i - 1].Get() : nullptr;
        const bool isSameSender =
            previous && isByOther(*previous) && isByOther(line) && previous->SenderId == line.SenderId;
        // The time is measured from the line directly above, not from the first of the run:
        // messages at 10:00, 10:04 and 10:08 show the name once, at 10:00. A day separator or an
        // own message in between ends the run.
        line.HasSameSender = isSameSender && line.Timestamp - previous->Timestamp < TimeSpan::FromMinutes(5);
    }
}

ChatRoomController::ChatRoomController(Ref<ChatRoomModel> room, Ref<ChatRoomConfig> config)
    : Room(std::move(room)), Config(config ? std::move(config) : DefaultConfig()) {
    auto onConditionChanged = [this](auto&) {
        // The messages are loaded again. Those that the player has seen aren't new any more.
        MarkAsRead();
        RaiseChange();
        UserConditionChangedState.Raise();
    };
    _connections += Room->OnChange([this] { RaiseChange(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChatRoomUserMuteStateChanged>(onConditionChanged);
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChatRoomUserBlockStateChanged>(onConditionChanged);
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChatRoomRoomMuteStateChanged>([=, this](auto& e) {
            if (e.RoomId == Room->RoomId) onConditionChanged(e);
        });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChatRoomNewMessagesReceivedEvent>([this](auto& e) {
            if (e.RoomId != Room->RoomId) return;
            // The lines in the event are the same objects as those in the room, so they have to be
            // marked before the views hear of them.
            MarkRepeatedSenders(Room->Messages);
            NewMessagesReceived.Raise(e.Messages);
        });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (!_isFirstPageLoaded) return;
        if (e.IsPaused) {
            MarkAsRead();
        } else {
            Reload();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<NewsMissedEvent>([this](auto&) {
        // Remembers what the player has seen. New messages may arrive before the missed ones are loaded.
        MarkAsRead();
    });
    _connections += Room->SubscriptionSettled.Connect([this] { Reload(); });
}

void ChatRoomController::Leave() {
    // The order matters. MarkAsRead does nothing once the flag is cleared, and it needs the batch
    // of waiting messages, which ResetChatRoomModel throws away.
    MarkAsRead();
    _isFirstPageLoaded = false;
    _chatService->ResetChatRoomModel(*Room);
}

void ChatRoomController::MarkAsRead() {
    if (_isFirstPageLoaded && IsInView()) {
        // The date is that of the oldest received message that isn't on the screen yet, or empty
        // if none is waiting.
        _roomService->MarkAsRead(*Room, _chatService->FirstDateInBatch(*Room));
    }
}

bool ChatRoomController::IsOpponentBlocked() const {
    auto opponent = Room->OnlyOpponent();
    return opponent && _roomService->IsUserBlocked(opponent->UserId);
}

void ChatRoomController::OpenSettingsPopup() {
    ChangeStateTo(KeyboardStateEnum::HIDE);
    OpenChatRoomSettingsPopup({.User = Room->OnlyOpponent(), .OpponentIDs = Room->UserIds()});
}

// ---- Messages ----

void ChatRoomController::ReadFirstPage() {
    // The messages are cleared now, so the date of the last one that the player has seen is kept.
    if (_isFirstPageLoaded && IsInView()) {
        // The maximum keeps the date from moving back when the loaded lines are older than what
        // was seen before.
        Room->LastSeenDate = std::max(Room->LastSeenDate, Room->LastDateOfOthers());
    }
    // This also raises ResetCount, so the answer for a page that is still on its way is dropped
    // and can't end up in the new list.
    _chatService->ResetChatRoomModel(*Room);
    _pageNumber = 0;
    ReadPage();
}

void ChatRoomController::Reload() {
    _reloadTimeout = TickerTimeout(0, [this] {
        // The flag is checked when the timeout fires, not when it is set, so a call to Leave in
        // between makes the reload do nothing.
        if (_isFirstPageLoaded) ReadFirstPage();
    });
}

void ChatRoomController::ReadNextPage() {
    const bool hasPages = Config->MessageLimit == MessageLimitType::USE_PAGINATION;
    if (!_isLoadingPage && hasPages && CanLoadMoreMessages()) ReadPage();
}

void ChatRoomController::ReadPage() {
    _isLoadingPage = true;
    // The answer may come after the chat was closed, so the callback doesn't keep the controller
    // alive and checks whether it still exists.
    auto onRead = [self = Weak(this)](bool success) {
        if (!self) return;
        self->_isLoadingPage = false;
        auto& room = *self->Room;
        // Has to be worked out before the number goes up. After a failure the number stays, so the
        // next call asks for the same page again.
        const bool isFirstPage = success && self->_pageNumber == 0;
        if (success) ++self->_pageNumber;
        if (isFirstPage) {
            self->_isFirstPageLoaded = true;
            if (self->Config->ShowWelcomeMessage) {
                room.Messages.insert(room.Messages.begin(), ChatRoomMessageFactories::Welcome(room));
            }
        }
        self->ReadMessagesFinished.Raise(success);
    };
    // A blocked opponent's messages aren't requested. The page counts as loaded and empty, so the
    // welcome and the finished signal still come, here before ReadPage returns.
    if (IsOpponentBlocked()) {
        onRead(true);
    } else {
        _chatService->ReadMessages(Room, onRead);
    }
}

bool ChatRoomController::CanLoadMoreMessages() const {
    return _pageNumber < _chatService->MaxPages() && !Room->IsAtBeginning;
}

ChatLines ChatRoomController::ShownMessages() const {
    auto& messages = Room->Messages;
    MarkRepeatedSenders(messages);
    if (Config->MessageLimit != MessageLimitType::USE_LIMIT) return messages;
    // With a limit of 20, a list of 50 lines gives the last 20 and a list of 5 gives all 5.
    // Separators and the welcome count as lines, too.
    const auto count = std::clamp<ptrdiff_t>(Config->MessageLimitAmount, 0, std::ssize(messages));
    return {messages.end() - count, messages.end()};
}

// ---- Writing ----

void ChatRoomController::ChangeStateTo(KeyboardStateEnum state) {
    if (_keyboardState == state) return;
    _keyboardState = state;
    RaiseChange();
}

// Whether a text that begins with "<" and ends with ">" is a tag, like <b> or <font="Lato" size=40>. The
// others, such as "<3 you >" and "<y and z>", are the player's words.
static bool IsTag(std::string_view text) {
    const bool beginsLikeTag =
        text.size() > 2 && (std::isalpha(uint8_t(text[1])) || text[1] == '/' || text[1] == '#');
    const bool isSentence = text.find(' ') != text.npos && text.find('=') == text.npos;
    return beginsLikeTag && !isSentence;
}

// Removes all tags but those of sprites, with which other clients write emojis.
Text ChatRoomController::RemoveRichText(std::string_view text) {
    // Something that isn't a tag loses just its first character to the result, so a tag further on
    // is still found: "<3 <b>you" becomes "<3 you". A "<" without a ">" after it is kept.
    std::string plain;
    while (!text.empty()) {
        const size_t end = text[0] == '<' ? text.find('>') : text.npos;
        const std::string tag = end == text.npos ? "" : ToLower(text.substr(0, end + 1));
        const bool isRemoved = IsTag(tag) && !tag.starts_with("<sprite") && !tag.starts_with("</sprite");
        if (!isRemoved) plain += text[0];
        text.remove_prefix(isRemoved ? end + 1 : 1);
    }
    return Trim(plain);
}

bool ChatRoomController::CanSendDraft() const {
    // A draft of nothing but tags and blanks, such as "<b> </b>", counts as empty.
    return !RemoveRichText(Room->DraftMessage).Empty();
}

bool ChatRoomController::IsOnSpamCooldown() const {
    const double secondsLeft = (Room->SpamCooldownDateTime - Clock::Instance()->ServerTime()).TotalSeconds();
    // A longer cooldown was set while the clock was ahead, so it doesn't count.
    return secondsLeft > 0 && Config->SpamConfig && secondsLeft <= Config->SpamConfig->CooldownSeconds;
}

bool ChatRoomController::CheckCooldown() {
    if (!IsOnSpamCooldown()) return true;
    ShowCooldownMessage.Raise();
    return false;
}

bool ChatRoomController::SendDraft() {
    if (!CheckCooldown() || !CanSendDraft()) return false;
    // The draft is emptied before SendMessage, which raises events while it runs, so listeners
    // find the input already cleared.
    const Text draft = std::exchange(Room->DraftMessage, "");
    OnSent(_chatService->SendMessage(Room, RemoveRichText(draft)));
    return true;
}

void ChatRoomController::QuickReactionPressed(const Text& reactionId) {
    if (CheckCooldown()) OnSent(_chatService->SendQuickReaction(Room, reactionId));
}

void ChatRoomController::OnSent(const ChatLines& lines) {
    const DateTime now = Clock::Instance()->ServerTime();
    if (auto& spamConfig = Config->SpamConfig) {
        // The dates are kept in the room, so they outlast this controller. Texts and quick
        // reactions count together. With the default numbers, messages sent at seconds 0, 2 and 4
        // leave three fresh dates, and the cooldown ends at second 14.
        auto& sentDates = Room->RecentlySent;
        sentDates.push_back(now);
        std::erase_if(sentDates, [&](DateTime date) {
            return !IsFresh(date, TimeSpan::FromSeconds(spamConfig->SecondsIntervalToCheckSpam), now);
        });
        if (std::ssize(sentDates) >= spamConfig->NumMessagesToCheckSpam) {
            Room->SpamCooldownDateTime = now.AddSeconds(spamConfig->CooldownSeconds);
        }
    }
    NewMessagesSent.Raise(lines);
}

}
