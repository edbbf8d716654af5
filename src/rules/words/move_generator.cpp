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
    int across = -1;        // what the tiles of the word across are worth; below 0 if none counts
    // empty, and beside a tile or a start; a move is found at the first anchor that it covers
    bool isAnchor = false;
    int next = 0;           // the first place behind it without a tile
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

// Letters of the rack in a row, as words begin.
struct Start {
    Dawg::List list;   // where they lead
    uint32_t letters;  // that can follow from the rack
    int previous;      // the start without its last letter
    int end;           // behind all that begin with this one
    uint8_t length;
    uint8_t letter;  // its last
    bool isBlank;
    bool isWord;
};

class Search {
public:
    Search(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles,
        const RackLetters& rack, IDawgScannerMoveFilter& solution, ScanOptions options)
        : _dawg(dawg),
          _solution(solution),
          _width(layout.Width),
          _height(layout.Height),
          _hasBingo(layout.IsBingoEnabled()),
          _options(options),
          _cells(size_t(_width + 2) * (_height + 2)) {
        if (std::max(_width, _height) > LongestLine) {
            throw InvalidArgument("The board is too large to be searched");
        }
        std::ranges::copy(CharacterMappings::CharacterScoreMap(dawg.Locale()).subspan(1), _values.begin());
        for (int i = 0; i < _width * _height; ++i) {
            _cells[At(i / _width, i % _width)] = ReadCell(layout, i, tiles[i]);
        }
        for (int letter : rack) {
            if (letter < Dawg::Blank || letter >= dawg.CharsetSize()) continue;  // of another language
            bool isNew = letter == Dawg::Blank ? _blanks++ == 0 : _counts[letter] == 0;
            if (letter != Dawg::Blank) Return(letter);
            if (isNew) _keys.push_back(letter == Dawg::Blank ? BlankKey : letter);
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
        for (int place = _length - 1; place >= 0; --place) {
            bool tileFollows = place + 1 < _length && _slots[place + 1].cell.letter != None;
            _slots[place].next = tileFollows ? _slots[place + 1].next : place + 1;
            _word[place] = _slots[place].cell.letter;
        }
    }

    // The word that a letter laid at `at` would form across the line.
    void CheckAcross(Slot& slot, int at, int step) {
        auto worth = [&](int tile) {
            return _cells[tile].isBlank && !_options.BlankTilesHasScore ? 0 : _values[_cells[tile].letter];
        };
        int first = at;
        while (HasTile(first - step)) first -= step;
        Path above{_dawg};
        int others = 0;
        for (int tile = first; tile != at; tile += step) {
            above.Take(_cells[tile].letter);
            others += worth(tile);
        }
        for (int tile = at + step; HasTile(tile); tile += step) others += worth(tile);
        if (others || _options.WordsOfBlanksCount) slot.across = others;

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
        const uint32_t byBlank = _blanks ? letters & ~_have : 0;
        const uint32_t fitting = (letters & _have) | (byBlank ? 1u << BlankKey : 0);
        if (!fitting) return;
        uint32_t keys = 0;  // which of them fit, a bit each: cheaper than a branch each
        for (size_t i = 0; i < _keys.size(); ++i) keys |= (fitting >> _keys[i] & 1) << i;
        for (; keys; keys &= keys - 1) {
            int letter = _keys[std::countr_zero(keys)];
            if (letter != BlankKey) {
                Take(letter);
                lay(letter, false);
                Return(letter);
            } else {
                --_blanks;
                for (uint32_t rest = byBlank; rest; rest &= rest - 1) lay(std::countr_zero(rest), true);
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
            for (int place = _first; place < anchor; ++place) path.Take(_word[place]);
            _blankPlaces = 0;
            Extend(path.list, anchor);
            return;
        }
        int room = 0;
        while (room < anchor && _slots[anchor - room - 1].cell.letter == None &&
            !_slots[anchor - room - 1].isAnchor) {
            ++room;
        }
        Begin(room);
    }

    // All that the rack can lay in a row is the same for every anchor, so it is worked out once. Shorter ones come before the
    // longer that begin with them.
    void ListStarts(const Path& path, int previous, int length, int letter, bool isBlank) {
        const int index = int(_starts.size());
        const Dawg::List list = path.list;
        _starts.push_back({list, list.letters & Available(), previous, 0, uint8_t(length), uint8_t(letter),
            isBlank, path.isWord});
        ForEachLetter(list.letters, [&](int next, bool blank) {
            Path longer{_dawg, list};
            longer.Take(next);
            ListStarts(longer, index, length + 1, next, blank);
        });
        _starts[index].end = int(_starts.size());
    }

    // `room`: how many letters can lie before the anchor.
    void Begin(int room) {
        if (_starts.empty()) ListStarts({_dawg}, 0, 0, 0, false);
        for (int i = 0; i < int(_starts.size()); i = _starts[i].length < room ? i + 1 : _starts[i].end) {
            _first = _anchor - _starts[i].length;
            Grow(i, _anchor);
        }
    }

    // Goes on with what the rack can lay behind that start, as long as no tile of the board follows.
    void Grow(int start, int place) {
        const Slot& slot = _slots[place];
        if (!(_starts[start].letters & slot.letters)) return;
        for (int i = start + 1; i < _starts[start].end; i = _starts[i].end) {
            const Start& longer = _starts[i];
            if (!(slot.letters >> longer.letter & 1)) continue;
            if (slot.next > place + 1) {
                GrowBeyond(longer, place);
                continue;
            }
            if (longer.isWord) {
                Spell(longer);
                Report(slot.next);
            }
            if (slot.next < _length) Grow(i, slot.next);
        }
    }

    // Goes on behind the tiles of the board that follow on `place`, where the start ends.
    void GrowBeyond(const Start& start, int place) {
        const int next = _slots[place].next;
        Path path{_dawg, start.list};
        for (int tile = place + 1; tile < next; ++tile) {
            if (!path.Take(_word[tile])) return;
        }
        Spell(start);
        if (path.isWord) Report(next);
        if (next == _length || !(path.list.letters & _slots[next].letters)) return;
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            at->isBlank ? void(--_blanks) : Take(at->letter);
        }
        Extend(path.list, next);
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            at->isBlank ? void(++_blanks) : Return(at->letter);
        }
    }

