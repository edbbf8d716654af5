// The parts of a game's state for clocks, limits on turns, tournaments and rewards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/leagues.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

struct OverTimeLimitCurrentState;
struct ThresholdReward;

struct RewardThreshold : Record {
    int RewardLevel = 0;
    // ThresholdReward is only declared in this header, so code that reads a reward has to include
    // its definition.
    std::vector<Ref<ThresholdReward>> Rewards;

    static const RecordType record;
    // Virtual, so that a record held through its base class still reports its own field table.
    const RecordType& recordType() const override { return record; }
};

struct ScoreThreshold : Record {
    int RewardLevel = 0;
    int Score = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// BoostCostLogic::MakeLedgerEntry takes a game with this parcel for a blitz game, unless it finds
// one of the parcels that it looks for earlier.
struct BlitzTimerDataParcel : DataParcel {
    double TimeLimitSeconds = 0;
    OrderedMap<int, double> UserTimeLeft;
    // Has no value until one is set, so test it before reading.
    std::optional<DateTime> CurrentTurnExpiration;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyPointsDataParcel : DataParcel {
    float ScoreScalar = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The enum in the last field is written with its full path because the field has the same name as
// its type.
struct OverTimeDataParcel : DataParcel {
    int TimeLimitSeconds = 0;
    OrderedMap<int, Ref<OverTimeLimitCurrentState>> PlayerOverTimeState;
    ::Lexaro::OverTimeType OverTimeType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// MakeLedgerEntry turns TierId into text and uses it as the reference of a paid boost, so tier 3
// becomes "3".
struct SitNGoDataParcel : DataParcel {
    int TierId = 0;
    Text RoomId;
    int StaleTime = 0;
    int ExtensionsRemaining = 0;
    LeaderboardUpdateRule UpdateRule{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The two lists are independent. Nothing here keeps them equally long or in the same order, so go
// by RewardLevel and not by the index.
struct ThresholdRewardsDataParcel : DataParcel {
    std::vector<Ref<RewardThreshold>> RewardThresholds;
    std::vector<Ref<ScoreThreshold>> ScoreThresholds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The limits here are in milliseconds, while the blitz and overtime parcels use seconds: one
// minute is 60000 here and 60 there. With the default buffer, a turn that comes 900 ms after
// Expiration is still accepted. The default of 0 for automatic passes allows none.
struct TimeLimitDataParcel : DataParcel {
    DateTime Expiration;
    int TimeLimit = 0;  // milliseconds
    GameStatus StatusOnExpire{};
    // In milliseconds. Turns are still accepted for this long after Expiration.
    int TimeLimitConfirmationBuffer = 1000;
    // How many turns of a player in a row may be passed automatically when the time is up.
    int PassOnExpireTurnLimit = 0;
    std::optional<DateTime> LastTurnSubmission;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentDataParcel : DataParcel {
    Text TournamentId;
    int StaleTime = 0;
    // Unsigned with 8 bits, unlike the int in SitNGoDataParcel. Taking 1 from 0 gives 255, so
    // compare with 0 before counting down.
    uint8_t ExtensionsRemaining = 0;
    DateTime TournamentEnd;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TurnLimitDataParcel : DataParcel {
    int TurnLimit = 0;
    GameStatus StatusOnExpire{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both maps start empty, and nothing here makes them hold the same keys.
struct EloDataParcel : DataParcel {
    OrderedMap<int, int> PreGamePlayersElo;
    OrderedMap<int, int> PostGamePlayersElo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
