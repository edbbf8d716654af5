#pragma once
#include "metagame/api/player_model.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

// A row in a list of players, and the game that a tap on it would start.
struct SearchPlayerDataModel : ModelBase {
    Ref<LexaroPlayerModel> Player;
    ::Lexaro::MatchReason MatchReason{};
    Text MatchReasonRefValue;
    ::Kindrel::StartContext StartContext{};
    ::Lexaro::GameMode GameMode = ::Lexaro::GameMode::MODERN;
};

}
