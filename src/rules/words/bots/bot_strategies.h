// Computer players that differ in strength, or in the score that they aim at.
#pragma once
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

// Plays any move.
class RandomBot : public BaseBot {
public:
    RandomBot() : BaseBot(Difficulty::RANDOM) {}

protected:
    std::optional<Move> SelectWords(double, int) override { return TrySelectRandom(0); }
};

// Plays one of its better moves. If `strength` is 1, this is the best move, with 0.9 one of the best tenth,
// and with 0 any move.
class AdjustableBot : public BaseBot {
public:
    explicit AdjustableBot(Difficulty difficulty);
    explicit AdjustableBot(double strength)
        : BaseBot(Difficulty::MEDIUM), _strength(std::clamp(strength, 0.0, 1.0)) {}

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;
    double _strength;
};

// Plays well while it is losing, and badly while it is winning.
class AdaptiveBot : public AdjustableBot {
public:
    AdaptiveBot() : AdjustableBot(0.5) {}

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;
};

// Aims at the same score in every turn.
class AverageScoreBot : public BaseBot {
public:
    AverageScoreBot(int averageScore, int maxScoreBounds)
        : BaseBot(Difficulty::MEDIUM), AverageScoreTarget(averageScore), AverageScoreBounds(maxScoreBounds) {}
    int AverageScoreTarget, AverageScoreBounds;

protected:
    std::optional<Move> SelectWords(double, int) override {
        return TrySelect(AverageScoreTarget, AverageScoreBounds, /*allowBingo=*/true);
    }
};

// Aims at a score between its worst or its best move and a target score. The greater the exponent, the less
// often it comes near the target.
class CurveBot : public BaseBot {
public:
    CurveBot(int targetScore, float exponentialCurve)
        : BaseBot(Difficulty::CURVE), _targetScore(targetScore), _exponentialCurve(exponentialCurve) {}

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;

private:
    int _targetScore;
    float _exponentialCurve;
};

// Tries to catch up if it is behind. Otherwise, it aims at a fixed range of scores.
class ElasticBot : public BaseBot {
public:
    struct ElasticBotOffsets {
        // Used if the bot is behind. It aims at the deficit plus a number in this range.
        int BelowMin = 0, BelowMax = 0;
        // Used otherwise. The bot aims at a score in this range.
        int AboveMin = 0, AboveMax = 0;
        // Limits for the deficit. If both are 0, there is no ceiling.
        int Floor = 0, Ceiling = 0;
        float BingoChance = 0;
    };
    // Throws InvalidArgument if the ceiling is below the floor.
    ElasticBot(ElasticBotOffsets offsets, bool favorLongerWords);

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;

private:
    ElasticBotOffsets _offsets;
    bool _favorLongerWords;
};

// Tries to keep its lead within a range.
class MinimizeScoreDiffBot : public BaseBot {
public:
    MinimizeScoreDiffBot(double scoreDiffMin, double scoreDiffMax)
        : BaseBot(Difficulty::EXPERT), _scoreDiffMin(scoreDiffMin), _scoreDiffMax(scoreDiffMax) {}

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;

private:
    double _scoreDiffMin, _scoreDiffMax;
};

}
