/*
 * Cuts a square grid down to the rectangle that holds its enabled squares, and makes a board with
 * a bag from it. The four shrink functions share one count and differ only in how they map a line
 * and a position to the grid. Create turns their counts into bounds and copies the squares row by
 * row.
 */
#include "spare/board_layout_creator.h"

#include "spare/tile_bag_file.h"

namespace Lexaro::LexaroBoardLayoutCreator {

static int16_t CountEmpty(int16_t max, auto isEnabled) {
    for (int16_t line = 0; line < max; ++line) {
        for (int i = 0; i < max; ++i) {
            if (isEnabled(line, i)) return line;
        }
    }
    return max;
}

int16_t TryShrinkFromLeft(Config config, int16_t max) {
    return CountEmpty(max, [&](int column, int row) { return config[size_t(row * max + column)].isEnabled; });
}
int16_t TryShrinkFromRight(Config config, int16_t max) {
    // Counts from the far edge: with `max` 15, column 0 stands for index 14 of each row.
    return CountEmpty(
        max, [&](int column, int row) { return config[size_t(row * max + max - 1 - column)].isEnabled; });
}
int16_t TryShrinkFromTop(Config config, int16_t max) {
    return CountEmpty(max, [&](int row, int column) { return config[size_t(row * max + column)].isEnabled; });
}
int16_t TryShrinkFromBottom(Config config, int16_t max) {
    return CountEmpty(
        max, [&](int row, int column) { return config[size_t((max - 1 - row) * max + column)].isEnabled; });
}

Ref<BoardLayout> Create(Config config, ByteView bagBytes, const GameDefinition& gameDefinition) {
    const auto side = int16_t(std::lround(std::sqrt(config.size())));
    // Rounding hides a size that isn't a square, so it is multiplied back: 200 gives 14, and 14 *
    // 14 is 196.
    if (size_t(side) * size_t(side) != config.size()) {
        throw InvalidArgument("A board is designed on a square grid");
    }
    const int left = TryShrinkFromLeft(config, side);
    const int top = TryShrinkFromTop(config, side);
    const int right = side - TryShrinkFromRight(config, side);
    const int bottom = side - TryShrinkFromBottom(config, side);
    // Without an enabled square, left is `side` and right is 0. A single one makes both ranges
    // valid, so the rows need no check. An empty grid ends here too, with 0 and 0.
    if (left >= right) throw InvalidArgument("A board needs a square");

    auto layout = Make<BoardLayout>();
    layout->Width = int16_t(right - left);
    layout->Height = int16_t(bottom - top);
    for (int row = top; row < bottom; ++row) {
        for (int column = left; column < right; ++column) {
            const TileModifier modifier = config[size_t(row * side + column)].ToTileModifier();
            if (modifier == TileModifier::DISABLED) {
                throw InvalidOperation("Disabled tiles not supported in middle of the board!");
            }
            auto& square = layout->Squares.emplace_back();
            square.Index = int(layout->Squares.size()) - 1;
            square.SetFlags(uint8_t(modifier));
        }
    }
    // Has to come before NewBag, which is given only the game definition and not the bytes of the
    // bag.
    LetterSets::SetupLetterSet(gameDefinition, TilebagSerializer(gameDefinition.Locale).FromBinary(bagBytes));
    layout->TileBagState = LetterSets::NewBag(gameDefinition);
    return layout;
}

}
