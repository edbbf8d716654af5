#pragma once
#include "framework/mvvm/model_base.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

// A player against whom a game is offered, and what game that would be.
struct SocialCardModel : ModelBase {
    int UserId = 0;
    ::Lexaro::GameType GameType = ::Lexaro::GameType::LEXARO;
    ::Lexaro::GameMode GameMode = ::Lexaro::GameMode::MODERN;
    StartContext Context{};
    Text GameCreationFunnel, ExpressKey, DifficultyKey;
};

}
