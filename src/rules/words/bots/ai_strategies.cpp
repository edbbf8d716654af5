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

    bool Draw(float chance) { return random.NextDouble() <= chance; }
    float Score(int move) const { return turn.Moves[move].score; }
};

// The result of a strategy: a move, no word at all, or no decision, so that the next strategy runs.
struct Attempt {
    bool isSuccess = false;
    std::optional<int> move;
};
Attempt Play(int move) {
    return {true, move};
}
constexpr Attempt PlayNoWord{true, std::nullopt};
constexpr Attempt Undecided{};

// The moves that are in both lists. Both must be in ascending order, which means best first.
Positions Common(const Positions& list, const Positions& other) {
    Positions common;
    std::ranges::set_intersection(list, other, std::back_inserter(common));
    return common;
}

// Plays the move if only one is kept. Otherwise, the next strategies choose from those that are kept, if any.
Attempt Narrow(Context& context, Positions kept) {
    if (kept.size() == 1) return Play(kept[0]);
    if (!kept.empty()) context.moves = std::move(kept);
    return Undecided;
}

// ---- Against the player's next move ----

// The move to play if nothing can prevent the player's bingo: the best one if it keeps the computer player
// ahead, otherwise the one that lays the most valuable tiles.
int BestBackupMove(const Context& context, float competingScore) {
    auto& turn = context.turn;
    const Move& best = turn.Moves[context.moves[0]];
    int leftover = turn.RackScore(turn.Letters) - turn.PlacedScore(best);
    if (best.score + float(turn.ScoreDelta - leftover) - competingScore > 0) return context.moves[0];
    auto unloads =
        std::ranges::max_element(turn.Moves, {}, [&](auto& move) { return turn.PlacedScore(move); });
    return int(unloads - turn.Moves.begin());
}

Attempt PreventOpponentBingo(Context& context) {
    auto& turn = context.turn;
    if (!context.Draw(turn.Phase.BlockRackEmpty)) return Undecided;
    Positions kept = context.moves;
    float competing = 0;
    int clears = 0;
    for (auto& reply : turn.Replies()) {
        if (!turn.IsRackClear(reply)) continue;
        ++clears;
        competing = std::max(competing, reply.score);
        kept = Common(turn.GetBlockingMoves(reply), kept);
        if (kept.empty()) break;
    }
    if (clears == 0) return Undecided;
    return Play(kept.empty() ? BestBackupMove(context, competing) : kept[0]);
}

Attempt BlockAllOpponentMoves(Context& context) {
    auto& turn = context.turn;
    if (!turn.HasReply() || !context.Draw(turn.Phase.TryBlockMoves)) return Undecided;
    Positions kept = context.moves;
    for (auto& reply : turn.Replies()) {
        kept = Common(turn.GetBlockingMoves(reply), kept);
        if (kept.empty()) return Undecided;
    }
    return Play(kept[0]);
}

// Acts only if the player's best reply would put the computer player behind, even after its own best move.
Attempt MinimizeOpponentScore(Context& context) {
    auto& turn = context.turn;
    if (!turn.HasReply() || !context.Draw(turn.Phase.ReduceHighestScores)) return Undecided;
    if (turn.Replies().size() < 2) return Undecided;
    const float lead = float(turn.ScoreDelta) - turn.Replies()[0].score + context.Score(context.moves[0]);
    if (lead >= 0) return Undecided;
    Positions kept = turn.GetBlockingMoves(turn.Replies()[0]);
    for (auto& reply : turn.Replies()) {
        Positions both = Common(turn.GetBlockingMoves(reply), kept);
        if (both.empty()) break;
        kept = std::move(both);
    }
    return kept.empty() ? Undecided : Play(kept[0]);
}

// Rules out all moves that would prevent a bingo of the player.
Attempt GrantBingo(Context& context) {
    auto& turn = context.turn;
    auto isClear = [&](auto& reply) { return turn.IsRackClear(reply); };
    if (!turn.HasReply(/*clearsRack=*/true) || !context.Draw(turn.Phase.GrantBingoProbability)) {
        return Undecided;
    }
    for (auto& reply : turn.Replies() | std::views::filter(isClear)) {
        Positions open;
        std::ranges::set_difference(context.moves, turn.GetBlockingMoves(reply), std::back_inserter(open));
        context.moves = std::move(open);
    }
    return context.moves.empty() ? PlayNoWord : Undecided;
}

Attempt MaximizeScoreAgainstNextOpponentMove(Context& context) {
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
    if (bestGain > largeGain) return Play(best);

    // The gain is small, so it is more important to prevent a bingo of the player.
    std::optional<Positions> blockers;
    for (auto& reply : turn.Replies()) {
        if (!reply.isBingo) continue;
        blockers = blockers ? Common(*blockers, turn.GetBlockingMoves(reply)) : turn.GetBlockingMoves(reply);
        if (blockers->empty()) break;
    }
    if (!blockers || blockers->empty()) return Play(best);
    auto preventsAll = std::ranges::find_if(*blockers, [&](int move) { return !turn.AllowsBingo(move); });
    return Play(preventsAll == blockers->end() ? blockers->front() : *preventsAll);
}

// ---- By the computer player's own moves ----

