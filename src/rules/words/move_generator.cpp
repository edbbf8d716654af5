#include "rules/words/move_generator.h"

#include "rules/board/board_extra_features.h"
#include "rules/board/tile.h"

namespace Lexaro {

namespace {

constexpr int LongestLine = 64;
constexpr uint8_t None = 0xFF;

struct Cell {
    uint8_t letter = None;  // of the tile that lies there
    bool isBlank = false;
    bool isStart = false;
    uint8_t letterTimes = 1;
    uint8_t wordTimes = 1;
};

// A cell of the line that is searched, and what the lines across make of it.
struct Slot {
    Cell cell;
    uint32_t letters = 0;   // that may be laid here
    int across = 0;         // what the tiles of the word across are worth; 0 for none
    bool isAnchor = false;  // empty, and beside a tile or a start; a move is found at the first anchor that it covers
};

// Where the letters so far lead in the graph.
struct Path {
    const Dawg& dawg;
    Dawg::List list = dawg.Root();
    bool isWord = false;

    bool Take(int letter) {
        bool leads = list.letters >> letter & 1;
        isWord = leads && dawg.Ends(list) >> letter & 1;
        list = leads ? dawg.Next(list, letter) : Dawg::List();
        return leads;
    }
};

// What the letters so far amount to.
struct Sums {
    int letters = 0;
    int across = 0;
    int wordTimes = 1;
    int laid = 0;
    uint64_t blanks = 0;  // by place on the line
};

struct Start {
    Dawg::List list;      // where its letters lead
    uint32_t letters;     // that can follow from the rack
    int previous;         // the start without its last letter
    int end;              // behind all that begin with this one
    uint8_t length;
    uint8_t letter;       // its last
    bool isBlank;
};

class Search {
public:
    Search(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles, const RackLetters& rack,
        IDawgScannerMoveFilter& solution, ScanOptions options)
        : _dawg(dawg), _solution(solution), _width(layout.Width), _height(layout.Height), _hasBingo(layout.IsBingoEnabled()),
          _boardBlanksCount(options.BlankTilesHasScore), _cells(size_t(_width + 2) * (_height + 2)) {
        if (std::max(_width, _height) > LongestLine) throw InvalidArgument("The board is too large to be searched");
        std::ranges::copy(CharacterMappings::CharacterScoreMap(dawg.Locale()).subspan(1), _values.begin());
        for (int i = 0; i < _width * _height; ++i) _cells[At(i / _width, i % _width)] = ReadCell(layout, i, tiles[i]);
        for (int letter : rack) {
            if (letter < Dawg::Blank || letter >= dawg.CharsetSize()) continue;  // of another language
            ++_rackSize;
            if (std::ranges::find(_keys, letter) == _keys.end()) _keys.push_back(letter);
            letter == Dawg::Blank ? void(++_blanks) : Return(letter);
        }
    }

    void Run() {
        for (bool isVertical : {false, true}) {
            _isVertical = isVertical;
            _length = isVertical ? _height : _width;
            for (_line = 0; _line < (isVertical ? _width : _height); ++_line) {
                PrepareLine();
                for (int place = 0; place < _length; ++place) {
                    if (_slots[place].isAnchor) SearchAnchor(place);
                    if (_solution.HasEnough()) return;
                }
            }
        }
    }

private:
    // ---- The board, within a border of empty cells ----

    int At(int row, int column) const { return (row + 1) * (_width + 2) + column + 1; }
    bool HasTile(int at) const { return _cells[at].letter != None; }

    static Cell ReadCell(const BoardLayout& layout, int index, uint8_t tile) {
        const Square& square = layout.Squares[index];
        return {
            .letter = tile ? uint8_t((tile - 1) & 31) : None,
            .isBlank = Tile::IsBlankTile(tile),
            .isStart = square.IsStart,
            .letterTimes = uint8_t(square.TileMultiplier * GetSpecialFeatureTileMultiplier(layout, index)),
            .wordTimes = uint8_t(square.WordMultiplier * GetSpecialFeatureWordMultiplier(layout, index)),
        };
    }

