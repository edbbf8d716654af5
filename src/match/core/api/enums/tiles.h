// Where a tile is, how it is drawn, and how it gets to its place.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class TileLayer : int32_t {
    VOID = 0,  // being dragged
    RACK = 1,
    BOARD = 2,
    UI = 3,     // on the opponent's rack in the header
    GHOST = 4,  // a suggestion on the board
    GHOST_RACK = 5,
    CUSTOM = 6,             // outside the board, as in the match summary
    TILE_SWAP_RACK = 7,     // put aside to be exchanged
    OPPONENT_BOARD = 8,     // shown while the opponent lays it in a live match
    TILE_CONVERT_RACK = 9,  // in the single slot of the panel that turns a tile into a blank
};
ENUM_NAMES(TileLayer, VOID, RACK, BOARD, UI, GHOST, GHOST_RACK, CUSTOM, TILE_SWAP_RACK, OPPONENT_BOARD,
    TILE_CONVERT_RACK)

enum class TileVisualState : int32_t {
    DEFAULT_BOARD = 0,
    RECENTLY_PLAYED = 1,  // laid in the last turn
    RECENTLY_USED = 2,    // an older tile in a word of the last turn
    INVALID = 3,          // in a word that was refused
    EXCHANGE_SALE = 4,    // on the rack while tiles are exchanged
    EXCHANGE_ESCROW = 5,  // put aside to be exchanged or converted
    TAPPY_TAP_BOARD = 6,  // tapped; it moves to the square that the player taps next
    DANCE = 7,
    PLACING = 8,  // laid in this turn
    DEFAULT_RACK = 9,
    DEFAULT_UI = 10,
    DISABLE = 11,
    TAPPY_TAP_SWAP = 12,
    BLANK_TILE = 13,
    OPPONENT_BOARD = 14,
    TILE_VISUAL_STATE_COUNT = 15,
};
ENUM_NAMES(TileVisualState, DEFAULT_BOARD, RECENTLY_PLAYED, RECENTLY_USED, INVALID, EXCHANGE_SALE,
    EXCHANGE_ESCROW, TAPPY_TAP_BOARD, DANCE, PLACING, DEFAULT_RACK, DEFAULT_UI, DISABLE, TAPPY_TAP_SWAP,
    BLANK_TILE, OPPONENT_BOARD, TILE_VISUAL_STATE_COUNT)

enum class TileAnimationType : int32_t {
    SNAP = 0,
    ANIMATE = 1,
    SHUFFLE = 2,
    NEW_TILE = 3,
    RECALL = 4,
    SLIDE_BOARD_ANIM = 5,
    SLIDE_RACK_ANIM = 6,
    INTRO_HIDE = 7,
    INTRO_SHOW = 8,
    EXCHANGE_TILE_ESCROW = 9,
    EXCHANGE_TILE_SALE = 10,
    DOWN_OFF_RACK = 11,
    UP_ON_RACK = 12,
    NEW_BOARD_TILE = 13,
    UI_SNAP = 14,
    UI_FLIP = 15,
    UI_SWAP = 16,
    UI_SCALE = 17,
    BOARD_GHOST = 18,
    FTUE_HIGHLIGHT_TILE = 19,
    FTUE_RACK_GHOST = 20,
    FTUE_RACK_GHOST_HIDE = 21,
    MATCH_SUMMARY_MOVE = 22,
    MATCH_SUMMARY_HIDE = 23,
    BOOST_QUICK_WORD = 24,
    UI_FLIP_DEACTIVE = 25,
    UI_CAMERAZOOM_IN = 26,
    UI_CAMERAZOOM_OUT = 27,
    VIEW_BOARD = 28,
    LONG_TAP_HIGHLIGHT_START = 29,
    LONG_TAP_HIGHLIGHT_END = 30,
    BOARD_SCHOLAR = 31,
    BOARD_SCHOLAR_ONBOARD = 32,
    TILE_SWAP = 33,
    EXCHANGE_SLIDE = 34,
    EXCHANGE_WIGGLE = 35,
    MOVE_AND_PLACE = 36,
    FALL = 37,
    GAUNTLET_OFF_TRANSITION = 38,
    FADE_IN = 39,
    OPPONENT_BOARD = 40,
    UI_MOVE_TO_RIGHT = 41,
    INTRO_FADEOUT = 42,
};
ENUM_NAMES(TileAnimationType, SNAP, ANIMATE, SHUFFLE, NEW_TILE, RECALL, SLIDE_BOARD_ANIM, SLIDE_RACK_ANIM,
    INTRO_HIDE, INTRO_SHOW, EXCHANGE_TILE_ESCROW, EXCHANGE_TILE_SALE, DOWN_OFF_RACK, UP_ON_RACK,
    NEW_BOARD_TILE, UI_SNAP, UI_FLIP, UI_SWAP, UI_SCALE, BOARD_GHOST, FTUE_HIGHLIGHT_TILE, FTUE_RACK_GHOST,
    FTUE_RACK_GHOST_HIDE, MATCH_SUMMARY_MOVE, MATCH_SUMMARY_HIDE, BOOST_QUICK_WORD, UI_FLIP_DEACTIVE,
    UI_CAMERAZOOM_IN, UI_CAMERAZOOM_OUT, VIEW_BOARD, LONG_TAP_HIGHLIGHT_START, LONG_TAP_HIGHLIGHT_END,
    BOARD_SCHOLAR, BOARD_SCHOLAR_ONBOARD, TILE_SWAP, EXCHANGE_SLIDE, EXCHANGE_WIGGLE, MOVE_AND_PLACE, FALL,
    GAUNTLET_OFF_TRANSITION, FADE_IN, OPPONENT_BOARD, UI_MOVE_TO_RIGHT, INTRO_FADEOUT)

}
