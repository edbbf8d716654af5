// Rules for lists of games: what they need to know of a player, and in which order they show the games. Also
// sets scratchers as the reward for a finished game.
#pragma once
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/game.h"

namespace Kindrel {

// Copies only the fields of a player's state that lists of games need.
inline Ref<PlayerStateBase> GetDataForList(const PlayerStateBase& player) {
    auto shown = Make<PlayerStateBase>();
    shown->UserId = player.UserId;
    shown->Score = player.Score;
    shown->HasHiddenGame = player.HasHiddenGame;
    shown->Awards = player.Awards;
    shown->PlayerType = player.PlayerType;
    return shown;
}

// Makes scratchers the reward for the game, instead of the reward that depends on the points.
inline void SetScratchersInfo(EndGameRewardContext& reward, Ref<InventoryAdjustmentDto> scratchers) {
    reward.Scratchers = std::move(scratchers);
    reward.EndGameRewardEnabled = false;
    reward.EndGameReward = 0;
    reward.RewardAmount = 0;
    reward.WinningBonus = 0;
    reward.Threshold = 0;
    reward.Multiplier = 0;
}

}

namespace Lexaro {

// The order of games in a list: running games come first, and finished games last. Within such a group, the
// game with the latest turn comes first.
inline bool ListedBefore(const BaseGameDto& a, const BaseGameDto& b) {
    auto key = [](const BaseGameDto& game) {
        bool playing = game.Status == GameStatus::Playing;
        // A game without turns is sorted by its start, but an express game without turns is listed last.
        const DateTime dateWithoutTurns =
            ModeRules::AgesFromItsStart(game.GameMode) ? game.StartDate : DateTime::Min();
        const DateTime last = game.LastTurnDate.value_or(dateWithoutTurns);
        return std::tuple(!playing, !playing && game.IsGameOver(), !ModeRules::IsListedFirst(game.GameMode),
            -last.Ticks(), -game.StartDate.Ticks());
    };
    return key(a) < key(b);
}

// The groups by which a tray sorts the games against other players.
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
