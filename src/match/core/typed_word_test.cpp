#include "match/core/typed_word.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "rules/modes/testing.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using namespace std::literals;

namespace {

constexpr int At(int column, int row) {
    return row * 15 + column;
}

// A player with these tiles, who types a word. On an English board, SEAL lies across the middle.
struct WordTyper {
    explicit WordTyper(std::string_view tiles, GameLocale locale = GameLocale::English_US) : Locale(locale) {
        if (locale == GameLocale::English_US) Lay("seal", 7, 7, false);
        for (char letter : tiles) Board.rack.push_back(std::string(1, letter));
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
            Reading = key == '<' ? TakeBackLetter(Typed, Board) : TypeLetter(Typed, key, Board);
        }
    }

    std::string Tiles() const {
        std::string letters;
        for (auto& tile : Reading.tiles) letters += tile.letter.View();
        return letters;
    }
    std::string Missing() const {
        std::string letters;
        for (auto& letter : Reading.missing) AppendCodePoint(letters, Typed.keys[letter.key]);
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
    TypedWord Typed{.near = At(7, 6)};
    TypedReading Reading;
};

}

TEST(TypedWord, TurnsKeysIntoTilesAndMissingLetters) {
    constexpr int anywhere = -1;
    constexpr int behindSeal = At(11, 7);
    constexpr int belowSot = At(7, 10);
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
        {false, "shelotp", At(10, 4), "shell", "shel", ""},
        {false, "shelotp", At(10, 5), "help", "hep", ""},
        {false, "gipiedx", At(7, 5), "gipsied", "gipied", "s"},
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
        player.Typed.square = square;
        player.Typed.isDown =
            square == belowSot || square == At(10, 4) || square == At(10, 5) || square == At(7, 5);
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
    other.Typed.square = At(11, 13);
    other.Typed.isDown = true;
    for (char32_t key : U"dinner"sv) other.Press(key);
    EXPECT_EQ(other.Tiles(), "di");
    EXPECT_EQ(other.Missing(), "nner");
    EXPECT_TRUE(std::ranges::all_of(other.Reading.missing, &TypedReading::Missing::lacksRoom));

    other.Typed.square = At(5, 14);
    other.Typed.isDown = false;
    EXPECT_EQ(ReadTyped(other.Typed, other.Board).tiles.size(), 6u);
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
    EXPECT_TRUE(player.Reading.hasPlace);
}

