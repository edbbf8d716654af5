#include "match/core/typed_word.h"

#include "base/unicode.h"
#include "rules/board/tile.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

namespace {

// Marks a square where the player has laid a tile by hand instead of typing it.
constexpr uint8_t LaidByHand = 0xFF;
constexpr uint8_t LetterIdBits = 31;  // in the flags of a tile

// A letter that typed characters can stand for. Some letters have two characters, such as the Spanish "ch".
struct LetterOption {
    uint8_t letter;  // its id
    uint8_t length;  // how many of the typed characters it takes
    // The player has typed only the first of its two characters so far.
    bool isHalf = false;
};
// The letters that can begin at one typed character, the longest first.
struct LetterOptions : std::array<LetterOption, 2> {
    size_t count = 0;
    void Add(LetterOption option) {
        (*this)[count] = option;
        ++count;
    }
    const LetterOption* end() const { return data() + count; }
};

// The characters of each letter, by letter id. The second one is 0 if the letter has a single character.
const std::vector<std::pair<char32_t, char32_t>>& AlphabetOf(GameLocale locale) {
    static const auto alphabetsByLocale = [] {
        std::map<GameLocale, std::vector<std::pair<char32_t, char32_t>>> alphabets;
        for (GameLocale one : EnumValues<GameLocale>()) {
            if (one == GameLocale::Unknown) continue;
            for (auto letter : CharacterMappings::CharacterMap(one)) {
                const auto characters = CodePoints(letter);
                alphabets[one].emplace_back(characters[0], characters.size() > 1 ? characters[1] : 0);
            }
        }
        return alphabets;
    }();
    return alphabetsByLocale.at(locale);
}

// A tile laid for a typed letter.
struct TypedTile {
    int square;
    uint8_t letter;
    bool isBlank;
    size_t keyIndex;  // index of its first character in the typed letters
};

// One way in which the typed letters can lie on the board.
struct WordPosition {
    // Where the player's first tile lies. If all letters are on the board already, where these begin.
    int square = -1;
    bool isDown = false;
    std::vector<TypedTile> tiles;
    bool isValid = false;
};

// Which tiles on the board a word without a valid place may touch.
// SIDEWAYS: only tiles beside the word, none in its own line.
enum class Touching { NOTHING, SIDEWAYS, ANYTHING };

// Finds out where the typed letters lie on the board, and which of them are missing.
class TypedWordReader {
public:
    TypedWordReader(const TypedWord& typed, const TypingBoard& board)
        : _typed(typed),
          _board(board),
          _dawg(*board.dictionary.Dawg()),
          _width(board.layout.Width),
          _height(board.layout.Height),
          _alphabet(AlphabetOf(_dawg.Locale())),
          _boardLetters(board.state.FlagsBySquare(board.layout)),
          _isClosed(_boardLetters.size()) {
        for (uint8_t& tile : _boardLetters) tile &= LetterIdBits;
        for (auto& [square, letter] : board.tilesLaidByHand) _boardLetters[size_t(square)] = LaidByHand;
        for (int square : board.closedSquares) _isClosed[size_t(square)] = true;
        for (auto& letter : board.rack) {
            ++_rackCounts[CharacterMappings::LetterId(_dawg.Locale(), letter.View()).value_or(0)];
        }
        for (uint8_t tile : _boardLetters) _lettersOnBoard |= tile == LaidByHand ? 0 : 1u << tile;
    }

    // Reads the typed keys from index `first` on.
    TypedReading Read(size_t first);

private:
    // ---- Words ----

    // In word lists, each letter is a single character.
    std::string ToListSpelling(std::u32string_view letters) const {
        return CharacterMappings::ConvertAllMultiCharacters(_dawg.Locale(), FromCodePoints(letters));
    }
    bool IsWord(std::u32string_view letters) const {
        return letters.size() > 1 && _dawg.HasWord(ToListSpelling(letters));
    }

