#include "rules/words/move_generator.h"

#include "rules/board/board_extra_features.h"
#include "rules/board/tile.h"
#include "rules/word_filter/all_language_bad_word_filter.h"

namespace Lexaro {

namespace {

constexpr int MaxLineLength = 64;
constexpr uint8_t NoLetter = 0xFF;

struct Cell {
    uint8_t letter = NoLetter;  // the number of the tile's letter, or NoLetter if the cell is empty
    bool isBlank = false;
    bool isStart = false;
    uint8_t letterMultiplier = 1;
    uint8_t wordMultiplier = 1;
};

// A cell of the line that is being searched, with what the lines across it allow.
struct Slot {
    Cell cell;
    uint32_t allowedLetters = 0;  // a bit for each letter that may be laid here
    // What the board's tiles in the crossing word are worth. Below 0 if there is no such word, or if it
    // doesn't score.
    int crossScore = -1;
    // An anchor is an empty cell that is a start square or has a tile beside it. Each move covers at least
    // one anchor, and is found at the first of them.
    bool isAnchor = false;
    int nextFree = 0;  // the first place behind this one that has no tile
};

// A position in the word graph, reached letter by letter.
struct Path {
    const Dawg& dawg;
    Dawg::List list = dawg.Root();
    bool isWord = false;  // whether the letters so far are a word

    // Returns false if no word continues with this letter.
    bool Append(int letter) {
        const bool canFollow = list.Has(letter);
        isWord = canFollow && dawg.CompletesWord(list, letter);
        list = canFollow ? dawg.Next(list, letter) : Dawg::List();
        return canFollow;
    }
};

// The beginning of a word, spelled with letters of the rack only.
struct Start {
    Dawg::List list;  // the letters that may follow
    uint32_t availableLetters;  // the letters that may follow and that the rack can provide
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
        const RackLetters& rack, IDawgScannerMoveFilter& filter, ScanOptions options)
        : _dawg(dawg),
          _filter(filter),
          _width(layout.Width),
          _height(layout.Height),
          _isBingoEnabled(layout.IsBingoEnabled()),
          _options(options),
          _cells(size_t(_width + 2) * (_height + 2)) {
        if (std::max(_width, _height) > MaxLineLength) {
            throw InvalidArgument("The board is too large to be searched");
        }
        std::ranges::copy(CharacterMappings::CharacterScoreMap(dawg.Locale()).subspan(1), _values.begin());
        for (int i = 0; i < _width * _height; ++i) {
            _cells[CellIndex(i / _width, i % _width)] = ReadCell(layout, i, tiles[i]);
        }
        for (int letter : rack) {
            const bool isForeign = letter < Dawg::Blank || letter >= dawg.CharsetSize();
            if (isForeign) continue;
            if (letter == Dawg::Blank) {
                if (_blankCount == 0) _distinctLetters.push_back(BlankLetter);
                ++_blankCount;
            } else {
                if (_tileCounts[letter] == 0) _distinctLetters.push_back(letter);
                ReturnTile(letter);
            }
        }
    }

    void Run() {
        for (bool isVertical : {false, true}) {
            _isVertical = isVertical;
            _lineLength = isVertical ? _height : _width;
            const int lineCount = isVertical ? _width : _height;
            for (_lineIndex = 0; _lineIndex < lineCount; ++_lineIndex) {
                PrepareLine();
                for (int place = 0; place < _lineLength; ++place) {
                    if (_slots[place].isAnchor) SearchAnchor(place);
                    if (_filter.HasEnough()) return;
                }
            }
        }
    }

private:
    // ---- The board, with a border of empty cells around it ----

    int CellIndex(int row, int column) const { return (row + 1) * (_width + 2) + column + 1; }
    bool HasTile(int at) const { return _cells[at].letter != NoLetter; }

    static Cell ReadCell(const BoardLayout& layout, int index, uint8_t tile) {
        const Square& square = layout.Squares[index];
        const auto letter = uint8_t((tile - 1) & 31);  // without the bit for blanks
        return {
            .letter = tile ? letter : NoLetter,
            .isBlank = Tile::IsBlankTile(tile),
            .isStart = square.IsStart,
            .letterMultiplier =
                uint8_t(square.TileMultiplier * GetSpecialFeatureTileMultiplier(layout, index)),
            .wordMultiplier = uint8_t(square.WordMultiplier * GetSpecialFeatureWordMultiplier(layout, index)),
        };
    }

