// A word laid on the board, as the move generator finds it.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct Move {
    Text word;  // whole, letters of the board included; one character a square
    int x = 0;  // column of its first letter
    int y = 0;  // row
    int blankBitMap = 0;  // bit i: letter i is a blank, newly laid or on the board
    float score = 0;
    bool isVertical = false;
    bool isBingo = false;
    uint8_t rackLettersUsed = 0;

    int GetLength(GameLocale locale) const;  // in squares
    std::vector<std::pair<int, int>> GetAllCoordinates(GameLocale locale) const;  // columns and rows
    std::vector<uint16_t> GetBoardIndexes(GameLocale locale, int width) const;

    friend bool operator==(const Move&, const Move&) = default;
};

}