    // Whether the letters are a word or the beginning of one. The last letter may be half typed.
    bool CanBecomeWord(std::u32string_view letters) const {
        const std::string typed = ToListSpelling(letters);
        if (typed.empty()) return false;
        if (_dawg.HasPrefix(typed)) return true;
        return std::ranges::any_of(CharacterMappings::CharacterConversion(_dawg.Locale()), [&](auto& two) {
            return typed.ends_with(two.letter[0]) &&
                _dawg.HasPrefix(typed.substr(0, typed.size() - 1).append(two.character));
        });
    }

    // ---- The board ----

    // The square that lies `step` squares further across or down; -1 beyond the edge.
    int NextSquare(int square, bool isDown, int step = 1) const {
        const int x = square % _width + (isDown ? 0 : step);
        const int y = square / _width + (isDown ? step : 0);
        const bool isOutside = square < 0 || x < 0 || x >= _width || y < 0 || y >= _height;
        return isOutside ? -1 : y * _width + x;
    }
    bool IsTaken(int square) const { return square >= 0 && _boardLetters[size_t(square)]; }
    bool HasBoardLetter(int square) const {
        return IsTaken(square) && _boardLetters[size_t(square)] != LaidByHand;
    }
    // If letters on the board end right before `square`, where these begin. Otherwise `square` itself.
    int WordStart(int square, bool isDown) const {
        int before = NextSquare(square, isDown, -1);
        while (HasBoardLetter(before)) {
            square = before;
            before = NextSquare(square, isDown, -1);
        }
        return square;
    }
    bool TouchesAnyTile(int square) const {
        return IsTaken(NextSquare(square, false)) || IsTaken(NextSquare(square, false, -1)) ||
            IsTaken(NextSquare(square, true)) || IsTaken(NextSquare(square, true, -1));
    }
    int DistanceToNearSquare(int square) const {
        if (_typed.nearSquare < 0) return 0;
        const int rows = std::abs(square / _width - _typed.nearSquare / _width);
        const int columns = std::abs(square % _width - _typed.nearSquare % _width);
        return rows + columns;
    }

    // ---- Letters on squares ----

    std::vector<LetterOptions> OptionsFor(std::u32string_view letters) const;
    // Whether any letter is neither on the player's rack nor on the board.
    bool LacksAnyLetter(const std::vector<LetterOptions>& options) const;
    bool LayLetters(
        const std::vector<LetterOptions>& options, size_t from, int square, bool isDown, bool isWhole);
    std::optional<WordPosition> TryLayLetters(
        const std::vector<LetterOptions>& options, int square, bool isDown, bool isWhole);
    int StepsToContact(int square, bool isDown);
    bool FormsWord(int square, bool isDown) const;
    bool FormsWords(bool isDown);  // whether all words that the tiles in _typedTiles form are valid
    TilePlacement PlacementOf(const WordPosition& position) const;

    const WordPosition* FindPosition(const std::u32string& letters);
    std::optional<WordPosition> SearchPosition(const std::u32string& letters);
    std::optional<WordPosition> FindBestPosition(const std::vector<LetterOptions>& options, bool isWhole);
    std::optional<WordPosition> FindNearestPosition(
        const std::vector<LetterOptions>& options, Touching allowed);
    std::optional<WordPosition> FindPositionAt(
        const std::vector<LetterOptions>& options, int square, bool isDown);
    // Whether the player has a tile for this key, besides those of the given position.
    bool HasTile(char32_t key, const WordPosition* usedPosition) const;
    void ForgetTypingErrors(TypedReading& reading, std::u32string_view next) const;
    // Needs the letters that have a place, and the indexes of their keys.
    void DescribeWord(TypedReading& reading, size_t first, const std::u32string& placedLetters,
        const std::vector<size_t>& placedKeys);