    void PrepareLine() {
        const int along = _isVertical ? _width + 2 : 1;
        const int across = _isVertical ? 1 : _width + 2;
        int at = _isVertical ? At(0, _line) : At(_line, 0);
        for (int place = 0; place < _length; ++place, at += along) {
            Slot& slot = _slots[place] = {_cells[at]};
            if (HasTile(at)) continue;
            bool crosses = HasTile(at - across) || HasTile(at + across);
            slot.isAnchor = crosses || slot.cell.isStart || HasTile(at - along) || HasTile(at + along);
            slot.letters = ~0u;
            if (crosses) CheckAcross(slot, at, across);
        }
    }

    // The word that a letter laid at `at` would form across the line.
    void CheckAcross(Slot& slot, int at, int step) {
        auto worth = [&](int tile) { return _cells[tile].isBlank && !_boardBlanksCount ? 0 : _values[_cells[tile].letter]; };
        int first = at;
        while (HasTile(first - step)) first -= step;
        Path above{_dawg};
        for (int tile = first; tile != at; tile += step) {
            above.Take(_cells[tile].letter);
            slot.across += worth(tile);
        }
        for (int tile = at + step; HasTile(tile); tile += step) slot.across += worth(tile);

        slot.letters = 0;
        for (uint32_t rest = above.list.letters & Available(); rest; rest &= rest - 1) {
            Path word = above;
            word.Take(std::countr_zero(rest));
            for (int tile = at + step; HasTile(tile); tile += step) word.Take(_cells[tile].letter);
            if (word.isWord) slot.letters |= rest & -rest;
        }
    }

    // ---- The rack. A blank is never tried as a letter that the rack has itself. ----

    void Take(int letter) {
        if (--_counts[letter] == 0) _have &= ~(1u << letter);
    }
    void Return(int letter) {
        ++_counts[letter];
        _have |= 1u << letter;
    }

    uint32_t Available() const { return _blanks ? ~0u : _have; }

    // Calls lay(letter, isBlank) for each letter of the set that the rack can give, without it while the call lasts.
    template <class Lay>
    void ForEachLetter(uint32_t letters, const Lay& lay) {
        if (!(letters & Available())) return;
        for (int key : _keys) {
            if (key != Dawg::Blank) {
                if (!(letters & _have & 1u << key)) continue;
                Take(key);
                lay(key, false);
                Return(key);
            } else if (_blanks) {
                --_blanks;
                for (uint32_t rest = letters & ~_have; rest; rest &= rest - 1) lay(std::countr_zero(rest), true);
                ++_blanks;
            }
        }
    }

    // ---- Moves whose first anchor is the one at `anchor` ----

    void SearchAnchor(int anchor) {
        _anchor = anchor;
        _first = anchor;
        while (_first > 0 && _slots[_first - 1].cell.letter != None) --_first;
        if (_first < anchor) {
            Path path{_dawg};
            Sums sums;
            for (int place = _first; place < anchor; ++place) Pass(path, sums, place);
            Extend(path.list, anchor, sums);
            return;
        }
        int room = 0;
        while (room < anchor && _slots[anchor - room - 1].cell.letter == None && !_slots[anchor - room - 1].isAnchor) ++room;
        Begin(room);
    }

    // What can lie before an anchor, on squares that nothing touches: the same for every anchor, so it is worked out once. The
    // shorter come before the longer that begin with them.
    void ListStarts(Dawg::List list, int previous, int length, int letter, bool isBlank) {
        int index = int(_starts.size());
        _starts.push_back({list, list.letters & Available(), previous, 0, uint8_t(length), uint8_t(letter), isBlank});
        if (length + 1 < _rackSize) {
            ForEachLetter(list.letters, [&](int next, bool blank) { ListStarts(_dawg.Next(list, next), index, length + 1, next, blank); });
        }
        _starts[index].end = int(_starts.size());
    }

