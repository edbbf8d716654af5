#include "metagame/api/records/progression.h"

#include "metagame/api/enums/progression.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

const RecordType EottNextGameResponse::record = RecordType::Of<EottNextGameResponse>("EottNextGameResponse", nullptr, {
    {1, "IsEndOfTurnTrayVisible", &EottNextGameResponse::IsEndOfTurnTrayVisible},
    {2, "CurrentActiveGameCount", &EottNextGameResponse::CurrentActiveGameCount},
    {3, "MaxActiveGamesCount", &EottNextGameResponse::MaxActiveGamesCount},
    {4, "Version", &EottNextGameResponse::Version},
    {5, "ShouldCreateNewGame", &EottNextGameResponse::ShouldCreateNewGame},
    {6, "NextGameId", &EottNextGameResponse::NextGameId},
    {7, "BotsTimeOut", &EottNextGameResponse::BotsTimeOut},
});

const RecordType CalendarPrizeDto::record = RecordType::Of<CalendarPrizeDto>("CalendarPrizeDto", nullptr, {
    {1, "CommodityKey", &CalendarPrizeDto::CommodityKey},
    {2, "Quantity", &CalendarPrizeDto::Quantity},
    {3, "IsAlwaysUnhidden", &CalendarPrizeDto::IsAlwaysUnhidden},
    {4, "IsClaimed", &CalendarPrizeDto::IsClaimed},
    {5, "AssetBundle", &CalendarPrizeDto::AssetBundle},
    {6, "AssetName", &CalendarPrizeDto::AssetName},
});

const RecordType DailyRetentionClaimResultDto::record = RecordType::Of<DailyRetentionClaimResultDto>("DailyRetentionClaimResultDto", nullptr, {
    {1, "Reward", &DailyRetentionClaimResultDto::Reward},
    {2, "RewardMessageId", &DailyRetentionClaimResultDto::RewardMessageId},
});

const RecordType DailyRetentionConfigDto::record = RecordType::Of<DailyRetentionConfigDto>("DailyRetentionConfigDto", nullptr, {
    {1, "CurrentPrizeIndex", &DailyRetentionConfigDto::CurrentPrizeIndex},
    {2, "CalendarStartDate", &DailyRetentionConfigDto::CalendarStartDate},
    {3, "CalendarEndDate", &DailyRetentionConfigDto::CalendarEndDate},
    {4, "CalendarName", &DailyRetentionConfigDto::CalendarName},
    {5, "Prizes", &DailyRetentionConfigDto::Prizes, SkipAbsent},
    {6, "CurrentPrizeIsClaimed", &DailyRetentionConfigDto::CurrentPrizeIsClaimed},
    {7, "ResetTimeOfDay", &DailyRetentionConfigDto::ResetTimeOfDay},
});

const RecordType LatestTermsOfServiceResponse::record = RecordType::Of<LatestTermsOfServiceResponse>("LatestTermsOfServiceResponse", nullptr, {
    {1, "Version", &LatestTermsOfServiceResponse::Version},
    {5, "Accepted", &LatestTermsOfServiceResponse::Accepted},
});

const RecordType ClaimLevelRequest::record = RecordType::Of<ClaimLevelRequest>("ClaimLevelRequest", nullptr, {
    {1, "Level", &ClaimLevelRequest::Level},
});

const RecordType ProgressionDto::record = RecordType::Of<ProgressionDto>("ProgressionDto", nullptr, {
    {1, "Points", &ProgressionDto::Points},
    {2, "RequiredPoints", &ProgressionDto::RequiredPoints},
    {3, "Level", &ProgressionDto::Level},
});

const RecordType ClaimLevelResponse::record = RecordType::Of<ClaimLevelResponse>("ClaimLevelResponse", nullptr, {
    {1, "Current", &ClaimLevelResponse::Current},
    {2, "Inventory", &ClaimLevelResponse::Inventory},
});

const RecordType LeagueProgressionDto::record = RecordType::Of<LeagueProgressionDto>("LeagueProgressionDto", nullptr, {
    {1, "Tier", &LeagueProgressionDto::Tier},
    {2, "Points", &LeagueProgressionDto::Points},
    {3, "EndDate", &LeagueProgressionDto::EndDate},
    {4, "PeriodEnded", &LeagueProgressionDto::PeriodEnded},
    {5, "Rank", &LeagueProgressionDto::Rank},
    {6, "StartDate", &LeagueProgressionDto::StartDate},
});

const RecordType ProgressionLevelDto::record = RecordType::Of<ProgressionLevelDto>("ProgressionLevelDto", nullptr, {
    {1, "Level", &ProgressionLevelDto::Level},
    {2, "Required", &ProgressionLevelDto::Required},
    {3, "Rewards", &ProgressionLevelDto::Rewards},
    {4, "Signature", &ProgressionLevelDto::Signature},
});

const RecordType ProgressionManifestDto::record = RecordType::Of<ProgressionManifestDto>("ProgressionManifestDto", nullptr, {
    {1, "Levels", &ProgressionManifestDto::Levels},
    {2, "Version", &ProgressionManifestDto::Version},
});

const RecordType ProgressionManifestResponse::record = RecordType::Of<ProgressionManifestResponse>("ProgressionManifestResponse", nullptr, {
    {1, "Progression", &ProgressionManifestResponse::Progression},
    {2, "Version", &ProgressionManifestResponse::Version},
});

const RecordType ProgressionResponse::record = RecordType::Of<ProgressionResponse>("ProgressionResponse", nullptr, {
    {1, "Progression", &ProgressionResponse::Progression},
});

}
