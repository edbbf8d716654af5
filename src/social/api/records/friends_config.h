// The setting "friends-module-config": whom the server suggests to a player, and who counts as online.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

struct FriendsModuleConfig : Record {
    int RecentlyOnlineMaxAgeHours = 0;    // since he was last seen
    int ActiveFriendMaxMinutes = 0;       // the same
    int RecentlyInstalledMaxDays = 0;     // a new player
    int RecentlyReengagedMaxAgeDays = 0;  // one who has returned
    int MinLeagueTierForSameMatchReason = 0;

    // Points per word, on average.
    int64_t MinAvgWordScoreForMatchReasons = 0, MaxAvgWordScoreDiffForSimilarMatchReason = 0;
    int64_t MinAvgWordScoreDiffForToughOpponentMatchReason = 0,
            MaxAvgWordScoreDiffForToughOpponentMatchReason = 0;

    static Ref<FriendsModuleConfig> Default();  // holds without the setting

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
