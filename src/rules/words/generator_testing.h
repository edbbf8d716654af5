// A simple search for moves, which is too slow for the game. It works letter by letter on a board of
// characters, and checks and scores each word from the beginning. Tests and benchmarks compare the fast
// search (move_generator.h) with it: both must find the same moves in the same order.
#pragma once
#include "base/unicode.h"
#include "rules/board/board_extra_features.h"
#include "rules/words/move_generator.h"

namespace Lexaro {

class PlainGenerator {
public:
    PlainGenerator(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles,
        const RackLetters& rack, ScanOptions options = {})
        : _dawg(dawg),
          _layout(layout),
          _rows(layout.Height, std::u32string(layout.Width, U'_')),
          _rowsWithBlanks(_rows),
          _options(options) {
        for (int letter : rack) ++_rack[letter];
        _fullRack = _rack;
        for (size_t i = 0; i < tiles.size(); ++i) {
            if (!tiles[i]) continue;
            char32_t letter = Character((tiles[i] & 0x7F) - 1);
            _rows[i / layout.Width][i % layout.Width] = letter;
            _rowsWithBlanks[i / layout.Width][i % layout.Width] = tiles[i] & 0x80 ? ToUpper(letter) : letter;
        }
    }

    std::vector<Move> Run() {
        SearchLines(false);
        _rows = Transposed(_rows);
        _rowsWithBlanks = Transposed(_rowsWithBlanks);
        SearchLines(true);
        return std::move(_moves);
    }

private:
    using Rows = std::vector<std::u32string>;

    char32_t Character(int letter) const {
        return CharacterMappings::CharacterMapChar(_dawg.Locale())[letter + 1];
    }
    int Number(char32_t character) const {
        return Dawg::LetterToIndex(FromCodePoints({&character, 1}), _dawg.Locale());
    }
    int Value(char32_t character) const {
        return CharacterMappings::CharacterScoreMap(_dawg.Locale())[Number(character) + 1];
    }

    static Rows Transposed(const Rows& rows) {
        Rows columns(rows[0].size(), std::u32string(rows.size(), U'_'));
        for (size_t x = 0; x < rows.size(); ++x) {
            for (size_t y = 0; y < rows[x].size(); ++y) columns[y][x] = rows[x][y];
        }
        return columns;
    }

    // The search runs along lines: first the rows, then the columns. x is the line, y the place on it.
    bool HasTile(int x, int y) const {
        return x >= 0 && y >= 0 && x < int(_rows.size()) && y < int(_rows[0].size()) && _rows[x][y] != U'_';
    }
    const Square& SquareAt(int x, int y) const {
        return _layout.Squares[_transposed ? y * _layout.Width + x : x * _layout.Width + y];
    }

    void SearchLines(bool transposed) {
        _transposed = transposed;
        _allowed.assign(_rows.size(), std::vector<uint32_t>(_rows[0].size()));
        std::set<std::pair<int, int>> anchors;
        for (int x = 0; x < int(_rows.size()); ++x) {
            for (int y = 0; y < int(_rows[0].size()); ++y) {
                if (HasTile(x, y)) continue;
                _allowed[x][y] = AllowedLetters(x, y);
                const bool isAnchor = SquareAt(x, y).IsStart || HasTile(x + 1, y) || HasTile(x - 1, y) ||
                    HasTile(x, y + 1) || HasTile(x, y - 1);
                if (isAnchor) anchors.emplace(x, y);
            }
        }
        for (auto [x, y] : anchors) {
            std::u32string prefix;
            for (int before = y - 1; HasTile(x, before); --before) {
                prefix.insert(prefix.begin(), _rows[x][before]);
            }
            if (!prefix.empty()) {
                ExtendRight(prefix, x, y, false);
                continue;
            }
            // The word can begin on the free squares before the anchor.
            auto isFree = [&](int place) {
                return place >= 0 && !HasTile(x, place) && _allowed[x][place] &&
                    !anchors.contains({x, place});
            };
            int limit = 0;
            while (isFree(y - limit - 1)) ++limit;
            LeftParts(prefix, x, y, limit);
        }
    }

    // A bit for each letter that may be laid here. Together with the tiles across the line, it must form a
    // word.
    uint32_t AllowedLetters(int x, int y) const {
        std::u32string above, below;
        for (int i = x - 1; HasTile(i, y); --i) above.insert(above.begin(), _rows[i][y]);
        for (int i = x + 1; HasTile(i, y); ++i) below += _rows[i][y];
        uint32_t allowed = 0;
        for (int letter = 0; letter < _dawg.CharsetSize(); ++letter) {
            if (above.empty() && below.empty()) {
                allowed |= 1u << letter;
            } else if (_dawg.HasWord(FromCodePoints(above + Character(letter) + below))) {
                allowed |= 1u << letter;
            }
        }
        return allowed;
    }

    // Whether there is a word that begins with these letters.
    bool CanContinue(const std::u32string& word, int letter) const {
        return _dawg.HasPrefix(FromCodePoints(word + Character(letter)));
    }

