/*
 * Gives the rating types their field tables. Kpi holds the four common fields and leads to its
 * subtypes by number, and the tables of the derived types add their own fields from 101 on.
 * Numbers belong to one table: 101 is Core among the subtypes of Kpi, but TrophiesEarned in Arena.
 */
#include "social/api/records/rating.h"

#include "social/api/records/statistics.h"

namespace Lexaro {

// Takes addresses of records that are defined further down. That works in any order of
// initialization, as long as they aren't read at this point.
const RecordType Kpi::record = RecordType::Of<Kpi>("Kpi", {
    RECORD_FIELDS(Kpi, Score = 1, Percentile = 2, LastUpdate = 3, IsDecaying = 4)
}, {
    {100, &LexaroScore::record},
    {101, &Core::record},
    {102, &Duels::record},
    {103, &Arena::record},
    {104, &Collections::record},
    {105, &Club::record},
    {106, &AverageWordScoreKpi::record},
    {107, &WinRateKpi::record},
    {108, &AverageGameScoreKpi::record},
    {109, &TopPlacementsKpi::record},
});

RECORD(AverageGameScoreKpi, DaroRedi = 101, Rush = 102, Veruvov = 103);
RECORD(TopPlacementsKpi, Tier1 = 101, Tier2 = 102, Tier3 = 103);
RECORD(Arena, TrophiesEarned = 101, StarsEarned = 102, AverageGameScore = 103, TopPlacements = 104);
RECORD(AverageWordScoreKpi, LastWordScores = 101);
RECORD(ExercisesCompletedKpi, Hard = 101, Medium = 102, Easy = 103);
RECORD(Club, ExercisesCompleted = 101, TwoLetterWordsProgress = 102, TicketsSpent = 103, PvpPointsScored = 104);
RECORD(Collections, CardsCollected = 101, TilesEarned = 102, StandardChests = 103, ThemedChests = 104, AlbumsCompleted = 105);
RECORD(Core, TurnsTaken = 101, BigPlays = 102, Elo = 103, AverageWordScore = 104);
RECORD(WinRateKpi, Wins = 101, Ties = 102, Losses = 103);
RECORD(Duels, TurnsTaken = 101, BigPlays = 102, WinRate = 103, AverageWordScore = 104);
// UserId comes after the five parts, with 106, although it isn't a part itself.
RECORD(LexaroScore, Core = 101, Duels = 102, Arena = 103, Collections = 104, Club = 105, UserId = 106);
RECORD(LexaroScoreResponse, LexaroScore = 101);

}