    void Spell(const Start& start) {
        _blankPlaces = 0;
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            int place = _first + at->length - 1;
            _word[place] = at->letter;
            _blankPlaces |= uint64_t(at->isBlank) << place;
        }
    }

    // Lays a letter on the empty square `place`, then goes on behind it.
    void Extend(Dawg::List list, int place) {
        const Slot& slot = _slots[place];
        ForEachLetter(list.letters & slot.letters, [&](int letter, bool isBlank) {
            Path path{_dawg, list};
            path.Take(letter);
            for (int tile = place + 1; tile < slot.next; ++tile) {
                if (!path.Take(_word[tile])) return;
            }
            _word[place] = uint8_t(letter);
            if (isBlank) _blankPlaces |= uint64_t(1) << place;
            if (path.isWord) Report(slot.next);
            if (slot.next < _length && path.list.letters & _slots[slot.next].letters & Available()) {
                Extend(path.list, slot.next);
            }
            if (isBlank) _blankPlaces &= ~(uint64_t(1) << place);
        });
    }

    // ---- Complete words ----

    void Report(int end) {
        int letters = 0, across = 0, wordTimes = 1, laid = 0;
        uint64_t blanks = 0;  // of the whole word
        for (int place = _first; place < end; ++place) {
            const Slot& slot = _slots[place];
            bool isNew = slot.cell.letter == None;
            bool isBlank = isNew ? _blankPlaces >> place & 1 : slot.cell.isBlank;
            int value = isBlank ? 0 : _values[_word[place]];
            if (isNew) {
                ++laid;
                value *= slot.cell.letterTimes;
                wordTimes *= slot.cell.wordTimes;
                if (slot.across >= 0) across += slot.cell.wordTimes * (slot.across + value);
            }
            letters += value;
            blanks |= uint64_t(isBlank) << (place - _first);
        }
        const int length = end - _first;
        const bool isBingo = laid == BoardLayout::RACK_TILE_MAX && _hasBingo;
        const int score = across + wordTimes * letters + (isBingo ? BoardLayout::BINGO_SCORE : 0);
        const WordSquares squares{
            _isVertical ? _line : _first, _isVertical ? _first : _line, length, _isVertical};
        _solution.Add(
            {squares, _dawg, std::span(_word).subspan(_first, length), score, int(blanks), laid, isBingo});
    }

    const Dawg& _dawg;
    IDawgScannerMoveFilter& _solution;
    const int _width, _height;
    const bool _hasBingo;
    const ScanOptions _options;
    std::vector<Cell> _cells;
    std::array<int, 32> _values{};  // by letter

    static constexpr int BlankKey = 31;
    std::vector<int> _keys;  // the letters of the rack, each once, in its order
    std::array<int, 32> _counts{};
    uint32_t _have = 0;  // a bit for each letter that is left
    int _blanks = 0;

    bool _isVertical = false;
    int _line = 0;
    int _length = 0;
    std::array<Slot, LongestLine> _slots;
    int _anchor = 0;
    int _first = 0;  // where the word begins
    std::array<uint8_t, LongestLine> _word;  // its letters, by place
    uint64_t _blankPlaces = 0;  // those that blanks stand for now
    std::vector<Start> _starts;
};

}

void GenerateMoves(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles,
    const RackLetters& rack, IDawgScannerMoveFilter& solution, ScanOptions options) {
    Search(dawg, layout, tiles, rack, solution, options).Run();
}

}
