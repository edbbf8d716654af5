// The phase-based opponent: how it plays depends on how far the game has come and on the player's possible replies.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/bots/ai_config.h"
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

struct AiSituation {
    int userId = 0, botUserId = 0;  // the player, and the opponent whose turn it is
    GameMode gameMode = GameMode::CLASSIC;
    std::optional<BotDifficultyKey> botDifficultyKey;
    int turnNumber = 0;
    int scoreDelta = 0;  // the opponent's points less the player's

    Ref<BoardLayout> layout;  // with the full bag
    Ref<BoardState> board;
    Ref<TileBagState> bag;
    std::vector<Ref<Tile>> rack;
    std::vector<Ref<Tile>> opponentRack;  // the player's
    bool isFirstGame = false;  // of a new player, against whom nobody lays seven tiles at once
};

// All draws come from `random`.
BotTurn PlayAiTurn(const AiSituation& situation, IRandom& random = ThreadSafeRandom::Random());

}
