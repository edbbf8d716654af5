#include "server/social/chat.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game.h"
#include "rules/play/stats_events.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "server/core/content.h"
#include "server/economy/metagame.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"
#include "server/players/statistics.h"
#include "server/social/blocks.h"
#include "server/social/game_rooms.h"
#include "server/social/residents.h"
#include "server/social/tournaments.h"
#include "social/api/records/chat_json.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/chat_routes.h"
#include "social/api/records/profile.h"
#include "social/api/records/profile_stats.h"

namespace Lexaro::Server {

namespace Ids = ChatRoomIdGenerator;

static constexpr size_t MaxMessageLength = 500;
static constexpr int MaxPageSize = 200;
static constexpr int ServerSenderId = 0;  // the sender of the server's own messages

// ---- Members ----

// The members of a chat room, or none if it doesn't exist. The id of a room can name any people, but the room
// exists only if they have played together.
static std::vector<int> MembersOf(Database& database, const Text& roomId) {
    const auto [domain, id] = Ids::GetDomainFromId(roomId);
    const GameStore games(database);
    if (domain == Ids::ChatRoomTempIdPrefix) {
        auto playerIds = games.PlayersOf(id);
        if (Ids::GetChatRoomId(playerIds, StartContext::Random, id) == roomId) return playerIds;
    } else if (domain == Ids::ChatRoomIdPrefix) {
        const auto idParts = Split(id, "-");  // people come last
        const int person = ParseNumber<int>(idParts.back()).value_or(0);
        const int otherPlayer = ParseNumber<int>(idParts.front()).value_or(0);
        // Computer players have too many games to look through.
        if (!IsPerson(person)) return {};
        // Most requests come during a match, so this looks at the running games first.
        for (bool alsoPast : {false, true}) {
            for (auto& gameId : games.FindShared(person, otherPlayer, alsoPast)) {
                auto playerIds = games.PlayersOf(gameId);
                if (Ids::GetVersusChatRoomId(playerIds) == roomId) return playerIds;
            }
        }
    } else if (domain == Ids::GameRoom || domain == Ids::LexaroTournament) {
        // The chat of a tournament has the same members as its game room.
        const auto members =
            MembersOfGameRoom(database, domain == Ids::GameRoom ? id : RoomOfTournament(database, id));
        return {std::views::keys(members).begin(), std::views::keys(members).end()};
    }
    return {};
}

bool IsChatMember(Database& database, int userId, const Text& roomId) {
    const auto [domain, id] = Ids::GetDomainFromId(roomId);
    // This id names all members, so there is no need to look at any game.
    if (domain == Ids::ChatRoomIdPrefix && !std::ranges::count(Split(id, "-"), Text(Concat(userId)))) {
        return false;
    }
    return std::ranges::count(MembersOf(database, roomId), userId) > 0;
}

bool MayListenToChat(const Call& call, const Text& channel) {
    const Text prefix = Ids::GetChannelName("");
    return channel.View().starts_with(prefix.View()) &&
        IsChatMember(call.database, call.userId, channel.View().substr(prefix.Size()));
}

static Ref<Response> NotAMember() {
    return Response::Failure(LexaroErrors::ChatRoom::UnknownChatRoomMember);
}

// ---- Messages ----

static Text MessageIdOf(const Text& roomId, DateTime time) {
    return Concat(roomId, '-', time.Ticks());
}

static Ref<ChatMessageDto> MessageOf(const Text& roomId, const Database::Row& row) {
    auto message = Make<ChatMessageDto>();
    message->TimeStamp = DateTime(row[0].To<int64_t>(), DateTimeKind::Utc);
    message->PlayerId = row[1].To<int>();
    message->MessageType = row[2].As<Text>();
    message->Message = row[3].ToText();
    message->IsHidden = row[4].To<int>() != 0;
    message->MessageId = MessageIdOf(roomId, message->TimeStamp);
    return message;
}

// The message as the reader sees it. In rooms where strangers meet, bad words are always hidden. In the chats
// of opponents, the reader decides.
static Ref<ChatMessageDto> AsSeenBy(
    Database& database, int readerId, const Text& roomId, const ChatMessageDto& message) {
    auto visibleMessage = Make<ChatMessageDto>(message);
    if (message.MessageType != EnumName(MessageType::TEXT) || message.PlayerId == readerId) {
        return visibleMessage;
    }
    const bool areStrangers = Ids::GetDomainFromId(roomId).Domain != Ids::ChatRoomIdPrefix;
    if (areStrangers || FindProfile(database, readerId)->PrivacyHideSensitiveWords) {
        const auto filter = CommonServiceFactory::GetService<IBadWordFilter>().As<AllLanguageBadWordFilter>();
        visibleMessage->Message = filter->SymbolicFilter(message.Message);
    }
    return visibleMessage;
}

// Stores a message. The time is its key within the room, so no two messages of a room may have the same.
static Ref<ChatMessageDto> StoreMessage(
    Database& database, const Text& roomId, int senderId, MessageType type, const Text& text) {
    const int64_t lastTime =
        database.Run("SELECT ifnull(max(time), 0) FROM chat_messages WHERE room = ?", {roomId})[0][0]
            .To<int64_t>();
    const int64_t time =
        std::max(Clock::Instance()->ServerTime().Ticks(), lastTime + TimeSpan::PerMillisecond);
    database.Run("INSERT INTO chat_messages VALUES (?, ?, ?, ?, ?, 0)",
        {roomId, time, senderId, EnumName(type), text});
    return MessageOf(roomId, {time, senderId, EnumName(type), text, 0});
}

Ref<ChatMessageDto> PostMessage(
    Call& call, const Text& roomId, int senderId, MessageType type, const Text& text) {
    auto message = StoreMessage(call.database, roomId, senderId, type, text);
    for (int member : MembersOf(call.database, roomId)) {
        if (!IsPerson(member) || !FindIgnoredSenders(call.database, member, {senderId}).empty()) continue;
        ChatRoomMessageDomainEvent event;
        event.RoomId = roomId;
        event.Message = AsSeenBy(call.database, member, roomId, *message);
        call.push.Send(member, Ids::GetChannelName(roomId), event);
    }
    return message;
}

void PostLiveMatchInChat(Call& call, const GameDetailDto& game, int informedBy, LivePVPEventChatType type) {
    LivePVPEventChatMessage event;
    event.InformedBy = informedBy;
    event.Type = type;
    const bool isMissedInvitation =
        type == LivePVPEventChatType::NO_RESPONSES || type == LivePVPEventChatType::PENDING_INVITE;
    if (isMissedInvitation) {
        PostMessage(call, game.ChatRoomId(), informedBy, MessageType::LIVEPVP_INTERACTION, ToJson(event));
    } else {
        StoreMessage(call.database, game.ChatRoomId(), ServerSenderId, MessageType::LIVEPVP_INTERACTION,
            ToJson(event));
    }
}

void PostResultInChat(Database& database, const GameDetailDto& game) {
    if (!game.IsGameOver() || game.Players.size() < 2) return;
    ChatMessageMatchSummary summary;
    summary.WinnerId = TurnBasedGameEndEvent::WinnerOf(game);
    summary.GameStatus = game.Status;
    for (auto& player : game.Players) {
        const auto profile = FindProfile(database, player->UserId);
        if (!profile) continue;  // a computer player who was removed from opponents.json
        auto& line = *summary.PlayerSummaries.emplace_back(Make<ChatMessagePlayerMatchSummary>());
        line.PlayerId = player->UserId;
        line.PlayerScore = player->Score;
        line.PlayerLifetimeWins = ProfileStats(*StatisticsOf(database, *profile)).GameWins();
    }
    StoreMessage(database, game.ChatRoomId(), ServerSenderId, MessageType::MATCH_SUMMARY, ToJson(summary));
}

// ---- Reading ----

// The players who have written in the room since then, and whom the caller has muted or blocked: a list for
// json_each.
static Text IgnoredSendersIn(Call& call, const Text& roomId, DateTime since = {}) {
    std::set<int> senders;
    for (auto& row :
        call.database.Run("SELECT DISTINCT sender FROM chat_messages WHERE room = ? AND time > ?",
            {roomId, since.Ticks()})) {
        senders.insert(row[0].To<int>());
    }
    return Concat('[', Join(FindIgnoredSenders(call.database, call.userId, senders), ","), ']');
}

static Ref<Response> ListMessageTypes(Call&) {
    auto answer = Make<InitResponse>();
    for (auto type : EnumValues<MessageType>()) answer->MessageTypes.push_back(EnumName(type));
    return Response::Success<InitResponse>(answer);
}

// Pages are counted from the newest message. Within a page, the oldest one comes first.
static Ref<Response> ReadMessages(Call& call) {
    const auto request = call.Body<ReadMessagesRequest>();
    const Text& room = request->RoomId;
    if (!IsChatMember(call.database, call.userId, room)) return NotAMember();
    const auto rows = call.database.Run(
        "SELECT time, sender, type, text, hidden FROM chat_messages "
        "WHERE room = ? AND sender NOT IN (SELECT value FROM json_each(?)) "
        "ORDER BY time DESC LIMIT ? OFFSET ?",
        {room, IgnoredSendersIn(call, room),
            std::clamp(request->NumberOfMessages.value_or(MaxPageSize), 0, MaxPageSize),
            request->Offset.value_or(0)});
    auto answer = Make<ReadMessagesResponse>();
    for (auto& row : rows | std::views::reverse) {
        answer->ChatMessages.push_back(AsSeenBy(call.database, call.userId, room, *MessageOf(room, row)));
    }
    return Response::Success<ReadMessagesResponse>(answer);
}

// Returns -1 if the caller isn't a member of the room.
static int CountUnread(Call& call, const std::set<Text>& runningRooms, const LastReadDto& lastRead) {
    if (!runningRooms.contains(lastRead.RoomId) &&
        !IsChatMember(call.database, call.userId, lastRead.RoomId)) {
        return -1;
    }
    if (HasMutedRoom(call.database, call.userId, lastRead.RoomId)) return 0;
    return call.database
        .Run(
            "SELECT count(*) FROM chat_messages "
            "WHERE room = ? AND time > ? AND type != 'GAMEROOM_WELCOME' "
            "AND sender NOT IN (?, ?) AND sender NOT IN (SELECT value FROM json_each(?))",
            {lastRead.RoomId, lastRead.LastReadMessageDate.Ticks(), ServerSenderId, call.userId,
                IgnoredSendersIn(call, lastRead.RoomId, lastRead.LastReadMessageDate)})[0][0]
        .To<int>();
}

static Ref<Response> CountUnreadMessages(Call& call) {
    static constexpr size_t MaxRooms = 1000;
    const auto request = call.Body<ChatRoomCountRequest>();
    auto answer = Make<ChatRoomCountResponse>();
    // Most clients ask for the rooms of running matches. For these, CountUnread needn't look up the members.
    std::set<Text> runningRooms;
    for (auto& playerIds : GameStore(call.database).PlayersOfOpenGames(call.userId)) {
        runningRooms.insert(Ids::GetVersusChatRoomId(playerIds));
    }
    std::set<Text> countedRooms;
    for (auto& lastRead : request->LastSeenMessages | std::views::take(MaxRooms)) {
        if (!countedRooms.insert(lastRead->RoomId).second) continue;
        auto& unread = *answer->Unread.emplace_back(Make<UnreadCountDto>());
        unread.RoomId = lastRead->RoomId;
        unread.UnreadCount = CountUnread(call, runningRooms, *lastRead);
    }
    return Response::Success<ChatRoomCountResponse>(answer);
}

// ---- Writing ----

// How computer players answer in chats.
struct ChatManners : Record {
    double SecondsBetweenAnswers = 0, SecondsBetweenAnswersToWords = 0;
    int LongestGreeting = 0;  // the longest written message that gets an answer
    std::vector<Text> ToWords;  // possible reactions to a written message
    OrderedMap<Text, std::vector<Text>> ToReactions;  // possible reactions to each quick reaction

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(ChatManners, SecondsBetweenAnswers = 1, SecondsBetweenAnswersToWords = 2, ToWords = 3, ToReactions = 4,
    LongestGreeting = 5);

static const Content<ChatManners> chatManners{"chat_manners.json"};

// The server sends this request in the name of a computer player.
static constexpr Endpoint<> ReactRoute{HttpMethod::Post, "chat/react/{}/{}"};

void ScheduleReaction(Call& call, std::vector<int> opponents, const Text& roomId, const Text& reaction) {
    const auto ignored = FindIgnoredSenders(call.database, call.userId, {opponents.begin(), opponents.end()});
    std::erase_if(opponents, [&](int opponent) { return ignored.contains(opponent); });
    if (!opponents.empty()) {
        ScheduleErrand(call, PickRandom(opponents), ResidentSeconds(&ResidentManners::BeforeAnswer),
            ReactRoute(roomId, reaction));
    }
}

static Ref<Response> PostReaction(Call& call) {
    auto& roomId = call.pathArguments[0];
    auto& reaction = call.pathArguments[1];
    if (FindOpponent(call.userId) && IsChatMember(call.database, call.userId, roomId)) {
        PostMessage(call, roomId, call.userId, MessageType::QUICK_REACTION, reaction);
    }
    return Response::Success();
}

// Computer players answer with quick reactions only. They can't read written messages, so they react only to
// short ones, which are probably greetings, and only once in a while.
static void LetOpponentAnswer(
    Call& call, const Text& roomId, const std::vector<int>& members, const ChatMessageDto& message) {
    std::vector<int> opponents;
    std::ranges::copy_if(
        members, std::back_inserter(opponents), [](int member) { return FindOpponent(member); });
    if (opponents.empty()) return;
    const bool isText = message.MessageType == EnumName(MessageType::TEXT);
    const ChatManners& manners = *chatManners;
    if (isText && int(Utf16Length(message.Message)) > manners.LongestGreeting) return;
    const auto answers = isText ? manners.ToWords : manners.ToReactions.Get(message.Message);
    if (answers.empty()) return;
    const DateTime since = message.TimeStamp.AddSeconds(
        -(isText ? manners.SecondsBetweenAnswersToWords : manners.SecondsBetweenAnswers));
    // If a computer player has answered since then, or is about to, no other one does.
    for (auto& row : call.database.Run(
             "SELECT sender, text FROM chat_messages WHERE room = ?1 AND time > ?2 "
             "UNION ALL SELECT user, replace(route, ?3, '') FROM errands WHERE route LIKE ?3 || '%'",
             {roomId, since.Ticks(), ReactRoute(roomId, "").Endpoint})) {
        // Not every reaction is an answer to a written message: a greeting, for instance, isn't.
        const bool isSameKind = !isText || std::ranges::count(answers, row[1].ToText());
        if (isSameKind && FindOpponent(row[0].To<int>())) return;
    }
    ScheduleReaction(call, opponents, roomId, PickRandom(answers));
}

template <class SendResponse>
static Ref<Response> WriteMessage(Call& call, const Text& roomId, MessageType type, const Text& text) {
    const auto members = MembersOf(call.database, roomId);
    if (!std::ranges::count(members, call.userId)) return NotAMember();
    if (Ids::GetDomainFromId(roomId).Domain == Ids::ChatRoomIdPrefix && members.size() == 2) {
        const int otherId = members[0] == call.userId ? members[1] : members[0];
        if (HasBlocked(call.database, otherId, call.userId)) {
            return Response::Failure(LexaroErrors::Chat::RecipientUserIsBlocked);
        }
    }
    auto answer = Make<SendResponse>();
    answer->SentMessage = PostMessage(call, roomId, call.userId, type, text);
    LetOpponentAnswer(call, roomId, members, *answer->SentMessage);
    return Response::Success<SendResponse>(answer);
}

// Removes characters that change the direction of text, also in the lines of other people. Returns an empty
// text if nothing visible is left.
static Text MakeLegible(const Text& message) {
    auto characters = CodePoints(Trim(message));
    std::erase_if(
        characters, [](char32_t c) { return (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069); });
    const bool isVisible = std::ranges::any_of(characters, [](char32_t c) {
        // These have the class of a letter or a symbol, but are invisible.
        if (std::ranges::count(std::u32string_view(U"\u115F\u1160\u2800\u3164\uFFA0"), c)) return false;
        const auto kind = ClassOf(c);
        return kind != CharClass::Other && kind != CharClass::Space && kind != CharClass::Mark;
    });
    return isVisible ? Text(FromCodePoints(characters)) : Text("");
}

static Ref<Response> SendMessage(Call& call) {
    const auto request = call.Body<SendMessageRequest>();
    const Text text = IsUtf8(request->Message) ? MakeLegible(request->Message) : Text("");
    const bool isOneLine = std::ranges::none_of(text.View(), [](unsigned char c) { return c < ' '; });
    if (text.Empty() || !isOneLine || Utf16Length(text) > MaxMessageLength) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    return WriteMessage<SendMessageResponse>(call, request->RoomId, MessageType::TEXT, text);
}

static Ref<Response> SendQuickReaction(Call& call) {
    const auto request = call.Body<SendQuickReactionRequest>();
    if (!HasQuickReaction(call.database, call.userId, request->QuickReaction)) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    return WriteMessage<SendQuickReactionResponse>(
        call, request->RoomId, MessageType::QUICK_REACTION, request->QuickReaction);
}

static bool CanModerate(Call& call, const Text& roomId) {
    const auto [domain, id] = Ids::GetDomainFromId(roomId);
    Text gameRoomId;
    if (domain == Ids::GameRoom) {
        gameRoomId = id;
    } else if (domain == Ids::LexaroTournament) {
        gameRoomId = RoomOfTournament(call.database, id);
    }
    const auto members = gameRoomId.Empty() ? RoomMembers() : MembersOfGameRoom(call.database, gameRoomId);
    const auto ownEntry = members.find(call.userId);
    return ownEntry != members.end() && ownEntry->second >= GameRoomMembershipRoles::Admin;
}

// Players can hide their own messages. In a game room, its leader and the admins can hide those of everybody.
// The server's own messages, whose sender is 0, can't be hidden.
static Ref<Response> HideMessage(Call& call) {
    const auto request = call.Body<HideMessageRequest>();
    if (!IsChatMember(call.database, call.userId, request->RoomId)) return NotAMember();
    const std::vector<Value> messageKey{request->RoomId, request->TimeStamp.Ticks()};
    const auto senders = call.database.Run(
        "SELECT sender FROM chat_messages WHERE room = ? AND time = ? AND sender != 0", messageKey);
    if (senders.empty()) return Response::Failure(LexaroErrors::ChatRoom::MessageNotFound);
    if (senders[0][0].To<int>() != call.userId && !CanModerate(call, request->RoomId)) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    call.database.Run(
        "UPDATE chat_messages SET hidden = 1, text = '' WHERE room = ? AND time = ?", messageKey);
    ChatRoomMessageHiddenEvent event;
    event.RoomId = request->RoomId;
    event.MessageId = MessageIdOf(request->RoomId, request->TimeStamp);
    for (int member : MembersOf(call.database, request->RoomId)) {
        if (IsPerson(member)) call.push.Send(member, Ids::GetChannelName(request->RoomId), event);
    }
    return Response::Success();
}

Routes ChatRoutes() {
    return {
        {Api::ListMessageTypes, ListMessageTypes},
        {Api::ReadMessages, ReadMessages},
        {Api::CountMessages, CountUnreadMessages},
        {Api::SendMessage, SendMessage},
        {Api::SendQuickReaction, SendQuickReaction},
        {Api::HideMessage, HideMessage},
        {ReactRoute, PostReaction},
    };
}

}
