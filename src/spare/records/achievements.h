// Records for achievements and statistics. This game doesn't use them.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/achievements.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// Declarations are enough here because the records below hold these types only through Ref. Code
// that looks inside them has to include their own headers, as achievements.cpp does.
struct Achievement;
struct AchievementWithProgress;
struct GrantedLineItemAdjustmentDto;
struct LineItemAdjustmentDto;
struct UserBehaviorDto;

// The maps have different keys: Progress and Complete use a number, Pass uses the AchievementType.
struct UserAchievementsV4Dto : Record {
    int UserId = 0;
    int Stars = 0;
    OrderedMap<int, int> Progress;
    OrderedMap<AchievementType, int> Pass;
    OrderedMap<int, DateTime> Complete;
    int Version = 0;
    int StarsInInventory = 0;
    int TotalStarsPossible = 0;
    int MetaAchievementProgressPercentage = 0;

    // Defined by the RECORD line in achievements.cpp. The override of recordType returns it, so
    // code that holds only a Record reaches the fields of the actual type. The records below
    // follow the same pattern.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyAchievementReward : Record {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementGetResponse : Record {
    // Grouped twice, first by scope and then by type. Either level may lack a key, so look up both
    // before using the list.
    OrderedMap<AchievementScope, OrderedMap<AchievementType, std::vector<Ref<AchievementWithProgress>>>>
        Achievements;
    Ref<UserAchievementsV4Dto> UserAchievements;
    // The field has the same name as its type. The qualified name keeps the type reachable, since
    // inside this struct the plain name means the field.
    Ref<::Kindrel::DailyAchievementReward> DailyAchievementReward;
    bool UserReceivedDailyAchievementReward = false;
    // What was received is held as granted adjustments, while DailyAchievementRewards below holds
    // plain line items, so the lists can't be exchanged.
    std::vector<Ref<GrantedLineItemAdjustmentDto>> RewardsReceived;
    std::vector<Ref<GrantedLineItemAdjustmentDto>> DailyRewardsReceived;
    std::vector<Ref<LineItemAdjustmentDto>> DailyAchievementRewards;
    bool CompletedAllDailyAchievements = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementManifestResponse : Record {
    std::vector<Ref<Achievement>> Achievements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementProgressDto : Record {
    int Id = 0;
    // 64 bits wide, unlike the int values in AchievementsProgressEvent and
    // AchievementUpdateRequest. Copying from here to those can lose the upper part.
    int64_t MetricProgress = 0;
    // The braces set the status to the enum's value 0 instead of leaving it undefined.
    AchievementStatus Status{};
    std::optional<DateTime> ValidTo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementProgressResponse : Record {
    OrderedMap<int, Ref<AchievementProgressDto>> Progress;
    Ref<UserAchievementsV4Dto> UserAchievements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// An event names itself as ServerEventData, as the other two events in this header do. The
// remaining records have no such alias.
struct AchievementsProgressEvent : Record {
    using ServerEventData = AchievementsProgressEvent;
    OrderedMap<int, int> NewProgress;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementsReadyToCompleteEvent : Record {
    using ServerEventData = AchievementsReadyToCompleteEvent;
    std::vector<int> AchievementIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementUpdateRequest : Record {
    OrderedMap<int, int> Progress;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The common base of the three statistics below. recordType is pure virtual, so this type can't be
// created by itself, and a derived record has to name its own description.
struct PvPCustomStatDto : Record {
    std::optional<DateTime> CreationDate;
    int64_t TotalPlayed = 0;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct BiggestBlowoutStatDto : PvPCustomStatDto {
    int Month = 0;
    int Score = 0;
    int OpponentScore = 0;

    // Hides the `record` of the base. Without this declaration, recordType would return the base's
    // description, which lacks the three fields above.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CloseGamesStatDto : PvPCustomStatDto {
    int64_t Count = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same fields and numbers as BiggestBlowoutStatDto, so only the type tells the two apart.
struct ClosestGameStatDto : PvPCustomStatDto {
    int Month = 0;
    int Score = 0;
    int OpponentScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The flags are independent, and nothing here prevents contradictions such as Winner together with
// Tie. Whoever fills the record has to keep them consistent.
struct PlayerSingleGameStats : Record {
    int User = 0;
    bool Winner = false;
    bool Looser = false;
    bool Resigned = false;
    int64_t Score = 0;
    bool GameCompleted = false;
    bool Tie = false;
    // Keeps a list of numbers under each name, whereas CountStats keeps a single number.
    OrderedMap<Text, std::vector<int>> AccumulationStats;
    OrderedMap<Text, int> CountStats;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StatsResponse : Record {
    std::vector<Ref<UserBehaviorDto>> Behaviors;
    OrderedMap<Text, Text> StatsStrings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UsersStatsResponse : Record {
    // The values are references, so an entry can exist for a user and still be null.
    OrderedMap<int, Ref<StatsResponse>> StatsResponsesPerUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct XpChangedEvent : Record {
    using ServerEventData = XpChangedEvent;
    // 64 bits wide, while XpByUser in XpResponse holds int.
    int64_t CurrentXP = 0;
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Two separate maps. Nothing here makes their keys agree, so a user found in one may be missing
// from the other.
struct XpResponse : Record {
    OrderedMap<int, int> XpByUser;
    OrderedMap<int, int> LevelByUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
