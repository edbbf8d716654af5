#include "modes/api/records/live_tournaments.h"

#include "modes/api/records/showdown.h"

namespace Lexaro {

const RecordType LiveTournamentPlayerAdvancedEvent::record = RecordType::Of<LiveTournamentPlayerAdvancedEvent>("LiveTournamentPlayerAdvancedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentPlayerAdvancedEvent::TournamentId},
    {2, "UserId", &LiveTournamentPlayerAdvancedEvent::UserId},
    {3, "NewRound", &LiveTournamentPlayerAdvancedEvent::NewRound},
});

const RecordType LiveTournamentRoundHighScoresEvent::record = RecordType::Of<LiveTournamentRoundHighScoresEvent>("LiveTournamentRoundHighScoresEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentRoundHighScoresEvent::TournamentId},
    {2, "Round", &LiveTournamentRoundHighScoresEvent::Round},
    {3, "HighScores", &LiveTournamentRoundHighScoresEvent::HighScores},
});

}
