// A computer opponent that chooses one of all its moves. Each turn: Initialize, then Run. Choices are drawn from the thread's
// own generator; they are not replayed.
#pragma once
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

struct BotTurn {
    TurnActionType turnType = TurnActionType::Pass;
    std::optional<Move> move;
    std::vector<Ref<Tile>> tileSubmissions;  // copies of rack tiles, each on its square
    std::vector<Ref<Tile>> swappingTiles;
};

class BaseBot {
public:
    explicit BaseBot(Difficulty difficulty) : BotDifficulty(difficulty) {}
    virtual ~BaseBot() = default;

    const Difficulty BotDifficulty;

    void Initialize(std::vector<Ref<Tile>> rack, Ref<BoardLayout> layout, Ref<BoardState> state);

    // winProbability: below 0 when there is no estimate. scoreDiff: the bot's points less the opponent's.
    // isFtue: in a player's first game, which no bot wins by a bingo.
    BotTurn Run(GameLocale locale, double winProbability = 0, int scoreDiff = 0, bool useCommonWords = false,
        bool isFtue = false);
    int MoveCount() const { return int(Moves.size()); }

    // After a game, for those that learn.
    virtual void Feedback(int /*tilesInBag*/, int /*scoreDiff*/, int /*reward*/) {}

protected:
    // One of Moves, which are not empty and may be sorted and thinned out. None: exchange tiles, or pass.
    virtual std::optional<Move> SelectWords(double winProbability, int scoreDiff) = 0;

    // from the first part of Moves: all for 0, only the first for 1
    std::optional<Move> TrySelectRandom(double optimal);
    // Near a score: within the bounds, or as far off as the nearest move is.
    std::optional<Move> TrySelect(int score, int bounds, bool allowBingo, bool favorLongerWords = false);

    std::vector<Move> Moves;
    int bagTileCount = 0;  // about as many are left

private:
    BotTurn TrySwapOrPassTurn() const;

    std::vector<Ref<Tile>> _rack;
    Ref<BoardLayout> _layout;
    Ref<BoardState> _state;
};

}
