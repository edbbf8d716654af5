#include "platform/foundation/api/records/sit_and_go.h"

#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/inventory.h"
#include "wire/api/enums/tournament_seasons.h"

namespace Kindrel {

const RecordType SitAndGoReward::record = RecordType::Of<SitAndGoReward>("SitAndGoReward", nullptr, {
    {1, "CommodityKey", &SitAndGoReward::CommodityKey},
    {2, "Quantity", &SitAndGoReward::Quantity},
    {3, "CategoryKey", &SitAndGoReward::CategoryKey},
    {4, "CommodityCategoryKey", &SitAndGoReward::CommodityCategoryKey},
    {5, "Metadata", &SitAndGoReward::Metadata},
});

const RecordType SitAndGoRankReward::record = RecordType::Of<SitAndGoRankReward>("SitAndGoRankReward", nullptr, {
    {1, "Rewards", &SitAndGoRankReward::Rewards},
    {2, "RankThreshold", &SitAndGoRankReward::RankThreshold},
    {3, "RankMethod", &SitAndGoRankReward::RankMethod},
    {4, "JackpotShare", &SitAndGoRankReward::JackpotShare},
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

}
