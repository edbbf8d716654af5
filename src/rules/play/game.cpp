/*
 * Answers questions about a game's record from its fields, mostly its status and its players, and
 * computes each answer anew. A seat without a user has the id 0 and still stands in the list of
 * players, so code that counts people has to skip it.
 */
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/game.h"

#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/records/chat_room_ids.h"

namespace Lexaro {

Ref<PlayerStateBase> BaseGameDto::Player(int userId) const {
    auto found = std::ranges::find(Players, userId, [](auto& player) { return player->UserId; });
    return found == Players.end() ? nullptr : *found;
}

bool BaseGameDto::IsMultiplayer() const {
    // Players 11, 0 and 22 count as two, which is not enough; it takes a third user.
    return std::ranges::count_if(Players, [](auto& player) { return player->UserId != 0; }) > 2;
}

bool BaseGameDto::IsGameOver() const {
    using enum GameStatus;
    return Status == Rejected || Status == Won || Status == Tied || Status == Resigned || Status == Lost ||
        Status == Disconnected;
}

// Not the opposite of IsGameOver: a Won game is over and still active here, and an Expired one is
// neither.
bool BaseGameDto::IsActiveGame() const {
    using enum GameStatus;
    return Status != Rejected && Status != Resigned && Status != Expired && Status != Finalizing &&
        Status != Lost;
}

bool BaseGameDto::IsBlitzGame() const {
    return GameType == ::Lexaro::GameType::LEXARO && ModeRules::HasPlayerClocks(GameMode);
}

OrderedMap<Text, Value> BaseGameDto::InstrumentationData() const {
    return {{"game_id", GameId}, {"game_type", EnumName(GameType)}, {"game_mode", EnumName(GameMode)}};
}

std::optional<GameLocale> GameDetailDto::GameLocale() const {
    auto header = GetParcel<GameHeaderDataParcel>(Data);
    // Without a header parcel the result is empty, so a caller may only dereference it for a game
    // that has one.
    return header ? std::optional(header->Locale) : std::nullopt;
}

Text GameDetailDto::ChatRoomId() const {
    std::vector<int> members;
    for (auto& player : Players) members.push_back(player->UserId);
    return ChatRoomIdGenerator::GetChatRoomId(members, StartContext, GameId);
}

void BasePlayer::ImportProperties(const BasePlayer& player) {
    // The copy must be made before the assignment overwrites all fields. Only the four fields
    // below keep their old values, so a field added to BasePlayer is imported unless it is put
    // back here too.
    BasePlayer previous = *this;
    BasePlayer::operator=(player);
    DefaultGameMode = previous.DefaultGameMode;
    HighestClientVersion = previous.HighestClientVersion;
    PictureSmallUrl = previous.PictureSmallUrl;
    WebUsername = previous.WebUsername;
}

}
