#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct UserBehaviorDto;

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

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CloseGamesStatDto : PvPCustomStatDto {
    int64_t Count = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClosestGameStatDto : PvPCustomStatDto {
    int Month = 0;
    int Score = 0;
    int OpponentScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LevelUpEvent : Record {
    using ServerEventData = LevelUpEvent;
    int CurrentLevel = 0;
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerSingleGameStats : Record {
    int User = 0;
    bool Winner = false;
    bool Looser = false;
    bool Resigned = false;
    int64_t Score = 0;
    bool GameCompleted = false;
    bool Tie = false;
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

struct UserStats : Record {
    OrderedMap<Text, int64_t> Stats;
    DateTime LastUpdated;
    int Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserDailyStats : UserStats {
    DateTime Date = DateTime::UtcNow().AddHours(-8).Date();  // a day of counters ends at midnight in the west

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UsersStatsResponse : Record {
    OrderedMap<int, Ref<StatsResponse>> StatsResponsesPerUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct XpChangedEvent : Record {
    using ServerEventData = XpChangedEvent;
    int64_t CurrentXP = 0;
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct XpResponse : Record {
    OrderedMap<int, int> XpByUser;
    OrderedMap<int, int> LevelByUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
