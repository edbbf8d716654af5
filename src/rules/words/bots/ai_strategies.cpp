#include "rules/words/bots/ai_strategies.h"

namespace Lexaro {

namespace {

using Positions = std::vector<int>;  // indices in AiTurn::Moves

struct Context {
    const AiTurn& turn;
    IRandom& random;
    Positions moves;  // the moves that are still to choose from
    int averageScore = 0;
    float targetScore = 0;

    bool RollChance(float chance) { return random.NextDouble() <= chance; }
    float Score(int move) const { return turn.Moves[move].score; }
};

// The result of a strategy: a move, no word at all, or no decision, so that the next strategy runs.
struct Decision {
    bool isFinal = false;
    std::optional<int> move;
};
Decision PlayMove(int move) {
    return {true, move};
}
constexpr Decision PlayNoWord{true, std::nullopt};
constexpr Decision Undecided{};

// The moves that are in both lists. Both must be in ascending order, which means best first.
Positions Intersect(const Positions& list, const Positions& other) {
    Positions inBoth;
    std::ranges::set_intersection(list, other, std::back_inserter(inBoth));
    return inBoth;
}

// Plays the move if only one is kept. Otherwise, the next strategies choose from those that are kept, if any.
Decision NarrowDown(Context& context, Positions keptMoves) {
    if (keptMoves.size() == 1) return PlayMove(keptMoves[0]);
    if (!keptMoves.empty()) context.moves = std::move(keptMoves);
    return Undecided;
}

// ---- Against the player's next move ----

// The move to play if nothing can prevent the player's bingo: the best one if it keeps the computer player
// ahead, otherwise the one that lays the most valuable tiles.
int BestBackupMove(const Context& context, float competingScore) {
    auto& turn = context.turn;
    const Move& best = turn.Moves[context.moves[0]];
    int leftoverScore = turn.RackScore(turn.BotLetters) - turn.PlacedScore(best);
    if (best.score + float(turn.ScoreDelta - leftoverScore) - competingScore > 0) return context.moves[0];
    auto mostValuable =
        std::ranges::max_element(turn.Moves, {}, [&](auto& move) { return turn.PlacedScore(move); });
    return int(mostValuable - turn.Moves.begin());
}

Decision PreventOpponentBingo(Context& context) {
    auto& turn = context.turn;
    if (!context.RollChance(turn.Phase.BlockRackEmpty)) return Undecided;
    Positions blockingMoves = context.moves;
    float bestBingoScore = 0;
    int bingoCount = 0;
    for (auto& reply : turn.Replies()) {
        if (!turn.IsRackClear(reply)) continue;
        ++bingoCount;
        bestBingoScore = std::max(bestBingoScore, reply.score);
        blockingMoves = Intersect(turn.GetBlockingMoves(reply), blockingMoves);
        if (blockingMoves.empty()) break;
    }
    if (bingoCount == 0) return Undecided;
    return PlayMove(blockingMoves.empty() ? BestBackupMove(context, bestBingoScore) : blockingMoves[0]);
}

Decision BlockAllOpponentMoves(Context& context) {
    auto& turn = context.turn;
    if (!turn.HasReply() || !context.RollChance(turn.Phase.TryBlockMoves)) return Undecided;
    Positions blockingMoves = context.moves;
    for (auto& reply : turn.Replies()) {
        blockingMoves = Intersect(turn.GetBlockingMoves(reply), blockingMoves);
        if (blockingMoves.empty()) return Undecided;
    }
    return PlayMove(blockingMoves[0]);
}

// Acts only if the player's best reply would put the computer player behind, even after its own best move.
Decision MinimizeOpponentScore(Context& context) {
    auto& turn = context.turn;
    if (!turn.HasReply() || !context.RollChance(turn.Phase.ReduceHighestScores)) return Undecided;
    if (turn.Replies().size() < 2) return Undecided;
    const float lead = float(turn.ScoreDelta) - turn.Replies()[0].score + context.Score(context.moves[0]);
    if (lead >= 0) return Undecided;
    Positions blockingMoves = turn.GetBlockingMoves(turn.Replies()[0]);
    for (auto& reply : turn.Replies()) {
        Positions both = Intersect(turn.GetBlockingMoves(reply), blockingMoves);
        if (both.empty()) break;
        blockingMoves = std::move(both);
    }
    return blockingMoves.empty() ? Undecided : PlayMove(blockingMoves[0]);
}

// Rules out all moves that would prevent a bingo of the player.
Decision GrantBingo(Context& context) {
    auto& turn = context.turn;
    auto isClear = [&](auto& reply) { return turn.IsRackClear(reply); };
    if (!turn.HasReply(/*clearsRack=*/true) || !context.RollChance(turn.Phase.GrantBingoProbability)) {
        return Undecided;
    }
    for (auto& reply : turn.Replies() | std::views::filter(isClear)) {
        Positions remaining;
        std::ranges::set_difference(
            context.moves, turn.GetBlockingMoves(reply), std::back_inserter(remaining));
        context.moves = std::move(remaining);
    }
    return context.moves.empty() ? PlayNoWord : Undecided;
}

Decision MaximizeScoreAgainstNextOpponentMove(Context& context) {
    auto& turn = context.turn;
    if (turn.Phase.ScoreBoundsLower >= 0 || turn.Phase.ScoreBoundsUpper >= 0) return Undecided;
    constexpr float largeGain = 20;
    int best = context.moves[0];
    // A gain is the score of a move minus that of the best reply to it.
    float bestGain = -10'000;  // lower than any real gain
    for (int move : context.moves | std::views::take(std::max(1, turn.Phase.SearchWidth))) {
        // A reply with this score makes the move no better than the best one so far.
        const int sufficientReply = int(context.Score(move) - bestGain);
        const float gain = context.Score(move) - float(turn.BestReplyScore(move, sufficientReply));
        if (gain > bestGain) {
            bestGain = gain;
            best = move;
        }
    }
    if (bestGain > largeGain) return PlayMove(best);

    // The gain is small, so it is more important to prevent a bingo of the player.
    std::optional<Positions> blockers;
    for (auto& reply : turn.Replies()) {
        if (!reply.isBingo) continue;
        blockers =
            blockers ? Intersect(*blockers, turn.GetBlockingMoves(reply)) : turn.GetBlockingMoves(reply);
        if (blockers->empty()) break;
    }
    if (!blockers || blockers->empty()) return PlayMove(best);
    auto preventsAll = std::ranges::find_if(*blockers, [&](int move) { return !turn.AllowsBingo(move); });
    return PlayMove(preventsAll == blockers->end() ? blockers->front() : *preventsAll);
}

// ---- By the computer player's own moves ----

Decision Bingo(Context& context) {
    auto& turn = context.turn;
    if (!context.RollChance(turn.Phase.AttemptRackClear)) return Undecided;
    auto rackClear = std::ranges::find_if(turn.Moves,
        [&](auto& move) { return move.rackLettersUsed == turn.BotLetters.size() && turn.IsBingoWord(move); });
    if (rackClear == turn.Moves.end()) return Undecided;
    // If the game ends with this move, the player's remaining tiles count twice: the player loses their
    // points, and the computer player gets them.
    bool staysBehind =
        rackClear->score + float(turn.ScoreDelta + 2 * turn.RackScore(turn.PlayersLetters)) < 0;
    if (turn.Phase.SkipRackClearToAttemptWin && staysBehind) return Undecided;
    return PlayMove(int(rackClear - turn.Moves.begin()));
}

Decision UseHighScoreTiles(Context& context) {
    auto& turn = context.turn;
    if (!context.RollChance(turn.Phase.UseHighScoreTiles) || !turn.HasHighScoreTile(turn.BotLetters)) {
        return Undecided;
    }
    Positions keptMoves;
    std::ranges::copy_if(context.moves, std::back_inserter(keptMoves),
        [&](int move) { return turn.HasHighScoreTile(turn.Moves[move]); });
    return NarrowDown(context, std::move(keptMoves));
}

Decision CalculateScoreRange(Context& context) {
    auto& [turn, random, moves, average, target] = context;
    float sum = 0;
    for (int move : moves) sum += context.Score(move);
    average = int(sum / float(moves.size()));
    auto& phase = turn.Phase;
    float baseScore = float(average);
    if (context.RollChance(phase.ChasePlayer) && (turn.ScoreDelta < 0 || !phase.IgnoreChaseIfAhead)) {
        baseScore = float(std::max(0, -turn.ScoreDelta));
    } else if (phase.UseMedian) {
        baseScore =
            (context.Score(moves[(moves.size() - 1) / 2]) + context.Score(moves[moves.size() / 2])) / 2;
    }
    target = baseScore + phase.ScoreShift * float(average);
    return Undecided;
}

// Looks at all moves, even those that other strategies have ruled out.
Decision WordLength(Context& context) {
    auto& turn = context.turn;
    float dimension = std::clamp(turn.Phase.WordLengthDimension, -1.0f, 1.0f);
    if (!context.RollChance(turn.Phase.WordLengthProbability) || dimension == 0) return Undecided;
    Positions keptMoves(turn.Moves.size());
    std::iota(keptMoves.begin(), keptMoves.end(), 0);
    std::ranges::stable_sort(keptMoves, {}, [&](int move) { return turn.Moves[move].rackLettersUsed; });
    auto dropped = keptMoves.size() - size_t(std::abs(dimension) * float(keptMoves.size()));
    if (dimension > 0) {
        keptMoves.resize(keptMoves.size() - dropped);
    } else {
        keptMoves.erase(keptMoves.begin(), keptMoves.begin() + ptrdiff_t(dropped));
    }
    return NarrowDown(context, std::move(keptMoves));
}

Decision SelectMovesInScoreRange(Context& context) {
    auto& [turn, random, moves, average, target] = context;
    const float lower = turn.Phase.ScoreBoundsLower * float(average);
    const float upper = turn.Phase.ScoreBoundsUpper * float(average);
    auto movesAround = [&](float centre) {
        Positions kept;
        std::ranges::copy_if(moves, std::back_inserter(kept), [&](int move) {
            return context.Score(move) >= centre - lower && context.Score(move) <= centre + upper;
        });
        return kept;
    };
    Positions keptMoves = movesAround(target);
    if (keptMoves.empty() || (lower == 0 && upper == 0 && target == 0)) {
        auto distance = [&](int move) { return std::abs(context.Score(move) - target); };
        const int nearest = *std::ranges::min_element(moves, {}, distance);
        keptMoves = movesAround(context.Score(nearest));
    }
    if (keptMoves.empty()) return PlayNoWord;
    moves = std::move(keptMoves);
    return Undecided;
}

Decision PremiumTiles(Context& context) {
    auto& turn = context.turn;
    if (!context.RollChance(turn.Phase.PremiumTileFavoring)) return Undecided;
    return PlayMove(
        *std::ranges::min_element(context.moves, {}, [&](int move) { return turn.OpenPremiumValue(move); }));
}

// In the order in which they run.
constexpr auto AllStrategies = {PreventOpponentBingo, Bingo, BlockAllOpponentMoves, MinimizeOpponentScore,
    GrantBingo, MaximizeScoreAgainstNextOpponentMove, UseHighScoreTiles, CalculateScoreRange, WordLength,
    SelectMovesInScoreRange, PremiumTiles};

}

std::optional<int> ChooseMove(
    const AiTurn& turn, std::span<const BotStrategyType> enabledStrategies, IRandom& random) {
    if (turn.Moves.size() < 2) return turn.Moves.empty() ? std::nullopt : std::optional(0);
    std::vector<Decision (*)(Context&)> strategies = AllStrategies;
    if (!enabledStrategies.empty()) {
        strategies.clear();
        auto isEnabled = [&](BotStrategyType type) {
            return std::ranges::find(enabledStrategies, type) != enabledStrategies.end();
        };
        if (isEnabled(BotStrategyType::BINGO_MOVE_STRATEGY)) strategies.push_back(Bingo);
        if (isEnabled(BotStrategyType::PREVENT_OPPONENT_BINGO_MOVE_STRATEGY)) {
            strategies.push_back(PreventOpponentBingo);
        }
    }
    Context context{turn, random, Positions(turn.Moves.size())};
    std::iota(context.moves.begin(), context.moves.end(), 0);
    for (auto strategy : strategies) {
        if (Decision decision = strategy(context); decision.isFinal) return decision.move;
    }
    return context.moves[random.Next(0, int(context.moves.size()))];
}

}
