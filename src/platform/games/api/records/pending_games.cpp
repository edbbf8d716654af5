/*
 * Defines both records' type descriptions, pairing each field with a number.
 */
#include "platform/games/api/records/pending_games.h"

#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

RECORD(PendingGame, Game = 1, Actions = 2);
RECORD(PendingGames, Games = 1);

}
