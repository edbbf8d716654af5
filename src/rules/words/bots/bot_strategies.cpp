#include "rules/words/bots/bot_strategies.h"

#include "base/numbers.h"
#include "platform/foundation/random.h"
#include "rules/word_filter/all_language_bad_word_filter.h"

namespace Lexaro {

static GeneralRandom& Random() {
    return ThreadSafeRandom::Random();
}

// ---- By strength ----

static double OptimalOf(Difficulty difficulty) {
    switch (difficulty) {
        case Difficulty::MEDIUM: return 0.35;
        case Difficulty::HARD: return 0.7;
        case Difficulty::EXPERT: return 0.9;
        case Difficulty::MASTER: return 1;
        default: return 0;
    }
}

AdjustableBot::AdjustableBot(Difficulty difficulty) : BaseBot(difficulty), _optimal(OptimalOf(difficulty)) {}

std::optional<Move> AdjustableBot::SelectWords(double, int) {
    SortByScore(Moves);
    return TrySelectRandom(_optimal);
}

// Each estimate moves the strength at most as far as its step; in between it stays.
std::optional<Move> AdaptiveBot::SelectWords(double winProbability, int scoreDiff) {
    double p = winProbability;
    if (p < 0 || std::isnan(p) || (p >= 0.4 && p <= 0.6)) {
    } else if (p < 0.4) {
        _optimal = std::max(_optimal, p < 0.1 ? 1 : p < 0.2 ? 0.995 : p < 0.3 ? 0.99 : 0.9);
    } else {
        _optimal = std::min(_optimal, p < 0.75 ? 0.1 : p < 0.9 ? 0.02 : 0);
    }
    return AdjustableBot::SelectWords(winProbability, scoreDiff);
}

// ---- By score ----

std::optional<Move> CurveBot::SelectWords(double, int) {
    auto [worst, best] = std::ranges::minmax(Moves, {}, &Move::score);
    double curve = std::pow(Random().NextDouble(), _exponentialCurve);
    double target = Random().NextDouble() <= 0.5
        ? worst.score + RoundEven(curve * std::abs(_targetScore - int(worst.score)))
        : best.score + RoundEven(curve * (_targetScore - int(best.score)));
    return TrySelect(int(target), 0, true);
}

ElasticBot::ElasticBot(ElasticBotOffsets offsets, bool favorLongerWords)
    : BaseBot(Difficulty::EXPERT), _offsets(offsets), _favorLongerWords(favorLongerWords) {
    if (_offsets.Floor == 0 && _offsets.Ceiling == 0) _offsets.Ceiling = std::numeric_limits<int>::max();
    if (_offsets.Ceiling < std::max(0, _offsets.Floor)) {
        throw InvalidArgument("The ceiling should never be less than 0 or less than the floor");
    }
}

std::optional<Move> ElasticBot::SelectWords(double, int scoreDiff) {
    int target = scoreDiff < 0 ? std::clamp(-scoreDiff, _offsets.Floor, _offsets.Ceiling) +
            Random().Next(_offsets.BelowMin, _offsets.BelowMax)
                               : Random().Next(_offsets.AboveMin, _offsets.AboveMax);
    bool allowBingo = _offsets.BingoChance > 0 && Random().NextDouble() <= _offsets.BingoChance;
    return TrySelect(target, 0, allowBingo, _favorLongerWords);
}

std::optional<Move> MinimizeScoreDiffBot::SelectWords(double, int scoreDiff) {
    double low = _scoreDiffMin - scoreDiff, high = _scoreDiffMax - scoreDiff;
    auto outside = [&](auto& move) { return std::max({0.0, low - move.score, move.score - high}); };
    const Move chosen = *std::ranges::min_element(Moves, {}, outside);  // the first of equals
    return IsOffensiveWord(chosen.word) ? TrySelectRandom(0) : chosen;
}

}
