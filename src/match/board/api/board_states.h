// The states of the board manager, and the flags and panels that its functions take.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// When the player plays a word, the states are READY_SELF_PLAYER → TILES_ANIMATE → TILES_CELEBRATION →
// TILES_COMPLETE → SHOW_AD → REWARDS_LEVEL_UP → REWARDS_QUESTS → CHECK_TRIGGER → END_TURN →
// SYNC → READY_OPPONENT_PLAYER. For any other turn, END_TURN is the first.
enum class BoardManagerStates : int32_t {
    NONE = 0,
    LOADING = 1,
    LOADING_FINISHED = 2,
    READY_SELF_PLAYER = 3,
    GAME_OVER = 4,
    OVERTIME = 5,
    ROUND_START = 6,
    ROUND_OVER = 7,
    TILES_ANIMATE = 8,
    TILES_CELEBRATION = 9,
    TILES_COMPLETE = 10,
    PLAY_INVALID = 11,
    PLAY_ATTEMPT = 12,
    PLAY_VALID = 13,
    GAME_BONUS = 14,
    REMATCH = 15,
    UNLOAD = 16,
    UNLOADING_FINISHED = 17,
    REWARDS_PRIZE_WHEEL = 18,
    REWARDS_MYSTERY_BOX = 19,
    END_TURN = 20,
    READY_OPPONENT_PLAYER = 21,
    SHOW_AD = 22,
    REWARDS_LEVEL_UP = 23,
    QUICK_WORD_BOOST = 24,
    TIMED_ROUND_START = 25,
    INSTANT_ROUND_START = 26,  // for a timed game that has already begun
    SYNC = 27,
    REWARDS_QUESTS = 28,
    CHECK_TRIGGER = 29,
    END_TURN_ANIMATIONS = 30,
};
ENUM_NAMES(BoardManagerStates, NONE, LOADING, LOADING_FINISHED, READY_SELF_PLAYER, GAME_OVER, OVERTIME,
    ROUND_START, ROUND_OVER, TILES_ANIMATE, TILES_CELEBRATION, TILES_COMPLETE, PLAY_INVALID, PLAY_ATTEMPT,
    PLAY_VALID, GAME_BONUS, REMATCH, UNLOAD, UNLOADING_FINISHED, REWARDS_PRIZE_WHEEL, REWARDS_MYSTERY_BOX,
    END_TURN, READY_OPPONENT_PLAYER, SHOW_AD, REWARDS_LEVEL_UP, QUICK_WORD_BOOST, TIMED_ROUND_START,
    INSTANT_ROUND_START, SYNC, REWARDS_QUESTS, CHECK_TRIGGER, END_TURN_ANIMATIONS)

enum class BoardGameplayAttemptFlags : int32_t {
    None = 0,
    AssessMove = 1,  // in coached games, the coach may object first
};

enum class BoardManagerRefreshFlags : int32_t {
    None = 0,
    UsePolling = 1,  // a routine check, which the player must not notice
    PendingServerRefresh = 2,  // refreshes even during the player's own turn
};

// Names the panel that stays open when all others are closed.
enum class BoardFooterNav : int32_t {
    NONE = 0,
    LEDGER = 1,
    CHAT = 2,
    FOOTER = 3,
    HAMBURGER = 4,
    TILE_SWAP = 5,
    BLANK_TILE = 6,
    BLANK_TILE_CONVERTER = 7,
};

}
