#include "rules/words/move_generator.h"

#include "rules/board/board_extra_features.h"
#include "rules/board/tile.h"

namespace Lexaro {

namespace {

constexpr int LongestLine = 64;
constexpr uint8_t None = 0xFF;

struct Cell {
    uint8_t letter = None;  // the number of the tile's letter, or NoLetter if the cell is empty
    bool isBlank = false;
    bool isStart = false;
    uint8_t letterTimes = 1;
    uint8_t wordTimes = 1;
};

// A cell of the line that is being searched, with what the lines across it allow.
struct Slot {
    Cell cell;
    uint32_t letters = 0;  // a bit for each letter that may be laid here
    // What the board's tiles in the crossing word are worth. Below 0 if there is no such word, or if it
    // doesn't score.
    int across = -1;
    // An anchor is an empty cell that is a start square or has a tile beside it. Each move covers at least
    // one anchor, and is found at the first of them.
    bool isAnchor = false;
    int next = 0;  // the first place behind this one that has no tile
};

// A position in the word graph, reached letter by letter.
struct Path {
    const Dawg& dawg;
    Dawg::List list = dawg.Root();
    bool isWord = false;  // whether the letters so far are a word

    // Returns false if no word continues with this letter.
    bool Take(int letter) {
        const bool leads = list.Has(letter);
        isWord = leads && dawg.CompletesWord(list, letter);
        list = leads ? dawg.Next(list, letter) : Dawg::List();
        return leads;
    }
};

// The beginning of a word, spelled with letters of the rack only.
struct Start {
    Dawg::List list;  // the letters that may follow
    uint32_t letters;  // the letters that may follow and that the rack can provide
    int previous;  // the index of the start without the last letter
    int end;  // the index behind all starts that begin with this one
    uint8_t length;
    uint8_t letter;  // the last letter
    bool isBlank;  // whether the last letter is a blank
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
            const bool isForeign = letter < Dawg::Blank || letter >= dawg.CharsetSize();
            if (isForeign) continue;
            if (letter == Dawg::Blank) {
                if (_blanks == 0) _keys.push_back(BlankKey);
                ++_blanks;
            } else {
                if (_counts[letter] == 0) _keys.push_back(letter);
                Return(letter);
            }
        }
    }

    void Run() {
        for (bool isVertical : {false, true}) {
            _isVertical = isVertical;
            _length = isVertical ? _height : _width;
            const int lineCount = isVertical ? _width : _height;
            for (_line = 0; _line < lineCount; ++_line) {
                PrepareLine();
                for (int place = 0; place < _length; ++place) {
                    if (_slots[place].isAnchor) SearchAnchor(place);
                    if (_solution.HasEnough()) return;
                }
            }
        }
    }

private:
    // ---- The board, with a border of empty cells around it ----

    int At(int row, int column) const { return (row + 1) * (_width + 2) + column + 1; }
    bool HasTile(int at) const { return _cells[at].letter != None; }

