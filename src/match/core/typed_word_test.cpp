#include "match/core/typed_word.h"

#include <gtest/gtest.h>

#include "base/unicode.h"
#include "rules/modes/testing.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using namespace std::literals;

namespace {

constexpr int ToSquare(int column, int row) {
    return row * 15 + column;
}

// A player with these tiles, who types a word. On an English board, SEAL lies across the middle.
struct WordTyper {
    explicit WordTyper(std::string_view tiles, GameLocale locale = GameLocale::English_US) : Locale(locale) {
        if (locale == GameLocale::English_US) Lay("seal", 7, 7, false);
        for (char letter : tiles) Board.rack.push_back(std::string(1, letter));
    }
    // Replaces the board and the player's tiles.
    void SetPosition(const GamePosition& position) {
        std::vector<Ref<Tile>> tiles;
        for (size_t square = 0; square < position.tiles.size(); ++square) {
            if (position.tiles[square]) tiles.push_back(Make<Tile>(position.tiles[square], int(square)));
        }
        Words->SetupTiles(tiles);
        State = BoardState(*Layout);
        State.AddTiles(tiles);
        Board.rack.clear();
        for (int letter : position.rack) {
            Board.rack.push_back(CharacterMappings::CharacterMap(Locale)[size_t(letter + 1)]);
        }
    }

    void Lay(std::string_view word, int column, int row, bool isDown) {
        Lexaro::Lay(State, *Layout, word, column, row, isDown);
        Words->SetupTiles(State.Tiles());
    }
    // ">" is Enter, which refuses the word here, and "<" is Backspace.
    void Press(char32_t key) {
        if (key == '>') {
            RefuseWord(Typed, Reading);
        } else {
            Reading = key == '<' ? RemoveLastLetter(Typed, Board) : TypeLetter(Typed, key, Board);
        }
    }

    std::string Tiles() const {
        std::string letters;
        for (auto& tile : Reading.tiles) letters += tile.letter.View();
        return letters;
    }
    std::string Missing() const {
        std::string letters;
        for (auto& letter : Reading.missingLetters) AppendCodePoint(letters, Typed.keys[letter.keyIndex]);
        return letters;
    }
    // The missing letters, then each typed tile with its square.
    std::string Picture() const {
        std::string picture = Missing() + ":";
        for (auto& tile : Reading.tiles) picture += Concat(' ', tile.letter, tile.square);
        return picture;
    }

    GameLocale Locale;
    Ref<StoppedClock> Rules = RegisterRules();
    Ref<BoardLayout> Layout = ClassicBoard(Locale);
    BoardState State{*Layout};
    Ref<DictionaryManager> Words = DictionaryManager::ForLocale(Locale);
    TypingBoard Board{*Layout, State, *Words, {}, {}, {}};
    TypedWord Typed{.nearSquare = ToSquare(7, 6)};
    TypedReading Reading;
};

}

