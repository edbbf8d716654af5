/*
 * Marks closed borders and extra multipliers in the layout's Extra and answers questions about
 * them. A border is stored once, with the square to its left or above it, so a question about a
 * whole square also reads its neighbours. Access to the list of features goes through FeaturesAt,
 * which checks the index. Floating and changing multipliers lie in separate stores, and the larger
 * value counts.
 */
#include "rules/board/board_extra_features.h"

namespace Lexaro {

using Features = BoardSquareExtraFeatures;
using Multiplier = BoardSquareMultiplier;

namespace {

// Extra must exist, as it is not checked here. The reference can be written to although the layout
// is const, because Extra is held by reference. An empty list of features fails the range check
// for every index.
Features& FeaturesAt(const BoardLayout& layout, int boardIndex) {
    auto& board = layout.Extra->Board;
    if (boardIndex < 0 || size_t(boardIndex) >= board.size()) {
        throw OutOfRange(Concat("(", layout.GetRow(boardIndex), ",", layout.GetColumn(boardIndex), ") on a ",
            layout.Height, "x", layout.Width, " matrix array."));
    }
    return board[boardIndex];
}

void AddFeature(const BoardLayout& layout, int boardIndex, Features flag) {
    auto& features = FeaturesAt(layout, boardIndex);
    // The flag is added to those already set, so a square can collect borders from several
    // disabled neighbours, and setting a flag twice changes nothing.
    features = Features(int(features) | int(flag));
}

bool HasSquareFeatures(const BoardLayout& layout) {
    // An Extra without a list of features counts as none, so that the queries return early instead
    // of throwing in FeaturesAt.
    return layout.Extra && !layout.Extra->Board.empty();
}

int LargerMultiplier(const BoardLayout& layout, int boardIndex, int (*valueOf)(Multiplier)) {
    if (!layout.Extra) return 1;
    auto& floating = layout.Extra->FloatingMultipliers;
    // The floating list may be shorter than the board, and squares beyond its end count as 1. The
    // function passed in decides what counts: TL is worth 3 as a letter multiplier but 1 as a word
    // multiplier.
    return std::max(size_t(boardIndex) < floating.size() ? valueOf(floating[boardIndex]) : 1,
        valueOf(layout.Extra->ChangingMultipliers.Get(boardIndex)));
}

}

void DisableSquareOnExtra(const BoardLayout& layout, int boardIndex) {
    AddFeature(layout, boardIndex, Features::BlockedRight);
    AddFeature(layout, boardIndex, Features::BlockedDown);
    // In column 0, the index before this one is the last square of the row above, which is no
    // neighbour. On a board 15 wide, disabling square 16 also marks squares 15 and 1.
    if (layout.GetColumn(boardIndex) > 0) AddFeature(layout, boardIndex - 1, Features::BlockedRight);
    if (layout.GetRow(boardIndex) > 0) AddFeature(layout, boardIndex - layout.Width, Features::BlockedDown);
}

void SetMultiplierOnExtra(const BoardLayout& layout, int boardIndex, Multiplier multiplier) {
    // The flag comes first because it checks the index against the board. The floating list has a
    // length of its own, which at() checks.
    AddFeature(layout, boardIndex, Features::SpecialFeature);
    layout.Extra->FloatingMultipliers.at(boardIndex) = multiplier;
}

void SetChangingMultiplierOnExtra(const BoardLayout& layout, int boardIndex, Multiplier multiplier) {
    AddFeature(layout, boardIndex, Features::SpecialFeature);
    layout.Extra->ChangingMultipliers.Set(boardIndex, multiplier);
}

bool HasSquareFlag(const BoardLayout& layout, int boardIndex, Features flag) {
    // Comparing with the flag itself, not with 0, means that a combination of flags matches only
    // if all of them are set.
    return (int(FeaturesAt(layout, boardIndex)) & int(flag)) == int(flag);
}

bool IsSquareDisabledOnExtra(const BoardLayout& layout, int boardIndex) {
    if (!HasSquareFeatures(layout)) return false;
    if (!HasSquareFlag(layout, boardIndex, Features::BlockedRight)) return false;
    if (!HasSquareFlag(layout, boardIndex, Features::BlockedDown)) return false;
    // The left and the upper border belong to the neighbours.
    const bool isLeftClosed =
        layout.GetColumn(boardIndex) == 0 || HasSquareFlag(layout, boardIndex - 1, Features::BlockedRight);
    if (!isLeftClosed) return false;
    return layout.GetRow(boardIndex) == 0 ||
        HasSquareFlag(layout, boardIndex - layout.Width, Features::BlockedDown);
}

int GetTileSquareMultiplierValue(Multiplier m) {
    if (m == Multiplier::DL) return 2;
    return m == Multiplier::TL ? 3 : 1;
}
int GetWordSquareMultiplierValue(Multiplier m) {
    if (m == Multiplier::DW) return 2;
    return m == Multiplier::TW ? 3 : 1;
}
int GetSpecialFeatureTileMultiplier(const BoardLayout& layout, int boardIndex) {
    return LargerMultiplier(layout, boardIndex, GetTileSquareMultiplierValue);
}
int GetSpecialFeatureWordMultiplier(const BoardLayout& layout, int boardIndex) {
    return LargerMultiplier(layout, boardIndex, GetWordSquareMultiplierValue);
}

std::vector<FloatingMultiplierLocation> GetFloatingMultiplierLocations(const BoardLayout& layout) {
    std::vector<FloatingMultiplierLocation> locations;
    if (!layout.Extra) return locations;
    auto& floating = layout.Extra->FloatingMultipliers;
    for (int i = 0; i < int(floating.size()); ++i) {
        if (floating[i] != Multiplier::None) {
            // Squares without a multiplier are skipped, so a position in the result says nothing
            // about the square. Each entry carries its own index.
            locations.push_back({floating[i], i, layout.GetRow(i), layout.GetColumn(i)});
        }
    }
    return locations;
}

bool CrossesDisabledConnection(const BoardLayout& layout, int column, int row, int length, bool isVertical) {
    if (!HasSquareFeatures(layout)) return false;
    const int step = isVertical ? layout.Width : 1;
    const Features border = isVertical ? Features::BlockedDown : Features::BlockedRight;
    // A word of n squares crosses the n - 1 borders between them. The far border of its last
    // square does not matter, and a word of one square crosses none.
    for (int i = 0; i + 1 < length; ++i) {
        if (HasSquareFlag(layout, row * layout.Width + column + i * step, border)) return true;
    }
    return false;
}

bool CrossesDisabledConnection(const BoardLayout& layout, const Move& move, GameLocale locale) {
    return CrossesDisabledConnection(layout, move.x, move.y, move.GetLength(locale), move.isVertical);
}

int GetMaxOverlapTiles(std::span<const Move> moves, const Move& move, GameLocale locale) {
    auto squares = move.GetAllCoordinates(locale);
    ptrdiff_t maxOverlap = 0;
    for (auto& other : moves) {
        // Takes the largest overlap with a single move, not the sum. If the list contains the move
        // itself, the result is its full length.
        maxOverlap = std::max(maxOverlap,
            std::ranges::count_if(other.GetAllCoordinates(locale),
                [&](auto& square) { return std::ranges::count(squares, square) > 0; }));
    }
    return int(maxOverlap);
}

}
