// The types of chat messages. The server sends their names.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class MessageType : int32_t {
    TEXT = 0,
    MATCH_SUMMARY = 1,
    QUICK_REACTION = 2,
    TOURNAMENT_ROUND = 3,
    TOURNAMENT_CHAMPION = 4,
    LIVEPVP_INTERACTION = 5,
    GAMEROOM_WELCOME = 6,
};
ENUM_NAMES(MessageType, TEXT, MATCH_SUMMARY, QUICK_REACTION, TOURNAMENT_ROUND, TOURNAMENT_CHAMPION,
    LIVEPVP_INTERACTION, GAMEROOM_WELCOME)

}
