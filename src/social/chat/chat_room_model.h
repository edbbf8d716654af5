// A chat room as this device knows it, and the messages that have more than a text.
#pragma once
#include "metagame/api/player_model.h"
#include "social/api/chat_message_model.h"
#include "social/api/records/chat_json.h"

namespace Lexaro {

using ChatLines = std::vector<Ref<ChatRoomMessageModel>>;
using ChatMembers = std::vector<Ref<LexaroPlayerModel>>;

// With Persistant, a new room subscribes to its channel. With Manual, the code that creates the room does.
enum class EMessageChannelSubscriptionMethod : int32_t { Persistant = 0, Manual = 1 };

struct ChatRoomModel;

struct ChatRoomConfiguration {
    EMessageChannelSubscriptionMethod MessageChannelSubscriptionMethod{};
    void (*ToastCallback)(const ChatRoomMessageModel& message, const Ref<ChatRoomModel>& room) = nullptr;
};

struct ChatRoomModel : ModelBase {
    const Text RoomId;
    ChatMembers Users;  // without the player
    const ChatRoomConfiguration Config;
    bool IsSubscribedToPusher = false;  // its channel was requested; the connection may be lost
    // The attempt to subscribe to its channel has ended. Unless it has failed, the server pushes new messages
    // from now on.
    Signal<> SubscriptionSettled;
    bool IsOnScreen = false;

    // The oldest first. Also contains the lines between messages: the welcome, dates and "3 new messages".
    ChatLines Messages;
    // The player's messages that the server has refused. They are kept when Messages is cleared.
    ChatLines UnsentMessages;
    // How many of the messages the server has. The next page begins after so many.
    int RealMessagesCount = 0;
    bool IsAtBeginning = false;  // whether the oldest message has been loaded
    // How often the messages were cleared. Pages that were requested before the last time are ignored.
    int ResetCount = 0;
    // The line "3 new messages" above the first unread message, or null.
    Ref<ChatRoomMessageModel> PendingMessageModel;
    Signal<> MessageHidden;  // a message has been removed for everybody

    DateTime LastReadDateTime;
    // The date of the newest message that the player has seen since the program's start. It is kept here
    // because the messages are cleared when they are loaded again.
    DateTime LastSeenDate;
    int PendingMessagesToRead = 0;

    // These are kept when the player leaves the chat.
    Text DraftMessage = "";
    std::vector<DateTime> RecentlySent;
    DateTime SpamCooldownDateTime;

    ChatRoomModel(Text roomId, ChatMembers users, ChatRoomConfiguration config)
        : RoomId(std::move(roomId)), Users(std::move(users)), Config(config) {}

    bool ContainMessage(const ChatRoomMessageModel& line) const {
        return std::ranges::any_of(Messages, [&](auto& message) { return message->Equals(line); });
    }
    Ref<LexaroPlayerModel> OnlyOpponent() const { return Users.size() == 1 ? Users[0] : nullptr; }
    std::vector<int> UserIds() const;
    // The date of the newest message by somebody else or the server. DateTime::Min() if there is none.
    DateTime LastDateOfOthers() const;
    void SetPendingMessagesToRead(int count);  // raises a ChatRoomPendingMessageEvent if it has changed
};

enum class ChatRoomQuickReactionType : int32_t { EMOTE = 0, PHRASE = 1 };

struct ChatRoomQuickReactionModel : ModelBase {
    ChatRoomQuickReactionType Type{};
    Text Key;  // sent in messages
    Text Name;  // the English text of a phrase
    bool Available = false;

    Text Phrase() const;  // in the player's language
};

enum class PlayerLifetimeWinsStatus : int32_t { Default = 0, IsLifetimeWinner = 1, IsLifetimeLoser = 2 };

struct ChatRoomMessageMatchSummaryPlayerModel : Object {
    Ref<LexaroPlayerModel> Player;
    int Score = 0, LifetimeWins = 0;
    bool IsWinner = false, IsSelf = false;
    PlayerLifetimeWinsStatus LifetimeWinsStatus{};
};

struct ChatRoomMessageMatchSummaryModel : ChatRoomMessageModel {
    using ChatRoomMessageModel::ChatRoomMessageModel;
    ::Kindrel::GameStatus GameStatus{};
    // The player's own summary comes last.
    std::vector<Ref<ChatRoomMessageMatchSummaryPlayerModel>> PlayerSummaries;
};

struct ChatRoomMessageWelcomeModel : ChatRoomMessageModel {
    using ChatRoomMessageModel::ChatRoomMessageModel;
    Text RoomId;
};

struct GameRoomMessageWelcomeModel : ChatRoomMessageModel {
    using ChatRoomMessageModel::ChatRoomMessageModel;
    Text RoomName;
};

struct TournamentSummaryMessageModel : ChatRoomMessageModel {
    using ChatRoomMessageModel::ChatRoomMessageModel;
    Ref<LexaroPlayerModel> Player;
    Text TournamentName, TournamentId;
    LexaroTournamentType TournamentType{};
    int PlayerScore = 0, OpponentScore = 0;
};

}
