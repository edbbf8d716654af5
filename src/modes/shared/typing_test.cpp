/*
 * Feeds WordTyping one keystroke at a time on small sets of tiles and compares the tile indexes it
 * returns with the expected ones. The first test runs a table of keys on a grid where only
 * touching tiles can follow each other. The others use Typist, which types whole words where any
 * tile may follow any other. The word laid so far is carried from key to key, so each result
 * depends on the steps before it.
 */
#include "modes/shared/typing.h"

#include <gmock/gmock.h>

#include "base/unicode.h"

using namespace Lexaro;

// The tiles lie in three columns. Those that touch, even at a corner, are neighbours.
TEST(WordTyping, EachKeySelectsTilesThatSpellTheTypedWord) {
    // An index is row * 3 + column, so CH is tile 7 in row 2, column 1. It touches the A at 5 (row
    // 1, column 2) but not the A at 1 (row 0), which is why C, H, A gives 7, 5.
    const std::vector<Text> letters{"C", "A", "T",  //
        "O", "C", "A",  //
        "D", "CH", ""};
    auto areNeighbours = [](int a, int b) {
        return std::abs(a % 3 - b % 3) <= 1 && std::abs(a / 3 - b / 3) <= 1;
    };
    const Keystroke backspace{.key = Key::Backspace};
    // An empty word, which clears `laid`. That differs from {} in the table, which becomes an
    // empty optional and leaves `laid` alone.
    const std::vector<int> Nothing;
    const struct {
        Text typed;  // "<": Backspace; ">": Enter
        std::optional<std::vector<int>> word;  // its tiles; nothing if the key leaves the word as it is
        bool wasCutShort = false;  // what Enter finds out
    } steps[] = {
        {"C", {{0}}},
        {"O", {{0, 3}}},
        {"D", {{0, 3, 6}}},
        {"X", {}},  // on no tile
        {"", {{0, 3, 6}}},  // a key that writes nothing
        {">", {}, true},
        {">", {}},
        {"<", {{0, 3}}},
        {"<", {{0}}},
        {"H", {{7}}},  // CH is one tile
        {"A", {{7, 5}}},
        {"T", {{7, 5, 2}}},
        {"<", {{7, 5}}},
        {">", {}},
        {"X", {}},
        {"T", {{7, 5, 2}}},
        {">", {}, true},
        {"X", {}},
        {"<", {{7, 5}}},
        {">", {}},
        {"<", {{7}}},
        {"<", Nothing},
        {"X", {}},
        {"A", {{1}}},
        {">", {}, true},  // the player has typed XA, not A
        {"<", Nothing},
        {"X", {}},
        {"<", Nothing},
        {"A", {{1}}},
        {">", {}},
    };
    WordTyping typing;
    WordTyping::Word laid;
    for (auto& [typed, expected, wasCutShort] : steps) {
        if (typed == ">") {
            EXPECT_EQ(typing.RejectIncompleteWord(laid), wasCutShort);
            continue;
        }
        const bool isBack = typed == "<";
        const auto word = typing.ApplyKey(isBack ? backspace : Keystroke{.text = typed}, laid, letters,
            GameLocale::Spanish, areNeighbours, [](auto&) { return 0; });
        EXPECT_EQ(word, expected) << typed;
        laid = word.value_or(laid);
    }
}

namespace {

// Types words on tiles that can be used in any order.
struct Typist {
    std::vector<Text> letters;
    // This default and that of `room` read `letters`, so `letters` must be declared first. Neither
    // changes if a test replaces the letters later, so the new set needs the same number of tiles.
    std::vector<int> worths = std::vector<int>(letters.size());  // of each tile
    GameLocale locale = GameLocale::Spanish;
    size_t room = letters.size();  // the greatest number of tiles in a word
    WordTyping typing{};
    WordTyping::Word laid{};