    const TypedWord& _typed;
    const TypingBoard& _board;
    const Dawg& _dawg;
    const int _width, _height;
    const std::vector<std::pair<char32_t, char32_t>>& _alphabet;
    std::vector<uint8_t> _boardLetters;  // letter ids by square; 0: no tile
    uint32_t _lettersOnBoard = 0;        // a bit for each letter on the board
    std::vector<char> _isClosed;  // by square
    std::array<int, 32> _rackCounts{};  // how many tiles of each letter, by id
    std::vector<TypedTile> _typedTiles;      // the tiles that LayLetters has laid last
    int _squareBehindWord = -1;  // the square behind the letters that LayLetters has laid last
    std::vector<std::vector<int>> _squaresByDistance;  // squares by their distance from _typed.nearSquare
    std::array<std::vector<int>, 2> _stepsToContact;  // by square; across and down
    std::map<std::u32string, std::optional<WordPosition>>
        _positionsByLetters;  // what SearchPosition has found, by letters
};

std::vector<LetterOptions> TypedWordReader::OptionsFor(std::u32string_view letters) const {
    std::vector<LetterOptions> options(letters.size());
    for (size_t key = 0; key < letters.size(); ++key) {
        const char32_t next = key + 1 < letters.size() ? letters[key + 1] : 0;
        std::optional<LetterOption> single, half;
        for (size_t id = 1; id < _alphabet.size(); ++id) {
            const auto& [first, second] = _alphabet[id];
            if (first != letters[key]) continue;
            if (!second) {
                single = {uint8_t(id), 1};
            } else if (second == next) {
                options[key].Add({uint8_t(id), 2});
            } else if (!next) {
                half = {uint8_t(id), 1, true};
            }
        }
        if (single) options[key].Add(*single);
        if (half) options[key].Add(*half);
    }
    return options;
}

bool TypedWordReader::LacksAnyLetter(const std::vector<LetterOptions>& options) const {
    const auto isThere = [this](auto& option) {
        return _rackCounts[option.letter] > 0 || (_rackCounts[0] > 0 && !option.isHalf) ||
            _lettersOnBoard >> option.letter & 1;
    };
    for (size_t key = 0; key < options.size(); ++key) {
        // The key may be the second character of the letter before it.
        const bool mayBeSecond = key > 0 && options[key - 1].count > 0 && options[key - 1][0].length > 1;
        if (!mayBeSecond && std::none_of(options[key].begin(), options[key].end(), isThere)) return true;
    }
    return false;
}

// Lays the letters from index `from` on, beginning at `square`. Returns whether all of them have a
// place. isWhole: the letters include those that lie on the board already. Otherwise, they are only the
// player's own tiles, which continue behind the tiles in their way. Tiles laid by hand are always skipped.
bool TypedWordReader::LayLetters(
    const std::vector<LetterOptions>& options, size_t from, int square, bool isDown, bool isWhole) {
    if (from >= options.size()) {
        _squareBehindWord = square;
        return true;
    }
    if (square < 0 || _isClosed[size_t(square)]) return false;
    const int next = NextSquare(square, isDown);
    if (const uint8_t boardLetter = _boardLetters[size_t(square)]) {
        if (!isWhole || boardLetter == LaidByHand) return LayLetters(options, from, next, isDown, isWhole);
        const auto same = std::find_if(options[from].begin(), options[from].end(),
            [&](auto& option) { return option.letter == boardLetter; });
        return same != options[from].end() && LayLetters(options, from + same->length, next, isDown, isWhole);
    }
    for (auto& [letter, length, isHalf] : options[from]) {
        const bool isBlank = _rackCounts[letter] == 0;
        if (isBlank && (isHalf || _rackCounts[0] == 0)) continue;
        int& left = _rackCounts[isBlank ? 0 : letter];
        --left;
        _typedTiles.push_back({square, letter, isBlank, from});
        const bool isSpelled = LayLetters(options, from + length, next, isDown, isWhole);
        ++left;
        if (isSpelled) return true;
        _typedTiles.pop_back();
    }
    return false;
}

std::optional<WordPosition> TypedWordReader::TryLayLetters(
    const std::vector<LetterOptions>& options, int square, bool isDown, bool isWhole) {
    _typedTiles.clear();
    if (!LayLetters(options, 0, square, isDown, isWhole)) return {};
    return WordPosition{_typedTiles.empty() ? square : _typedTiles[0].square, isDown, _typedTiles};
}

// How many squares after `square` a tile would first be connected: touch another tile or cover a start.
int TypedWordReader::StepsToContact(int square, bool isDown) {
    auto& steps = _stepsToContact[isDown];
    if (steps.empty()) {
        steps.resize(_boardLetters.size());
        for (int from = int(_boardLetters.size()) - 1; from >= 0; --from) {
            const int next = NextSquare(from, isDown);
            const bool isConnected =
                IsTaken(from) || TouchesAnyTile(from) || _board.layout.Squares[size_t(from)].IsStart;
            if (isConnected) {
                steps[size_t(from)] = 0;
            } else if (next < 0) {
                steps[size_t(from)] = int(_boardLetters.size());  // longer than any word
            } else {
                steps[size_t(from)] = steps[size_t(next)] + 1;
            }
        }
    }
    return steps[size_t(square)];
}

// Whether the tiles in line with `square` form a valid word. True for a single tile, which forms none.
bool TypedWordReader::FormsWord(int square, bool isDown) const {
    while (IsTaken(NextSquare(square, isDown, -1))) square = NextSquare(square, isDown, -1);
    if (!IsTaken(NextSquare(square, isDown))) return true;
    auto list = _dawg.Root();
    bool isWord = false;
    for (; IsTaken(square); square = NextSquare(square, isDown)) {
        const int letter = _boardLetters[size_t(square)] - 1;
        if (!(list.letters >> letter & 1)) return false;
        isWord = _dawg.WordEnds(list) >> letter & 1;
        list = _dawg.Next(list, letter);
    }
    return isWord;
}

bool TypedWordReader::FormsWords(bool isDown) {
    for (auto& tile : _typedTiles) _boardLetters[size_t(tile.square)] = tile.letter;
    const bool areWords = FormsWord(_typedTiles[0].square, isDown) &&
        std::ranges::all_of(_typedTiles, [&](auto& tile) { return FormsWord(tile.square, !isDown); });
    for (auto& tile : _typedTiles) _boardLetters[size_t(tile.square)] = 0;
    return areWords;
}

TilePlacement TypedWordReader::PlacementOf(const WordPosition& position) const {
    std::vector<Ref<Tile>> tiles;
    for (auto& tile : position.tiles) {
        const int blankFlag = tile.isBlank ? Tile::BLANK_TILE_FLAG : 0;
        tiles.push_back(Make<Tile>(uint8_t(tile.letter | blankFlag), tile.square));
    }
    for (auto& [square, letter] : _board.tilesLaidByHand) {
        tiles.push_back(
            Make<Tile>(CharacterMappings::LetterId(_dawg.Locale(), letter.View()).value_or(0), square));
    }
    _board.dictionary.SetupTiles(tiles);
    return PlaceTiles(_board.layout, _board.state, tiles, &_board.dictionary, /*commit=*/false);
}

// ---- Where the letters lie ----

const WordPosition* TypedWordReader::FindPosition(const std::u32string& letters) {
    const auto [entry, isNew] = _positionsByLetters.try_emplace(letters);
    if (isNew) entry->second = SearchPosition(letters);
    return entry->second ? &*entry->second : nullptr;
}

std::optional<WordPosition> TypedWordReader::SearchPosition(const std::u32string& letters) {
    const auto options = OptionsFor(letters);
    if (LacksAnyLetter(options)) return {};
    if (_typed.startSquare != -1) return FindPositionAt(options, _typed.startSquare, _typed.isDown);
    const bool isWord = IsWord(letters);
    const bool canBecome = CanBecomeWord(letters);
    if (isWord || !canBecome) {
        if (auto best = FindBestPosition(options, isWord)) return best;
    }
    if (!canBecome) {
        // The letters form no word, so the player goes on from where they have begun.
        const auto* shorterPosition =
            letters.size() > 1 ? FindPosition(letters.substr(0, letters.size() - 1)) : nullptr;
        return shorterPosition ? FindPositionAt(options, shorterPosition->square, shorterPosition->isDown)
                               : std::nullopt;
    }
    // The letters aren't a word yet, or the word has no valid place. A whole word then lies
    // apart from other tiles if possible, so that the player can read it and it forms no
    // wrong words with its neighbours.
    if (isWord) {
        for (auto allowed : {Touching::NOTHING, Touching::SIDEWAYS}) {
            if (auto position = FindNearestPosition(options, allowed)) return position;
        }
    }
    return FindNearestPosition(options, Touching::ANYTHING);
}

// The best valid way: with the fewest blanks, then with the highest score, then the nearest to
// _typed.nearSquare.
std::optional<WordPosition> TypedWordReader::FindBestPosition(
    const std::vector<LetterOptions>& options, bool isWhole) {
    std::optional<WordPosition> best;
    std::tuple<int64_t, int, int> leastCost;
    for (int square = 0; square < std::ssize(_boardLetters); ++square) {
        for (bool isDown : {false, true}) {
            if (StepsToContact(square, isDown) >= std::ssize(options)) continue;
            const bool isBlocked = isWhole ? IsTaken(NextSquare(square, isDown, -1)) : IsTaken(square);
            if (isBlocked) continue;
            _typedTiles.clear();
            if (!LayLetters(options, 0, square, isDown, isWhole) || _typedTiles.empty()) continue;
            if (isWhole && IsTaken(_squareBehindWord)) continue;
            if (!FormsWords(isDown)) continue;
            WordPosition position{
                .square = _typedTiles[0].square, .isDown = isDown, .tiles = _typedTiles, .isValid = true};
            const auto placed = PlacementOf(position);
            if (placed.State != BoardSubmitState::OK) continue;
            int score = 0;
            for (auto& word : placed.ValidWords) score += word.WordScore;
            const std::tuple cost(std::ranges::count(position.tiles, true, &TypedTile::isBlank), -score,
                DistanceToNearSquare(position.square));
            if (best && cost >= leastCost) continue;
            leastCost = cost;
            best = std::move(position);
        }
    }
    return best;
}

// The way that lies nearest to _typed.nearSquare, valid or not.
std::optional<WordPosition> TypedWordReader::FindNearestPosition(
    const std::vector<LetterOptions>& options, Touching allowed) {
    if (_squaresByDistance.empty()) {
        _squaresByDistance.resize(size_t(_width + _height));
        for (int square = 0; square < std::ssize(_boardLetters); ++square) {
            _squaresByDistance[size_t(DistanceToNearSquare(square))].push_back(square);
        }
    }
    for (int square : _squaresByDistance | std::views::join) {
        for (bool isDown : {_typed.isDown, !_typed.isDown}) {
            const int start = WordStart(square, isDown);
            const bool mayBeginHere = allowed == Touching::ANYTHING || start == square;
            auto position = mayBeginHere ? TryLayLetters(options, square, isDown, true) : std::nullopt;
            if (!position && start != square) position = TryLayLetters(options, start, isDown, true);
            if (!position) continue;
            if (allowed != Touching::ANYTHING && (position->tiles.empty() || IsTaken(_squareBehindWord))) {
                continue;
            }
            const auto touchesAny = [this](auto& tile) { return TouchesAnyTile(tile.square); };
            if (allowed == Touching::NOTHING && std::ranges::any_of(position->tiles, touchesAny)) continue;
            return position;
        }
    }
    return {};
}

// The player may have typed the whole word, or only the tiles to be laid. If just one of these readings
// forms valid words, it is the one that the player means. Otherwise, the whole word is.
std::optional<WordPosition> TypedWordReader::FindPositionAt(
    const std::vector<LetterOptions>& options, int square, bool isDown) {
    if (square < 0) return {};
    const int start = WordStart(square, isDown);
    auto wholeWord = TryLayLetters(options, start, isDown, true);
    if (!wholeWord && start != square) wholeWord = TryLayLetters(options, square, isDown, true);
    auto ownTilesOnly = TryLayLetters(options, square, isDown, false);
    for (auto* position : {&wholeWord, &ownTilesOnly}) {
        if (*position) (*position)->isValid = PlacementOf(**position).State == BoardSubmitState::OK;
    }
    const bool isOnlyOwnTiles = !wholeWord || (ownTilesOnly && ownTilesOnly->isValid && !wholeWord->isValid);
    return isOnlyOwnTiles ? ownTilesOnly : wholeWord;
}

bool TypedWordReader::HasTile(char32_t key, const WordPosition* usedPosition) const {
    const auto letter = std::ranges::find(_alphabet, std::pair(key, char32_t()));
    if (letter == _alphabet.end()) return false;
    auto tilesLeft = _rackCounts;
    if (usedPosition) {
        for (auto& tile : usedPosition->tiles) --tilesLeft[tile.isBlank ? 0 : tile.letter];
    }
    return tilesLeft[0] > 0 || tilesLeft[size_t(letter - _alphabet.begin())] > 0;
}

// ---- What the keys mean ----

TypedReading TypedWordReader::Read(size_t first) {
    TypedReading reading;
    const std::u32string& keys = _typed.keys;
    std::u32string placedLetters;  // the letters that have a place
    std::vector<size_t> placedKeys;  // the indexes of their keys
    auto& missingLetters = reading.missingLetters;
    bool wasMissing = false;  // the previous key
    for (size_t key = first; key < keys.size(); ++key) {
        const std::u32string letter(1, keys[key]);
        // The player holds the key of a missing letter down, or has pressed it again.
        if (wasMissing && keys[key] == keys[key - 1] && !missingLetters.back().lacksRoom) {
            reading.forgottenKeys.push_back(key);
            continue;
        }
        const auto* position = FindPosition(placedLetters + letter);
        const bool isOfBoard =
            !position && !placedLetters.empty() && FindPosition(placedLetters)->tiles.empty();
        if (isOfBoard) position = FindPosition(letter);
        if (isOfBoard && position) {
            // The keys before matched letters on the board, but the word begins here.
            const bool areMissing = CanBecomeWord(placedLetters + letter);
            for (size_t other : placedKeys) {
                if (areMissing) {
                    missingLetters.push_back({.keyIndex = other, .lacksRoom = false});
                } else {
                    reading.forgottenKeys.push_back(other);
                }
            }
            placedLetters.clear();
            placedKeys.clear();
        }
        wasMissing = !position;
        if (!position) {
            const WordPosition* others = placedLetters.empty() ? nullptr : FindPosition(placedLetters);
            missingLetters.push_back({.keyIndex = key, .lacksRoom = HasTile(keys[key], others)});
            continue;
        }
        if (placedLetters.empty()) ForgetTypingErrors(reading, letter);
        placedLetters += letter;
        placedKeys.push_back(key);
    }

    DescribeWord(reading, first, placedLetters, placedKeys);
    return reading;
}

void TypedWordReader::DescribeWord(TypedReading& reading, size_t first, const std::u32string& placedLetters,
    const std::vector<size_t>& placedKeys) {
    const auto* position = placedLetters.empty() ? nullptr : FindPosition(placedLetters);
    if (position) {
        reading.isDown = position->isDown;
        for (auto& tile : position->tiles) {
            reading.tiles.push_back({
                .square = tile.square,
                .letter = CharacterMappings::CharacterMap(_dawg.Locale())[tile.letter],
                .isBlank = tile.isBlank,
                .keyIndex = placedKeys[tile.keyIndex],
            });
        }
    }
    std::u32string word;
    for (size_t key = first; key < _typed.keys.size(); ++key) {
        const bool lacksRoom = std::ranges::any_of(
            reading.missingLetters, [&](auto& letter) { return letter.keyIndex == key && letter.lacksRoom; });
        if (lacksRoom || std::ranges::count(placedKeys, key)) word += _typed.keys[key];
    }
    reading.word = FromCodePoints(word);
    reading.isWord = IsWord(word);
    reading.canBecomeWord = CanBecomeWord(word);
    reading.hasValidPlace = position && position->isValid && word == placedLetters;
}

// Called when the first letter of a word has found its place: `next`. The missing letters before it count
// only as long as a word can begin with them and `next`. The others were slips, and are forgotten from the
// first one on. Behind other tiles, the typed letters needn't begin a word, so nothing is forgotten there.
void TypedWordReader::ForgetTypingErrors(TypedReading& reading, std::u32string_view next) const {
    auto& missingLetters = reading.missingLetters;
    if (_typed.startSquare != -1 && IsTaken(NextSquare(_typed.startSquare, _typed.isDown, -1))) return;
    const auto begins = [&] {
        std::u32string word;
        for (auto& letter : missingLetters) word += _typed.keys[letter.keyIndex];
        return CanBecomeWord(word.append(next));
    };
    while (!missingLetters.empty() && !begins()) {
        reading.forgottenKeys.push_back(missingLetters.front().keyIndex);
        missingLetters.erase(missingLetters.begin());
    }
}

}

