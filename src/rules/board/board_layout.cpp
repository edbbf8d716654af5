/*
 * Translates between the flag byte of a square and its multipliers, and between a whole board and
 * two compact lists: a bit for each square that has flags, and those flags in the order of the
 * squares. To read a board, Width, Height and the bits must be set before SetSquareFlags, which
 * rebuilds the squares from them.
 */
#include "rules/board/api/records/board_layout.h"

#include "rules/board/api/common_exception.h"

namespace Lexaro {

void Square::SetFlags(uint8_t flags) {
    _flags = flags;
    // Reset first, so that a square that is used again keeps nothing from its earlier flags.
    TileMultiplier = WordMultiplier = 1;
    IsStart = false;
    // A plain square or a minigame has no multiplier.
    if (flags == 0 || flags >= MinigameFlag) return;
    IsStart = flags & StartFlag;
    // The bits from the fourth upwards hold the multiplier minus 1: 20 >> 3 is 2, so the
    // multiplier is 3.
    int multiplier = (flags >> 3) + 1;
    if (flags & LetterFlag) {
        TileMultiplier = multiplier;
    } else if (flags & WordFlag) {
        WordMultiplier = multiplier;
    } else if (!IsStart) {
        throw InvalidDataSupplied(
            Concat("The state contained within the square tags is an invalid value ", flags));
    }
}

std::vector<int> BoardLayout::ProjectBoardIndexes(int x, int y, bool isVertical, int wordLength) const {
    if (wordLength < 0) throw InvalidArgument("A run of squares has no negative length");
    std::vector<int> indexes(wordLength);
    // The edges are not checked: on a board 15 wide, a horizontal run of 4 from x = 13, y = 0
    // gives 13, 14, 15 and 16.
    for (int i = 0; i < wordLength; ++i) indexes[i] = isVertical ? (y + i) * Width + x : y * Width + x + i;
    return indexes;
}

Bytes BoardLayout::SquareStates() const {
    // Rounded up to whole bytes: 225 squares need 29.
    Bytes states((Squares.size() + 7) / 8);
    for (size_t i = 0; i < Squares.size(); ++i) {
        if (Squares[i].Flags()) states[i / 8] |= 1 << i % 8;
    }
    return states;
}

Bytes BoardLayout::SquareFlags() const {
    Bytes flags;
    for (auto& square : Squares) {
        if (square.Flags()) flags.push_back(square.Flags());
    }
    return flags;
}

void BoardLayout::SetSquareFlags(Bytes flags) {
    size_t count = size_t(std::max<int>(Width, 0)) * size_t(std::max<int>(Height, 0));
    if (_squareStates.size() * 8 < count) {
        throw InvalidDataSupplied("The marks of a board's squares do not cover it");
    }
    std::vector<Square> squares(count);
    size_t flagIndex = 0;
    for (size_t i = 0; i < count; ++i) {
        squares[i].Index = int(i);
        const bool hasFlags = _squareStates[i / 8] >> i % 8 & 1;
        if (!hasFlags) continue;
        if (flagIndex == flags.size()) {
            throw InvalidDataSupplied("A board has fewer square flags than marked squares");
        }
        squares[i].SetFlags(flags[flagIndex++]);
    }
    // Replaced only once every flag has been read, so an error leaves the old squares in place.
    // The bits are then used up and must be set again before another call.
    Squares = std::move(squares);
    _squareStates.clear();
}

}
