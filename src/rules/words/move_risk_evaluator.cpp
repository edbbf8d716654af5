/*
 * Scores the openings that a word would leave to the opponent. TotalRisk adds three weighted
 * dangers, and each can also be asked for alone, together with the squares that cause it. New
 * tiles are recognised by the squares of the word that are still empty, so a word must be rated
 * before it is laid. Triple-word squares out of reach are found once per distance and then kept,
 * so the board must not change while an evaluator is in use.
 */
#include "rules/words/move_risk_evaluator.h"

#include "rules/board/character_mappings.h"

namespace Lexaro {

// The letter multiplier is looked at first, so a square with both kinds is reported as a letter
// square.
BoardSquareMultiplier GetSquareMultiplier(const Square& square) {
    using enum BoardSquareMultiplier;
    if (square.TileMultiplier == 2) return DL;
    if (square.TileMultiplier == 3) return TL;
    if (square.WordMultiplier == 2) return DW;
    return square.WordMultiplier == 3 ? TW : None;
}

// The weights of two dangers. That of exposed vowels has the weight 1.
static constexpr int HookWeight = 10, TripleWordWeight = 20;
static constexpr int MaxTripleWordDistance = 4;

// A square with letter multiplier 3 and word multiplier 1 at an end of the word scores 3 + 3 * 1 =
// 6 and so adds 60. Each triple-word square that is opened adds 20.
int MoveRiskEvaluator::TotalRisk(const WordSquares& word, std::span<const uint8_t> letters) const {
    return VowelExposedToPremiumSquare(word, letters).score + HookWeight * HookOnPremiumSquare(word).score +
        TripleWordWeight * OpensAccessToTripleWordMultiplier(word, MaxTripleWordDistance).score;
}

MoveRiskEvaluator::Danger MoveRiskEvaluator::VowelExposedToPremiumSquare(
    const WordSquares& word, std::span<const uint8_t> letters) const {
    Danger danger;
    auto squares = GenerateSquares(_layout, _state, word);
    for (size_t i = 0; i < squares.size(); ++i) {
        if (!squares[i].IsEmpty()) continue;
        // The letters run parallel to the squares, including those that already have a tile, so
        // there must be one for each square of the word.
        const auto letter = CharacterMappings::CharacterMap(_locale)[letters[i]];
        if (!CharacterMappings::IsVowel(_locale, letter)) continue;
        // Looks at both neighbours across the word's direction. A vowel worth 1 beside a square
        // with letter multiplier 1 and word multiplier 2 adds 1 * (1 + 5 * 2) = 11.
        for (int side : {-1, 1}) {
            MoveSquare beside = squares[i].Aside(word.isVertical, side);
            if (!beside.IsEmpty() || !beside->IsPremium()) continue;
            // A word multiplier is a greater danger than a letter multiplier.
            danger.score += CharacterMappings::CharacterScoreMap(_locale)[letters[i]] *
                (beside->TileMultiplier + 5 * beside->WordMultiplier);
            danger.squares.push_back(beside.Index());
        }
    }
    return danger;
}

MoveRiskEvaluator::Danger MoveRiskEvaluator::HookOnPremiumSquare(const WordSquares& word) const {
    MoveSquare first(_layout, _state, word.x, word.y);
    // The square behind the word comes first, and the first triple square ends the search. So one
    // before the word is reported only if there is none behind it.
    for (auto& square : {first.Along(word.isVertical, word.length), first.Along(word.isVertical, -1)}) {
        const bool isTriple =
            square.IsValid() && (square->TileMultiplier == 3 || square->WordMultiplier == 3);
        if (!isTriple) continue;
        return {square->TileMultiplier + 3 * square->WordMultiplier, {square.Index()}};
    }
    return {};
}

// ---- Triple-word squares ----

// The triple-word squares that no word can reach yet.
const std::vector<MoveSquare>& MoveRiskEvaluator::ClosedTripleWords(int maximumDistance) const {
    // The returned reference stays valid when another distance is added, since a std::map doesn't
    // move its elements.
    auto [closed, isNew] = _closedTripleWords.try_emplace(maximumDistance);
    if (!isNew) return closed->second;
    for (int i = 0; i < int(_layout.Squares.size()); ++i) {
        MoveSquare square(_layout, _state, _layout.GetColumn(i), _layout.GetRow(i));
        if (square->WordMultiplier == 3 && square.IsEmpty() && !IsExposed(square, maximumDistance)) {
            closed->second.push_back(square);
        }
    }
    return closed->second;
}

// Whether a word could reach the square. It could continue a tile in the same line that has an empty square
// behind it, or pass beside a tile.
bool MoveRiskEvaluator::IsExposed(const MoveSquare& tripleWord, int maximumDistance) const {
    for (bool isVertical : {true, false}) {
        for (int direction : {1, -1}) {
            for (int distance = 1; distance <= maximumDistance; ++distance) {
                MoveSquare square = tripleWord.Along(isVertical, direction * distance);
                if (!square.IsValid()) break;
                const bool isReachable = square.HasTile()
                    ? square.Along(isVertical, direction).IsEmpty()
                    : square.Aside(isVertical, -1).HasTile() || square.Aside(isVertical, 1).HasTile();
                if (isReachable) return true;
            }
        }
    }
    return false;
}

MoveRiskEvaluator::Danger MoveRiskEvaluator::OpensAccessToTripleWordMultiplier(
    const WordSquares& word, int maximumDistance) const {
    Danger danger;
    auto& listed = danger.squares;
    // A closed square can be near several new tiles, but it counts once.
    auto isListed = [&](auto& square) { return std::ranges::find(listed, square.Index()) != listed.end(); };
    for (auto& tile : GenerateSquares(_layout, _state, word)) {
        if (!tile.IsEmpty()) continue;
        for (auto& closed : ClosedTripleWords(maximumDistance)) {
            const int columns = std::abs(tile.Column() - closed.Column());
            const int rows = std::abs(tile.Row() - closed.Row());
            bool isInColumn = columns == 0 && rows <= maximumDistance;
            if (isInColumn || (rows == 0 && columns <= maximumDistance)) {
                // The tile is in line with the closed square. It opens the square only if its own word
                // crosses this line, and if the next square in the line is free.
                bool isAtEdge = isInColumn ? closed.Row() == 0 : closed.Column() == 0;
                bool opens =
                    word.isVertical != isInColumn && tile.Along(isInColumn, isAtEdge ? 1 : -1).IsEmpty();
                if (opens && !isListed(closed)) listed.push_back(closed.Index());
                break;
            }
            // The tile isn't in line with the closed square here, so what remains is a word beside
            // the new one. If a horizontal word has a tile at column 3, row 1, and the closed
            // square is at column 0, row 0, then along is 3 and across is 1: a word in row 0 can
            // pass the tile and reach the square.
            const int along = word.isVertical ? rows : columns;
            const int across = word.isVertical ? columns : rows;
            if (along <= maximumDistance && across <= 1 && !isListed(closed)) {
                listed.push_back(closed.Index());
                break;
            }
        }
    }
    danger.score = int(listed.size());
    return danger;
}

}
