// How chat rooms are called: "game-12-34", "ChatRoomTemp-3-GAME", "GameRoom-ROOM". Clients and server agree on it.
#pragma once
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::ChatRoomIdGenerator {

inline constexpr const char* ChatRoomTempIdPrefix = "ChatRoomTemp";
inline constexpr const char* ChatRoomIdPrefix = "game";
inline constexpr const char* GameRoom = "GameRoom";
inline constexpr const char* LexaroTournament = "LexaroTournament";

Text GetChatDomainId(std::string_view domain, std::string_view id);
Text GetVersusChatRoomId(std::vector<int> members);  // the same people have one chat for all their games
// strangers thrown together only for this one
Text GetChatRoomId(const std::vector<int>& members, StartContext, const Text& gameId);

struct DomainAndId {
    Text Domain, Id;  // the id is "" when there is no telling
};
DomainAndId GetDomainFromId(const Text& roomId);

Text GetChannelName(const Text& roomId);  // on which its messages are pushed

}
