// Records for achievements. The player's levels are achievements, too.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/achievements.h"

namespace Kindrel {

// Declarations are enough here because the records below only hold these types through Ref. Code
// that looks inside one needs its definition.
struct GrantedLineItemAdjustmentDto;
struct GrantedRewardDto;
struct RewardModel;

}

namespace Lexaro {

namespace AchievementMetrics {
inline constexpr std::string_view LevelGate = "server.LevelGate";
namespace Game {
inline constexpr std::string_view Bingo = "Bingo";
}
}

// A plain struct without a RecordType, unlike the types below. GetMetadataItem doesn't go through
// it, but reads the JSON text itself.
struct AchievementMetadata {
    bool IsMajor = false;
    Text Level, RewardedAdConfigKey, Segment;
};

// Adds functions and constants to its base but no data, so its RECORD line lists no fields.
struct LexaroAchievement : AchievementWithProgress {
    static constexpr const char* DailyRewardAchievementMetric = "DAILY_REWARD";
    // Every achievement from GetDailyRewardAchievement has this same Id, so the Id can't tell two
    // of them apart.
    static constexpr int DailyRewardAchievementId = -5000;

    // Makes an achievement that stands for completing all achievements of the day.
    static Ref<LexaroAchievement> GetDailyRewardAchievement(
        std::vector<Ref<AchievementReward>> dailyReward, int progress, int quantity);
    Text GetMetadataItem(const Text& key) const;  // "" if there is none
    // Parses the metadata each time. For the daily achievement, the result is "misc".
    Text GetIconName() const { return GetMetadataItem("IconSpriteName"); }

    static const RecordType record;
    // Virtual, so that code which only knows the base class still gets the field list of the
    // actual type.
    const RecordType& recordType() const override { return record; }
};

// Meta groups its achievements by a text key, while the other two are flat lists.
struct AchievementCollection : Record {
    OrderedMap<Text, std::vector<Ref<LexaroAchievement>>> Meta;
    std::vector<Ref<LexaroAchievement>> TournamentFrame;
    std::vector<Ref<LexaroAchievement>> Level;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CompleteAchievementsResponse : Record {
    std::vector<int> CompletedAchievements;
    std::vector<Ref<GrantedLineItemAdjustmentDto>> RewardsReceived;
    int LevelRewardedAdAchievementId = 0;
    std::vector<Ref<RewardModel>> LevelRewardedAdRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LevelUpRewardedAdResponse : Record {
    std::vector<Ref<GrantedRewardDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Easily confused with CompleteAchievementsResponse, which carries rewards besides the same list
// of numbers.
struct CompletedAchievementsResponse : Record {
    std::vector<int> CompletedAchievements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
