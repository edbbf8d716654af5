// The ids of chat rooms, such as "game-12-34", "ChatRoomTemp-3-GAME" or "GameRoom-ROOM". Clients and the
// server must use the same ones.
#pragma once
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::ChatRoomIdGenerator {

inline constexpr const char* ChatRoomTempIdPrefix = "ChatRoomTemp";  // one match of several strangers
inline constexpr const char* ChatRoomIdPrefix = "game";  // all matches between the same players
inline constexpr const char* GameRoom = "GameRoom";
inline constexpr const char* LexaroTournament = "LexaroTournament";

Text GetChatDomainId(std::string_view domain, std::string_view id);
// All games between the same players have one chat.
Text GetVersusChatRoomId(std::vector<int> members);
// The chat of a game. If more than two players were brought together at random, it is only for this game.
Text GetChatRoomId(const std::vector<int>& members, StartContext, const Text& gameId);

struct DomainAndId {
    Text Domain, Id;  // if the id has only one part, it is the domain, and Id is ""
};
DomainAndId GetDomainFromId(const Text& roomId);

Text GetChannelName(const Text& roomId);  // the channel on which the server sends its messages

}
