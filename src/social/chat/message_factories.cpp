/*
 * Turns the messages of the server into lines that the chat can show, and makes a few lines that
 * exist only on this device. Create checks the type of a message against the list from
 * SetServerTypes, then hands it to one function per type, which reads the content, often JSON, and
 * fills a model through MakeLine. Null means that the message gets no line. The functions keep no
 * state of their own; players, reactions and rooms come from services. Lines made on this device
 * have the sender 0, for which the cells look up no player.
 */
#include "social/chat/message_factories.h"

#include "base/culture.h"
#include "base/json.h"
#include "base/member_table.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/time_texts.h"
#include "metagame/api/player_service.h"
#include "modes/api/tournament_models.h"
#include "social/api/enums/chat_rooms.h"
#include "social/api/game_rooms_service.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/settings.h"
#include "social/chat/chat_room_service.h"

namespace Lexaro {

using LexaroPlayerServiceHelper::GetIsSelf;
using Line = Ref<ChatRoomMessageModel>;
using View = MessageViewTemplate;

// Copies what the server's messages have in common: id, sender, time and the hidden flag. A
// derived `Model` must accept the same constructor arguments, and its additional fields keep their
// defaults until the caller fills them.
template <class Model = ChatRoomMessageModel>
static Ref<Model> MakeLine(const ChatMessageDto& dto, View view, Text text) {
    return Make<Model>(dto.MessageId, view, dto.PlayerId, std::move(text), dto.TimeStamp, dto.IsHidden);
}

// The text of a hidden message isn't copied into the line; the placeholder takes its place,
// whoever the sender is.
static Line TextLine(const ChatMessageDto& dto) {
    return MakeLine(dto, GetIsSelf(dto.PlayerId) ? View::TEXT_SELF : View::TEXT_OPPONENT,
        dto.IsHidden ? ChatRoomMessageFactories::HiddenText() : dto.Message);
}

// The message contains the id of a reaction, not a text to show. For an emote, the line gets the
// reaction's key, from which the cell later loads the image. For a phrase, it gets the words
// themselves. An unknown id is logged and gives no line.
static Line QuickReactionLine(const ChatMessageDto& dto) {
    auto reaction = Service<ChatRoomService>()->GetQuickReactionByID(dto.Message);
    if (!reaction) {
        Log::Warn("Failed to get GetQuickReactionByID requested", {{"commodityId", dto.Message}});
        return nullptr;
    }
    const bool isSelf = GetIsSelf(dto.PlayerId);
    if (reaction->Type == ChatRoomQuickReactionType::EMOTE) {
        return MakeLine(dto, isSelf ? View::EMOTE_SELF : View::EMOTE_OPPONENT, reaction->Key);
    }
    return MakeLine(dto, isSelf ? View::PHRASE_SELF : View::PHRASE_OPPONENT, reaction->Phrase());
}

static Line MatchSummaryLine(const ChatMessageDto& dto) {
    const auto summary = FromJson<ChatMessageMatchSummary>(dto.Message);
    auto line = MakeLine<ChatRoomMessageMatchSummaryModel>(dto, View::MATCH_SUMMARY, dto.Message);
    line->GameStatus = summary->GameStatus;
    for (auto& player : summary->PlayerSummaries) {
        // `row` refers to the model, not to the list's element, so it stays valid while the list
        // grows.
        auto& row = *line->PlayerSummaries.emplace_back(Make<ChatRoomMessageMatchSummaryPlayerModel>());
        row.Player = Service<ILexaroPlayerService>()->GetPlayer(player->PlayerId);
        row.Score = player->PlayerScore;
        row.LifetimeWins = player->PlayerLifetimeWins;
        row.IsWinner = player->PlayerId == summary->WinnerId;
        row.IsSelf = GetIsSelf(player->PlayerId);
        // Compares with the parsed summary, because the line's own list is still incomplete inside
        // this loop. The player's own entry is included, but does no harm: it is neither less nor
        // greater than itself.
        auto anyOtherHas = [&](auto order) {
            return std::ranges::any_of(summary->PlayerSummaries,
                [&](auto& other) { return order(other->PlayerLifetimeWins, row.LifetimeWins); });
        };
        // Having more wins than one other player is enough. With 5, 3 and 1 wins, the first two
        // become winners and the last a loser. If all have the same number, the status keeps its
        // default.
        if (anyOtherHas(std::less())) {
            row.LifetimeWinsStatus = PlayerLifetimeWinsStatus::IsLifetimeWinner;
        } else if (anyOtherHas(std::greater())) {
            row.LifetimeWinsStatus = PlayerLifetimeWinsStatus::IsLifetimeLoser;
        }
    }
    // Moves the player's own row to the end. The opponents stay in the order of the message.
    std::ranges::stable_partition(line->PlayerSummaries, [](auto& row) { return !row->IsSelf; });
    return line;
}

static Line LiveMatchLine(const ChatMessageDto& dto, const ChatRoomModel& room) {
    // Indexed by the event's type. The first of each pair is for the player named in InformedBy, the second
    // for the opponent.
    static const std::pair<View, LocalizableString> linesByEventType[][2] = {
        {{View::LIVEPVP_DECLINED_SELF, "CHAT_LIVEPVP_DECLINE_SELF"_text},
            {View::LIVEPVP_DECLINED_OPPONENT, "CHAT_LIVEPVP_DECLINE_OPPONENT"_text}},
        {{View::LIVEPVP_NO_RESPONSES_SELF, "CHAT_LIVEPVP_TIMEOUT_SELF"_text},
            {View::LIVEPVP_NO_RESPONSES_OPPONENT, "CHAT_LIVEPVP_TIMEOUT_OPPONENT"_text}},
        {{View::LIVEPVP_SUCCESS, "CHAT_LIVEPVP_SUCCESS"_text},
            {View::LIVEPVP_SUCCESS, "CHAT_LIVEPVP_SUCCESS"_text}},
        {{View::LIVEPVP_PENDING_INVITE_SELF, "CHAT_LIVEPVP_PENDING_SELF"_text},
            {View::LIVEPVP_PENDING_INVITE_OPPONENT, "CHAT_LIVEPVP_PENDING_OPPONENT"_text}},
    };
    // The event's type is the index into the table, so the table needs one pair for each member of
    // the enum, in the same order.
    static_assert(std::size(linesByEventType) == CountMembersFrom<LivePVPEventChatType(0)>());
    const auto event = FromJson<LivePVPEventChatMessage>(dto.Message);
    // The JSON may contain a number that isn't in the enum. It would index past the end of the
    // table.
    if (!EnumDefined(event->Type)) return nullptr;
    const bool isSelf = GetIsSelf(event->InformedBy);
    // The text names the opponent. That is the player in InformedBy, unless this is the player
    // himself: then it is the first user of the room or, in a room without users, the sender of
    // the message.
    int opponentId = event->InformedBy;
    if (isSelf) opponentId = room.Users.empty() ? dto.PlayerId : room.Users[0]->UserId;
    auto& [view, text] = linesByEventType[int(event->Type)][isSelf ? 0 : 1];
    auto line = MakeLine(dto, view,
        Format(text.Localize(), Service<ILexaroPlayerService>()->GetPlayer(opponentId)->DisplayName()));
    // Replaces the sender taken from the message, so that the cell shows the same player whom the
    // text names.
    line->SenderId = opponentId;
    return line;
}

static Line TournamentLine(const ChatMessageDto& dto, View view) {
    const auto summary = FromJson<TournamentSummaryMessageDto>(dto.Message);
    // The cell takes the name from line->Player, so a summary without a valid player can't be
    // shown.
    if (summary->PlayerId <= 0) {
        Log::Warn("Message with invalid player id", {{"id", dto.MessageId}, {"playerId", summary->PlayerId}});
        return nullptr;
    }
    auto line = MakeLine<TournamentSummaryMessageModel>(dto, view, dto.Message);
    line->Player = Service<ILexaroPlayerService>()->GetPlayer(summary->PlayerId);
    line->TournamentName = TournamentModel::TranslateName(summary->TournamentName);
    line->TournamentId = summary->TournamentId;
    line->TournamentType = summary->TournamentType;
    // The message may have fewer than two scores. Those that are missing keep the model's
    // defaults.
    if (!summary->Scores.empty()) line->PlayerScore = summary->Scores[0];
    if (summary->Scores.size() > 1) line->OpponentScore = summary->Scores[1];
    return line;
}

static Line GameRoomWelcomeLine(const ChatMessageDto& dto, const ChatRoomModel& room) {
    // Only the player who is named as the sender sees the welcome. For everyone else, the message
    // gives no line.
    if (!GetIsSelf(dto.PlayerId)) return nullptr;
    auto line = MakeLine<GameRoomMessageWelcomeModel>(dto, View::GAMEROOM_WELCOME, dto.Message);
    const auto domain = ChatRoomIdGenerator::GetDomainFromId(room.RoomId);
    line->RoomName = Service<IGameRoomsService>()->GetOrCreateGameRoom(domain.Id)->Name;
    return line;
}

Line ChatRoomMessageFactories::Create(const ChatMessageDto& dto, const ChatRoomModel& room) const {
    const auto type = ParseEnum<MessageType>(dto.MessageType);
    if (!type) return nullptr;
    // The welcome to a game room passes even if the server hasn't listed it. While the list is
    // empty, it is the only type that does.
    const bool isKnown = type == MessageType::GAMEROOM_WELCOME ||
        std::ranges::count(_availableMessageTypes, dto.MessageType) > 0;
    if (!isKnown) return nullptr;
    // An unreadable message costs only its own line. The exception ends here, so the caller can go
    // on with the next message.
    try {
        switch (*type) {
            case MessageType::TEXT: return TextLine(dto);
            // A hidden reaction becomes a text line, since the placeholder is a text and not the
            // key of an emote.
            case MessageType::QUICK_REACTION: return dto.IsHidden ? TextLine(dto) : QuickReactionLine(dto);
            case MessageType::MATCH_SUMMARY: return MatchSummaryLine(dto);
            case MessageType::LIVEPVP_INTERACTION: return LiveMatchLine(dto, room);
            case MessageType::TOURNAMENT_ROUND: return TournamentLine(dto, View::TOURNAMENT_ROUND);
            case MessageType::TOURNAMENT_CHAMPION: return TournamentLine(dto, View::TOURNAMENT_CHAMPION);
            case MessageType::GAMEROOM_WELCOME: return GameRoomWelcomeLine(dto, room);
        }
    } catch (const Exception& unreadable) {
        Log::Error(unreadable, {{"type", dto.MessageType}, {"id", dto.MessageId}});
    }
    return nullptr;
}

// ---- Lines that only this device shows ----

Line ChatRoomMessageFactories::DaySeparator(
    const ChatRoomMessageModel* previous, const ChatRoomMessageModel& next) {
    // Days are compared in local time: messages from 23:50 and 00:10 are separated even if their
    // UTC dates are the same. A previous line with DateTime::Min, such as the one from Welcome,
    // has no day and counts as no message.
    const DateTime day = next.LocalTimestamp().Date();
    if (!previous || previous->Timestamp == DateTime::Min() || previous->LocalTimestamp().Date() == day) {
        return nullptr;
    }
    // The id is derived from the day, so the same day gives the same id. The time is the local
    // start of the day, which is never later than `next`.
    return Make<ChatRoomMessageModel>(
        day.ToString(), View::TIMESTAMP, 0, ReadableChatRoomFormatDatetime(day), day.ToUniversalTime());
}

static LocalizableString TextForUnreadCount(int count) {
    if (count == 0) return "CHATROOM_NEW"_text;
    if (count == 1) return "CHATROOM_NEW_MESSAGE"_text;
    return "CHATROOM_NEW_MESSAGES"_text;
}

Line ChatRoomMessageFactories::PendingMessages(DateTime firstUnread, int count) {
    const auto text = TextForUnreadCount(count);
    return Make<ChatRoomMessageModel>(
        "", View::MESSAGES_PENDING_TO_READ, 0, Format(text.Localize(), count), firstUnread);
}

// DateTime::Min marks the line as one without a time, so DaySeparator puts no date after it.
Line ChatRoomMessageFactories::Welcome(const ChatRoomModel& room) {
    auto line = Make<ChatRoomMessageWelcomeModel>("", View::WELCOME, 0, "", DateTime::Min());
    line->RoomId = room.RoomId;
    return line;
}

// A text from the settings takes precedence. The localized one is used only if that is empty.
Text ChatRoomMessageFactories::HiddenText() {
    return Settings::ChatRoomHiddenMessagePlaceholder().OrIfEmpty(
        "CHATROOM_HIDDEN_MESSAGE_TEXT"_text.Localize());
}

}
