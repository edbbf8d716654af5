// A chat room as this device knows it, and the lines that carry more than a text.
#pragma once
#include "metagame/api/player_model.h"
#include "social/api/chat_message_model.h"
#include "social/api/records/chat_json.h"

namespace Lexaro {

using ChatLines = std::vector<Ref<ChatRoomMessageModel>>;
using ChatMembers = std::vector<Ref<LexaroPlayerModel>>;

// Manual: whoever made the room does it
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
    bool IsSubscribedToPusher = false, IsOnScreen = false;

    ChatLines Messages;         // the oldest first
    int RealMessagesCount = 0;  // those of them that the server has: the next page begins behind so many
    bool IsAtBeginning = false;  // there are no older ones
    int Resets = 0;             // a page that was asked for before the last one no longer fits
    // among them: "3 new messages", above the first that was unread
    Ref<ChatRoomMessageModel> PendingMessageModel;

    DateTime LastReadDateTime;
    // up to when he has seen lines since the start; a new reading takes them from the list
    DateTime SeenBefore;
    int PendingMessagesToRead = 0;

    // These outlast a visit.
    Text DraftMessage = "";
    std::vector<DateTime> RecentlySent;
    DateTime SpamCooldownDateTime;

    ChatRoomModel(Text roomId, ChatMembers users, ChatRoomConfiguration config)
        : RoomId(std::move(roomId)), Users(std::move(users)), Config(config) {}

    bool ContainMessage(const ChatRoomMessageModel& line) const {
        return std::ranges::any_of(Messages, [&](auto& held) { return held->Equals(line); });
    }
    Ref<LexaroPlayerModel> OnlyOpponent() const { return Users.size() == 1 ? Users[0] : nullptr; }
    std::vector<int> UserIds() const;
    DateTime LastOfOthers() const;            // of their lines, or the server's; or the first day of all
    void SetPendingMessagesToRead(int count);  // tells everybody
};

enum class ChatRoomQuickReactionType : int32_t { EMOTE = 0, PHRASE = 1 };

struct ChatRoomQuickReactionModel : ModelBase {
    ChatRoomQuickReactionType Type{};
    Text Key;   // what a message carries
    Text Name;  // of a phrase, its English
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
    std::vector<Ref<ChatRoomMessageMatchSummaryPlayerModel>> PlayerSummaries;  // the player's own last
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