TEST(TypedWord, TurnsKeysIntoTilesAndMissingLetters) {
    constexpr int anywhere = -1;
    constexpr int behindSeal = ToSquare(11, 7);
    constexpr int belowSot = ToSquare(7, 10);
    const struct {
        bool hasSot;  // SOT lies on the board, too: down from the S of SEAL
        const char* rack;
        int square;  // where the player begins to type
        const char *keys, *tiles, *missing;
    } cases[] = {
        {false, "shelotp", behindSeal, "s", "s", ""},
        {false, "shelotp", behindSeal, "seals", "s", ""},
        {false, "shelotp", behindSeal, "sealhot", "hot", ""},
        // These words run down. The last one begins one square too low to use the S of SEAL.
        {false, "shelotp", ToSquare(10, 4), "shell", "shel", ""},
        {false, "shelotp", ToSquare(10, 5), "help", "hep", ""},
        {false, "gipiedx", ToSquare(7, 5), "gipsied", "gipied", "s"},
        {false, "preysii", anywhere, "pry", "pry", ""},
        {false, "preysii", anywhere, "pry>e", "prye", ""},
        {false, "preysii", anywhere, "pry>ey", "ey", ""},
        {false, "preysii", anywhere, "yp>preys", "preys", ""},
        {false, "prieysi", anywhere, "qpies", "pies", ""},
        {false, "prieysi", anywhere, "alp<pies", "pies", ""},
        {false, "prieysi", anywhere, "sealp<er", "er", ""},
        {false, "prieysi", anywhere, "doprice", "prie", "doc"},
        {false, "prieysi", anywhere, "preysci", "preysi", "c"},
        {false, "prieysi", anywhere, "preysci<<", "preys", ""},
        {false, "prieysi", anywhere, "cripesq", "ripes", "cq"},
        {false, "prieysi", anywhere, "cripesq>><", "ripes", "c"},
        {false, "prieysi", anywhere, "cripesq><>>><", "ripes", ""},
        {false, "housexi", anywhere, "houz<se", "house", ""},
        {false, "housexi", anywhere, "houze<<se", "house", ""},
        {true, "puartyi", anywhere, "pu>party", "party", ""},
        {true, "puartyi", anywhere, "tr>apx", "trp", "x"},
        {true, "puartyi", anywhere, "tr>app", "trp", "p"},
        {true, "puartyi", anywhere, "pu>bait", "ait", "b"},
        {true, "puartyi", anywhere, "pu>spay", "pay", "s"},
        {true, "puartyi", anywhere, "zparty", "party", ""},
        {true, "puartyi", anywhere, "paxrty", "party", "x"},
        {true, "puartyi", anywhere, "paxrty><", "party", ""},
        {true, "suartyi", belowSot, "hs", "s", "h"},
        {false, "pleaii ", anywhere, "pleas", "plea", ""},
    };
    for (auto& [hasSot, rack, square, keys, tiles, missing] : cases) {
        SCOPED_TRACE(keys);
        WordTyper player(rack);
        if (hasSot) player.Lay("sot", 7, 7, true);
        player.Typed.startSquare = square;
        player.Typed.isDown = square == belowSot || square == ToSquare(10, 4) || square == ToSquare(10, 5) ||
            square == ToSquare(7, 5);
        for (const char* key = keys; *key; ++key) player.Press(char32_t(*key));
        EXPECT_EQ(player.Tiles(), tiles);
        EXPECT_EQ(player.Missing(), missing);
    }
}

TEST(TypedWord, KeepsItsPlaceAfterBackspaceAndMovesAsAWhole) {
    WordTyper player("puartyi");
    player.Lay("sot", 7, 7, true);
    for (char32_t key : U"purit"sv) player.Press(key);
    const std::string before = player.Picture();
    player.Press('y');
    EXPECT_EQ(player.Tiles(), "purity");
    player.Press('<');

    EXPECT_EQ(player.Picture(), before);

    WordTyper other("dinnerx");
    other.Lay("leather", 10, 7, true);
    // Only two squares are left from there to the edge of the board.
    other.Typed.startSquare = ToSquare(11, 13);
    other.Typed.isDown = true;
    for (char32_t key : U"dinner"sv) other.Press(key);
    EXPECT_EQ(other.Tiles(), "di");
    EXPECT_EQ(other.Missing(), "nner");
    EXPECT_TRUE(std::ranges::all_of(other.Reading.missingLetters, &TypedReading::MissingLetter::lacksRoom));

    other.Typed.startSquare = ToSquare(5, 14);
    other.Typed.isDown = false;
    EXPECT_EQ(ReadTypedWord(other.Typed, other.Board).tiles.size(), 6u);
}

