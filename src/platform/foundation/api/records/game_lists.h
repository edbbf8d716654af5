// Records for games: the state of a player in a game, statistics and rewards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

struct CommodityCredit;
struct InventoryAdjustmentDto;

struct CustomStatistic : Record {
    Text Name;
    int Value = 0;
    ::Kindrel::AggregationMethod AggregationMethod{};
    ::Kindrel::Condition Condition{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The reward for the points of a finished game. The player gets RewardAmount for every Threshold points.
struct EndGameRewardContext : Record {
    int Threshold = 50;  // points
    int WinningBonus = 0;
    int Multiplier = 1;
    Text CommodityKey = "DiamondRollix";
    int RewardAmount = 10;
    int EndGameReward = 0;  // the result of PopulateEndGameReward
    Ref<InventoryAdjustmentDto> Scratchers;
    bool EndGameRewardEnabled = false;
    Ref<InventoryAdjustmentDto> PvPAdditionalRewards;
    int MinScoreRewardThreshold = 0;             // with fewer points, there is no reward
    std::optional<int> MaxScoreRewardThreshold;  // points beyond this don't count

    // Calculates the reward. `thresholdRewards` are further rewards, with the points that each of them needs.
    void PopulateEndGameReward(int points, bool playerWon, Ref<InventoryAdjustmentDto> scratchers,
        const OrderedMap<int, Ref<InventoryAdjustmentDto>>& thresholdRewards);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EquipVanityItemRequest : Record {
    Text VanityItem;
    Text CommodityKey;
    int Slot = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerStateBase : Record {
    int UserId = 0;
    int Score = 0;
    std::optional<int> ScoreForAward;
    bool HasHiddenGame = false;
    std::optional<DateTime> LastNudgeDate;
    std::vector<int> Scores;
    std::vector<Ref<CustomStatistic>> CustomStatistics;
    std::vector<Ref<CommodityCredit>> Awards;
    ::Kindrel::PlayerType PlayerType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
