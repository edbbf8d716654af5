/*
 * Turns a drawn board into a layout in one pass: each line that is kept becomes a row, and each
 * symbol in it a square whose flags come from a fixed table. The first row sets the width, against
 * which the later rows are measured. The start is looked for only after the last row, so it may
 * stand anywhere.
 */
#include "rules/board/board_design.h"

#include "base/strings.h"

namespace Lexaro {

static uint8_t FlagsOf(const Text& square) {
    static constexpr std::pair<std::string_view, uint8_t> kinds[] = {{".", 0},
        {"d", Square::LetterFlag | Square::DoubleFlag}, {"t", Square::LetterFlag | Square::TripleFlag},
        {"D", Square::WordFlag | Square::DoubleFlag}, {"T", Square::WordFlag | Square::TripleFlag},
        {"*", Square::WordFlag | Square::DoubleFlag | Square::StartFlag}};
    auto found = std::ranges::find(kinds, square.View(), [](auto& kind) { return kind.first; });
    if (found == std::end(kinds)) {
        throw FormatError(Concat("no square is called ", square, ". The squares are . d t D T and *"));
    }
    return found->second;
}

Ref<BoardLayout> ReadBoardDesign(std::string_view text) {
    auto layout = Make<BoardLayout>();
    for (auto line : SplitLines(text)) {
        if (line.empty() || line.starts_with('#')) continue;
        auto row = Split(line, " ", true);
        // Height is still 0 only at the first kept line, so comments and empty lines above it do
        // not disturb the width.
        if (layout->Height == 0) layout->Width = int16_t(row.size());
        ++layout->Height;
        if (int(row.size()) != layout->Width) {
            throw FormatError(
                Concat("row ", layout->Height, " has ", row.size(), " squares, but the first row has ",
                    layout->Width, ". All rows of a board need the same length"));
        }
        for (auto& kind : row) {
            Square square;
            // The size before the push is the square's number: on a board 15 wide, the second row
            // begins with 15.
            square.Index = int(layout->Squares.size());
            square.SetFlags(FlagsOf(kind));
            layout->Squares.push_back(square);
        }
    }
    const bool hasStart = std::ranges::any_of(layout->Squares, &Square::IsStart);
    if (!hasStart) throw FormatError("A board needs a start, *");
    return layout;
}

}
