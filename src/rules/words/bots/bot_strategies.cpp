/*
 * Turns the chances of winning or the scores into a choice among the legal moves in Moves. The
 * bots ranked by strength sort the moves and let TrySelectRandom pick by rank. The others work out
 * a target score and pass it to TrySelect, or measure each move's distance from a range
 * themselves. Random numbers come from one shared thread-safe source, so the same position can
 * lead to different moves.
 */
#include "rules/words/bots/bot_strategies.h"

#include "base/numbers.h"
#include "platform/foundation/random.h"

namespace Lexaro {

static GeneralRandom& Random() {
    return ThreadSafeRandom::Random();
}

// ---- By strength ----

static double StrengthOf(Difficulty difficulty) {
    switch (difficulty) {
        case Difficulty::MEDIUM: return 0.35;
        case Difficulty::HARD: return 0.7;
        case Difficulty::EXPERT: return 0.9;
        case Difficulty::MASTER: return 1;
        default: return 0;
    }
}

AdjustableBot::AdjustableBot(Difficulty difficulty)
    : BaseBot(difficulty), _strength(StrengthOf(difficulty)) {}

// The strength is a position in the sorted list, so the moves must be sorted before one is picked.
std::optional<Move> AdjustableBot::SelectWords(double, int) {
    SortByScore(Moves);
    return TrySelectRandom(_strength);
}

// The least strength for a bot that will probably lose.
static double MinStrength(double winProbability) {
    if (winProbability < 0.1) return 1;
    if (winProbability < 0.2) return 0.995;
    return winProbability < 0.3 ? 0.99 : 0.9;
}

// The greatest strength for a bot that will probably win.
static double MaxStrength(double winProbability) {
    if (winProbability < 0.75) return 0.1;
    return winProbability < 0.9 ? 0.02 : 0;
}

// If the outcome is open or unknown, the strength stays as it is.
std::optional<Move> AdaptiveBot::SelectWords(double winProbability, int scoreDiff) {
    // The new strength is kept for later turns. Starting at 0.5, a probability of 0.05 raises it
    // to 1, a following 0.5 leaves it at 1, and 0.7 then lowers it to 0.1. A negative probability
    // means unknown and matches neither branch.
    if (winProbability >= 0 && winProbability < 0.4) {
        _strength = std::max(_strength, MinStrength(winProbability));
    } else if (winProbability > 0.6) {
        _strength = std::min(_strength, MaxStrength(winProbability));
    }
    return AdjustableBot::SelectWords(winProbability, scoreDiff);
}

// ---- By score ----

std::optional<Move> CurveBot::SelectWords(double, int) {
    // Needs at least one move, as there is no minimum of an empty list.
    auto [worst, best] = std::ranges::minmax(Moves, {}, &Move::score);
    // An exponent above 1 pulls the factor towards 0, and so the target towards the starting
    // score: with 2, 0.5 becomes 0.25.
    double curve = std::pow(Random().NextDouble(), _exponentialCurve);
    const bool beginsAtWorst = Random().NextDouble() <= 0.5;
    // With a factor of 0.25 and a target score of 20, a worst move of 4 points gives 4 + 4 = 8,
    // and a best move of 40 points gives 40 - 5 = 35.
    double target = beginsAtWorst ? worst.score + RoundEven(curve * std::abs(_targetScore - int(worst.score)))
                                  : best.score + RoundEven(curve * (_targetScore - int(best.score)));
    return TrySelect(int(target), /*bounds=*/0, /*allowBingo=*/true);
}

ElasticBot::ElasticBot(ElasticBotOffsets offsets, bool favorLongerWords)
    : BaseBot(Difficulty::EXPERT), _offsets(offsets), _favorLongerWords(favorLongerWords) {
    // Without this, limits of 0 and 0 would clamp every deficit to 0.
    if (_offsets.Floor == 0 && _offsets.Ceiling == 0) _offsets.Ceiling = std::numeric_limits<int>::max();
    // std::clamp in SelectWords requires that the lower limit isn't above the upper one.
    if (_offsets.Ceiling < std::max(0, _offsets.Floor)) {
        throw InvalidArgument("The ceiling should never be less than 0 or less than the floor");
    }
}

std::optional<Move> ElasticBot::SelectWords(double, int scoreDiff) {
    int target = 0;
    if (scoreDiff < 0) {
        const int deficit = std::clamp(-scoreDiff, _offsets.Floor, _offsets.Ceiling);
        target = deficit + Random().Next(_offsets.BelowMin, _offsets.BelowMax);
    } else {
        target = Random().Next(_offsets.AboveMin, _offsets.AboveMax);
    }
    // Because of the first test, a chance of 0 rules out bingos even if the random number is 0.
    bool allowBingo = _offsets.BingoChance > 0 && Random().NextDouble() <= _offsets.BingoChance;
    return TrySelect(target, /*bounds=*/0, allowBingo, _favorLongerWords);
}

std::optional<Move> MinimizeScoreDiffBot::SelectWords(double, int scoreDiff) {
    // The scores with which the lead would be at its limits.
    double low = _scoreDiffMin - scoreDiff;
    double high = _scoreDiffMax - scoreDiff;
    // The distance is 0 within the limits. With limits of -2 and 2 and a deficit of 12, scores
    // from 10 to 14 fit, 8 is off by 2 and 17 by 3.
    auto distance = [&](auto& move) { return std::max({0.0, low - move.score, move.score - high}); };
    const Move chosen = *std::ranges::min_element(Moves, {}, distance);
    // If the nearest move is offensive, the target is given up and any move will do.
    return IsOffensive(chosen) ? TrySelectRandom(0) : chosen;
}

}