// After a refused word, the player may go on with it or begin another one. The reading that lacks fewer
// letters wins, then the one that can become a word, then the one with the longer word.
TypedReading ReadTypedWord(const TypedWord& typed, const TypingBoard& board) {
    TypedWordReader reader(typed, board);
    auto wholeReading = reader.Read(0);
    if (typed.refusedKeyCount == 0 || typed.refusedKeyCount >= typed.keys.size()) return wholeReading;
    auto restReading = reader.Read(typed.refusedKeyCount);
    const auto rank = [](const TypedReading& reading) {
        return std::tuple(
            -std::ssize(reading.missingLetters), reading.canBecomeWord, reading.word.View().size());
    };
    const bool hasPlacedAny = restReading.missingLetters.size() + restReading.forgottenKeys.size() <
        typed.keys.size() - typed.refusedKeyCount;
    if (!hasPlacedAny || rank(wholeReading) >= rank(restReading)) return wholeReading;
    for (size_t key = 0; key < typed.refusedKeyCount; ++key) restReading.forgottenKeys.push_back(key);
    return restReading;
}

bool IsLastKeyMissing(const TypedWord& typed, const TypedReading& reading) {
    return !reading.missingLetters.empty() && reading.missingLetters.back().keyIndex + 1 == typed.keys.size();
}

