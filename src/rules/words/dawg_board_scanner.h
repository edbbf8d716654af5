// Finds the moves that a rack allows on a board. Hints and computer players use it, and so does the check
// whether a game is over.
#pragma once
#include "rules/words/move_generator.h"

namespace Lexaro {

struct BoardState;
class Tile;
using Rack = std::span<const Ref<Tile>>;  // tiles may be null

RackLetters LettersOf(Rack rack);

// Finds the words that a rack can form by itself, without a board.
class IRackScanner {
public:
    virtual ~IRackScanner() = default;
    virtual std::vector<Move> ScanRack(Rack rack) const = 0;
};

class DawgBoardScanner : public IRackScanner {
public:
    explicit DawgBoardScanner(Ref<Dawg> dawg) : _dawg(std::move(dawg)) {}
    explicit DawgBoardScanner(const DawgFile& file);  // gets the word list from IWordDictionaryFactory

    GameLocale Locale() const { return _dawg->Locale(); }

    // Returns all moves, or passes them to `filter`, in the order in which they are found.
    std::vector<Move> Scan(
        const BoardLayout& layout, const BoardState& state, Rack rack, ScanOptions options = {}) const;
    void Scan(const BoardLayout& layout, const BoardState& state, Rack rack, IDawgScannerMoveFilter& filter,
        ScanOptions options = {}) const;
    bool HasMoves(const BoardLayout& layout, const BoardState& state, Rack rack) const;

    // All moves, best first. In these scores, blanks on the board are worth nothing in crossing words.
    std::vector<Move> GetSortedMoves(const BoardLayout& layout, const BoardState& state, Rack rack) const;

    std::vector<Move> ScanRack(Rack rack) const override;

private:
    Ref<Dawg> _dawg;
};

}
