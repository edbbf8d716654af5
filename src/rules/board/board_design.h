// Boards as people draw them (content/rules/boards).
#pragma once
#include "rules/board/api/records/board_layout.h"

namespace Lexaro {

// A row a line, the squares parted by blanks: . plain, d and t double and triple the letter, D and T the word, * the start.
// Throws FormatError. The layout has no tile bag yet.
Ref<BoardLayout> ReadBoardDesign(std::string_view text);

}