TEST(TypedWord, HalfOfADoubleLetterDoesNotCountAsMissing) {
    // In Spanish, LL is a single tile. A typed L may be the first half of it.
    WordTyper player("briols", GameLocale::Spanish);
    player.Board.rack.push_back("ll");
    for (char32_t key : U"bril"sv) player.Press(key);
    EXPECT_EQ(player.Missing(), "");
    EXPECT_TRUE(player.Reading.canBecomeWord);

    for (char32_t key : U"lo"sv) player.Press(key);
    EXPECT_EQ(player.Tiles(), "brillo");
    EXPECT_EQ(player.Reading.tiles.size(), 5u);
    EXPECT_TRUE(player.Reading.hasValidPlace);
}

namespace {

// How a RandomTyper types.
struct TypingStyle {
    GameLocale locale = GameLocale::English_US;
    bool hasBlanks = false;      // two on each rack
    bool choosesSquare = false;  // if not, the word may lie anywhere
};

// Types the beginnings of random words, with Enter and Backspace in between. Each letter must then be on the
// board, or be named as missing, or have been dropped as a typing error. After Backspace, the other letters
// must lie as they did before.
class RandomTyper {
public:
    explicit RandomTyper(const TypingStyle& style)
        : _style(style), _player("", style.locale), _bag(NewBag(style.locale)) {
        if (style.locale == GameLocale::English_US) _player.Lay("sot", 7, 7, true);
        _player.Words->Dawg()->GetAllWords([this](auto& word) {
            if (word.size() < 9 && _random() % 100 == 0) {
                _words.push_back(
                    CodePoints(CharacterMappings::ConvertAllToMultiCharacters(_style.locale, word)));
            }
            return true;
        });
    }

    void TypeWords(int count) {
        for (int i = 0; i < count && !testing::Test::HasFailure(); ++i) {
            if (i % 4 == 0) Begin();
            const auto& word = _words[_random() % _words.size()];
            for (char32_t letter : word.substr(0, 1 + _random() % word.size())) Press(letter);
            while (_random() % 3 > 0) Press(U">><<<"[_random() % 5]);
        }
    }

private:
    // Begins with a new rack and an empty word.
    void Begin() {
        auto& rack = _player.Board.rack;
        rack.assign(_style.hasBlanks ? 2 : 0, Text(" "));
        while (rack.size() < 7) {
            rack.push_back(
                CharacterMappings::CharacterMap(_style.locale)[size_t(_bag[_random() % _bag.size()] + 1)]);
        }
        _player.Typed = {.isDown = _random() % 2 > 0, .nearSquare = int(_random() % 225)};
        if (_style.choosesSquare) _player.Typed.startSquare = _player.Typed.nearSquare;
        _player.Reading = {};
        _pictures.clear();
        _history.clear();
        for (auto& tile : rack) _history += tile.View();
        _history += ": ";
    }

    // Presses a key and checks how the word lies then.
    void Press(char32_t key) {
        const auto typedBefore = _player.Typed;
        const auto readingBefore = _player.Reading;
        AppendCodePoint(_history, key);
        _player.Press(key);
        if (key == '>') return;
        const auto [known, isNew] = _pictures.try_emplace(_player.Typed.keys, _player.Picture());
        EXPECT_EQ(known->second, _player.Picture()) << _history << " lay differently before";
        CheckDroppedKeys(key, typedBefore, readingBefore);
        CheckLine();
    }

    void CheckDroppedKeys(char32_t key, const TypedWord& typedBefore, const TypedReading& readingBefore) {
        auto& keys = _player.Typed.keys;
        if (key == '<') {
            EXPECT_TRUE(keys.size() < typedBefore.keys.size() || typedBefore.keys.empty()) << _history;
            return;
        }
        if (keys.empty() || keys.back() != key) {
            // A letter may only be dropped if it repeats the last one while a letter is missing.
            EXPECT_TRUE(!readingBefore.missingLetters.empty() && typedBefore.keys.back() == key)
                << _history << " lacks its last letter";
        }
        // Letters that are on the board may only be dropped after the word was refused.
        if (typedBefore.refusedKeyCount > 0 || typedBefore.isMissingLetterNamed) return;
        for (auto& tile : readingBefore.tiles) {
            EXPECT_NE(keys.find(typedBefore.keys[tile.keyIndex]), keys.npos)
                << _history << " lacks " << tile.letter;
        }
    }

