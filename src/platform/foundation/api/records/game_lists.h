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

// The reward that a player earns by a finished game's points.
struct EndGameRewardContext : Record {
    int Threshold = 50;  // points for one step
    int WinningBonus = 0;
    int Multiplier = 1;
    Text CommodityKey = "DiamondRollix";
    int RewardAmount = 10;  // for each step
    int EndGameReward = 0;  // what it comes to
    Ref<InventoryAdjustmentDto> Scratchers;
    bool EndGameRewardEnabled = false;
    Ref<InventoryAdjustmentDto> PvPAdditionalRewards;
    int MinScoreRewardThreshold = 0;             // fewer points earn nothing
    std::optional<int> MaxScoreRewardThreshold;  // steps beyond are not paid

    // `thresholdRewards`: what is granted besides from so many points on.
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