// Reads the keys until none of them is forgotten. Without the forgotten keys, the others may lie elsewhere.
TypedReading RereadTypedWord(TypedWord& typed, const TypingBoard& board) {
    while (true) {
        auto reading = ReadTypedWord(typed, board);
        if (reading.forgottenKeys.empty()) return reading;
        std::ranges::sort(reading.forgottenKeys, std::greater());
        for (size_t key : reading.forgottenKeys) {
            typed.keys.erase(key, 1);
            if (key < typed.refusedKeyCount) --typed.refusedKeyCount;
        }
    }
}

TypedReading TypeLetter(TypedWord& typed, char32_t letter, const TypingBoard& board) {
    if (std::exchange(typed.isMissingLetterNamed, false)) {
        // Enter has named the missing letter. As the player types on, that letter is dropped.
        const auto missingLetters = ReadTypedWord(typed, board).missingLetters;
        if (!missingLetters.empty()) typed.keys.erase(missingLetters.back().keyIndex, 1);
        typed.refusedKeyCount = typed.keys.size();
    }
    typed.keys += letter;
    return RereadTypedWord(typed, board);
}

TypedReading RemoveLastLetter(TypedWord& typed, const TypingBoard& board) {
    const auto reading = ReadTypedWord(typed, board);
    const bool wasNamed = std::exchange(typed.isMissingLetterNamed, false);
    if (IsLastKeyMissing(typed, reading) || (wasNamed && !reading.missingLetters.empty())) {
        typed.keys.erase(reading.missingLetters.back().keyIndex, 1);
    } else {
        typed.keys.resize(reading.tiles.empty() ? 0 : reading.tiles.back().keyIndex);
    }
    typed.refusedKeyCount = 0;
    auto remainingReading = RereadTypedWord(typed, board);
    // The player has no typed tile left on the board. The next letters may go on with the typed
    // letters of the board, or begin another word.
    if (remainingReading.tiles.empty()) typed.refusedKeyCount = typed.keys.size();
    return remainingReading;
}

void RefuseWord(TypedWord& typed, const TypedReading& reading) {
    typed.refusedKeyCount = typed.keys.size();
    typed.isMissingLetterNamed = !reading.missingLetters.empty();
}

}
