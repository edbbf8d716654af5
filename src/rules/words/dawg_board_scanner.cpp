/*
 * Prepares a rack and a board for GenerateMoves and collects what it finds through a filter. The
 * overload of Scan that takes a filter does the work for the other searches on a board. ScanRack
 * instead builds a small board of its own.
 */
#include "rules/words/dawg_board_scanner.h"

#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/board_extra_features.h"
#include "rules/board/tile.h"
#include "rules/words/word_dictionary_factory.h"

namespace Lexaro {

// Empty places are skipped, so positions here need not match those in the rack. A blank stays a
// blank even if it has been given a letter.
RackLetters LettersOf(Rack rack) {
    RackLetters letters;
    for (auto& tile : rack) {
        if (tile) letters.push_back(tile->IsBlank ? Dawg::Blank : tile->GetCharacterCode() - 1);
    }
    return letters;
}

DawgBoardScanner::DawgBoardScanner(const DawgFile& file)
    : _dawg(Service<IWordDictionaryFactory>()->GetDictionaryForLocale(file)) {}

std::vector<Move> DawgBoardScanner::Scan(
    const BoardLayout& layout, const BoardState& state, Rack rack, ScanOptions options) const {
    AllValidMovesFilter filter(layout);
    Scan(layout, state, rack, filter, options);
    // Without the move, the vector would be copied, because it is a member of a local variable.
    return std::move(filter.Moves);
}

void DawgBoardScanner::Scan(const BoardLayout& layout, const BoardState& state, Rack rack,
    IDawgScannerMoveFilter& filter, ScanOptions options) const {
    GenerateMoves(*_dawg, layout, state.FlagsBySquare(layout), LettersOf(rack), filter, options);
}

bool DawgBoardScanner::HasMoves(const BoardLayout& layout, const BoardState& state, Rack rack) const {
    struct FirstMoveFilter : AllValidMovesFilter {
        using AllValidMovesFilter::AllValidMovesFilter;
        // One move answers the question, so the filter reports that it has enough as soon as it
        // holds one.
        bool HasEnough() const override { return !Moves.empty(); }
    } filter(layout);
    Scan(layout, state, rack, filter);
    return !filter.Moves.empty();
}

std::vector<Move> DawgBoardScanner::GetSortedMoves(
    const BoardLayout& layout, const BoardState& state, Rack rack) const {
    AllValidMovesFilter filter(layout);
    Scan(layout, state, rack, filter, {.BlankTilesHasScore = false});
    SortByScore(filter.Moves);
    return std::move(filter.Moves);
}

std::vector<Move> DawgBoardScanner::ScanRack(Rack rack) const {
    // An empty board of one row, as long as the rack: seven places give 7 by 1 squares. The start
    // is on the first square, which an empty rack doesn't have.
    BoardLayout row;
    row.Width = int16_t(rack.size());
    row.Height = 1;
    row.Squares.resize(rack.size());
    if (!rack.empty()) row.Squares[0].IsStart = true;
    // Unlike in LettersOf, a blank that has been given a letter counts as that letter.
    RackLetters letters;
    for (auto& tile : rack) {
        if (tile) letters.push_back(tile->GetCharacterCode() - 1);
    }
    AllValidMovesFilter filter(row);
    GenerateMoves(*_dawg, row, std::vector<uint8_t>(rack.size()), letters, filter);
    return std::move(filter.Moves);
}

}
