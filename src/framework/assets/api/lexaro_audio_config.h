// Plays the sounds of buttons and matches.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class LexaroButtonAudioType : int32_t { NotSet = 0, ButtonClick = 1, FooterNav = 2 };
ENUM_NAMES(LexaroButtonAudioType, NotSet, ButtonClick, FooterNav)

enum class LexaroAudioType : int32_t {
    NotSet = 0,
    ValidWord = 3,
    InvalidWord = 4,
    ScatterPickup = 5,
    RecallTiles = 6,
    ShuffleTiles = 7,
    TileDrop = 8,
    TilePickup = 9,
    NewTile = 11,
    OpponentTile = 12,
    Purchase = 13,
    TileTransfer = 14,
};
ENUM_NAMES(LexaroAudioType, NotSet, ValidWord, InvalidWord, ScatterPickup, RecallTiles, ShuffleTiles,
    TileDrop, TilePickup, NewTile, OpponentTile, Purchase, TileTransfer)

// Delays are in seconds. Without a sound service, as in some tests, these do nothing.
namespace LexaroAudioConfig {
void PlaySound(LexaroAudioType type, float delay = 0);
void PlayButtonSound(LexaroButtonAudioType type, float delay = 0);
}

}
