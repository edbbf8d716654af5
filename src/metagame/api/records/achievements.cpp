#include "metagame/api/records/achievements.h"

#include "base/json.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

const RecordType LexaroAchievement::record = RecordType::Of<LexaroAchievement>("LexaroAchievement", &AchievementWithProgress::record, {});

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

const RecordType AchievementCollection::record = RecordType::Of<AchievementCollection>("AchievementCollection", nullptr, {
    {1, "Meta", &AchievementCollection::Meta},
    {2, "TournamentFrame", &AchievementCollection::TournamentFrame},
    {3, "Level", &AchievementCollection::Level},
});

const RecordType CompleteAchievementsResponse::record = RecordType::Of<CompleteAchievementsResponse>("CompleteAchievementsResponse", nullptr, {
    {1, "CompletedAchievements", &CompleteAchievementsResponse::CompletedAchievements},
    {2, "RewardsReceived", &CompleteAchievementsResponse::RewardsReceived},
    {3, "LevelRewardedAdAchievementId", &CompleteAchievementsResponse::LevelRewardedAdAchievementId},
    {4, "LevelRewardedAdRewards", &CompleteAchievementsResponse::LevelRewardedAdRewards},
});

const RecordType LevelUpRewardedAdResponse::record = RecordType::Of<LevelUpRewardedAdResponse>("LevelUpRewardedAdResponse", nullptr, {
    {1, "Rewards", &LevelUpRewardedAdResponse::Rewards},
});

const RecordType CompletedAchievementsResponse::record = RecordType::Of<CompletedAchievementsResponse>("CompletedAchievementsResponse", nullptr, {
    {1, "CompletedAchievements", &CompletedAchievementsResponse::CompletedAchievements},
});

}
