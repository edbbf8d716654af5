// The setting "friends-module-config": whom the server suggests to a player, and for how long players count
// as online, active, new or returned.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

struct FriendsModuleConfig : Record {
    int RecentlyOnlineMaxAgeHours = 0;
    int ActiveFriendMaxMinutes = 0;
    int RecentlyInstalledMaxDays = 0;
    int RecentlyReengagedMaxAgeDays = 0;
    int MinLeagueTierForSameMatchReason = 0;

    // Average word scores.
    int64_t MinAvgWordScoreForMatchReasons = 0, MaxAvgWordScoreDiffForSimilarMatchReason = 0;
    int64_t MinAvgWordScoreDiffForToughOpponentMatchReason = 0,
            MaxAvgWordScoreDiffForToughOpponentMatchReason = 0;

    static Ref<FriendsModuleConfig> Default();  // used if the setting is missing

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
inline const Setting<Ref<FriendsModuleConfig>> FriendsRules{
    "friends-module-config", FriendsModuleConfig::Default};
inline const Setting<Ref<FriendsModuleConfig>> FriendsRulesOfStreamline{
    "friends-module-config-streamline", FriendsModuleConfig::Default};
}

}
