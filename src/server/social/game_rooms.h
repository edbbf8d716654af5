// Game rooms: content/server/game_rooms.json says which there are and which computer players are in them. Who else is a
// member, and with which rights, is kept here.
#pragma once
#include "platform/foundation/api/enums/clubs.h"
#include "platform/foundation/error_row.h"
#include "rules/board/api/enums/game_locale.h"
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

using RoomMembers = std::map<int, GameRoomMembershipRoles>;
RoomMembers MembersOfGameRoom(Database& database, const Text& roomId);  // none of a room that does not exist
Text NameOfGameRoom(Database& database, const Text& roomId);
GameLocale LocaleOfGameRoom(Database& database, const Text& roomId);
bool IsPresentable(const Text& text, size_t longest);  // to everybody in a room

// Finds an opponent for a game that is asked for in a room, and says whether it is the match of the day. Null, or why not.
const ErrorRow* PrepareRoomGame(Call& call, LexaroGameCreateRequest& request);
void CountRoomGame(Database& database, const GameDetailDto& game);  // after each turn
void CountRoomScore(Database& database, const Text& roomId, int userId, int points, bool hasWon);

}