    void PrepareLine() {
        const int stepAlong = _isVertical ? _width + 2 : 1;
        const int stepAcross = _isVertical ? 1 : _width + 2;
        int at = _isVertical ? CellIndex(0, _lineIndex) : CellIndex(_lineIndex, 0);
        for (int place = 0; place < _lineLength; ++place, at += stepAlong) {
            Slot& slot = _slots[place];
            slot = {_cells[at]};
            if (HasTile(at)) continue;
            bool hasCrossingWord = HasTile(at - stepAcross) || HasTile(at + stepAcross);
            slot.isAnchor =
                hasCrossingWord || slot.cell.isStart || HasTile(at - stepAlong) || HasTile(at + stepAlong);
            slot.allowedLetters = ~0u;
            if (hasCrossingWord) CheckCrossingWord(slot, at, stepAcross);
        }
        for (int place = _lineLength - 1; place >= 0; --place) {
            bool tileFollows = place + 1 < _lineLength && _slots[place + 1].cell.letter != NoLetter;
            _slots[place].nextFree = tileFollows ? _slots[place + 1].nextFree : place + 1;
            _lineLetters[place] = _slots[place].cell.letter;
        }
    }

    // Finds the letters that form a valid crossing word if they are laid at `at`, and what its other tiles
    // are worth. `step` leads to the next cell of that word.
    void CheckCrossingWord(Slot& slot, int at, int step) {
        auto valueOf = [&](int tile) {
            return _cells[tile].isBlank && !_options.BlankTilesHasScore ? 0 : _values[_cells[tile].letter];
        };
        int first = at;
        while (HasTile(first - step)) first -= step;
        Path beginning{_dawg};
        int otherTilesScore = 0;
        for (int tile = first; tile != at; tile += step) {
            beginning.Append(_cells[tile].letter);
            otherTilesScore += valueOf(tile);
        }
        for (int tile = at + step; HasTile(tile); tile += step) otherTilesScore += valueOf(tile);
        if (otherTilesScore || _options.WordsOfBlanksHaveScore) slot.crossScore = otherTilesScore;

        slot.allowedLetters = 0;
        for (uint32_t rest = beginning.list.letters & AvailableLetters(); rest; rest &= rest - 1) {
            const int letter = std::countr_zero(rest);
            Path word = beginning;
            word.Append(letter);
            for (int tile = at + step; HasTile(tile); tile += step) word.Append(_cells[tile].letter);
            if (!word.isWord) continue;
            if (_options.AvoidsOffensiveCrossings && IsOffensiveCrossing(first, at, step, letter)) continue;
            slot.allowedLetters |= 1u << letter;
        }
    }

    // Whether the crossing word that begins at `first` is offensive if `letter` is laid at `at`.
    bool IsOffensiveCrossing(int first, int at, int step, int letter) const {
        std::vector<uint8_t> word;
        for (int tile = first; tile == at || HasTile(tile); tile += step) {
            word.push_back(tile == at ? uint8_t(letter) : _cells[tile].letter);
        }
        return IsOffensiveWord(_dawg.Locale(), _dawg.ToText(word));
    }

    // ---- The rack ----

    void Take(int letter) {
        --_tileCounts[letter];
        if (_tileCounts[letter] == 0) _lettersLeft &= ~(1u << letter);
    }
    void ReturnTile(int letter) {
        ++_tileCounts[letter];
        _lettersLeft |= 1u << letter;
    }

    // A bit for each letter that the rack can still provide. A blank provides all letters.
    uint32_t AvailableLetters() const { return _blankCount ? ~0u : _lettersLeft; }

    // Calls tryLetter(letter, isBlank) for each of the letters that the rack can provide. The tile is missing
    // from the rack during the call. A blank is never tried as a letter that the rack still has.
    template <class Lay>
    void ForEachLetter(uint32_t letters, const Lay& tryLetter) {
        const uint32_t blankLetters = _blankCount ? letters & ~_lettersLeft : 0;
        const uint32_t fitting = (letters & _lettersLeft) | (blankLetters ? 1u << BlankLetter : 0);
        if (!fitting) return;
        // Bit i is set if _distinctLetters[i] fits. This is faster than a branch for each key.
        uint32_t keys = 0;
        for (size_t i = 0; i < _distinctLetters.size(); ++i) {
            keys |= (fitting >> _distinctLetters[i] & 1) << i;
        }
        for (; keys; keys &= keys - 1) {
            int letter = _distinctLetters[std::countr_zero(keys)];
            if (letter != BlankLetter) {
                Take(letter);
                tryLetter(letter, false);
                ReturnTile(letter);
            } else {
                --_blankCount;
                for (uint32_t rest = blankLetters; rest; rest &= rest - 1) {
                    tryLetter(std::countr_zero(rest), true);
                }
                ++_blankCount;
            }
        }
    }

