// Live matches: games in which both players are at the board at the same time. Their turns are taken like
// those of other games. Only the invitations and the presence of the players are kept here.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

bool IsPlayedLive(Database& database, const Text& gameId);
bool IsPlayingLive(Database& database, int userId);
// Called when the server's date has moved by `by`. Invitations and searches for an opponent keep the time
// that they had left.
void MoveInvitations(Database& database, TimeSpan by);

}
