#include "modes/api/records/live_tournaments.h"

#include "modes/api/records/showdown.h"

namespace Lexaro {

RECORD(LiveTournamentPlayerAdvancedEvent, TournamentId = 1, UserId = 2, NewRound = 3);
RECORD(LiveTournamentRoundHighScoresEvent, TournamentId = 1, Round = 2, HighScores = 3);

}
