#include "platform/foundation/api/records/achievements.h"

#include "platform/foundation/api/enums/achievements.h"
#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType AchievementReward::record = RecordType::Of<AchievementReward>("AchievementReward", nullptr, {
    {1, "CommodityKey", &AchievementReward::CommodityKey},
    {2, "Quantity", &AchievementReward::Quantity},
    {4, "ItemType", &AchievementReward::ItemType},
});

const RecordType Achievement::record = RecordType::Of<Achievement>("Achievement", nullptr, {
    {1, "Id", &Achievement::Id},
    {2, "Title", &Achievement::Title},
    {3, "Description", &Achievement::Description},
    {4, "Type", &Achievement::Type},
    {5, "Scope", &Achievement::Scope},
    {6, "TrackingMethod", &Achievement::TrackingMethod},
    {7, "IncrementMode", &Achievement::IncrementMode},
    {8, "Metric", &Achievement::Metric},
    {9, "MetricQuantity", &Achievement::MetricQuantity},
    {10, "ShowProgress", &Achievement::ShowProgress},
    {11, "Order", &Achievement::Order},
    {12, "DailyAchievementDate", &Achievement::DailyAchievementDate},
    {13, "DailyAchievementSequence", &Achievement::DailyAchievementSequence},
    {14, "AchievementRewards", &Achievement::AchievementRewards},
    {15, "Metadata", &Achievement::Metadata},
    {16, "StartDate", &Achievement::StartDate},
    {17, "EndDate", &Achievement::EndDate},
    {18, "TimeStamp", &Achievement::TimeStamp},
});

const RecordType AchievementCompleteRequest::record = RecordType::Of<AchievementCompleteRequest>("AchievementCompleteRequest", nullptr, {
    {1, "Ids", &AchievementCompleteRequest::Ids},
});

const RecordType AchievementDto::record = RecordType::Of<AchievementDto>("AchievementDto", nullptr, {
    {1, "Id", &AchievementDto::Id},
    {2, "Title", &AchievementDto::Title},
    {3, "Description", &AchievementDto::Description},
    {4, "Type", &AchievementDto::Type},
    {5, "Scope", &AchievementDto::Scope},
    {6, "TrackingMethod", &AchievementDto::TrackingMethod},
    {7, "IncrementMode", &AchievementDto::IncrementMode},
    {8, "Metric", &AchievementDto::Metric},
    {9, "MetricQuantity", &AchievementDto::MetricQuantity},
    {10, "ShowProgress", &AchievementDto::ShowProgress},
    {11, "Order", &AchievementDto::Order},
    {12, "DailyAchievementDate", &AchievementDto::DailyAchievementDate},
    {13, "DailyAchievementSequence", &AchievementDto::DailyAchievementSequence},
    {14, "AchievementRewards", &AchievementDto::AchievementRewards},
    {15, "Metadata", &AchievementDto::Metadata},
    {16, "StartDate", &AchievementDto::StartDate},
    {17, "EndDate", &AchievementDto::EndDate},
    {18, "TimeStamp", &AchievementDto::TimeStamp},
    {19, "IsShowable", &AchievementDto::IsShowable},
});

const RecordType AchievementWithProgress::record = RecordType::Of<AchievementWithProgress>("AchievementWithProgress", &Achievement::record, {
    {101, "MetricProgress", &AchievementWithProgress::MetricProgress},
    {102, "Status", &AchievementWithProgress::Status},
    {103, "ValidTo", &AchievementWithProgress::ValidTo},
});

const RecordType UserAchievementsV4Dto::record = RecordType::Of<UserAchievementsV4Dto>("UserAchievementsV4Dto", nullptr, {
    {1, "UserId", &UserAchievementsV4Dto::UserId},
    {2, "Stars", &UserAchievementsV4Dto::Stars},
    {3, "Progress", &UserAchievementsV4Dto::Progress},
    {4, "Pass", &UserAchievementsV4Dto::Pass},
    {5, "Complete", &UserAchievementsV4Dto::Complete},
    {6, "Version", &UserAchievementsV4Dto::Version},
    {7, "StarsInInventory", &UserAchievementsV4Dto::StarsInInventory},
    {8, "TotalStarsPossible", &UserAchievementsV4Dto::TotalStarsPossible},
    {9, "MetaAchievementProgressPercentage", &UserAchievementsV4Dto::MetaAchievementProgressPercentage},
});

const RecordType DailyAchievementReward::record = RecordType::Of<DailyAchievementReward>("DailyAchievementReward", nullptr, {
    {1, "CommodityKey", &DailyAchievementReward::CommodityKey},
    {2, "Quantity", &DailyAchievementReward::Quantity},
});

const RecordType AchievementGetResponse::record = RecordType::Of<AchievementGetResponse>("AchievementGetResponse", nullptr, {
    {1, "Achievements", &AchievementGetResponse::Achievements},
    {2, "UserAchievements", &AchievementGetResponse::UserAchievements},
    {3, "DailyAchievementReward", &AchievementGetResponse::DailyAchievementReward},
    {4, "UserReceivedDailyAchievementReward", &AchievementGetResponse::UserReceivedDailyAchievementReward},
    {5, "RewardsReceived", &AchievementGetResponse::RewardsReceived},
    {6, "DailyRewardsReceived", &AchievementGetResponse::DailyRewardsReceived},
    {7, "DailyAchievementRewards", &AchievementGetResponse::DailyAchievementRewards},
    {8, "CompletedAllDailyAchievements", &AchievementGetResponse::CompletedAllDailyAchievements},
});

const RecordType AchievementManifestResponse::record = RecordType::Of<AchievementManifestResponse>("AchievementManifestResponse", nullptr, {
    {1, "Achievements", &AchievementManifestResponse::Achievements},
});

const RecordType AchievementManifestResponseV2::record = RecordType::Of<AchievementManifestResponseV2>("AchievementManifestResponseV2", nullptr, {
    {1, "Achievements", &AchievementManifestResponseV2::Achievements},
    {2, "Version", &AchievementManifestResponseV2::Version},
});

const RecordType AchievementProgressDto::record = RecordType::Of<AchievementProgressDto>("AchievementProgressDto", nullptr, {
    {1, "Id", &AchievementProgressDto::Id},
    {2, "MetricProgress", &AchievementProgressDto::MetricProgress},
    {3, "Status", &AchievementProgressDto::Status},
    {4, "ValidTo", &AchievementProgressDto::ValidTo},
});

const RecordType AchievementProgressResponse::record = RecordType::Of<AchievementProgressResponse>("AchievementProgressResponse", nullptr, {
    {1, "Progress", &AchievementProgressResponse::Progress},
    {2, "UserAchievements", &AchievementProgressResponse::UserAchievements},
});

const RecordType AchievementsProgressEvent::record = RecordType::Of<AchievementsProgressEvent>("AchievementsProgressEvent", nullptr, {
    {1, "NewProgress", &AchievementsProgressEvent::NewProgress},
});

const RecordType AchievementsReadyToCompleteEvent::record = RecordType::Of<AchievementsReadyToCompleteEvent>("AchievementsReadyToCompleteEvent", nullptr, {
    {1, "AchievementIds", &AchievementsReadyToCompleteEvent::AchievementIds},
});

const RecordType AchievementUpdateRequest::record = RecordType::Of<AchievementUpdateRequest>("AchievementUpdateRequest", nullptr, {
    {1, "Progress", &AchievementUpdateRequest::Progress},
});

}