    // All letters that aren't missing must stand in one line, with or without letters of other words.
    void CheckLine() {
        auto& keys = _player.Typed.keys;
        std::string letters;
        for (size_t at = 0; at < keys.size(); ++at) {
            if (!std::ranges::count(
                    _player.Reading.missingLetters, at, &TypedReading::MissingLetter::keyIndex)) {
                AppendCodePoint(letters, keys[at]);
            }
        }
        auto& tiles = _player.Reading.tiles;
        if (tiles.empty() || _player.Tiles().starts_with(letters)) return;

        std::vector<std::string> board(225, "|");
        for (auto& tile : _player.State.Tiles()) {
            board[size_t(tile->BoardIndex)] = tile->Content.Letter.Str();
        }
        for (auto& tile : tiles) board[size_t(tile.square)] = tile.letter.Str();
        std::string column;
        for (int square = tiles[0].square % 15; square < 225; square += 15) column += board[size_t(square)];
        const auto rowBegin = board.begin() + tiles[0].square / 15 * 15;
        const std::string row = std::accumulate(rowBegin, rowBegin + 15, std::string());
        EXPECT_TRUE(row.find(letters) != row.npos || column.find(letters) != column.npos)
            << _history << " reads " << _player.Picture();
    }

    const TypingStyle _style;
    std::mt19937 _random{1};
    WordTyper _player;
    const RackLetters _bag;
    std::vector<std::u32string> _words;
    std::map<std::u32string, std::string> _pictures;  // how the word lay, by its keys
    std::string _history;  // the rack and all keys, for the messages
};

void TypeAtRandom(const TypingStyle& style) {
    RandomTyper(style).TypeWords(2500);
}

}

// Every word that the move generator finds can be typed, on boards from played games.
TEST(TypedWord, EveryValidWordCanBeTyped) {
    for (GameLocale locale : {GameLocale::English_US, GameLocale::French, GameLocale::Spanish}) {
        WordTyper player("", locale);
        for (auto& position : PlayPositions(*player.Words->Dawg(), *player.Layout, 40, 3)) {
            if (std::ranges::count(position.rack, Dawg::Blank) > 0) continue;
            player.SetPosition(position);
            AllValidMovesFilter found(*player.Layout);
            GenerateMoves(*player.Words->Dawg(), *player.Layout, position.tiles, position.rack, found);
            SortByScore(found.Moves);

            std::set<Text> typed;
            for (auto& move : found.Moves | std::views::take(30)) {
                if (!typed.insert(move.word).second) continue;
                player.Typed = {.nearSquare = 112};
                player.Reading = {};
                for (char32_t key :
                    CodePoints(CharacterMappings::ConvertAllToMultiCharacters(locale, move.word))) {
                    player.Press(key);
                }
                EXPECT_TRUE(player.Reading.hasValidPlace && player.Reading.missingLetters.empty())
                    << move.word << ": " << player.Picture() << '\n'
                    << player.State.ToAscii(*player.Layout);
            }
        }
    }
}

// Together, these tests type 10,000 words.
TEST(TypedWord, LosesNoLetterInAnyOrderOfKeys) {
    TypeAtRandom({});
}
TEST(TypedWord, LosesNoLetterWithBlanksOnTheRack) {
    TypeAtRandom({.hasBlanks = true});
}
TEST(TypedWord, LosesNoLetterOfTwoCharacters) {
    TypeAtRandom({.locale = GameLocale::Spanish});
}
TEST(TypedWord, LosesNoLetterAtAChosenSquare) {
    TypeAtRandom({.choosesSquare = true});
}
