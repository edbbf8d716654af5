// The board of a match: its size, its squares, the tile bag at the beginning, and what the game mode adds. A
// square's index is row × Width + column. Both count from 0 at the top left.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/enums/board.h"

namespace Lexaro {

struct TileBagState;

// A square is sent and saved as a flag byte. Bits 3 and 4 contain the multiplier minus 1.
class Square {
public:
    static constexpr uint8_t StartFlag = 0x01;
    static constexpr uint8_t LetterFlag = 0x02;  // multiplies the letter
    static constexpr uint8_t WordFlag = 0x04;    // multiplies the word
    static constexpr uint8_t DoubleFlag = 0x08;
    static constexpr uint8_t TripleFlag = 0x10;
    static constexpr uint8_t MinigameFlag = 0x20;

    int TileMultiplier = 1;
    int WordMultiplier = 1;
    bool IsStart = false;
    int Index = 0;

    uint8_t Flags() const { return _flags; }
    void SetFlags(uint8_t flags);  // throws InvalidDataSupplied if a multiplier belongs to nothing
    bool IsPremium() const { return TileMultiplier > 1 || WordMultiplier > 1; }
    bool IsMinigame() const { return _flags & MinigameFlag; }

private:
    uint8_t _flags = 0;
};

// What a game mode adds to the board: borders that no word may cross, and multipliers that appear or change
// during the game. Each list has an entry for every square, or is empty.
struct BoardExtraFeatures : Record {
    std::vector<BoardSquareExtraFeatures> Board;
    std::vector<BoardSquareMultiplier> FloatingMultipliers;
    OrderedMap<int, BoardSquareMultiplier> ChangingMultipliers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoardLayout : Record {
    static constexpr int BINGO_SCORE = 50;  // for playing all seven tiles in one turn
    static constexpr int RACK_TILE_MAX = 7;
    static constexpr int MAX_PLAYERS = 2;

    int16_t Width = 0;
    int16_t Height = 0;
    std::vector<Square> Squares;
    Ref<::Lexaro::TileBagState> TileBagState;  // the full bag with which a match begins
    Ref<BoardExtraFeatures> Extra;
    bool BingoDisabled = false;

    bool IsBingoEnabled() const { return !BingoDisabled; }
    int GetRow(int index) const { return Width ? index / Width : 0; }
    int GetColumn(int index) const { return Width ? index % Width : index; }
    // The indexes of the squares of a word that begins in column x and row y. Doesn't check the board's
    // edges.
    std::vector<int> ProjectBoardIndexes(int x, int y, bool isVertical, int wordLength) const;

    // The squares as they are sent and saved. SquareStates has a bit for each square, which is set if the
    // square has flags. SquareFlags contains these flags. SetSquareFlags creates the squares, so
    // SetSquareStates must be called before it.
    Bytes SquareStates() const;
    void SetSquareStates(Bytes states) { _squareStates = std::move(states); }
    Bytes SquareFlags() const;
    void SetSquareFlags(Bytes flags);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    Bytes _squareStates;
};

}
