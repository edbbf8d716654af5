// A message in a chat, and the events for messages that were sent or received.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/mvvm/view_interfaces.h"

namespace Lexaro {

enum class MessageViewTemplate : int32_t {
    NONE = -1,
    TEXT_SELF = 0,
    TEXT_OPPONENT,
    MATCH_SUMMARY,
    TIMESTAMP,
    EMOTE_SELF,
    EMOTE_OPPONENT,
    PHRASE_SELF,
    PHRASE_OPPONENT,
    MESSAGES_PENDING_TO_READ = 8,
    WELCOME,
    TOURNAMENT_CHAMPION,
    TOURNAMENT_ROUND,
    GAMEROOM_WELCOME,
    EDUCATION_COACH_MESSAGE,
    LIVEPVP_BLOCK = 100,
    LIVEPVP_DECLINED_SELF,
    LIVEPVP_DECLINED_OPPONENT,
    LIVEPVP_NO_RESPONSES_SELF,
    LIVEPVP_NO_RESPONSES_OPPONENT,
    LIVEPVP_SUCCESS = 105,
    LIVEPVP_PENDING_INVITE_SELF,
    LIVEPVP_PENDING_INVITE_OPPONENT,
    LIVEOPS_BLOCK = 10000,
};

struct ChatRoomMessageModel : ModelBase, IViewTemplateModel {
    Text MessageId;  // from the server, unless only this device shows the line
    ::Lexaro::MessageViewTemplate MessageViewTemplate{};
    int SenderId = 0;
    Text Message;        // shown without interpreting markup
    DateTime Timestamp;  // UTC; DateTime::Min() for lines without a date, such as the welcome
    bool IsHidden = false;
    // The player's own message, which the server has refused or never received.
    bool IsUnsent = false;
    // Whether the line above is by the same sender, so that the name isn't repeated. Set before the line is
    // first shown.
    std::optional<bool> HasSameSender;

    ChatRoomMessageModel(Text id, ::Lexaro::MessageViewTemplate view, int senderId, Text message,
        DateTime timestamp, bool isHidden = false)
        : MessageId(std::move(id)),
          MessageViewTemplate(view),
          SenderId(senderId),
          Message(std::move(message)),
          Timestamp(timestamp),
          IsHidden(isHidden) {}

    DateTime LocalTimestamp() const { return Timestamp.ToLocalTime(); }
    int ViewTemplateValue() const override { return int(MessageViewTemplate); }
    bool Equals(const ChatRoomMessageModel& other) const {
        return MessageId == other.MessageId && Message == other.Message && SenderId == other.SenderId &&
            MessageViewTemplate == other.MessageViewTemplate;
    }
};

// Raised when the player's new message is shown, right before it is sent.
struct ChatRoomNewMessageSentEvent : SingletonEvent<ChatRoomNewMessageSentEvent> {
    Ref<ChatRoomMessageModel> Message;
    Text RoomId;
};

struct ChatRoomNewMessagesReceivedEvent : SingletonEvent<ChatRoomNewMessagesReceivedEvent> {
    std::vector<Ref<ChatRoomMessageModel>> Messages;
    Text RoomId;
};

// The coach praises the player. The board shows this in its speech bubble, like a message of the chat.
struct EducationCoachPraiseMessageEvent : SingletonEvent<EducationCoachPraiseMessageEvent> {
    Ref<ChatRoomMessageModel> Message;
    Text RoomId;
};

}
