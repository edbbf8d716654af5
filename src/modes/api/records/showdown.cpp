#include "modes/api/records/showdown.h"

#include "metagame/api/records/costs.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/enums/showdown.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/modes/api/enums/puzzles.h"
#include "rules/play/api/records/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

const RecordType ShowdownClaimRewardsRequest::record = RecordType::Of<ShowdownClaimRewardsRequest>("ShowdownClaimRewardsRequest", nullptr, {
    {1, "ExitType", &ShowdownClaimRewardsRequest::ExitType},
    {2, "RewardsType", &ShowdownClaimRewardsRequest::RewardsType},
});

const RecordType ShowdownClaimRewardsResponse::record = RecordType::Of<ShowdownClaimRewardsResponse>("ShowdownClaimRewardsResponse", nullptr, {
    {1, "Adjustments", &ShowdownClaimRewardsResponse::Adjustments},
    {2, "InboxRewards", &ShowdownClaimRewardsResponse::InboxRewards},
});

const RecordType ShowdownDebugOpponentsScoreRequest::record = RecordType::Of<ShowdownDebugOpponentsScoreRequest>("ShowdownDebugOpponentsScoreRequest", nullptr, {
    {1, "ExpectedResult", &ShowdownDebugOpponentsScoreRequest::ExpectedResult},
    {2, "PlayerScore", &ShowdownDebugOpponentsScoreRequest::PlayerScore},
});

const RecordType ShowdownRoundDto::record = RecordType::Of<ShowdownRoundDto>("ShowdownRoundDto", nullptr, {
    {1, "RoundIndex", &ShowdownRoundDto::RoundIndex},
    {2, "Rewards", &ShowdownRoundDto::Rewards},
    {3, "AllowsBuyback", &ShowdownRoundDto::AllowsBuyback},
    {4, "IsJackpot", &ShowdownRoundDto::IsJackpot},
    {5, "BuybackCost", &ShowdownRoundDto::BuybackCost},
    {6, "ExtraRewards", &ShowdownRoundDto::ExtraRewards},
});

const RecordType ShowdownPlayerScoreDto::record = RecordType::Of<ShowdownPlayerScoreDto>("ShowdownPlayerScoreDto", nullptr, {
    {1, "PlayerId", &ShowdownPlayerScoreDto::PlayerId},
    {2, "Score", &ShowdownPlayerScoreDto::Score},
    {3, "Rank", &ShowdownPlayerScoreDto::Rank},
});

const RecordType ShowdownPlayerEventResponse::record = RecordType::Of<ShowdownPlayerEventResponse>("ShowdownPlayerEventResponse", &Response::record, {
    {101, "EventId", &ShowdownPlayerEventResponse::EventId},
    {105, "Status", &ShowdownPlayerEventResponse::Status},
    {106, "Game", &ShowdownPlayerEventResponse::Game},
    {107, "BuyBacksAvailable", &ShowdownPlayerEventResponse::BuyBacksAvailable},
    {108, "Shard", &ShowdownPlayerEventResponse::Shard},
    {109, "CurrentRound", &ShowdownPlayerEventResponse::CurrentRound},
    {110, "PlayerScore", &ShowdownPlayerEventResponse::PlayerScore},
    {112, "BuybackPeriodStartTime", &ShowdownPlayerEventResponse::BuybackPeriodStartTime},
    {113, "VideoAdsEntriesAvailable", &ShowdownPlayerEventResponse::VideoAdsEntriesAvailable},
    {114, "PusherChannel", &ShowdownPlayerEventResponse::PusherChannel},
    {115, "TournamentWaitExpirationTime", &ShowdownPlayerEventResponse::TournamentWaitExpirationTime},
    {116, "TournamentStartTime", &ShowdownPlayerEventResponse::TournamentStartTime},
    {117, "ClaimRewardsStatus", &ShowdownPlayerEventResponse::ClaimRewardsStatus},
});

