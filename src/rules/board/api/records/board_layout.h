// The board of a match: its size, what each square multiplies, the bag it starts with, and changes that a mode makes to it.
// A square's index is row × Width + column, both counted from 0 at the top left.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/enums/board.h"

namespace Lexaro {

struct TileBagState;

// Its flag byte travels: bit 0 start, 1 the letter is multiplied, 2 the word, 3 and 4 by how much less one, 5 minigame.
class Square {
public:
    int TileMultiplier = 1;
    int WordMultiplier = 1;
    bool IsStart = false;
    int Index = 0;

    uint8_t Flags() const { return _flags; }
    void SetFlags(uint8_t flags);  // throws InvalidDataSupplied for a multiplier of nothing
    bool IsPremium() const { return TileMultiplier > 1 || WordMultiplier > 1; }
    bool IsMinigame() const { return _flags & 0x20; }

private:
    uint8_t _flags = 0;
};

// Borders that no word may cross, and multipliers that come and go. One entry a square, or none at all.
struct BoardExtraFeatures : Record {
    std::vector<BoardSquareExtraFeatures> Board;
    std::vector<BoardSquareMultiplier> FloatingMultipliers;
    OrderedMap<int, BoardSquareMultiplier> ChangingMultipliers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoardLayout : Record {
    static constexpr int BINGO_SCORE = 50;  // for all seven tiles of the rack in one turn
    static constexpr int RACK_TILE_MAX = 7;
    static constexpr int MAX_PLAYERS = 2;

    int16_t Width = 0;
    int16_t Height = 0;
    std::vector<Square> Squares;
    Ref<::Lexaro::TileBagState> TileBagState;  // full: what a new match begins with
    Ref<BoardExtraFeatures> Extra;
    bool BingoDisabled = false;

    bool IsBingoEnabled() const { return !BingoDisabled; }
    int GetRow(int index) const { return Width ? index / Width : 0; }
    int GetColumn(int index) const { return Width ? index % Width : index; }
    // The squares of a run from column x and row y on; the board's edges are not looked at.
    std::vector<int> ProjectBoardIndexes(int x, int y, bool isVertical, int wordLength) const;

    // As it travels: a bit for each square whose flag byte is not 0, then those bytes. Setting the bytes makes the squares.
    Bytes SquareStates() const;
    void SetSquareStates(Bytes states) { _states = std::move(states); }
    Bytes SquareFlags() const;
    void SetSquareFlags(Bytes flags);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    Bytes _states;
};

}
