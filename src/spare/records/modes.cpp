#include "spare/records/modes.h"

#include "metagame/api/records/dynamic_content.h"
#include "modes/api/enums/adventures.h"
#include "modes/api/enums/leagues.h"
#include "modes/api/enums/tournaments.h"
#include "modes/api/enums/tree_climb.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/challenges.h"
#include "modes/api/records/leagues.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/live_tournaments.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/api/records/showdown.h"
#include "modes/api/records/tournaments.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/records/tournaments.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/statistics.h"
#include "spare/records/metagame.h"
#include "spare/records/rules.h"

namespace Lexaro {

const RecordType AdventureCompletionRewardDto::record = RecordType::Of<AdventureCompletionRewardDto>("AdventureCompletionRewardDto", nullptr, {
    {1, "CommodityKey", &AdventureCompletionRewardDto::CommodityKey},
    {2, "Quantity", &AdventureCompletionRewardDto::Quantity},
});

const RecordType AdventuresBoardConfig::record = RecordType::Of<AdventuresBoardConfig>("AdventuresBoardConfig", nullptr, {
    {1, "BoardSizeX", &AdventuresBoardConfig::BoardSizeX},
    {2, "BoardSizeY", &AdventuresBoardConfig::BoardSizeY},
    {3, "IsScrollable", &AdventuresBoardConfig::IsScrollable},
    {4, "VisibleSizeX", &AdventuresBoardConfig::VisibleSizeX},
    {5, "VisibleSizeY", &AdventuresBoardConfig::VisibleSizeY},
    {6, "VisiblePosX", &AdventuresBoardConfig::VisiblePosX},
    {7, "VisiblePosY", &AdventuresBoardConfig::VisiblePosY},
    {8, "RackType", &AdventuresBoardConfig::RackType},
});

const RecordType AdventuresWingsConfig::record = RecordType::Of<AdventuresWingsConfig>("AdventuresWingsConfig", nullptr, {
    {1, "Id", &AdventuresWingsConfig::Id},
    {2, "TileId", &AdventuresWingsConfig::TileId},
    {3, "Value", &AdventuresWingsConfig::Value},
});

const RecordType AdventuresTileSettings::record = RecordType::Of<AdventuresTileSettings>("AdventuresTileSettings", nullptr, {
    {1, "BonusAmount", &AdventuresTileSettings::BonusAmount},
    {2, "WingsConfig", &AdventuresTileSettings::WingsConfig},
});

const RecordType AdventuresWall::record = RecordType::Of<AdventuresWall>("AdventuresWall", nullptr, {
    {1, "Left", &AdventuresWall::Left},
    {2, "Right", &AdventuresWall::Right},
    {3, "Top", &AdventuresWall::Top},
    {4, "Bottom", &AdventuresWall::Bottom},
});

const RecordType AdventuresTile::record = RecordType::Of<AdventuresTile>("AdventuresTile", nullptr, {
    {1, "Id", &AdventuresTile::Id},
    {2, "Type", &AdventuresTile::Type},
    {3, "SecondaryType", &AdventuresTile::SecondaryType},
    {4, "Value", &AdventuresTile::Value},
    {5, "Walls", &AdventuresTile::Walls},
});

const RecordType AdventuresBoard::record = RecordType::Of<AdventuresBoard>("AdventuresBoard", nullptr, {
    {1, "Tiles", &AdventuresBoard::Tiles},
});

const RecordType AdventureLevelDto::record = RecordType::Of<AdventureLevelDto>("AdventureLevelDto", nullptr, {
    {1, "Url", &AdventureLevelDto::Url},
    {2, "Name", &AdventureLevelDto::Name},
    {3, "Date", &AdventureLevelDto::Date},
    {4, "Language", &AdventureLevelDto::Language},
    {5, "BoardConfig", &AdventureLevelDto::BoardConfig},
    {6, "WinningConditions", &AdventureLevelDto::WinningConditions},
    {7, "TileSettings", &AdventureLevelDto::TileSettings},
    {8, "Board", &AdventureLevelDto::Board},
    {9, "Number", &AdventureLevelDto::Number},
    {10, "Id", &AdventureLevelDto::Id},
    {11, "Difficulty", &AdventureLevelDto::Difficulty},
});

const RecordType AdventureLevelRewardDto::record = RecordType::Of<AdventureLevelRewardDto>("AdventureLevelRewardDto", nullptr, {
    {1, "LevelNumber", &AdventureLevelRewardDto::LevelNumber},
    {2, "CommodityKey", &AdventureLevelRewardDto::CommodityKey},
    {3, "Quantity", &AdventureLevelRewardDto::Quantity},
});

const RecordType AdventureVariantDto::record = RecordType::Of<AdventureVariantDto>("AdventureVariantDto", nullptr, {
    {1, "LevelRewards", &AdventureVariantDto::LevelRewards},
    {2, "CompletionReward", &AdventureVariantDto::CompletionReward},
    {3, "Iteration", &AdventureVariantDto::Iteration},
    {4, "IsRepeteable", &AdventureVariantDto::IsRepeteable},
});

const RecordType AdventureDto::record = RecordType::Of<AdventureDto>("AdventureDto", nullptr, {
    {1, "Key", &AdventureDto::Key},
    {2, "Name", &AdventureDto::Name},
    {3, "IsActive", &AdventureDto::IsActive},
    {4, "StartDate", &AdventureDto::StartDate},
    {5, "EndDate", &AdventureDto::EndDate},
    {6, "Levels", &AdventureDto::Levels},
    {7, "Variants", &AdventureDto::Variants},
    {8, "Tags", &AdventureDto::Tags, SkipAbsent},
    {9, "MinAppVersionRequired", &AdventureDto::MinAppVersionRequired},
});

const RecordType ArenaConfigDto::record = RecordType::Of<ArenaConfigDto>("ArenaConfigDto", nullptr, {
    {1, "RetryIntervals", &ArenaConfigDto::RetryIntervals},
});

const RecordType MultiChallengeDismissResponse::record = RecordType::Of<MultiChallengeDismissResponse>("MultiChallengeDismissResponse", &Response::record, {
    {101, "ChallengeInventoryAdjustments", &MultiChallengeDismissResponse::ChallengeInventoryAdjustments},
    {102, "UpdatedChallenges", &MultiChallengeDismissResponse::UpdatedChallenges},
});

const RecordType ChallengeUpdatedBatchDomainEvent::record = RecordType::Of<ChallengeUpdatedBatchDomainEvent>("ChallengeUpdatedBatchDomainEvent", nullptr, {
    {1, "Challenges", &ChallengeUpdatedBatchDomainEvent::Challenges},
    {2, "Milestones", &ChallengeUpdatedBatchDomainEvent::Milestones},
});

const RecordType GlobalStatsResponse::record = RecordType::Of<GlobalStatsResponse>("GlobalStatsResponse", nullptr, {});

const RecordType PeriodBestStat::record = RecordType::Of<PeriodBestStat>("PeriodBestStat", nullptr, {
    {1, "PeriodType", &PeriodBestStat::PeriodType},
    {2, "UserId", &PeriodBestStat::UserId},
    {3, "Stat", &PeriodBestStat::Stat},
    {4, "Value", &PeriodBestStat::Value},
    {5, "Locale", &PeriodBestStat::Locale},
    {6, "PlayedWord", &PeriodBestStat::PlayedWord},
});

const RecordType LivePVPAnswerInviteResponse::record = RecordType::Of<LivePVPAnswerInviteResponse>("LivePVPAnswerInviteResponse", nullptr, {});

const RecordType LivePVPOpponentLeaveSessionEvent::record = RecordType::Of<LivePVPOpponentLeaveSessionEvent>("LivePVPOpponentLeaveSessionEvent", nullptr, {
    {1, "InformedBy", &LivePVPOpponentLeaveSessionEvent::InformedBy},
    {2, "SessionId", &LivePVPOpponentLeaveSessionEvent::SessionId},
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

const RecordType GenerateShareTournamentImageRequest::record = RecordType::Of<GenerateShareTournamentImageRequest>("GenerateShareTournamentImageRequest", nullptr, {
    {1, "TournamentId", &GenerateShareTournamentImageRequest::TournamentId},
    {2, "Brand", &GenerateShareTournamentImageRequest::Brand},
    {3, "Locale", &GenerateShareTournamentImageRequest::Locale},
});

const RecordType GenerateShareTournamentImageResponse::record = RecordType::Of<GenerateShareTournamentImageResponse>("GenerateShareTournamentImageResponse", nullptr, {
    {1, "Location", &GenerateShareTournamentImageResponse::Location},
});

const RecordType LexaroTournamentMatchServerEvent::record = RecordType::Of<LexaroTournamentMatchServerEvent>("LexaroTournamentMatchServerEvent", nullptr, {
    {1, "TournamentId", &LexaroTournamentMatchServerEvent::TournamentId},
    {2, "Type", &LexaroTournamentMatchServerEvent::Type},
    {3, "Base64Data", &LexaroTournamentMatchServerEvent::Base64Data},
});

const RecordType TournamentResponse::record = RecordType::Of<TournamentResponse>("TournamentResponse", nullptr, {
    {1, "Tournament", &TournamentResponse::Tournament},
});

const RecordType ShowdownTournamentEndedEvent::record = RecordType::Of<ShowdownTournamentEndedEvent>("ShowdownTournamentEndedEvent", nullptr, {
    {1, "TournamentId", &ShowdownTournamentEndedEvent::TournamentId},
});

const RecordType GetStandingsResponse::record = RecordType::Of<GetStandingsResponse>("GetStandingsResponse", nullptr, {
    {1, "Standings", &GetStandingsResponse::Standings},
});

const RecordType TournamentHeader::record = RecordType::Of<TournamentHeader>("TournamentHeader", nullptr, {
    {1, "Id", &TournamentHeader::Id},
    {2, "Name", &TournamentHeader::Name},
    {3, "Type", &TournamentHeader::Type},
    {4, "Start", &TournamentHeader::Start},
    {5, "End", &TournamentHeader::End},
    {6, "LastEntry", &TournamentHeader::LastEntry},
    {7, "Status", &TournamentHeader::Status},
    {10, "EntryCommodityKey", &TournamentHeader::EntryCommodityKey},
    {11, "EntryCosts", &TournamentHeader::EntryCosts},
    {12, "RankPrizes", &TournamentHeader::RankPrizes},
    {14, "MetaData", &TournamentHeader::MetaData},
});

const RecordType LexaroTournamentPlayer::record = RecordType::Of<LexaroTournamentPlayer>("LexaroTournamentPlayer", nullptr, {
    {1, "Rank", &LexaroTournamentPlayer::Rank},
    {2, "Scores", &LexaroTournamentPlayer::Scores},
    {3, "CumulativeScore", &LexaroTournamentPlayer::CumulativeScore},
    {4, "HasEntered", &LexaroTournamentPlayer::HasEntered},
});

const RecordType GetTournamentResponse::record = RecordType::Of<GetTournamentResponse>("GetTournamentResponse", nullptr, {
    {1, "TournamentHeader", &GetTournamentResponse::TournamentHeader},
    {2, "EntryFee", &GetTournamentResponse::EntryFee},
    {3, "TournamentPlayer", &GetTournamentResponse::TournamentPlayer},
});

const RecordType ListTournamentsRequest::record = RecordType::Of<ListTournamentsRequest>("ListTournamentsRequest", nullptr, {
    {1, "Filters", &ListTournamentsRequest::Filters},
    {2, "Locale", &ListTournamentsRequest::Locale},
});

const RecordType ListTournamentsResponseItem::record = RecordType::Of<ListTournamentsResponseItem>("ListTournamentsResponseItem", nullptr, {
    {1, "TournamentHeaders", &ListTournamentsResponseItem::TournamentHeaders},
    {2, "ReferenceId", &ListTournamentsResponseItem::ReferenceId},
});

const RecordType ListTournamentsResponse::record = RecordType::Of<ListTournamentsResponse>("ListTournamentsResponse", nullptr, {
    {1, "Items", &ListTournamentsResponse::Items},
});

const RecordType TournamentWinResult::record = RecordType::Of<TournamentWinResult>("TournamentWinResult", nullptr, {
    {1, "TournamentHeader", &TournamentWinResult::TournamentHeader},
    {2, "TournamentPlayer", &TournamentWinResult::TournamentPlayer},
    {3, "PrizesWon", &TournamentWinResult::PrizesWon},
});

const RecordType PendingTournamentWinNotificationsResponse::record = RecordType::Of<PendingTournamentWinNotificationsResponse>("PendingTournamentWinNotificationsResponse", nullptr, {
    {1, "TournamentResults", &PendingTournamentWinNotificationsResponse::TournamentResults},
});

const RecordType TournamentEntryFee::record = RecordType::Of<TournamentEntryFee>("TournamentEntryFee", &EntryFee::record, {
    {101, "TournamentType", &TournamentEntryFee::TournamentType},
});

const RecordType PrizeTier::record = RecordType::Of<PrizeTier>("PrizeTier", nullptr, {
    {1, "TierLevel", &PrizeTier::TierLevel},
    {2, "Type", &PrizeTier::Type},
    {3, "Threshold", &PrizeTier::Threshold},
    {4, "Prizes", &PrizeTier::Prizes},
});

const RecordType PrizeTierClaim::record = RecordType::Of<PrizeTierClaim>("PrizeTierClaim", nullptr, {
    {1, "TierLevel", &PrizeTierClaim::TierLevel},
    {2, "ClaimedDate", &PrizeTierClaim::ClaimedDate},
});

const RecordType LexaroTreeClimbAdventureAcknowledgeResponse::record = RecordType::Of<LexaroTreeClimbAdventureAcknowledgeResponse>("LexaroTreeClimbAdventureAcknowledgeResponse", nullptr, {
    {1, "Tree", &LexaroTreeClimbAdventureAcknowledgeResponse::Tree},
    {2, "LastAcknowledgedScore", &LexaroTreeClimbAdventureAcknowledgeResponse::LastAcknowledgedScore},
});

const RecordType LexaroTreeClimbGauntletAcknowledgeResponse::record = RecordType::Of<LexaroTreeClimbGauntletAcknowledgeResponse>("LexaroTreeClimbGauntletAcknowledgeResponse", nullptr, {
    {1, "Tree", &LexaroTreeClimbGauntletAcknowledgeResponse::Tree},
    {2, "LastAcknowledgedScore", &LexaroTreeClimbGauntletAcknowledgeResponse::LastAcknowledgedScore},
});

}

namespace Lexaro::LexaroTournaments {

const RecordType ListTournamentsResponse::record = RecordType::Of<ListTournamentsResponse>("ListTournamentsResponse", nullptr, {
    {1, "Tournaments", &ListTournamentsResponse::Tournaments},
});

}
