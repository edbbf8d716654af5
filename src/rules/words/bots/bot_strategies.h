// How strong a bot plays, and what it aims at.
#pragma once
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

// Any move.
class Rando : public BaseBot {
public:
    Rando() : BaseBot(Difficulty::RANDOM) {}

protected:
    std::optional<Move> SelectWords(double, int) override { return TrySelectRandom(0); }
};

// One of its better moves: 1 plays the best, 0.9 one of the best tenth, 0 any.
class AdjustableBot : public BaseBot {
public:
    explicit AdjustableBot(Difficulty difficulty);
    explicit AdjustableBot(double optimal)
        : BaseBot(Difficulty::MEDIUM), _optimal(std::clamp(optimal, 0.0, 1.0)) {}

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;
    double _optimal;
};

// Plays well while it loses and badly while it wins.
class AdaptiveBot : public AdjustableBot {
public:
    AdaptiveBot() : AdjustableBot(0.5) {}

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;
};

// The same score every turn.
class AverageScoreBot : public BaseBot {
public:
    AverageScoreBot(int averageScore, int maxScoreBounds)
        : BaseBot(Difficulty::MEDIUM), AverageScoreTarget(averageScore), AverageScoreBounds(maxScoreBounds) {}
    int AverageScoreTarget, AverageScoreBounds;

protected:
    std::optional<Move> SelectWords(double, int) override {
        return TrySelect(AverageScoreTarget, AverageScoreBounds, true);
    }
};

// Between its weakest or its best move and a target score; an exponent above 1 keeps it away from the target.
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

// Makes up for what it trails by, and plays a fixed range of scores otherwise.
class ElasticBot : public BaseBot {
public:
    struct ElasticBotOffsets {
        int BelowMin = 0, BelowMax = 0;  // drawn on top of the deficit
        int AboveMin = 0, AboveMax = 0;  // the score of a turn when it does not trail
        int Floor = 0, Ceiling = 0;  // limits of the deficit; no ceiling when both are 0
        float BingoChance = 0;
    };
    // throws InvalidArgument for a ceiling below the floor
    ElasticBot(ElasticBotOffsets offsets, bool favorLongerWords);

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;

private:
    ElasticBotOffsets _offsets;
    bool _favorLongerWords;
};

// Keeps its lead within a band.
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
