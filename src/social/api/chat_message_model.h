// One line of a conversation, and the news of lines that have come or gone out.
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
    Text MessageId;  // the server's; "" for what only this device shows
    ::Lexaro::MessageViewTemplate MessageViewTemplate{};
    int SenderId = 0;
    Text Message;        // never markup
    DateTime Timestamp;  // UTC; the least of all for a line that stands outside time
    bool IsHidden = false;
    bool IsUnsent = false;  // the player's own, which the server has refused or never got
    std::optional<bool> GoesOn;  // its sender has just been named; decided once, when it is first shown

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

// shown, and about to be sent
struct ChatRoomNewMessageSentEvent : SingletonEvent<ChatRoomNewMessageSentEvent> {
    Ref<ChatRoomMessageModel> Message;
    Text RoomId;
};

struct ChatRoomNewMessagesReceivedEvent : SingletonEvent<ChatRoomNewMessagesReceivedEvent> {
    std::vector<Ref<ChatRoomMessageModel>> Messages;
    Text RoomId;
};

// Shown in the board's speech bubble like a message of the room.
struct EducationCoachPraiseMessageEvent : SingletonEvent<EducationCoachPraiseMessageEvent> {
    Ref<ChatRoomMessageModel> Message;
    Text RoomId;
};

}
