/*
 * Makes the achievement that sums up the dailies, looks up single items in an achievement's
 * metadata, and defines the field lists of the records. Metadata is kept as JSON text:
 * GetDailyRewardAchievement writes it, and GetMetadataItem parses it again on each call.
 */
#include "metagame/api/records/achievements.h"

#include "base/json.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

RECORD(LexaroAchievement);

Ref<LexaroAchievement> LexaroAchievement::GetDailyRewardAchievement(std::vector<Ref<AchievementReward>> dailyReward, int progress, int quantity) {
    auto achievement = Make<LexaroAchievement>();
    achievement->Id = DailyRewardAchievementId;
    achievement->Title = "Complete all dailies";
    achievement->Type = AchievementType::MetaAchievement;
    achievement->Scope = AchievementScope::Daily;
    achievement->TrackingMethod = AchievementTrackingMethod::ServerTracks;
    achievement->AchievementRewards = std::move(dailyReward);
    achievement->Metric = DailyRewardAchievementMetric;
    // No other achievement can have a lower Order than this.
    achievement->Order = std::numeric_limits<int>::min();
    achievement->IncrementMode = AchievementIncrementMode::Set;
    achievement->ShowProgress = true;
    achievement->MetricQuantity = quantity;
    achievement->MetricProgress = progress;
    // With a quantity of 5, a progress of 4 is incomplete, while 5 or more is complete. A quantity
    // of 0 is complete from the start.
    achievement->Status = progress >= quantity ? AchievementStatus::Complete : AchievementStatus::Incomplete;
    achievement->Metadata = R"({"IconSpriteName": "misc", "deepLink": "lexaro://game/achievements/open?"})";
    return achievement;
}

Text LexaroAchievement::GetMetadataItem(const Text& key) const {
    // Empty metadata becomes an empty Value, which fails the test for a map below, just like JSON
    // that is a list or a number.
    const Value items = Metadata.Empty() ? Value() : ParseJson(Metadata);
    return items.Is<Value::Map>() && items.As<Value::Map>().Contains(key) ? items[key].ToText() : "";
}

RECORD(AchievementCollection, Meta = 1, TournamentFrame = 2, Level = 3);
RECORD(CompleteAchievementsResponse, CompletedAchievements = 1, RewardsReceived = 2, LevelRewardedAdAchievementId = 3,
    LevelRewardedAdRewards = 4);
RECORD(LevelUpRewardedAdResponse, Rewards = 1);
RECORD(CompletedAchievementsResponse, CompletedAchievements = 1);

}