Attempt Bingo(Context& context) {
    auto& turn = context.turn;
    if (!context.Draw(turn.Phase.AttemptRackClear)) return Undecided;
    auto clear = std::ranges::find_if(turn.Moves,
        [&](auto& move) { return move.rackLettersUsed == turn.Letters.size() && turn.IsBingoWord(move); });
    if (clear == turn.Moves.end()) return Undecided;
    // If the game ends with this move, the player's remaining tiles count twice: the player loses their
    // points, and the computer player gets them.
    bool staysBehind = clear->score + float(turn.ScoreDelta + 2 * turn.RackScore(turn.PlayersLetters)) < 0;
    if (turn.Phase.SkipRackClearToAttemptWin && staysBehind) return Undecided;
    return Play(int(clear - turn.Moves.begin()));
}

Attempt UseHighScoreTiles(Context& context) {
    auto& turn = context.turn;
    if (!context.Draw(turn.Phase.UseHighScoreTiles) || !turn.HasHighScoreTile(turn.Letters)) return Undecided;
    Positions kept;
    std::ranges::copy_if(context.moves, std::back_inserter(kept),
        [&](int move) { return turn.HasHighScoreTile(turn.Moves[move]); });
    return Narrow(context, std::move(kept));
}

Attempt CalculateScoreRange(Context& context) {
    auto& [turn, random, moves, average, target] = context;
    float sum = 0;
    for (int move : moves) sum += context.Score(move);
    average = int(sum / float(moves.size()));
    auto& phase = turn.Phase;
    float base = float(average);
    if (context.Draw(phase.ChasePlayer) && (turn.ScoreDelta < 0 || !phase.IgnoreChaseIfAhead)) {
        base = float(std::max(0, -turn.ScoreDelta));
    } else if (phase.UseMedian) {
        base = (context.Score(moves[(moves.size() - 1) / 2]) + context.Score(moves[moves.size() / 2])) / 2;
    }
    target = base + phase.ScoreShift * float(average);
    return Undecided;
}

// Looks at all moves, even those that other strategies have ruled out.
Attempt WordLength(Context& context) {
    auto& turn = context.turn;
    float dimension = std::clamp(turn.Phase.WordLengthDimension, -1.0f, 1.0f);
    if (!context.Draw(turn.Phase.WordLengthProbability) || dimension == 0) return Undecided;
    Positions kept(turn.Moves.size());
    std::iota(kept.begin(), kept.end(), 0);
    std::ranges::stable_sort(kept, {}, [&](int move) { return turn.Moves[move].rackLettersUsed; });
    auto dropped = kept.size() - size_t(std::abs(dimension) * float(kept.size()));
    if (dimension > 0) {
        kept.resize(kept.size() - dropped);
    } else {
        kept.erase(kept.begin(), kept.begin() + ptrdiff_t(dropped));
    }
    return Narrow(context, std::move(kept));
}

Attempt SelectMovesInScoreRange(Context& context) {
    auto& [turn, random, moves, average, target] = context;
    const float lower = turn.Phase.ScoreBoundsLower * float(average);
    const float upper = turn.Phase.ScoreBoundsUpper * float(average);
    auto around = [&](float centre) {
        Positions kept;
        std::ranges::copy_if(moves, std::back_inserter(kept), [&](int move) {
            return context.Score(move) >= centre - lower && context.Score(move) <= centre + upper;
        });
        return kept;
    };
    Positions kept = around(target);
    if (kept.empty() || (lower == 0 && upper == 0 && target == 0)) {
        auto distance = [&](int move) { return std::abs(context.Score(move) - target); };
        const int nearest = *std::ranges::min_element(moves, {}, distance);
        kept = around(context.Score(nearest));
    }
    if (kept.empty()) return PlayNoWord;
    moves = std::move(kept);
    return Undecided;
}

Attempt PremiumTiles(Context& context) {
    auto& turn = context.turn;
    if (!context.Draw(turn.Phase.PremiumTileFavoring)) return Undecided;
    return Play(*std::ranges::min_element(
        context.moves, {}, [&](int move) { return turn.OpenPremiumSquares(move); }));
}

// In the order in which they run.
constexpr auto all = {PreventOpponentBingo, Bingo, BlockAllOpponentMoves, MinimizeOpponentScore, GrantBingo,
    MaximizeScoreAgainstNextOpponentMove, UseHighScoreTiles, CalculateScoreRange, WordLength,
    SelectMovesInScoreRange, PremiumTiles};

}

std::optional<int> ChooseMove(const AiTurn& turn, std::span<const BotStrategyType> enabled, IRandom& random) {
    if (turn.Moves.size() < 2) return turn.Moves.empty() ? std::nullopt : std::optional(0);
    std::vector<Attempt (*)(Context&)> strategies = all;
    if (!enabled.empty()) {
        strategies.clear();
        auto isEnabled = [&](BotStrategyType type) {
            return std::ranges::find(enabled, type) != enabled.end();
        };
        if (isEnabled(BotStrategyType::BINGO_MOVE_STRATEGY)) strategies.push_back(Bingo);
        if (isEnabled(BotStrategyType::PREVENT_OPPONENT_BINGO_MOVE_STRATEGY)) {
            strategies.push_back(PreventOpponentBingo);
        }
    }
    Context context{turn, random, Positions(turn.Moves.size())};
    std::iota(context.moves.begin(), context.moves.end(), 0);
    for (auto strategy : strategies) {
        if (Attempt attempt = strategy(context); attempt.isSuccess) return attempt.move;
    }
    return context.moves[random.Next(0, int(context.moves.size()))];
}

}
