// What lists of games show of their players, and what a finished game pays besides.
#pragma once
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/game.h"

namespace Kindrel {

// Only what a list needs of a player's state.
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
    reward.Multiplier = reward.Threshold = reward.WinningBonus = reward.RewardAmount = reward.EndGameReward =
        0;
}

}

namespace Lexaro {

// Running games first, then the latest.
inline bool ListedBefore(const BaseGameDto& a, const BaseGameDto& b) {
    auto key = [](const BaseGameDto& game) {
        bool playing = game.Status == GameStatus::Playing;
        // A game without a turn counts from its start, an express game without one comes last.
        DateTime last = game.LastTurnDate.value_or(
            ModeRules::AgesFromItsStart(game.GameMode) ? game.StartDate : DateTime::Min());
        return std::tuple(!playing, !playing && game.IsGameOver(), !ModeRules::IsListedFirst(game.GameMode),
            -last.Ticks(), -game.StartDate.Ticks());
    };
    return key(a) < key(b);
}

// In which order games against others stand in their tray.
enum class PvPGameTrayType : int32_t {
    Friends = 0,
    NonFriends = 1,
    Active = 2,
    Inactive = 3,
    NewTurns = 4,
    OldTurns = 5
};
struct PvPGamesTrayPrioritization {
    std::vector<PvPGameTrayType> PvPPrioritization{
        PvPGameTrayType::Friends, PvPGameTrayType::Active, PvPGameTrayType::NewTurns};
};

}
