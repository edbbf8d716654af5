/*
 * Describes the rules for suggesting friends and supplies their defaults. Default is handed to the
 * settings as a function and builds a fresh record on each call, so changing one result does not
 * affect the next.
 */
#include "social/api/records/friends_config.h"

namespace Lexaro {

using Config = FriendsModuleConfig;
const RecordType Config::record = RecordType::Of<Config>("FriendsModuleConfig", {
    RECORD_FIELDS(Config, RecentlyOnlineMaxAgeHours = 1, ActiveFriendMaxMinutes = 2, RecentlyInstalledMaxDays = 3,
        RecentlyReengagedMaxAgeDays = 4, MinLeagueTierForSameMatchReason = 5, MinAvgWordScoreForMatchReasons = 6,
        MaxAvgWordScoreDiffForSimilarMatchReason = 7, MinAvgWordScoreDiffForToughOpponentMatchReason = 8,
        MaxAvgWordScoreDiffForToughOpponentMatchReason = 9)
});

Ref<Config> Config::Default() {
    auto config = Make<Config>();
    // Units differ between fields: this is in hours, while the 1440 minutes below make 24 hours.
    config->RecentlyOnlineMaxAgeHours = 4;
    config->ActiveFriendMaxMinutes = 1440;
    config->RecentlyInstalledMaxDays = 7;
    config->RecentlyReengagedMaxAgeDays = 3;
    config->MinLeagueTierForSameMatchReason = 1;
    config->MinAvgWordScoreForMatchReasons = 10;
    // A difference in average scores of 2 lies above this limit of 1 and below the minimum of 3
    // for a tough opponent, so it fits neither reason. Keep the ranges apart when changing one of
    // them.
    config->MaxAvgWordScoreDiffForSimilarMatchReason = 1;
    config->MinAvgWordScoreDiffForToughOpponentMatchReason = 3;
    config->MaxAvgWordScoreDiffForToughOpponentMatchReason = 4;
    return config;
}

}
