// Which moves a rack has on a board: the question that hints, bots and the end of a game ask.
#pragma once
#include "rules/words/move_generator.h"

namespace Lexaro {

struct BoardState;
class Tile;
using Rack = std::span<const Ref<Tile>>;  // a slot may be empty

RackLetters LettersOf(Rack rack);

// What puzzles need of a scanner: the words that a rack forms by itself.
class IRackScanner {
public:
    virtual ~IRackScanner() = default;
    virtual std::vector<Move> ScanRack(Rack rack) const = 0;
};

class DawgBoardScanner : public IRackScanner {
public:
    explicit DawgBoardScanner(Ref<Dawg> dawg) : _dawg(std::move(dawg)) {}
    explicit DawgBoardScanner(const DawgFile& file);  // from the registered IWordDictionaryFactory

    GameLocale Locale() const { return _dawg->Locale(); }

    // Every move, in the order in which they are found.
    std::vector<Move> Scan(
        const BoardLayout& layout, const BoardState& state, Rack rack, ScanOptions options = {}) const;
    void Scan(const BoardLayout& layout, const BoardState& state, Rack rack, IDawgScannerMoveFilter& solution,
        ScanOptions options = {}) const;
    bool HasMoves(const BoardLayout& layout, const BoardState& state, Rack rack) const;

    // Best first; these count nothing for blanks that lie in words across a move.
    std::vector<Move> GetSortedMoves(const BoardLayout& layout, const BoardState& state, Rack rack) const;

    std::vector<Move> ScanRack(Rack rack) const override;

private:
    Ref<Dawg> _dawg;
};

}