    WordTyping::Word Type(std::string_view word) {
        auto areNeighbours = [](int, int) { return true; };
        auto worth = [&](const WordTyping::Word& way) {
            int sum = 0;
            for (int tile : way) sum += worths[size_t(tile)];
            return sum;
        };
        for (char32_t letter : CodePoints(word)) {
            const Keystroke key{.text = FromCodePoints(std::u32string_view(&letter, 1))};
            const auto next = typing.ApplyKey(key, laid, letters, locale, areNeighbours, worth, room);
            laid = next.value_or(laid);
        }
        return laid;
    }
};

}

TEST(WordTyping, TilesOfTwoLettersAreUsedOnlyForAnExactFit) {
    const std::vector<Text> letters{"RR", "V", "E", "R", "P", "O"};
    using Word = WordTyping::Word;
    EXPECT_EQ(Typist{letters}.Type("VER"), (Word{1, 2, 3}));
    // No other single R is left for the second R, so tile 3 gives way to RR at 0.
    EXPECT_EQ(Typist{letters}.Type("VERR"), (Word{1, 2, 0}));
    EXPECT_EQ(Typist{letters}.Type("PERRO"), (Word{4, 2, 0, 5}));
    EXPECT_EQ((Typist{{"RR", "E", "P", "O"}}.Type("PERRO")), (Word{2, 1, 0, 3}));
    // RR is worth more, but has a letter too many.
    EXPECT_EQ((Typist{{"RR", "R", "A"}, {100, 1, 1}}.Type("RA")), (Word{1, 2}));
}

TEST(WordTyping, TheMostValuableTileIsTakenAndLaidTilesStay) {
    using Word = WordTyping::Word;
    Typist typist{{"O", "T", "O", "N"}, {1, 1, 20, 1}};
    EXPECT_EQ(typist.Type("TO"), (Word{1, 2}));
    // This isn't the word that was typed last, so tile 0 counts as laid by hand. It stays although
    // the other O is worth 20.
    typist.laid = {0};
    EXPECT_EQ(typist.Type("NT"), (Word{0, 3, 1}));
    EXPECT_EQ(typist.Type("O"), (Word{0, 3, 1, 2}));
}

TEST(WordTyping, AccentsAreIgnoredAndCombinedTilesSaveRoom) {
    using Word = WordTyping::Word;
    EXPECT_EQ(
        (Typist{.letters = {"E", "D", "R", "I", "V", "E"}, .locale = GameLocale::French}.Type("dérive")),
        (Word{1, 0, 2, 3, 4, 5}));
    EXPECT_EQ((Typist{.letters = {"C", "O", "E", "U", "R"}, .locale = GameLocale::French}.Type("cœur")),
        (Word{0, 1, 2, 3, 4}));
    EXPECT_EQ((Typist{{"LL", "G", "U"}}.Type("gü")), (Word{1, 2}));

    Typist narrow{.letters = {"C", "H", "CH", "A", "T"}, .room = 3};
    EXPECT_EQ(narrow.Type("cha"), (Word{0, 1, 3}));
    // Four single letters would need four tiles and there is room for three, so CH replaces C and
    // H.
    EXPECT_EQ(narrow.Type("t"), (Word{2, 3, 4}));
    for (auto typed : {"cath", "cats"}) {
        // The emptied word no longer matches the last one, so typing starts afresh. CAT then fills
        // all three places, and the fourth letter can't be laid.
        narrow.laid.clear();
        EXPECT_EQ(narrow.Type(typed), (Word{0, 3, 4}));
        EXPECT_TRUE(narrow.typing.RejectIncompleteWord(narrow.laid));
    }
}

TEST(WordTyping, NewLettersOnTheTilesResetTheTypedWord) {
    Typist typist{{"C", "A", "T", "S"}};
    typist.Type("CAT");
    // The tiles that spelled CAT now read BUG. They stay laid, and S continues them as tile 3.
    typist.letters = {"B", "U", "G", "S"};
    EXPECT_EQ(typist.Type("S"), (WordTyping::Word{0, 1, 2, 3}));
}