    // ---- Moves ----

    // Finds the moves that have their first anchor at `anchor`.
    void SearchAnchor(int anchor) {
        _anchor = anchor;
        _wordBegin = anchor;
        while (_wordBegin > 0 && _slots[_wordBegin - 1].cell.letter != NoLetter) --_wordBegin;
        // If there are tiles directly before the anchor, the word begins with them.
        if (_wordBegin < anchor) {
            Path path{_dawg};
            for (int place = _wordBegin; place < anchor; ++place) path.Append(_lineLetters[place]);
            _blankPlaces = 0;
            ExtendWord(path.list, anchor);
            return;
        }
        // Otherwise the word can begin on the free cells between the previous anchor or tile and this anchor.
        auto isFree = [](const Slot& slot) { return slot.cell.letter == NoLetter && !slot.isAnchor; };
        int freeCells = 0;
        while (freeCells < anchor && isFree(_slots[anchor - freeCells - 1])) ++freeCells;
        TryStarts(freeCells);
    }

    // Lists everything that the rack can spell at the beginning of a word. This is the same for all anchors,
    // so it is done only once. Each start is followed by the longer ones that begin with it.
    void ListStarts(const Path& path, int previous, int length, int letter, bool isBlank) {
        const int index = int(_starts.size());
        const Dawg::List list = path.list;
        _starts.push_back({.list = list,
            .availableLetters = list.letters & AvailableLetters(),
            .previous = previous,
            .end = 0,
            .length = uint8_t(length),
            .letter = uint8_t(letter),
            .isBlank = isBlank,
            .isWord = path.isWord});
        ForEachLetter(list.letters, [&](int next, bool blank) {
            Path longer{_dawg, list};
            longer.Append(next);
            ListStarts(longer, index, length + 1, next, blank);
        });
        _starts[index].end = int(_starts.size());
    }

    // Tries all starts that fit into the free cells before the anchor. If a start fills them, the longer ones
    // that begin with it are skipped.
    void TryStarts(int freeCells) {
        if (_starts.empty()) {
            ListStarts({_dawg}, /*previous=*/0, /*length=*/0, /*letter=*/0, /*isBlank=*/false);
        }
        for (int i = 0; i < int(_starts.size()); i = _starts[i].length < freeCells ? i + 1 : _starts[i].end) {
            _wordBegin = _anchor - _starts[i].length;
            GrowStart(i, _anchor);
        }
    }

    // Lays one more letter behind a start, on `place`, and continues until tiles of the board follow.
    void GrowStart(int start, int place) {
        const Slot& slot = _slots[place];
        if (!(_starts[start].availableLetters & slot.allowedLetters)) return;
        for (int i = start + 1; i < _starts[start].end; i = _starts[i].end) {
            const Start& longer = _starts[i];
            if (!(slot.allowedLetters >> longer.letter & 1)) continue;
            if (slot.nextFree > place + 1) {
                GrowPastTiles(longer, place);
                continue;
            }
            if (longer.isWord) {
                WriteStart(longer);
                ReportWord(slot.nextFree);
            }
            if (slot.nextFree < _lineLength) GrowStart(i, slot.nextFree);
        }
    }

