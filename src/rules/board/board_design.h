// Reads boards that are drawn as text (content/rules/boards).
#pragma once
#include "rules/board/api/records/board_layout.h"

namespace Lexaro {

// Each line is a row of squares, separated by spaces:
//
//   .     a plain square
//   d, t  doubles or triples the letter
//   D, T  doubles or triples the word
//   *     the start, which doubles the word
//
// Lines that begin with # are comments. Throws FormatError. The layout has no tile bag yet.
Ref<BoardLayout> ReadBoardDesign(std::string_view text);

}
