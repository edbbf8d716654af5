// What lists of games show of their players, and what a finished game pays besides.
#pragma once
#include "platform/foundation/api/records/game_lists.h"

namespace Kindrel {

// Of a player's state only what a list needs.
inline Ref<PlayerStateBase> GetDataForList(const PlayerStateBase& player) {
    auto shown = Make<PlayerStateBase>();
    shown->UserId = player.UserId;
    shown->Score = player.Score;
    shown->HasHiddenGame = player.HasHiddenGame;
    shown->Awards = player.Awards;
    shown->PlayerType = player.PlayerType;
    return shown;
}

// Scratchers take the place of the reward for points.
inline void SetScratchersInfo(EndGameRewardContext& reward, Ref<InventoryAdjustmentDto> scratchers) {
    reward.Scratchers = std::move(scratchers);
    reward.EndGameRewardEnabled = false;
    reward.Multiplier = reward.Threshold = reward.WinningBonus = reward.RewardAmount = reward.EndGameReward = 0;
}

}
