// Game rooms. content/server/game_rooms.json has the rooms and the computer players in them. The database has
// all other members, and their roles.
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

inline constexpr const char* GameRoomKey = "GameRoomId";  // in the metadata of a game that belongs to a room

using RoomMembers = std::map<int, GameRoomMembershipRoles>;
RoomMembers MembersOfGameRoom(Database& database, const Text& roomId);  // empty if there is no such room
Text NameOfGameRoom(Database& database, const Text& roomId);
GameLocale LocaleOfGameRoom(Database& database, const Text& roomId);
bool IsPresentable(const Text& text, size_t maxLength);  // whether everybody in a room may see it

// Called before a game is created. If it belongs to a room, this chooses an opponent, unless the request
// names one, and finds out whether it is the room's match of the day. Returns why the caller can't have the
// game, or null.
const ErrorRow* PrepareRoomGame(Call& call, LexaroGameCreateRequest& request);
void RecordRoomGame(Database& database, const GameDetailDto& game);  // called after each turn
void AddRoomScore(Database& database, const Text& roomId, int userId, int points, bool hasWon);

}