namespace {

// How the player types in TypeAtRandom().
struct Evening {
    GameLocale locale = GameLocale::English_US;
    bool hasBlanks = false;      // two on each rack
    bool choosesSquare = false;  // if not, the word may lie anywhere
};

// Types the beginnings of random words, with Enter and Backspace in between. Each letter must then be on the
// board, or be named as missing, or have been dropped as a typing error. After Backspace, the other letters
// must lie as they did before.
void TypeAtRandom(const Evening& evening) {
    std::mt19937 random(1);
    WordTyper player("", evening.locale);
    if (evening.locale == GameLocale::English_US) player.Lay("sot", 7, 7, true);
    std::vector<std::u32string> words;
    player.Words->Dawg()->GetAllWords([&](auto& word) {
        if (word.size() < 9 && random() % 100 == 0) {
            words.push_back(CodePoints(CharacterMappings::ConvertAllToMultiCharacters(evening.locale, word)));
        }
        return true;
    });
    const auto bag = NewBag(evening.locale);

    std::map<std::u32string, std::string> pictures;  // how the word lay, by its keys
    std::string typed;  // the rack and all keys, for the messages
    // Begins with a new rack and an empty word.
    const auto begin = [&] {
        auto& rack = player.Board.rack;
        rack.assign(evening.hasBlanks ? 2 : 0, Text(" "));
        while (rack.size() < 7) {
            rack.push_back(
                CharacterMappings::CharacterMap(evening.locale)[size_t(bag[random() % bag.size()] + 1)]);
        }
        player.Typed = {.isDown = random() % 2 > 0, .near = int(random() % 225)};
        if (evening.choosesSquare) player.Typed.square = player.Typed.near;
        player.Reading = {};
        pictures.clear();
        typed.clear();
        for (auto& tile : rack) typed += tile.View();
        typed += ": ";
    };
    // Presses a key and checks how the word lies then.
    const auto press = [&](char32_t key) {
        const auto before = player.Typed;
        const auto lying = player.Reading;
        AppendCodePoint(typed, key);
        player.Press(key);
        auto& keys = player.Typed.keys;
        if (key == '>') return;
        const auto [known, isNew] = pictures.try_emplace(keys, player.Picture());
        EXPECT_EQ(known->second, player.Picture()) << typed << " lay differently before";

        if (key == '<') {
            EXPECT_TRUE(keys.size() < before.keys.size() || before.keys.empty()) << typed;
        } else if (keys.empty() || keys.back() != key) {
            // A letter may only be dropped if it repeats the last one while a letter is missing.
            EXPECT_TRUE(!lying.missing.empty() && before.keys.back() == key)
                << typed << " lacks its last letter";
        }
        // Letters that are on the board may only be dropped after the word was refused.
        if (key != '<' && before.refused == 0 && !before.isNamed) {
            for (auto& tile : lying.tiles) {
                EXPECT_NE(keys.find(before.keys[tile.from]), keys.npos) << typed << " lacks " << tile.letter;
            }
        }

        // All letters that aren't missing must stand in one line, with or without letters of other words.
        std::string whole;
        for (size_t at = 0; at < keys.size(); ++at) {
            if (!std::ranges::count(player.Reading.missing, at, &TypedReading::Missing::key)) {
                AppendCodePoint(whole, keys[at]);
            }
        }
        auto& tiles = player.Reading.tiles;
        std::string own;
        for (auto& tile : tiles) own += tile.letter.View();
        if (tiles.empty() || own.starts_with(whole)) return;

        std::vector<std::string> line(225, "|");
        for (auto& tile : player.State.Tiles()) line[size_t(tile->BoardIndex)] = tile->Content.Letter.Str();
        for (auto& tile : tiles) line[size_t(tile.square)] = tile.letter.Str();
        std::string column;
        for (int square = tiles[0].square % 15; square < 225; square += 15) column += line[size_t(square)];
        const auto row = line.begin() + tiles[0].square / 15 * 15;
        const std::string across = std::accumulate(row, row + 15, std::string());
        EXPECT_TRUE(across.find(whole) != across.npos || column.find(whole) != column.npos)
            << typed << " reads " << player.Picture();
    };

    for (int count = 0; count < 2500 && !testing::Test::HasFailure(); ++count) {
        if (count % 4 == 0) begin();
        const auto& word = words[random() % words.size()];
        for (char32_t letter : word.substr(0, 1 + random() % word.size())) press(letter);
        while (random() % 3 > 0) press(U">><<<"[random() % 5]);
    }
}

}

// Every word that the move generator finds can be typed, on boards from played games.
TEST(TypedWord, EveryValidWordCanBeTyped) {
    for (GameLocale locale : {GameLocale::English_US, GameLocale::French, GameLocale::Spanish}) {
        WordTyper player("", locale);
        for (auto& [tiles, rack] : PlayPositions(*player.Words->Dawg(), *player.Layout, 40, 3)) {
            if (std::ranges::count(rack, Dawg::Blank) > 0) continue;
            std::vector<Ref<Tile>> lying;
            for (size_t square = 0; square < tiles.size(); ++square) {
                if (tiles[square]) lying.push_back(Make<Tile>(tiles[square], int(square)));
            }
            player.Words->SetupTiles(lying);
            player.State = BoardState(*player.Layout);
            player.State.AddTiles(lying);
            player.Board.rack.clear();
            for (int letter : rack) {
                player.Board.rack.push_back(CharacterMappings::CharacterMap(locale)[size_t(letter + 1)]);
            }

            AllValidMovesFilter found(*player.Layout);
            GenerateMoves(*player.Words->Dawg(), *player.Layout, tiles, rack, found);
            SortByScore(found.Moves);
            std::set<Text> typed;

            for (auto& move : found.Moves | std::views::take(30)) {
                if (!typed.insert(move.word).second) continue;
                player.Typed = {.near = 112};
                player.Reading = {};
                for (char32_t key :
                    CodePoints(CharacterMappings::ConvertAllToMultiCharacters(locale, move.word))) {
                    player.Press(key);
                }
                EXPECT_TRUE(player.Reading.hasPlace && player.Reading.missing.empty())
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
