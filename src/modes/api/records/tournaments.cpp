/*
 * Defines the static records that recordType() returns for the three structs of the header,
 * pairing each field with a number that is unique within its struct.
 */
#include "modes/api/records/tournaments.h"

#include "metagame/api/records/dynamic_content.h"
#include "modes/api/enums/tournaments.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/records/tournaments.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

RECORD(TournamentRankPrize, Prizes = 1, RankLevelName = 2, RankType = 3, RankThreshold = 4, JackpotShare = 5);
RECORD(PrizeRankStanding, RankPrize = 1, RankScore = 2);
RECORD(LexaroTournamentEndEvent, Tournament = 1);

}