    // Continues behind the tiles of the board that follow on `place`, where the last letter of `start` lies.
    void GrowPastTiles(const Start& start, int place) {
        const int next = _slots[place].nextFree;
        Path path{_dawg, start.list};
        for (int tile = place + 1; tile < next; ++tile) {
            if (!path.Append(_lineLetters[tile])) return;
        }
        WriteStart(start);
        if (path.isWord) ReportWord(next);
        if (next == _lineLength || !(path.list.letters & _slots[next].allowedLetters)) return;
        // ExtendWord() may only use the tiles that the start has left on the rack.
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            if (at->isBlank) {
                --_blankCount;
            } else {
                Take(at->letter);
            }
        }
        ExtendWord(path.list, next);
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            if (at->isBlank) {
                ++_blankCount;
            } else {
                ReturnTile(at->letter);
            }
        }
    }

    // Writes the letters of a start to _lineLetters and its blanks to _blankPlaces.
    void WriteStart(const Start& start) {
        _blankPlaces = 0;
        for (const Start* at = &start; at->length; at = &_starts[at->previous]) {
            int place = _wordBegin + at->length - 1;
            _lineLetters[place] = at->letter;
            _blankPlaces |= uint64_t(at->isBlank) << place;
        }
    }

    // Lays each possible letter on the empty cell `place`, and continues behind it.
    void ExtendWord(Dawg::List list, int place) {
        const Slot& slot = _slots[place];
        ForEachLetter(list.letters & slot.allowedLetters, [&](int letter, bool isBlank) {
            Path path{_dawg, list};
            path.Append(letter);
            for (int tile = place + 1; tile < slot.nextFree; ++tile) {
                if (!path.Append(_lineLetters[tile])) return;
            }
            _lineLetters[place] = uint8_t(letter);
            if (isBlank) _blankPlaces |= uint64_t(1) << place;
            if (path.isWord) ReportWord(slot.nextFree);
            if (slot.nextFree < _lineLength &&
                path.list.letters & _slots[slot.nextFree].allowedLetters & AvailableLetters()) {
                ExtendWord(path.list, slot.nextFree);
            }
            if (isBlank) _blankPlaces &= ~(uint64_t(1) << place);
        });
    }

    // ---- Complete words ----

    // Passes the word that begins at _wordBegin and ends before `end` to _filter.
    void ReportWord(int end) {
        int wordScore = 0, crossScore = 0, wordMultiplier = 1, laidCount = 0;
        uint64_t blankBits = 0;  // a bit for each letter of the word
        for (int place = _wordBegin; place < end; ++place) {
            const Slot& slot = _slots[place];
            bool isNew = slot.cell.letter == NoLetter;
            bool isBlank = isNew ? _blankPlaces >> place & 1 : slot.cell.isBlank;
            int value = isBlank ? 0 : _values[_lineLetters[place]];
            if (isNew) {
                ++laidCount;
                value *= slot.cell.letterMultiplier;
                wordMultiplier *= slot.cell.wordMultiplier;
                if (slot.crossScore >= 0) crossScore += slot.cell.wordMultiplier * (slot.crossScore + value);
            }
            wordScore += value;
            blankBits |= uint64_t(isBlank) << (place - _wordBegin);
        }
        const int length = end - _wordBegin;
        const bool isBingo = laidCount == BoardLayout::RACK_TILE_MAX && _isBingoEnabled;
        const int score = crossScore + wordMultiplier * wordScore + (isBingo ? BoardLayout::BINGO_SCORE : 0);
        const int column = _isVertical ? _lineIndex : _wordBegin;
        const int row = _isVertical ? _wordBegin : _lineIndex;
        const WordSquares squares{column, row, length, _isVertical};
        _filter.Add({squares, _dawg, std::span(_lineLetters).subspan(_wordBegin, length), score,
            int(blankBits), laidCount, isBingo});
    }

    const Dawg& _dawg;
    IDawgScannerMoveFilter& _filter;
    const int _width, _height;
    const bool _isBingoEnabled;
    const ScanOptions _options;
    std::vector<Cell> _cells;
    std::array<int, 32> _values{};  // points, by letter number

    static constexpr int BlankLetter = 31;
    // Each letter of the rack once, in the rack's order. BlankLetter stands for the blanks.
    std::vector<int> _distinctLetters;
    std::array<int, 32> _tileCounts{};  // how many tiles of each letter are left on the rack
    uint32_t _lettersLeft = 0;  // a bit for each letter in _tileCounts that is left
    int _blankCount = 0;

    bool _isVertical = false;
    int _lineIndex = 0;
    int _lineLength = 0;
    std::array<Slot, MaxLineLength> _slots;
    int _anchor = 0;
    int _wordBegin = 0;  // where the word begins
    std::array<uint8_t, MaxLineLength> _lineLetters;  // letter numbers, by place in the line
    uint64_t _blankPlaces = 0;  // a bit for each place where a blank is being laid
    std::vector<Start> _starts;
};

}

void GenerateMoves(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles,
    const RackLetters& rack, IDawgScannerMoveFilter& filter, ScanOptions options) {
    Search(dawg, layout, tiles, rack, filter, options).Run();
}

}