    void Begin(int room) {
        if (_starts.empty()) ListStarts(_dawg.Root(), -1, 0, 0, false);
        const uint32_t letters = _slots[_anchor].letters;
        for (int i = 0; i < int(_starts.size());) {
            const Start& start = _starts[i];
            if (start.letters & letters) ExtendStart(start);
            i = start.length < room ? i + 1 : start.end;
        }
    }

    void ExtendStart(const Start& start) {
        _first = _anchor - start.length;
        Sums sums;
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            Lay(sums, _first + at->length - 1, at->letter, at->isBlank);
            at->isBlank ? void(--_blanks) : Take(at->letter);
        }
        Extend(start.list, _anchor, sums);
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) at->isBlank ? void(++_blanks) : Return(at->letter);
    }

    // Lays a letter on the empty square `place`, then goes on behind it.
    void Extend(Dawg::List list, int place, const Sums& sums) {
        ForEachLetter(list.letters & _slots[place].letters, [&](int letter, bool isBlank) {
            Path path{_dawg, list};
            Sums more = sums;
            path.Take(letter);
            Lay(more, place, letter, isBlank);
            int next = place + 1;
            for (; next < _length && _slots[next].cell.letter != None; ++next) {
                if (!Pass(path, more, next)) return;
            }
            if (path.isWord) Report(next, more);
            if (next < _length) Extend(path.list, next, more);
        });
    }

    bool Pass(Path& path, Sums& sums, int place) {
        const Cell& cell = _slots[place].cell;
        _word[place] = cell.letter;
        if (cell.isBlank) {
            sums.blanks |= uint64_t(1) << place;
        } else {
            sums.letters += _values[cell.letter];
        }
        return path.Take(cell.letter);
    }

    void Lay(Sums& sums, int place, int letter, bool isBlank) {
        const Slot& slot = _slots[place];
        int value = isBlank ? 0 : _values[letter] * slot.cell.letterTimes;
        _word[place] = uint8_t(letter);
        sums.letters += value;
        sums.wordTimes *= slot.cell.wordTimes;
        if (slot.across) sums.across += slot.cell.wordTimes * (slot.across + value);
        if (isBlank) sums.blanks |= uint64_t(1) << place;
        ++sums.laid;
    }

    void Report(int end, const Sums& sums) {
        bool isBingo = sums.laid == BoardLayout::RACK_TILE_MAX && _hasBingo;
        const int length = end - _first;
        const WordSquares squares{_isVertical ? _line : _first, _isVertical ? _first : _line, length, _isVertical};
        const int score = sums.across + sums.wordTimes * sums.letters + (isBingo ? BoardLayout::BINGO_SCORE : 0);
        _solution.Add({squares, _dawg, std::span(_word).subspan(_first, length), score, int(sums.blanks >> _first), sums.laid, isBingo});
    }

    const Dawg& _dawg;
    IDawgScannerMoveFilter& _solution;
    const int _width, _height;
    const bool _hasBingo, _boardBlanksCount;
    std::vector<Cell> _cells;
    std::array<int, 32> _values{};  // by letter

    std::vector<int> _keys;  // the letters of the rack, each once, in its order
    std::array<int, 32> _counts{};
    uint32_t _have = 0;  // a bit for each letter that is left
    int _blanks = 0;
    int _rackSize = 0;

    bool _isVertical = false;
    int _line = 0;
    int _length = 0;
    std::array<Slot, LongestLine> _slots;
    int _anchor = 0;
    int _first = 0;  // where the word begins
    std::array<uint8_t, LongestLine> _word;  // by place
    std::vector<Start> _starts;
};

}

void GenerateMoves(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles, const RackLetters& rack,
    IDawgScannerMoveFilter& solution, ScanOptions options) {
    Search(dawg, layout, tiles, rack, solution, options).Run();
}

}
