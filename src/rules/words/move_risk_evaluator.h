// Tells what a word would open to the opponent: premium squares beside its vowels, a triple square at one
// of its ends, and triple-word squares that no word could reach before.
#pragma once
#include "rules/words/move_classifier.h"

namespace Lexaro {

class MoveRiskEvaluator {
public:
    MoveRiskEvaluator(const BoardLayout& layout, const BoardState& state, GameLocale locale)
        : _layout(layout), _state(state), _locale(locale) {}

    // `letters` has the letter id for each square of the word.
    int TotalRisk(const WordSquares& word, std::span<const uint8_t> letters) const;

    struct Danger {
        int score = 0;
        std::vector<int> squares;
    };
    // The premium squares beside the word's new vowels.
    Danger VowelExposedToPremiumSquare(const WordSquares& word, std::span<const uint8_t> letters) const;
    // The triple square directly behind or before the word, if there is one.
    Danger HookOnPremiumSquare(const WordSquares& word) const;
    // The triple-word squares that become reachable, up to `maximumDistance` away. The score is their number.
    Danger OpensAccessToTripleWordMultiplier(const WordSquares& word, int maximumDistance) const;

private:
    bool IsExposed(const MoveSquare& tripleWord, int maximumDistance) const;
    const std::vector<MoveSquare>& ClosedTripleWords(int maximumDistance) const;

    const BoardLayout& _layout;
    const BoardState& _state;
    GameLocale _locale;
    // The results of ClosedTripleWords() by distance, as they are the same for every word.
    mutable std::map<int, std::vector<MoveSquare>> _closedTripleWords;
};

BoardSquareMultiplier GetSquareMultiplier(const Square& square);

}