    // Calls `then` for each letter that the rack can add. The tile is missing from _rack during the call. A
    // blank is tried as each letter that isn't on the rack.
    template <class Then>
    void ForEachLetter(const Then& then) {
        for (size_t i = 0; i < _rack.Count(); ++i) {
            auto& [key, count] = _rack.EntryAt(i);
            if (count == 0) continue;
            const bool isBlank = key == Dawg::Blank;
            const int first = isBlank ? 0 : key;
            const int end = isBlank ? _dawg.CharsetSize() : key + 1;
            for (int letter = first; letter < end; ++letter) {
                if (isBlank && _rack.Get(letter) > 0) continue;
                --count;
                then(letter);
                ++count;
            }
        }
    }

    // Begins the word with up to `limit` letters before the anchor (x, y).
    void LeftParts(std::u32string& word, int x, int y, int limit) {
        ExtendRight(word, x, y, false);
        if (limit < 1) return;
        ForEachLetter([&](int letter) {
            if (!CanContinue(word, letter)) return;
            word += Character(letter);
            LeftParts(word, x, y, limit - 1);
            word.pop_back();
        });
    }

    // Continues the word on the square (x, y).
    void ExtendRight(std::u32string& word, int x, int y, bool anchorUsed) {
        if (HasTile(x, y)) {
            if (!CanContinue(word, Number(_rows[x][y]))) return;
            word += _rows[x][y];
            ExtendRight(word, x, y + 1, anchorUsed);
            word.pop_back();
            return;
        }
        if (anchorUsed && _dawg.HasWord(FromCodePoints(word))) AddMove(word, x, y - int(word.size()));
        if (y == int(_rows[0].size())) return;
        ForEachLetter([&](int letter) {
            if (!(_allowed[x][y] >> letter & 1) || !CanContinue(word, letter)) return;
            word += Character(letter);
            ExtendRight(word, x, y + 1, true);
            word.pop_back();
        });
    }

    // The points of the tiles in the word that a new tile on this square forms across the line.
    int PointsAcross(int x, int y) const {
        int points = 0;
        for (int step : {-1, 1}) {
            for (int line = x + step; HasTile(line, y); line += step) {
                const bool isBlank = _rowsWithBlanks[line][y] != _rows[line][y];
                if (!isBlank || _options.BlankTilesHasScore) points += Value(_rows[line][y]);
            }
        }
        return points;
    }

    // Scores a word that begins at (x, y), and adds it to _moves.
    void AddMove(const std::u32string& word, int x, int y) {
        auto rack = _fullRack;
        Move move{
            .word = FromCodePoints(word),
            .x = _transposed ? x : y,
            .y = _transposed ? y : x,
            .isVertical = _transposed,
        };
        int wordPoints = 0;  // the points of the word itself
        int crossingPoints = 0;  // the points of the crossing words
        int wordFactor = 1;
        for (int i = 0; i < int(word.size()); ++i) {
            if (HasTile(x, y + i)) {
                if (_rowsWithBlanks[x][y + i] != _rows[x][y + i]) {
                    move.blankBitMap |= 1 << i;
                } else {
                    wordPoints += Value(word[i]);
                }
                continue;
            }
            const Square& square = SquareAt(x, y + i);
            const int wordMultiplier =
                square.WordMultiplier * GetSpecialFeatureWordMultiplier(_layout, square.Index);
            const int tileMultiplier =
                square.TileMultiplier * GetSpecialFeatureTileMultiplier(_layout, square.Index);
            int value = tileMultiplier * Value(word[i]);
            const int lettersLeft = --rack[Number(word[i])];
            if (lettersLeft < 0) {
                const int blanksLeft = --rack[Dawg::Blank];
                if (blanksLeft < 0) throw InvalidOperation("The rack cannot supply this word");
                move.blankBitMap |= 1 << i;
                value = 0;
            }
            ++move.rackLettersUsed;
            wordFactor *= wordMultiplier;
            wordPoints += value;
            const int pointsAcross = PointsAcross(x, y + i);
            if (pointsAcross) crossingPoints += wordMultiplier * (pointsAcross + value);
        }
        move.isBingo = move.rackLettersUsed == BoardLayout::RACK_TILE_MAX && _layout.IsBingoEnabled();
        const int bonus = move.isBingo ? BoardLayout::BINGO_SCORE : 0;
        move.score = float(crossingPoints + wordFactor * wordPoints + bonus);
        if (!CrossesDisabledConnection(_layout, move.x, move.y, int(word.size()), move.isVertical)) {
            _moves.push_back(move);
        }
    }

    const Dawg& _dawg;
    const BoardLayout& _layout;
    // A character for each square, "_" for an empty one. In _rowsWithBlanks, blanks are in upper case.
    Rows _rows, _rowsWithBlanks;
    ScanOptions _options;
    bool _transposed = false;
    std::vector<std::vector<uint32_t>> _allowed;  // the results of AllowedLetters() for all squares
    // How many tiles of each letter the rack has. In _rack, the letters of the current word are missing.
    OrderedMap<int, int> _rack, _fullRack;
    std::vector<Move> _moves;
};

}
