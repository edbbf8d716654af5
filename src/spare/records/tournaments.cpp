#include "spare/records/tournaments.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "platform/foundation/api/records/tournaments.h"

namespace Kindrel {

const RecordType ScoreRange::record = RecordType::Of<ScoreRange>("ScoreRange", nullptr, {
    {1, "Min", &ScoreRange::Min},
    {2, "Max", &ScoreRange::Max},
});

const RecordType RankRewardModel::record = RecordType::Of<RankRewardModel>("RankRewardModel", nullptr, {
    {1, "Rewards", &RankRewardModel::Rewards},
    {2, "RankThreshold", &RankRewardModel::RankThreshold},
    {3, "RankMethod", &RankRewardModel::RankMethod},
    {4, "Title", &RankRewardModel::Title},
});

const RecordType SitAndGoTierScheduleDto::record = RecordType::Of<SitAndGoTierScheduleDto>("SitAndGoTierScheduleDto", nullptr, {
    {1, "Id", &SitAndGoTierScheduleDto::Id},
    {2, "TierId", &SitAndGoTierScheduleDto::TierId},
    {3, "StartDate", &SitAndGoTierScheduleDto::StartDate},
    {4, "EndDate", &SitAndGoTierScheduleDto::EndDate},
    {5, "IsRepeatable", &SitAndGoTierScheduleDto::IsRepeatable},
    {6, "RepeatInterval", &SitAndGoTierScheduleDto::RepeatInterval},
});

const RecordType SitAndGoTierMetadataModel::record = RecordType::Of<SitAndGoTierMetadataModel>("SitAndGoTierMetadataModel", nullptr, {
    {1, "TierId", &SitAndGoTierMetadataModel::TierId},
    {2, "TierName", &SitAndGoTierMetadataModel::TierName},
    {3, "TierDescription", &SitAndGoTierMetadataModel::TierDescription},
    {4, "EntryCommodityKey", &SitAndGoTierMetadataModel::EntryCommodityKey},
    {5, "EntryCommodityQuantity", &SitAndGoTierMetadataModel::EntryCommodityQuantity},
    {6, "NumFreeEntries", &SitAndGoTierMetadataModel::NumFreeEntries},
    {7, "MaxPlayers", &SitAndGoTierMetadataModel::MaxPlayers},
    {8, "MaxDurationMinutes", &SitAndGoTierMetadataModel::MaxDurationMinutes},
    {9, "TierIconUrl", &SitAndGoTierMetadataModel::TierIconUrl},
    {10, "RankRewards", &SitAndGoTierMetadataModel::RankRewards},
    {11, "Metadata", &SitAndGoTierMetadataModel::Metadata},
    {12, "LastEntryMinutes", &SitAndGoTierMetadataModel::LastEntryMinutes},
    {13, "FinalizationStrategy", &SitAndGoTierMetadataModel::FinalizationStrategy},
    {14, "RetryCosts", &SitAndGoTierMetadataModel::RetryCosts},
    {15, "Schedules", &SitAndGoTierMetadataModel::Schedules},
    {16, "MinJackpotAmount", &SitAndGoTierMetadataModel::MinJackpotAmount},
    {17, "HouseTake", &SitAndGoTierMetadataModel::HouseTake},
    {18, "RvEntryEnabled", &SitAndGoTierMetadataModel::RvEntryEnabled},
    {19, "RvEntriesAmount", &SitAndGoTierMetadataModel::RvEntriesAmount},
});

const RecordType SitAndGoTierModel::record = RecordType::Of<SitAndGoTierModel>("SitAndGoTierModel", nullptr, {
    {1, "TierMetadata", &SitAndGoTierModel::TierMetadata},
    {2, "AverageScore", &SitAndGoTierModel::AverageScore},
    {3, "NumUserEntriesToday", &SitAndGoTierModel::NumUserEntriesToday},
    {4, "NextEntryCommodityKey", &SitAndGoTierModel::NextEntryCommodityKey},
    {5, "NextEntryCommodityQuantity", &SitAndGoTierModel::NextEntryCommodityQuantity},
});

const RecordType SitAndGoListModel::record = RecordType::Of<SitAndGoListModel>("SitAndGoListModel", nullptr, {
    {1, "ActiveTiers", &SitAndGoListModel::ActiveTiers},
});

const RecordType SitAndGoPlayerModel::record = RecordType::Of<SitAndGoPlayerModel>("SitAndGoPlayerModel", nullptr, {
    {1, "UserId", &SitAndGoPlayerModel::UserId},
    {2, "RoomId", &SitAndGoPlayerModel::RoomId},
    {3, "EntryDate", &SitAndGoPlayerModel::EntryDate},
    {4, "Status", &SitAndGoPlayerModel::Status},
    {5, "Rank", &SitAndGoPlayerModel::Rank},
    {6, "NumEntries", &SitAndGoPlayerModel::NumEntries},
    {7, "Score", &SitAndGoPlayerModel::Score},
    {8, "RewardsWon", &SitAndGoPlayerModel::RewardsWon},
    {9, "SitAndGoTier", &SitAndGoPlayerModel::SitAndGoTier},
    {10, "RewardsWonRewardInboxId", &SitAndGoPlayerModel::RewardsWonRewardInboxId},
    {11, "CompletionDate", &SitAndGoPlayerModel::CompletionDate},
    {12, "NumPlayerEntries", &SitAndGoPlayerModel::NumPlayerEntries},
    {13, "RetryCost", &SitAndGoPlayerModel::RetryCost},
    {14, "JackpotPool", &SitAndGoPlayerModel::JackpotPool},
    {15, "OverrideRetryCost", &SitAndGoPlayerModel::OverrideRetryCost},
});

const RecordType SitAndGoPlayerEntriesModel::record = RecordType::Of<SitAndGoPlayerEntriesModel>("SitAndGoPlayerEntriesModel", nullptr, {
    {1, "Entries", &SitAndGoPlayerEntriesModel::Entries},
    {2, "Version", &SitAndGoPlayerEntriesModel::Version},
});

const RecordType SitAndGoRoom::record = RecordType::Of<SitAndGoRoom>("SitAndGoRoom", nullptr, {
    {1, "RoomId", &SitAndGoRoom::RoomId},
    {2, "CreatedDate", &SitAndGoRoom::CreatedDate},
    {3, "Qualifier", &SitAndGoRoom::Qualifier},
    {4, "NumEntries", &SitAndGoRoom::NumEntries},
});

const RecordType ActiveTournamentsResponse::record = RecordType::Of<ActiveTournamentsResponse>("ActiveTournamentsResponse", nullptr, {
    {1, "ActiveTournaments", &ActiveTournamentsResponse::ActiveTournaments},
});

const RecordType FinishedTournamentPlayerDto::record = RecordType::Of<FinishedTournamentPlayerDto>("FinishedTournamentPlayerDto", nullptr, {
    {1, "Rank", &FinishedTournamentPlayerDto::Rank},
    {2, "Score", &FinishedTournamentPlayerDto::Score},
    {3, "PrizesWon", &FinishedTournamentPlayerDto::PrizesWon},
    {4, "PrizesWonRewardInboxId", &FinishedTournamentPlayerDto::PrizesWonRewardInboxId},
});

const RecordType TournamentEntryRequest::record = RecordType::Of<TournamentEntryRequest>("TournamentEntryRequest", nullptr, {
    {1, "TournamentId", &TournamentEntryRequest::TournamentId},
    {2, "UserId", &TournamentEntryRequest::UserId},
    {3, "GameId", &TournamentEntryRequest::GameId},
    {4, "ExpectedEntryCommodityKey", &TournamentEntryRequest::ExpectedEntryCommodityKey},
    {5, "ExpectedEntryCost", &TournamentEntryRequest::ExpectedEntryCost},
    {7, "IncentivizedVideoOverrideCost", &TournamentEntryRequest::IncentivizedVideoOverrideCost},
});

const RecordType TournamentHistoryDto::record = RecordType::Of<TournamentHistoryDto>("TournamentHistoryDto", nullptr, {
    {1, "TournamentMetadata", &TournamentHistoryDto::TournamentMetadata},
    {2, "TournamentPlayer", &TournamentHistoryDto::TournamentPlayer},
});

const RecordType TournamentHistoryResponse::record = RecordType::Of<TournamentHistoryResponse>("TournamentHistoryResponse", nullptr, {
    {1, "TournamentHistory", &TournamentHistoryResponse::TournamentHistory},
});

const RecordType TournamentInviteRequest::record = RecordType::Of<TournamentInviteRequest>("TournamentInviteRequest", nullptr, {
    {1, "UserIds", &TournamentInviteRequest::UserIds},
    {2, "TournamentId", &TournamentInviteRequest::TournamentId},
});

const RecordType TournamentsFilter::record = RecordType::Of<TournamentsFilter>("TournamentsFilter", nullptr, {
    {1, "Type", &TournamentsFilter::Type},
    {3, "Count", &TournamentsFilter::Count},
});

}
