#include "match/core/typed_word.h"

#include "base/unicode.h"
#include "rules/board/tile.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

namespace {

// Marks a square where the player has laid a tile by hand instead of typing it.
constexpr uint8_t ByHand = 0xFF;
constexpr uint8_t LetterIdBits = 31;  // in the flags of a tile

// A letter that typed characters can stand for. Some letters have two characters, such as the Spanish "ch".
struct Option {
    uint8_t letter;  // its id
    uint8_t length;  // how many of the typed characters it takes
    // The player has typed only the first of its two characters so far.
    bool isHalf = false;
};
// The letters that can begin at one typed character, the longest first.
struct Options : std::array<Option, 2> {
    size_t count = 0;
    void Add(Option option) {
        (*this)[count] = option;
        ++count;
    }
    const Option* end() const { return data() + count; }
};

// The characters of each letter, by letter id. The second one is 0 if the letter has a single character.
const std::vector<std::pair<char32_t, char32_t>>& AlphabetOf(GameLocale locale) {
    static const auto all = [] {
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
    return all.at(locale);
}

// A tile laid for a typed letter.
struct Laid {
    int square;
    uint8_t letter;
    bool isBlank;
    size_t from;  // index of its first character in the typed letters
};

// One way in which the typed letters can lie on the board.
struct Way {
    // Where the player's first tile lies. If all letters are on the board already, where these begin.
    int square = -1;
    bool isDown = false;
    std::vector<Laid> tiles;
    bool isValid = false;
};

// Which tiles on the board a word without a valid place may touch.
// SIDEWAYS: only tiles beside the word, none in its own line.
enum class Touching { NOTHING, SIDEWAYS, ANYTHING };

// Finds out where the typed letters lie on the board, and which of them are missing.
class Reader {
public:
    Reader(const TypedWord& typed, const TypingBoard& board)
        : _typed(typed),
          _board(board),
          _dawg(*board.words.Dawg()),
          _width(board.layout.Width),
          _height(board.layout.Height),
          _alphabet(AlphabetOf(_dawg.Locale())),
          _lying(board.state.FlagsBySquare(board.layout)),
          _isClosed(_lying.size()) {
        for (uint8_t& tile : _lying) tile &= LetterIdBits;
        for (auto& [square, letter] : board.byHand) _lying[size_t(square)] = ByHand;
        for (int square : board.closed) _isClosed[size_t(square)] = true;
        for (auto& letter : board.rack) {
            ++_rack[CharacterMappings::LetterId(_dawg.Locale(), letter.View()).value_or(0)];
        }
        for (uint8_t tile : _lying) _onBoard |= tile == ByHand ? 0 : 1u << tile;
    }

    // Reads the typed keys from index `first` on.
    TypedReading Read(size_t first);

private:
    // ---- Words ----

    // In word lists, each letter is a single character.
    std::string AsInLists(std::u32string_view letters) const {
        return CharacterMappings::ConvertAllMultiCharacters(_dawg.Locale(), FromCodePoints(letters));
    }
    bool IsWord(std::u32string_view letters) const {
        return letters.size() > 1 && _dawg.HasWord(AsInLists(letters));
    }

    // Whether the letters are a word or the beginning of one. The last letter may be half typed.
    bool CanBecomeWord(std::u32string_view letters) const {
        const std::string typed = AsInLists(letters);
        if (typed.empty()) return false;
        if (_dawg.HasPrefix(typed)) return true;
        return std::ranges::any_of(CharacterMappings::CharacterConversion(_dawg.Locale()), [&](auto& two) {
            return typed.ends_with(two.letter[0]) &&
                _dawg.HasPrefix(typed.substr(0, typed.size() - 1).append(two.character));
        });
    }

    // ---- The board ----

    // The square that lies `step` squares further across or down; -1 beyond the edge.
    int Next(int square, bool isDown, int step = 1) const {
        const int x = square % _width + (isDown ? 0 : step);
        const int y = square / _width + (isDown ? step : 0);
        const bool isOutside = square < 0 || x < 0 || x >= _width || y < 0 || y >= _height;
        return isOutside ? -1 : y * _width + x;
    }
    bool IsTaken(int square) const { return square >= 0 && _lying[size_t(square)]; }
    bool IsOfBoard(int square) const { return IsTaken(square) && _lying[size_t(square)] != ByHand; }
    // If letters on the board end right before `square`, where these begin. Otherwise `square` itself.
    int WordStart(int square, bool isDown) const {
        int before = Next(square, isDown, -1);
        while (IsOfBoard(before)) {
            square = before;
            before = Next(square, isDown, -1);
        }
        return square;
    }
    bool TouchesAny(int square) const {
        return IsTaken(Next(square, false)) || IsTaken(Next(square, false, -1)) ||
            IsTaken(Next(square, true)) || IsTaken(Next(square, true, -1));
    }
    int Distance(int square) const {
        if (_typed.near < 0) return 0;
        const int rows = std::abs(square / _width - _typed.near / _width);
        const int columns = std::abs(square % _width - _typed.near % _width);
        return rows + columns;
    }

    // ---- Letters on squares ----

    std::vector<Options> OptionsFor(std::u32string_view letters) const;
    // Whether any letter is neither on the player's rack nor on the board.
    bool LacksAny(const std::vector<Options>& options) const;
    bool Spell(const std::vector<Options>& options, size_t from, int square, bool isDown, bool isWhole);
    std::optional<Way> Spelled(const std::vector<Options>& options, int square, bool isDown, bool isWhole);
    int StepsToContact(int square, bool isDown);
    bool FormsWord(int square, bool isDown) const;
    bool FormsWords(bool isDown);  // whether all words that the tiles in _laid form are valid
    TilePlacement Place(const Way& way) const;

    const Way* Find(const std::u32string& letters);
    std::optional<Way> Search(const std::u32string& letters);
    std::optional<Way> Best(const std::vector<Options>& options, bool isWhole);
    std::optional<Way> Nearest(const std::vector<Options>& options, Touching allowed);
    std::optional<Way> At(const std::vector<Options>& options, int square, bool isDown);
    // Whether the player has a tile for this key, besides those of the given position.
    bool HasTile(char32_t key, const Way* besides) const;
    void ForgetSlips(TypedReading& reading, std::u32string_view next) const;
    // Needs the letters that have a place, and the indexes of their keys.
    void TellWord(
        TypedReading& reading, size_t first, const std::u32string& lying, const std::vector<size_t>& from);

    const TypedWord& _typed;
    const TypingBoard& _board;
    const Dawg& _dawg;
    const int _width, _height;
    const std::vector<std::pair<char32_t, char32_t>>& _alphabet;
    std::vector<uint8_t> _lying;  // letter ids by square; 0: no tile
    uint32_t _onBoard = 0;        // a bit for each letter on the board
    std::vector<char> _isClosed;  // by square
    std::array<int, 32> _rack{};  // how many tiles of each letter, by id
    std::vector<Laid> _laid;      // the tiles that Spell has laid last
    int _end = -1;                // the square behind the letters that Spell has laid last
    std::vector<std::vector<int>> _atDistance;        // squares by their distance from _typed.near
    std::array<std::vector<int>, 2> _stepsToContact;  // by square; across and down
    std::map<std::u32string, std::optional<Way>> _found;  // what Search has found, by letters
};

std::vector<Options> Reader::OptionsFor(std::u32string_view letters) const {
    std::vector<Options> options(letters.size());
    for (size_t key = 0; key < letters.size(); ++key) {
        const char32_t next = key + 1 < letters.size() ? letters[key + 1] : 0;
        std::optional<Option> single, half;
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

bool Reader::LacksAny(const std::vector<Options>& options) const {
    const auto isThere = [this](auto& option) {
        return _rack[option.letter] > 0 || (_rack[0] > 0 && !option.isHalf) || _onBoard >> option.letter & 1;
    };
    for (size_t key = 0; key < options.size(); ++key) {
        // The key may be the second character of the letter before it.
        const bool mayBeSecond = key > 0 && options[key - 1].count > 0 && options[key - 1][0].length > 1;
        if (!mayBeSecond && std::none_of(options[key].begin(), options[key].end(), isThere)) return true;
    }
    return false;
}

// Lays the letters from index `from` on, beginning at `square`. Returns whether all of them have a place.
// isWhole: the letters include those that lie on the board already. Otherwise, they are only the player's
// own tiles, which continue behind the tiles in their way. Tiles laid by hand are always skipped.
bool Reader::Spell(const std::vector<Options>& options, size_t from, int square, bool isDown, bool isWhole) {
    if (from >= options.size()) {
        _end = square;
        return true;
    }
    if (square < 0 || _isClosed[size_t(square)]) return false;
    const int next = Next(square, isDown);
    if (const uint8_t lying = _lying[size_t(square)]) {
        if (!isWhole || lying == ByHand) return Spell(options, from, next, isDown, isWhole);
        const auto same = std::find_if(
            options[from].begin(), options[from].end(), [&](auto& option) { return option.letter == lying; });
        return same != options[from].end() && Spell(options, from + same->length, next, isDown, isWhole);
    }
    for (auto& [letter, length, isHalf] : options[from]) {
        const bool isBlank = _rack[letter] == 0;
        if (isBlank && (isHalf || _rack[0] == 0)) continue;
        int& left = _rack[isBlank ? 0 : letter];
        --left;
        _laid.push_back({square, letter, isBlank, from});
        const bool isSpelled = Spell(options, from + length, next, isDown, isWhole);
        ++left;
        if (isSpelled) return true;
        _laid.pop_back();
    }
    return false;
}

std::optional<Way> Reader::Spelled(
    const std::vector<Options>& options, int square, bool isDown, bool isWhole) {
    _laid.clear();
    if (!Spell(options, 0, square, isDown, isWhole)) return {};
    return Way{_laid.empty() ? square : _laid[0].square, isDown, _laid};
}

// How many squares after `square` a tile would first be connected: touch another tile or cover a start.
int Reader::StepsToContact(int square, bool isDown) {
    auto& steps = _stepsToContact[isDown];
    if (steps.empty()) {
        steps.resize(_lying.size());
        for (int from = int(_lying.size()) - 1; from >= 0; --from) {
            const int next = Next(from, isDown);
            const bool isConnected =
                IsTaken(from) || TouchesAny(from) || _board.layout.Squares[size_t(from)].IsStart;
            if (isConnected) {
                steps[size_t(from)] = 0;
            } else if (next < 0) {
                steps[size_t(from)] = int(_lying.size());  // longer than any word
            } else {
                steps[size_t(from)] = steps[size_t(next)] + 1;
            }
        }
    }
    return steps[size_t(square)];
}

// Whether the tiles in line with `square` form a valid word. True for a single tile, which forms none.
bool Reader::FormsWord(int square, bool isDown) const {
    while (IsTaken(Next(square, isDown, -1))) square = Next(square, isDown, -1);
    if (!IsTaken(Next(square, isDown))) return true;
    auto list = _dawg.Root();
    bool isWord = false;
    for (; IsTaken(square); square = Next(square, isDown)) {
        const int letter = _lying[size_t(square)] - 1;
        if (!(list.letters >> letter & 1)) return false;
        isWord = _dawg.Ends(list) >> letter & 1;
        list = _dawg.Next(list, letter);
    }
    return isWord;
}

bool Reader::FormsWords(bool isDown) {
    for (auto& tile : _laid) _lying[size_t(tile.square)] = tile.letter;
    const bool areWords = FormsWord(_laid[0].square, isDown) &&
        std::ranges::all_of(_laid, [&](auto& tile) { return FormsWord(tile.square, !isDown); });
    for (auto& tile : _laid) _lying[size_t(tile.square)] = 0;
    return areWords;
}

TilePlacement Reader::Place(const Way& way) const {
    std::vector<Ref<Tile>> tiles;
    for (auto& tile : way.tiles) {
        const int blankFlag = tile.isBlank ? Tile::BLANK_TILE_FLAG : 0;
        tiles.push_back(Make<Tile>(uint8_t(tile.letter | blankFlag), tile.square));
    }
    for (auto& [square, letter] : _board.byHand) {
        tiles.push_back(
            Make<Tile>(CharacterMappings::LetterId(_dawg.Locale(), letter.View()).value_or(0), square));
    }
    _board.words.SetupTiles(tiles);
    return PlaceTiles(_board.layout, _board.state, tiles, &_board.words, /*commit=*/false);
}

// ---- Where the letters lie ----

const Way* Reader::Find(const std::u32string& letters) {
    const auto [known, isNew] = _found.try_emplace(letters);
    if (isNew) known->second = Search(letters);
    return known->second ? &*known->second : nullptr;
}

std::optional<Way> Reader::Search(const std::u32string& letters) {
    const auto options = OptionsFor(letters);
    if (LacksAny(options)) return {};
    if (_typed.square != -1) return At(options, _typed.square, _typed.isDown);
    const bool isWord = IsWord(letters);
    const bool canBecome = CanBecomeWord(letters);
    if (isWord || !canBecome) {
        if (auto best = Best(options, isWord)) return best;
    }
    if (!canBecome) {
        // The letters form no word, so the player goes on from where they have begun.
        const auto* begun = letters.size() > 1 ? Find(letters.substr(0, letters.size() - 1)) : nullptr;
        return begun ? At(options, begun->square, begun->isDown) : std::nullopt;
    }
    // The letters aren't a word yet, or the word has no valid place. A whole word then lies
    // apart from other tiles if possible, so that the player can read it and it forms no
    // wrong words with its neighbours.
    if (isWord) {
        for (auto allowed : {Touching::NOTHING, Touching::SIDEWAYS}) {
            if (auto way = Nearest(options, allowed)) return way;
        }
    }
    return Nearest(options, Touching::ANYTHING);
}

// The best valid way: with the fewest blanks, then with the highest score, then the nearest to _typed.near.
std::optional<Way> Reader::Best(const std::vector<Options>& options, bool isWhole) {
    std::optional<Way> best;
    std::tuple<int64_t, int, int> leastCost;
    for (int square = 0; square < std::ssize(_lying); ++square) {
        for (bool isDown : {false, true}) {
            if (StepsToContact(square, isDown) >= std::ssize(options)) continue;
            const bool isBlocked = isWhole ? IsTaken(Next(square, isDown, -1)) : IsTaken(square);
            if (isBlocked) continue;
            _laid.clear();
            if (!Spell(options, 0, square, isDown, isWhole) || _laid.empty()) continue;
            if (isWhole && IsTaken(_end)) continue;
            if (!FormsWords(isDown)) continue;
            Way way{.square = _laid[0].square, .isDown = isDown, .tiles = _laid, .isValid = true};
            const auto placed = Place(way);
            if (placed.State != BoardSubmitState::OK) continue;
            int score = 0;
            for (auto& word : placed.Success) score += word.WordScore;
            const std::tuple cost(
                std::ranges::count(way.tiles, true, &Laid::isBlank), -score, Distance(way.square));
            if (best && cost >= leastCost) continue;
            leastCost = cost;
            best = std::move(way);
        }
    }
    return best;
}

// The way that lies nearest to _typed.near, valid or not.
std::optional<Way> Reader::Nearest(const std::vector<Options>& options, Touching allowed) {
    if (_atDistance.empty()) {
        _atDistance.resize(size_t(_width + _height));
        for (int square = 0; square < std::ssize(_lying); ++square) {
            _atDistance[size_t(Distance(square))].push_back(square);
        }
    }
    for (int square : _atDistance | std::views::join) {
        for (bool isDown : {_typed.isDown, !_typed.isDown}) {
            const int start = WordStart(square, isDown);
            const bool mayBeginHere = allowed == Touching::ANYTHING || start == square;
            auto way = mayBeginHere ? Spelled(options, square, isDown, true) : std::nullopt;
            if (!way && start != square) way = Spelled(options, start, isDown, true);
            if (!way) continue;
            if (allowed != Touching::ANYTHING && (way->tiles.empty() || IsTaken(_end))) continue;
            const auto touchesAny = [this](auto& tile) { return TouchesAny(tile.square); };
            if (allowed == Touching::NOTHING && std::ranges::any_of(way->tiles, touchesAny)) continue;
            return way;
        }
    }
    return {};
}

// The player may have typed the whole word, or only the tiles to be laid. If just one of these readings
// forms valid words, it is the one that the player means. Otherwise, the whole word is.
std::optional<Way> Reader::At(const std::vector<Options>& options, int square, bool isDown) {
    if (square < 0) return {};
    const int start = WordStart(square, isDown);
    auto whole = Spelled(options, start, isDown, true);
    if (!whole && start != square) whole = Spelled(options, square, isDown, true);
    auto own = Spelled(options, square, isDown, false);
    for (auto* way : {&whole, &own}) {
        if (*way) (*way)->isValid = Place(**way).State == BoardSubmitState::OK;
    }
    const bool isOnlyOwnTiles = !whole || (own && own->isValid && !whole->isValid);
    return isOnlyOwnTiles ? own : whole;
}

bool Reader::HasTile(char32_t key, const Way* besides) const {
    const auto letter = std::ranges::find(_alphabet, std::pair(key, char32_t()));
    if (letter == _alphabet.end()) return false;
    auto left = _rack;
    if (besides) {
        for (auto& tile : besides->tiles) --left[tile.isBlank ? 0 : tile.letter];
    }
    return left[0] > 0 || left[size_t(letter - _alphabet.begin())] > 0;
}

// ---- What the keys mean ----

TypedReading Reader::Read(size_t first) {
    TypedReading reading;
    const std::u32string& keys = _typed.keys;
    std::u32string lying;      // the letters that have a place
    std::vector<size_t> from;  // the indexes of their keys
    auto& missing = reading.missing;
    bool wasMissing = false;  // the previous key
    for (size_t key = first; key < keys.size(); ++key) {
        const std::u32string one(1, keys[key]);
        // The player holds the key of a missing letter down, or has pressed it again.
        if (wasMissing && keys[key] == keys[key - 1] && !missing.back().lacksRoom) {
            reading.forgotten.push_back(key);
            continue;
        }
        const auto* way = Find(lying + one);
        const bool isOfBoard = !way && !lying.empty() && Find(lying)->tiles.empty();
        if (isOfBoard) way = Find(one);
        if (isOfBoard && way) {
            // The keys before matched letters on the board, but the word begins here.
            const bool areMissing = CanBecomeWord(lying + one);
            for (size_t other : from) {
                if (areMissing) {
                    missing.push_back({.key = other, .lacksRoom = false});
                } else {
                    reading.forgotten.push_back(other);
                }
            }
            lying.clear();
            from.clear();
        }
        wasMissing = !way;
        if (!way) {
            const Way* others = lying.empty() ? nullptr : Find(lying);
            missing.push_back({.key = key, .lacksRoom = HasTile(keys[key], others)});
            continue;
        }
        if (lying.empty()) ForgetSlips(reading, one);
        lying += one;
        from.push_back(key);
    }

    TellWord(reading, first, lying, from);
    return reading;
}

void Reader::TellWord(
    TypedReading& reading, size_t first, const std::u32string& lying, const std::vector<size_t>& from) {
    const auto* way = lying.empty() ? nullptr : Find(lying);
    if (way) {
        reading.isDown = way->isDown;
        for (auto& tile : way->tiles) {
            reading.tiles.push_back({
                .square = tile.square,
                .letter = CharacterMappings::CharacterMap(_dawg.Locale())[tile.letter],
                .isBlank = tile.isBlank,
                .from = from[tile.from],
            });
        }
    }
    std::u32string word;
    for (size_t key = first; key < _typed.keys.size(); ++key) {
        const bool lacksRoom = std::ranges::any_of(
            reading.missing, [&](auto& letter) { return letter.key == key && letter.lacksRoom; });
        if (lacksRoom || std::ranges::count(from, key)) word += _typed.keys[key];
    }
    reading.word = FromCodePoints(word);
    reading.isWord = IsWord(word);
    reading.canBecomeWord = CanBecomeWord(word);
    reading.hasPlace = way && way->isValid && word == lying;
}

// Called when the first letter of a word has found its place: `next`. The missing letters before it count
// only as long as a word can begin with them and `next`. The others were slips, and are forgotten from the
// first one on. Behind other tiles, the typed letters needn't begin a word, so nothing is forgotten there.
void Reader::ForgetSlips(TypedReading& reading, std::u32string_view next) const {
    auto& missing = reading.missing;
    if (_typed.square != -1 && IsTaken(Next(_typed.square, _typed.isDown, -1))) return;
    const auto begins = [&] {
        std::u32string word;
        for (auto& letter : missing) word += _typed.keys[letter.key];
        return CanBecomeWord(word.append(next));
    };
    while (!missing.empty() && !begins()) {
        reading.forgotten.push_back(missing.front().key);
        missing.erase(missing.begin());
    }
}

}

// After a refused word, the player may go on with it or begin another one. The reading that lacks fewer
// letters wins, then the one that can become a word, then the one with the longer word.
TypedReading ReadTyped(const TypedWord& typed, const TypingBoard& board) {
    Reader reader(typed, board);
    auto whole = reader.Read(0);
    if (typed.refused == 0 || typed.refused >= typed.keys.size()) return whole;
    auto rest = reader.Read(typed.refused);
    const auto worth = [](const TypedReading& reading) {
        return std::tuple(-std::ssize(reading.missing), reading.canBecomeWord, reading.word.View().size());
    };
    const bool hasPlacedAny = rest.missing.size() + rest.forgotten.size() < typed.keys.size() - typed.refused;
    if (!hasPlacedAny || worth(whole) >= worth(rest)) return whole;
    for (size_t key = 0; key < typed.refused; ++key) rest.forgotten.push_back(key);
    return rest;
}

bool IsLastKeyMissing(const TypedWord& typed, const TypedReading& reading) {
    return !reading.missing.empty() && reading.missing.back().key + 1 == typed.keys.size();
}

// Reads the keys until none of them is forgotten. Without the forgotten keys, the others may lie elsewhere.
TypedReading ReadAgain(TypedWord& typed, const TypingBoard& board) {
    while (true) {
        auto reading = ReadTyped(typed, board);
        if (reading.forgotten.empty()) return reading;
        std::ranges::sort(reading.forgotten, std::greater());
        for (size_t key : reading.forgotten) {
            typed.keys.erase(key, 1);
            if (key < typed.refused) --typed.refused;
        }
    }
}

TypedReading TypeLetter(TypedWord& typed, char32_t letter, const TypingBoard& board) {
    if (std::exchange(typed.isNamed, false)) {
        // Enter has named the missing letter. As the player types on, that letter is dropped.
        const auto missing = ReadTyped(typed, board).missing;
        if (!missing.empty()) typed.keys.erase(missing.back().key, 1);
        typed.refused = typed.keys.size();
    }
    typed.keys += letter;
    return ReadAgain(typed, board);
}

TypedReading TakeBackLetter(TypedWord& typed, const TypingBoard& board) {
    const auto reading = ReadTyped(typed, board);
    const bool wasNamed = std::exchange(typed.isNamed, false);
    if (IsLastKeyMissing(typed, reading) || (wasNamed && !reading.missing.empty())) {
        typed.keys.erase(reading.missing.back().key, 1);
    } else {
        typed.keys.resize(reading.tiles.empty() ? 0 : reading.tiles.back().from);
    }
    typed.refused = 0;
    auto left = ReadAgain(typed, board);
    // The player has no typed tile left on the board. The next letters may go on with the typed
    // letters of the board, or begin another word.
    if (left.tiles.empty()) typed.refused = typed.keys.size();
    return left;
}

void RefuseWord(TypedWord& typed, const TypedReading& reading) {
    typed.refused = typed.keys.size();
    typed.isNamed = !reading.missing.empty();
}

}
