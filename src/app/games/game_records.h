// Reads from a game's record how the game was created.
#pragma once
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/constants/general.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// The entry `key` in the header of the record, or null if there is none.
inline Text MetadataOf(const GameDetailDto& game, const Text& key) {
    auto header = GetParcel<GameHeaderDataParcel>(game.Data);
    return header ? header->Metadata.Get(key) : nullptr;
}
inline const PlayerStateBase& GetPvpOpponent(const GameDetailDto& game, int selfUserId) {
    return *game.Players.at(game.Players.at(0)->UserId == selfUserId ? 1 : 0);
}
inline Text GetGameRoomId(const GameDetailDto& game) {
    return MetadataOf(game, "GameRoomId");
}

inline bool IsSocialInvite(const GameDetailDto& game) {
    return game.GameCreateFunnel == Constants::SocialInvites::SocialInviteGameCreationFunnel;
}

// The server has suggested this game, and nobody has made a move yet.
inline bool IsUnplayedAutoInvite(const GameDetailDto& game) {
    if (game.StartContext != StartContext::AutoInviteSuggestion) return false;
    auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    return !rules || rules->TurnCount() == 0;
}

}
