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

const RecordType AchievementManifestResponseV2::record = RecordType::Of<AchievementManifestResponseV2>("AchievementManifestResponseV2", nullptr, {
    {1, "Achievements", &AchievementManifestResponseV2::Achievements},
    {2, "Version", &AchievementManifestResponseV2::Version},
});

}
