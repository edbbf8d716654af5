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

}