const RecordType ShowdownEventResponse::record = RecordType::Of<ShowdownEventResponse>("ShowdownEventResponse", &Response::record, {
    {101, "EventId", &ShowdownEventResponse::EventId},
    {103, "StartTime", &ShowdownEventResponse::StartTime},
    {104, "EndTime", &ShowdownEventResponse::EndTime},
    {106, "TotalRounds", &ShowdownEventResponse::TotalRounds},
    {107, "TotalPlayers", &ShowdownEventResponse::TotalPlayers},
    {110, "Rounds", &ShowdownEventResponse::Rounds},
    {111, "EligibilityRules", &ShowdownEventResponse::EligibilityRules},
    {112, "TicketsEntryFee", &ShowdownEventResponse::TicketsEntryFee},
    {113, "GemsEntryFee", &ShowdownEventResponse::GemsEntryFee},
    {114, "RewardsForFirstRoundLose", &ShowdownEventResponse::RewardsForFirstRoundLose},
    {115, "RoundGracePeriod", &ShowdownEventResponse::RoundGracePeriod},
    {116, "BuyBackAndTopPlayersPhaseDurationSeconds", &ShowdownEventResponse::BuyBackAndTopPlayersPhaseDurationSeconds},
    {117, "DecompressionPhaseDurationSeconds", &ShowdownEventResponse::DecompressionPhaseDurationSeconds},
    {118, "RoundPreparationSeconds", &ShowdownEventResponse::RoundPreparationSeconds},
    {119, "AckPending", &ShowdownEventResponse::AckPending},
    {120, "MinSecondsLeftToSkipSpectatorMode", &ShowdownEventResponse::MinSecondsLeftToSkipSpectatorMode},
    {121, "DelayAfterWaitTime", &ShowdownEventResponse::DelayAfterWaitTime},
    {122, "PlayerData", &ShowdownEventResponse::PlayerData},
    {123, "AssetName", &ShowdownEventResponse::AssetName},
    {124, "BundleName", &ShowdownEventResponse::BundleName},
});

const RecordType ShowdownPlayerDto::record = RecordType::Of<ShowdownPlayerDto>("ShowdownPlayerDto", nullptr, {
    {1, "PlayerId", &ShowdownPlayerDto::PlayerId},
    {2, "Status", &ShowdownPlayerDto::Status},
    {3, "DisplayName", &ShowdownPlayerDto::DisplayName},
    {4, "PictureUrl", &ShowdownPlayerDto::PictureUrl},
    {5, "VanityItems", &ShowdownPlayerDto::VanityItems},
});

const RecordType LiveTournamentPlayerScoreData::record = RecordType::Of<LiveTournamentPlayerScoreData>("LiveTournamentPlayerScoreData", nullptr, {
    {1, "UserId", &LiveTournamentPlayerScoreData::UserId},
    {2, "Score", &LiveTournamentPlayerScoreData::Score},
    {3, "Rank", &LiveTournamentPlayerScoreData::Rank},
});

const RecordType ShowdownTournamentRoundStatus::record = RecordType::Of<ShowdownTournamentRoundStatus>("ShowdownTournamentRoundStatus", nullptr, {
    {1, "Round", &ShowdownTournamentRoundStatus::Round},
    {2, "StartTime", &ShowdownTournamentRoundStatus::StartTime},
    {3, "EndTime", &ShowdownTournamentRoundStatus::EndTime},
});

const RecordType ShowdownEventStatusResponse::record = RecordType::Of<ShowdownEventStatusResponse>("ShowdownEventStatusResponse", &Response::record, {
    {101, "EventId", &ShowdownEventStatusResponse::EventId},
    {106, "CurrentPlayers", &ShowdownEventStatusResponse::CurrentPlayers},
    {107, "Version", &ShowdownEventStatusResponse::Version},
    {108, "CurrentRoundWordHighScores", &ShowdownEventStatusResponse::CurrentRoundWordHighScores},
    {109, "CurrentRoundTotalHighScores", &ShowdownEventStatusResponse::CurrentRoundTotalHighScores},
    {110, "CurrentRoundHasBeenProcessed", &ShowdownEventStatusResponse::CurrentRoundHasBeenProcessed},
    {111, "CurrentRoundIndex", &ShowdownEventStatusResponse::CurrentRoundIndex},
    {112, "Rounds", &ShowdownEventStatusResponse::Rounds},
});

const RecordType ShowdownLevelDto::record = RecordType::Of<ShowdownLevelDto>("ShowdownLevelDto", nullptr, {
    {1, "TimeLimit", &ShowdownLevelDto::TimeLimit},
    {2, "RackSize", &ShowdownLevelDto::RackSize},
    {3, "WordSize", &ShowdownLevelDto::WordSize},
    {4, "PremiumSquares", &ShowdownLevelDto::PremiumSquares},
    {5, "TargetScore", &ShowdownLevelDto::TargetScore},
    {6, "Key", &ShowdownLevelDto::Key},
});