    static Cell ReadCell(const BoardLayout& layout, int index, uint8_t tile) {
        const Square& square = layout.Squares[index];
        const auto letter = uint8_t((tile - 1) & 31);  // without the bit for blanks
        return {
            .letter = tile ? letter : None,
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
            Slot& slot = _slots[place];
            slot = {_cells[at]};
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

    // Finds the letters that form a valid crossing word if they are laid at `at`, and what its other tiles
    // are worth. `step` leads to the next cell of that word.
    void CheckAcross(Slot& slot, int at, int step) {
        auto worth = [&](int tile) {
            return _cells[tile].isBlank && !_options.BlankTilesHasScore ? 0 : _values[_cells[tile].letter];
        };
        int first = at;
        while (HasTile(first - step)) first -= step;
        Path before{_dawg};
        int others = 0;
        for (int tile = first; tile != at; tile += step) {
            before.Take(_cells[tile].letter);
            others += worth(tile);
        }
        for (int tile = at + step; HasTile(tile); tile += step) others += worth(tile);
        if (others || _options.WordsOfBlanksCount) slot.across = others;

        slot.letters = 0;
        for (uint32_t rest = before.list.letters & Available(); rest; rest &= rest - 1) {
            const int letter = std::countr_zero(rest);
            Path word = before;
            word.Take(letter);
            for (int tile = at + step; HasTile(tile); tile += step) word.Take(_cells[tile].letter);
            if (word.isWord) slot.letters |= 1u << letter;
        }
    }

    // ---- The rack ----

    void Take(int letter) {
        --_counts[letter];
        if (_counts[letter] == 0) _have &= ~(1u << letter);
    }
    void Return(int letter) {
        ++_counts[letter];
        _have |= 1u << letter;
    }

    // A bit for each letter that the rack can still provide. A blank provides all letters.
    uint32_t Available() const { return _blanks ? ~0u : _have; }

    // Calls tryLetter(letter, isBlank) for each of the letters that the rack can provide. The tile is missing
    // from the rack during the call. A blank is never tried as a letter that the rack still has.
    template <class Lay>
    void ForEachLetter(uint32_t letters, const Lay& lay) {
        const uint32_t byBlank = _blanks ? letters & ~_have : 0;
        const uint32_t fitting = (letters & _have) | (byBlank ? 1u << BlankKey : 0);
        if (!fitting) return;
        // Bit i is set if _distinctLetters[i] fits. This is faster than a branch for each key.
        uint32_t keys = 0;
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

    // ---- Moves ----

    // Finds the moves that have their first anchor at `anchor`.
    void SearchAnchor(int anchor) {
        _anchor = anchor;
        _first = anchor;
        while (_first > 0 && _slots[_first - 1].cell.letter != None) --_first;
        // If there are tiles directly before the anchor, the word begins with them.
        if (_first < anchor) {
            Path path{_dawg};
            for (int place = _first; place < anchor; ++place) path.Take(_word[place]);
            _blankPlaces = 0;
            Extend(path.list, anchor);
            return;
        }
        // Otherwise the word can begin on the free cells between the previous anchor or tile and this anchor.
        auto isFree = [](const Slot& slot) { return slot.cell.letter == None && !slot.isAnchor; };
        int room = 0;
        while (room < anchor && isFree(_slots[anchor - room - 1])) ++room;
        Begin(room);
    }

    // Lists everything that the rack can spell at the beginning of a word. This is the same for all anchors,
    // so it is done only once. Each start is followed by the longer ones that begin with it.
    void ListStarts(const Path& path, int previous, int length, int letter, bool isBlank) {
        const int index = int(_starts.size());
        const Dawg::List list = path.list;
        _starts.push_back({.list = list,
            .letters = list.letters & Available(),
            .previous = previous,
            .end = 0,
            .length = uint8_t(length),
            .letter = uint8_t(letter),
            .isBlank = isBlank,
            .isWord = path.isWord});
        ForEachLetter(list.letters, [&](int next, bool blank) {
            Path longer{_dawg, list};
            longer.Take(next);
            ListStarts(longer, index, length + 1, next, blank);
        });
        _starts[index].end = int(_starts.size());
    }

    // Tries all starts that fit into the free cells before the anchor. If a start fills them, the longer ones
    // that begin with it are skipped.
    void Begin(int room) {
        if (_starts.empty()) {
            ListStarts({_dawg}, /*previous=*/0, /*length=*/0, /*letter=*/0, /*isBlank=*/false);
        }
        for (int i = 0; i < int(_starts.size()); i = _starts[i].length < room ? i + 1 : _starts[i].end) {
            _first = _anchor - _starts[i].length;
            Grow(i, _anchor);
        }
    }

    // Lays one more letter behind a start, on `place`, and continues until tiles of the board follow.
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

    // Continues behind the tiles of the board that follow on `place`, where the last letter of `start` lies.
    void GrowBeyond(const Start& start, int place) {
        const int next = _slots[place].next;
        Path path{_dawg, start.list};
        for (int tile = place + 1; tile < next; ++tile) {
            if (!path.Take(_word[tile])) return;
        }
        Spell(start);
        if (path.isWord) Report(next);
        if (next == _length || !(path.list.letters & _slots[next].letters)) return;
        // ExtendWord() may only use the tiles that the start has left on the rack.
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            if (at->isBlank) {
                --_blanks;
            } else {
                Take(at->letter);
            }
        }
        Extend(path.list, next);
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            if (at->isBlank) {
                ++_blanks;
            } else {
                Return(at->letter);
            }
        }
    }

    // Writes the letters of a start to _lineLetters and its blanks to _blankPlaces.
    void Spell(const Start& start) {
        _blankPlaces = 0;
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            int place = _first + at->length - 1;
            _word[place] = at->letter;
            _blankPlaces |= uint64_t(at->isBlank) << place;
        }
    }

    // Lays each possible letter on the empty cell `place`, and continues behind it.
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

    // Passes the word that begins at _wordBegin and ends before `end` to _filter.
    void Report(int end) {
        int letters = 0, across = 0, wordTimes = 1, laid = 0;
        uint64_t blanks = 0;  // a bit for each letter of the word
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
        const int column = _isVertical ? _line : _first;
        const int row = _isVertical ? _first : _line;
        const WordSquares squares{column, row, length, _isVertical};
        _solution.Add(
            {squares, _dawg, std::span(_word).subspan(_first, length), score, int(blanks), laid, isBingo});
    }

    const Dawg& _dawg;
    IDawgScannerMoveFilter& _solution;
    const int _width, _height;
    const bool _hasBingo;
    const ScanOptions _options;
    std::vector<Cell> _cells;
    std::array<int, 32> _values{};  // points, by letter number

    static constexpr int BlankKey = 31;
    // Each letter of the rack once, in the rack's order. BlankLetter stands for the blanks.
    std::vector<int> _keys;
    std::array<int, 32> _counts{};  // how many tiles of each letter are left on the rack
    uint32_t _have = 0;  // a bit for each letter in _tileCounts that is left
    int _blanks = 0;

    bool _isVertical = false;
    int _line = 0;
    int _length = 0;
    std::array<Slot, LongestLine> _slots;
    int _anchor = 0;
    int _first = 0;  // where the word begins
    std::array<uint8_t, LongestLine> _word;  // letter numbers, by place in the line
    uint64_t _blankPlaces = 0;  // a bit for each place where a blank is being laid
    std::vector<Start> _starts;
};

}

void GenerateMoves(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles,
    const RackLetters& rack, IDawgScannerMoveFilter& solution, ScanOptions options) {
    Search(dawg, layout, tiles, rack, solution, options).Run();
}

}
