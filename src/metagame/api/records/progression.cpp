/*
 * Gives the fields of the progression records their numbers, which belong to each record alone.
 */
#include "metagame/api/records/progression.h"

#include "metagame/api/enums/progression.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

RECORD(EottNextGameResponse, IsEndOfTurnTrayVisible = 1, CurrentActiveGameCount = 2, MaxActiveGamesCount = 3, Version = 4,
    ShouldCreateNewGame = 5, NextGameId = 6, BotsTimeOut = 7);
// The numbers may have gaps: Accepted has 5 although it directly follows 1.
RECORD(LatestTermsOfServiceResponse, Version = 1, Accepted = 5);
RECORD(LeagueProgressionDto, Tier = 1, Points = 2, EndDate = 3, PeriodEnded = 4, Rank = 5, StartDate = 6);

}
