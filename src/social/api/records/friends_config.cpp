#include "social/api/records/friends_config.h"

namespace Lexaro {

using Config = FriendsModuleConfig;
const RecordType Config::record = RecordType::Of<Config>("FriendsModuleConfig", nullptr, {
    {1, "RecentlyOnlineMaxAgeHours", &Config::RecentlyOnlineMaxAgeHours},
    {2, "ActiveFriendMaxMinutes", &Config::ActiveFriendMaxMinutes},
    {3, "RecentlyInstalledMaxDays", &Config::RecentlyInstalledMaxDays},
    {4, "RecentlyReengagedMaxAgeDays", &Config::RecentlyReengagedMaxAgeDays},
    {5, "MinLeagueTierForSameMatchReason", &Config::MinLeagueTierForSameMatchReason},
    {6, "MinAvgWordScoreForMatchReasons", &Config::MinAvgWordScoreForMatchReasons},
    {7, "MaxAvgWordScoreDiffForSimilarMatchReason", &Config::MaxAvgWordScoreDiffForSimilarMatchReason},
    {8, "MinAvgWordScoreDiffForToughOpponentMatchReason", &Config::MinAvgWordScoreDiffForToughOpponentMatchReason},
    {9, "MaxAvgWordScoreDiffForToughOpponentMatchReason", &Config::MaxAvgWordScoreDiffForToughOpponentMatchReason},
});

Ref<Config> Config::Default() {
    auto config = Make<Config>();
    config->RecentlyOnlineMaxAgeHours = 4;
    config->ActiveFriendMaxMinutes = 1440;
    config->RecentlyInstalledMaxDays = 7;
    config->RecentlyReengagedMaxAgeDays = 3;
    config->MinLeagueTierForSameMatchReason = 1;
    config->MinAvgWordScoreForMatchReasons = 10;
    config->MaxAvgWordScoreDiffForSimilarMatchReason = 1;
    config->MinAvgWordScoreDiffForToughOpponentMatchReason = 3;
    config->MaxAvgWordScoreDiffForToughOpponentMatchReason = 4;
    return config;
}

}
