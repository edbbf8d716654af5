// Enumerations for the privacy of players and for searches.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Online is 0, so a status that is merely zeroed reads as online. Set it explicitly where the
// status isn't known.
enum class OnlineStatus : int32_t { Online = 0, Offline = 1 };
ENUM_NAMES(OnlineStatus, Online, Offline)

enum class PlayerSearchRule : int32_t { DEFAULT = 0, RIVAL = 1, FRIEND = 2, INVITE = 3 };
ENUM_NAMES(PlayerSearchRule, DEFAULT, RIVAL, FRIEND, INVITE)

enum class SuggestedPlayersType : int32_t {
    FAST_PLAY = 0,
    SKILL_MIXED_SELECTION = 1,
    ACTIVE_PLAYERS = 2,
    HIDDEN_BOTS = 3,
    CHARACTERS_BOTS = 4,
};
// The names follow the enumerators above, and a new type needs an entry here too.
ENUM_NAMES(
    SuggestedPlayersType, FAST_PLAY, SKILL_MIXED_SELECTION, ACTIVE_PLAYERS, HIDDEN_BOTS, CHARACTERS_BOTS)

}
