#include "metagame/api/records/achievements.h"

#include "base/json.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

RECORD(LexaroAchievement);

Ref<LexaroAchievement> LexaroAchievement::GetDailyRewardAchievement(std::vector<Ref<AchievementReward>> dailyReward, int progress, int quantity) {
    auto all = Make<LexaroAchievement>();
    all->Id = DailyRewardAchievementId;
    all->Title = "Complete all dailies";
    all->Type = AchievementType::MetaAchievement;
    all->Scope = AchievementScope::Daily;
    all->TrackingMethod = AchievementTrackingMethod::ServerTracks;
    all->AchievementRewards = std::move(dailyReward);
    all->Metric = DailyRewardAchievementMetric;
    all->Order = std::numeric_limits<int>::min();
    all->IncrementMode = AchievementIncrementMode::Set;
    all->ShowProgress = true;
    all->MetricQuantity = quantity;
    all->MetricProgress = progress;
    all->Status = progress >= quantity ? AchievementStatus::Complete : AchievementStatus::Incomplete;
    all->Metadata = R"({"IconSpriteName": "misc", "deepLink": "lexaro://game/achievements/open?"})";
    return all;
}

Text LexaroAchievement::GetMetadataItem(const Text& key) const {
    const Value items = Metadata.Empty() ? Value() : ParseJson(Metadata);
    return items.Is<Value::Map>() && items.As<Value::Map>().Contains(key) ? items[key].ToText() : "";
}

RECORD(AchievementCollection, Meta = 1, TournamentFrame = 2, Level = 3);
RECORD(CompleteAchievementsResponse, CompletedAchievements = 1, RewardsReceived = 2, LevelRewardedAdAchievementId = 3,
    LevelRewardedAdRewards = 4);
RECORD(LevelUpRewardedAdResponse, Rewards = 1);
RECORD(CompletedAchievementsResponse, CompletedAchievements = 1);

}
