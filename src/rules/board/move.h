// A word that can be played, as the move generator finds it.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct Move {
    Text word;  // the whole word, with letters from the board; one character for each square
    int x = 0;  // the column of the first letter
    int y = 0;  // the row of the first letter
    int blankBitMap = 0;  // bit i is set if letter i is a blank, also if it is on the board already
    float score = 0;
    bool isVertical = false;
    bool isBingo = false;
    uint8_t rackLettersUsed = 0;

    int GetLength(GameLocale locale) const;  // in squares
    std::vector<std::pair<int, int>> GetAllCoordinates(GameLocale locale) const;  // pairs of column and row
    std::vector<uint16_t> GetBoardIndexes(GameLocale locale, int width) const;

    friend bool operator==(const Move&, const Move&) = default;
};

}
