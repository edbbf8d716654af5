#include "modes/shared/typing.h"

#include <gmock/gmock.h>

using namespace Lexaro;

// Three columns of tiles; neighbours touch.
TEST(WordTyping, EachKeyFindsTilesThatSpellTheWordSoFar) {
    const std::vector<Text> letters{"C", "A", "T",  //
                                    "O", "C", "A",  //
                                    "D", "CH", ""};
    auto touch = [](int a, int b) { return std::abs(a % 3 - b % 3) <= 1 && std::abs(a / 3 - b / 3) <= 1; };
    const Keystroke back{.key = Key::Backspace};
    const struct {
        Text typed;  // "<": Backspace; ">": Enter
        std::optional<std::vector<int>> word;
        bool wasCutShort = false;
    } steps[] = {
        {"C", {{0}}}, {"O", {{0, 3}}}, {"D", {{0, 3, 6}}},
        {"X", {}}, {"", {}}, {">", {}, true}, {">", {}},  // no tile has it, and a key that writes nothing
        {"<", {{0, 3}}}, {"<", {{0}}}, {"H", {{7}}},  // one tile with both letters
        {"A", {{7, 5}}}, {"T", {{7, 5, 2}}}, {"<", {{7, 5}}}, {">", {}}, {"X", {}}, {"T", {{7, 5, 2}}}, {">", {}, true},
        {"X", {}}, {"<", {{7, 5}}}, {">", {}},
    };
    WordTyping typing;
    WordTyping::Word laid;
    for (auto& [typed, expected, wasCutShort] : steps) {
        if (typed == ">") {
            EXPECT_EQ(typing.WasCutShort(laid), wasCutShort);
            continue;
        }
        const bool isBack = typed == "<";
        const auto word = typing.Press(isBack ? back : Keystroke{.text = typed}, laid, letters, isBack ? Text("") : typed, touch);
        EXPECT_EQ(word, expected) << typed;
        laid = word.value_or(laid);
    }
}
