#include "modes/api/records/live_tournaments.h"

#include "modes/api/records/showdown.h"

namespace Lexaro {

const RecordType LiveTournamentPlayerAdvancedEvent::record = RecordType::Of<LiveTournamentPlayerAdvancedEvent>("LiveTournamentPlayerAdvancedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentPlayerAdvancedEvent::TournamentId},
    {2, "UserId", &LiveTournamentPlayerAdvancedEvent::UserId},
    {3, "NewRound", &LiveTournamentPlayerAdvancedEvent::NewRound},
});

const RecordType LiveTournamentPlayerEliminatedEvent::record = RecordType::Of<LiveTournamentPlayerEliminatedEvent>("LiveTournamentPlayerEliminatedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentPlayerEliminatedEvent::TournamentId},
    {2, "UserId", &LiveTournamentPlayerEliminatedEvent::UserId},
    {3, "Version", &LiveTournamentPlayerEliminatedEvent::Version},
    {4, "Round", &LiveTournamentPlayerEliminatedEvent::Round},
});

const RecordType LiveTournamentPlayerJoinedEvent::record = RecordType::Of<LiveTournamentPlayerJoinedEvent>("LiveTournamentPlayerJoinedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentPlayerJoinedEvent::TournamentId},
    {2, "UserId", &LiveTournamentPlayerJoinedEvent::UserId},
    {3, "IsReEntry", &LiveTournamentPlayerJoinedEvent::IsReEntry},
    {4, "Version", &LiveTournamentPlayerJoinedEvent::Version},
});

const RecordType LiveTournamentRoundEndedEvent::record = RecordType::Of<LiveTournamentRoundEndedEvent>("LiveTournamentRoundEndedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentRoundEndedEvent::TournamentId},
    {2, "Round", &LiveTournamentRoundEndedEvent::Round},
    {3, "EndTime", &LiveTournamentRoundEndedEvent::EndTime},
});

const RecordType LiveTournamentRoundHighScoresEvent::record = RecordType::Of<LiveTournamentRoundHighScoresEvent>("LiveTournamentRoundHighScoresEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentRoundHighScoresEvent::TournamentId},
    {2, "Round", &LiveTournamentRoundHighScoresEvent::Round},
    {3, "HighScores", &LiveTournamentRoundHighScoresEvent::HighScores},
});

const RecordType LiveTournamentRoundStartedEvent::record = RecordType::Of<LiveTournamentRoundStartedEvent>("LiveTournamentRoundStartedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentRoundStartedEvent::TournamentId},
    {2, "Round", &LiveTournamentRoundStartedEvent::Round},
    {3, "RoundEndTime", &LiveTournamentRoundStartedEvent::RoundEndTime},
});

const RecordType LiveTournamentRoundTimeData::record = RecordType::Of<LiveTournamentRoundTimeData>("LiveTournamentRoundTimeData", nullptr, {
    {1, "Round", &LiveTournamentRoundTimeData::Round},
    {2, "StartTime", &LiveTournamentRoundTimeData::StartTime},
    {3, "EndTime", &LiveTournamentRoundTimeData::EndTime},
});

const RecordType LiveTournamentRoundTimesUpdatedEvent::record = RecordType::Of<LiveTournamentRoundTimesUpdatedEvent>("LiveTournamentRoundTimesUpdatedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentRoundTimesUpdatedEvent::TournamentId},
    {2, "RoundTimes", &LiveTournamentRoundTimesUpdatedEvent::RoundTimes},
    {3, "Version", &LiveTournamentRoundTimesUpdatedEvent::Version},
});

const RecordType LiveTournamentServerEvent::record = RecordType::Of<LiveTournamentServerEvent>("LiveTournamentServerEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentServerEvent::TournamentId},
    {2, "Type", &LiveTournamentServerEvent::Type},
    {3, "Base64Data", &LiveTournamentServerEvent::Base64Data},
});

const RecordType LiveTournamentStartedEvent::record = RecordType::Of<LiveTournamentStartedEvent>("LiveTournamentStartedEvent", nullptr, {
    {1, "TournamentId", &LiveTournamentStartedEvent::TournamentId},
    {2, "FirstRoundStartTime", &LiveTournamentStartedEvent::FirstRoundStartTime},
});

}
