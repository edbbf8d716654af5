// The base class of the simpler computer players ("bots"), which choose one of all their moves. In each turn,
// call Initialize() and then Run(). The random numbers come from the thread's own generator.
#pragma once
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

struct BotTurn {
    TurnActionType turnType = TurnActionType::Pass;
    std::optional<Move> move{};
    std::vector<Ref<Tile>> tileSubmissions{};  // copies of rack tiles, with their squares on the board
    std::vector<Ref<Tile>> swappingTiles{};
};

class BaseBot {
public:
    explicit BaseBot(Difficulty difficulty) : BotDifficulty(difficulty) {}
    virtual ~BaseBot() = default;

    const Difficulty BotDifficulty;

    void Initialize(std::vector<Ref<Tile>> rack, Ref<BoardLayout> layout, Ref<BoardState> state);

    // `winProbability` is below 0 if there is no estimate. `scoreDiff` is the bot's points minus the
    // opponent's. `isFirstGame` marks a player's first game, in which the bot lays no bingos.
    BotTurn Run(GameLocale locale, double winProbability = 0, int scoreDiff = 0, bool useCommonWords = false,
        bool isFirstGame = false);
    int MoveCount() const { return int(Moves.size()); }

    // Called after a game. Bots that learn override it.
    virtual void Feedback(int /*tilesInBag*/, int /*scoreDiff*/, int /*reward*/) {}

protected:
    // Returns one of Moves, or nothing if the bot should exchange tiles or pass. Moves isn't empty, and
    // this may sort it or remove moves.
    virtual std::optional<Move> SelectWords(double winProbability, int scoreDiff) = 0;

    // Returns a random move from the beginning of Moves. With a strength of 0 all moves are possible, with 1
    // only the first.
    std::optional<Move> TrySelectRandom(double strength);
    // Returns a random move whose score differs from `score` by `bounds` at most. If no score is that near,
    // the nearest one is taken.
    std::optional<Move> TrySelect(int score, int bounds, bool allowBingo, bool favorLongerWords = false);
    bool IsOffensive(const Move& move) const;

    std::vector<Move> Moves;
    int bagTileCount = 0;  // an estimate of the tiles left in the bag

private:
    BotTurn TrySwapOrPassTurn() const;

    GameLocale _locale{};  // of this turn
    std::vector<Ref<Tile>> _rack;
    Ref<BoardLayout> _layout;
    Ref<BoardState> _state;
};

}
