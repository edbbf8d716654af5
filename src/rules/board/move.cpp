/*
 * Works out which squares a move covers from its start, direction and word, going from length to
 * coordinates to indexes.
 */
#include "rules/board/move.h"

#include "base/unicode.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

int Move::GetLength(GameLocale locale) const {
    return int(CodePoints(CharacterMappings::ConvertAllMultiCharacters(locale, word)).size());
}

std::vector<std::pair<int, int>> Move::GetAllCoordinates(GameLocale locale) const {
    std::vector<std::pair<int, int>> squares;
    for (int i = 0; i < GetLength(locale); ++i) {
        squares.emplace_back(isVertical ? x : x + i, isVertical ? y + i : y);
    }
    return squares;
}

std::vector<uint16_t> Move::GetBoardIndexes(GameLocale locale, int width) const {
    std::vector<uint16_t> indexes;
    // Squares are numbered row by row: on a board 15 wide, column 3 of row 2 gets 2 * 15 + 3 = 33.
    for (auto [column, row] : GetAllCoordinates(locale)) indexes.push_back(uint16_t(row * width + column));
    return indexes;
}

}
