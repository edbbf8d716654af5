// The phase-based computer player. Its choice depends on how far the game has come, and on what the other
// player could reply.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/bots/ai_config.h"
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

// A game in which it is a computer player's turn. "The player" is the other one.
struct AiSituation {
    int userId = 0;     // the player
    int botUserId = 0;  // the computer player
    GameMode gameMode = GameMode::CLASSIC;
    std::optional<BotDifficultyKey> botDifficultyKey;
    int turnNumber = 0;
    int scoreDelta = 0;  // the computer player's points minus the player's

    Ref<BoardLayout> layout;  // contains the full bag of a new game
    Ref<BoardState> board;
    Ref<TileBagState> bag;
    std::vector<Ref<Tile>> rack;          // the computer player's
    std::vector<Ref<Tile>> opponentRack;  // the player's
    // Whether this is a new player's first game, in which computer players lay no bingos.
    bool isFirstGame = false;
};

// Chooses the computer player's turn. All random numbers come from `random`.
BotTurn PlayAiTurn(const AiSituation& situation, IRandom& random = ThreadSafeRandom::Random());

}