const RecordType ShowdownPlayerPreferencesDto::record = RecordType::Of<ShowdownPlayerPreferencesDto>("ShowdownPlayerPreferencesDto", nullptr, {
    {1, "Locale", &ShowdownPlayerPreferencesDto::Locale},
});

const RecordType ShowdownOverviewResponse::record = RecordType::Of<ShowdownOverviewResponse>("ShowdownOverviewResponse", &Response::record, {
    {101, "Events", &ShowdownOverviewResponse::Events},
    {102, "PlayerPreferences", &ShowdownOverviewResponse::PlayerPreferences},
});

const RecordType ShowdownPlayerEliminatedEvent::record = RecordType::Of<ShowdownPlayerEliminatedEvent>("ShowdownPlayerEliminatedEvent", nullptr, {
    {1, "TournamentId", &ShowdownPlayerEliminatedEvent::TournamentId},
    {2, "UserId", &ShowdownPlayerEliminatedEvent::UserId},
    {3, "Version", &ShowdownPlayerEliminatedEvent::Version},
    {4, "Round", &ShowdownPlayerEliminatedEvent::Round},
});

const RecordType ShowdownPlayerJoinedEvent::record = RecordType::Of<ShowdownPlayerJoinedEvent>("ShowdownPlayerJoinedEvent", nullptr, {
    {1, "TournamentId", &ShowdownPlayerJoinedEvent::TournamentId},
    {2, "UserId", &ShowdownPlayerJoinedEvent::UserId},
    {3, "IsReEntry", &ShowdownPlayerJoinedEvent::IsReEntry},
    {4, "Version", &ShowdownPlayerJoinedEvent::Version},
    {5, "DisplayName", &ShowdownPlayerJoinedEvent::DisplayName},
    {6, "PictureUrl", &ShowdownPlayerJoinedEvent::PictureUrl},
    {7, "VanityItems", &ShowdownPlayerJoinedEvent::VanityItems},
});

const RecordType ShowdownQuickReactionEvent::record = RecordType::Of<ShowdownQuickReactionEvent>("ShowdownQuickReactionEvent", nullptr, {
    {1, "TournamentId", &ShowdownQuickReactionEvent::TournamentId},
    {2, "UserId", &ShowdownQuickReactionEvent::UserId},
    {3, "Round", &ShowdownQuickReactionEvent::Round},
    {4, "ReactionId", &ShowdownQuickReactionEvent::ReactionId},
});

const RecordType ShowdownRoundWordHighScoresEvent::record = RecordType::Of<ShowdownRoundWordHighScoresEvent>("ShowdownRoundWordHighScoresEvent", nullptr, {
    {1, "TournamentId", &ShowdownRoundWordHighScoresEvent::TournamentId},
    {2, "Round", &ShowdownRoundWordHighScoresEvent::Round},
    {3, "HighScores", &ShowdownRoundWordHighScoresEvent::HighScores},
});

const RecordType ShowdownSpecialTile::record = RecordType::Of<ShowdownSpecialTile>("ShowdownSpecialTile", nullptr, {
    {1, "Score", &ShowdownSpecialTile::Score},
    {2, "Probability", &ShowdownSpecialTile::Probability},
});

const RecordType ShowdownStartRequest::record = RecordType::Of<ShowdownStartRequest>("ShowdownStartRequest", nullptr, {
    {1, "EventId", &ShowdownStartRequest::EventId},
    {2, "ExpectedEntryCost", &ShowdownStartRequest::ExpectedEntryCost},
    {3, "StartMode", &ShowdownStartRequest::StartMode},
    {5, "RoundIndex", &ShowdownStartRequest::RoundIndex},
    {6, "Locale", &ShowdownStartRequest::Locale},
    {7, "GameCreationFunnel", &ShowdownStartRequest::GameCreationFunnel},
});

const RecordType ShowdownUpdatePreferencesRequest::record = RecordType::Of<ShowdownUpdatePreferencesRequest>("ShowdownUpdatePreferencesRequest", nullptr, {
    {1, "Locale", &ShowdownUpdatePreferencesRequest::Locale},
});

}
