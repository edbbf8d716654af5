// What a word would open to the opponent: vowels beside premium squares, an end next to a triple square, and triple-word
// squares that nobody could reach before.
#pragma once
#include "rules/words/move_classifier.h"

namespace Lexaro {

class MoveRiskEvaluator {
public:
    MoveRiskEvaluator(const BoardLayout& layout, const BoardState& state, GameLocale locale)
        : _layout(layout), _state(state), _locale(locale) {}

    // Letters are ids, one a square.
    int TotalRisk(const WordSquares& word, std::span<const uint8_t> letters) const;

    struct Danger {
        int score = 0;
        std::vector<int> squares;
    };
    // a square beside two vowels twice
    Danger VowelExposedToPremiumSquare(const WordSquares& word, std::span<const uint8_t> letters) const;
    // one square at most
    Danger HookOnPremiumSquare(const WordSquares& word) const;
    // scored by their number
    Danger OpensAccessToTripleWordMultiplier(const WordSquares& word, int maximumDistance) const;

private:
    bool IsExposed(const MoveSquare& tripleWord, int maximumDistance) const;
    const std::vector<MoveSquare>& ClosedTripleWords(int maximumDistance) const;

    const BoardLayout& _layout;
    const BoardState& _state;
    GameLocale _locale;
    mutable std::map<int, std::vector<MoveSquare>> _closed;  // by distance: the same for every word
};

BoardSquareMultiplier GetSquareMultiplier(const Square& square);

}
