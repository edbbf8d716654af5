#include "modes/shared/typing.h"

#include <gmock/gmock.h>

#include "base/unicode.h"

using namespace Lexaro;

// The tiles lie in three columns. Those that touch, even at a corner, are neighbours.
TEST(WordTyping, EachKeySelectsTilesThatSpellTheTypedWord) {
    const std::vector<Text> letters{"C", "A", "T",  //
        "O", "C", "A",  //
        "D", "CH", ""};
    auto touch = [](int a, int b) { return std::abs(a % 3 - b % 3) <= 1 && std::abs(a / 3 - b / 3) <= 1; };
    const Keystroke back{.key = Key::Backspace};
    const std::vector<int> Nothing;
    const struct {
        Text typed;  // "<": Backspace; ">": Enter
        std::optional<std::vector<int>> word;
        bool wasCutShort = false;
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
            EXPECT_EQ(typing.WasCutShort(laid), wasCutShort);
            continue;
        }
        const bool isBack = typed == "<";
        const auto word = typing.Press(isBack ? back : Keystroke{.text = typed}, laid, letters,
            GameLocale::Spanish, touch, [](auto&) { return 0; });
        EXPECT_EQ(word, expected) << typed;
        laid = word.value_or(laid);
    }
}

namespace {

// Types words on tiles that can be used in any order.
struct Typed {
    std::vector<Text> letters;
    std::vector<int> worths = std::vector<int>(letters.size());  // of each tile
    GameLocale locale = GameLocale::Spanish;
    size_t room = letters.size();
    WordTyping typing{};
    WordTyping::Word laid{};

    WordTyping::Word operator()(std::string_view word) {
        auto worth = [&](const WordTyping::Word& way) {
            int sum = 0;
            for (int tile : way) sum += worths[size_t(tile)];
            return sum;
        };
        for (char32_t letter : CodePoints(word)) {
            const Keystroke key{.text = FromCodePoints(std::u32string_view(&letter, 1))};
            laid = typing.Press(
                             key, laid, letters, locale, [](int, int) { return true; }, worth, room)
                       .value_or(laid);
        }
        return laid;
    }
};

}

TEST(WordTyping, TilesOfTwoLettersAreUsedOnlyForAnExactFit) {
    const std::vector<Text> letters{"RR", "V", "E", "R", "P", "O"};
    using Word = WordTyping::Word;
    EXPECT_EQ(Typed{letters}("VER"), (Word{1, 2, 3}));
    EXPECT_EQ(Typed{letters}("VERR"), (Word{1, 2, 0}));
    EXPECT_EQ(Typed{letters}("PERRO"), (Word{4, 2, 0, 5}));
    EXPECT_EQ((Typed{{"RR", "E", "P", "O"}}("PERRO")), (Word{2, 1, 0, 3}));
    // RR is worth more, but has a letter too many.
    EXPECT_EQ((Typed{{"RR", "R", "A"}, {100, 1, 1}}("RA")), (Word{1, 2}));
}

TEST(WordTyping, TheMostValuableTileIsTakenAndLaidTilesStay) {
    using Word = WordTyping::Word;
    Typed word{{"O", "T", "O", "N"}, {1, 1, 20, 1}};
    EXPECT_EQ(word("TO"), (Word{1, 2}));
    word.laid = {0};
    EXPECT_EQ(word("NT"), (Word{0, 3, 1}));
    EXPECT_EQ(word("O"), (Word{0, 3, 1, 2}));
}

TEST(WordTyping, AccentsAreIgnoredAndCombinedTilesSaveRoom) {
    using Word = WordTyping::Word;
    EXPECT_EQ((Typed{.letters = {"E", "D", "R", "I", "V", "E"}, .locale = GameLocale::French}("dérive")),
        (Word{1, 0, 2, 3, 4, 5}));
    EXPECT_EQ((Typed{.letters = {"C", "O", "E", "U", "R"}, .locale = GameLocale::French}("cœur")),
        (Word{0, 1, 2, 3, 4}));
    EXPECT_EQ((Typed{{"LL", "G", "U"}}("gü")), (Word{1, 2}));

    Typed narrow{.letters = {"C", "H", "CH", "A", "T"}, .room = 3};
    EXPECT_EQ(narrow("cha"), (Word{0, 1, 3}));
    EXPECT_EQ(narrow("t"), (Word{2, 3, 4}));
    for (auto typed : {"cath", "cats"}) {
        narrow.laid.clear();
        EXPECT_EQ(narrow(typed), (Word{0, 3, 4}));
        EXPECT_TRUE(narrow.typing.WasCutShort(narrow.laid));
    }
}

TEST(WordTyping, NewLettersOnTheTilesResetTheTypedWord) {
    Typed word{{"C", "A", "T", "S"}};
    word("CAT");
    word.letters = {"B", "U", "G", "S"};
    EXPECT_EQ(word("S"), (WordTyping::Word{0, 1, 2, 3}));
}
