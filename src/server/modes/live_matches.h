// Games in which both players are at the board at the same time. The moves are turns like any others: what is kept here is only who
// has invited whom, and who has come.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

bool IsPlayedLive(Database& database, const Text& gameId);
bool IsPlayingLive(Database& database, int userId);
// and who seeks somebody, when the date has moved by that much
void MoveInvitations(Database& database, TimeSpan by);

}
