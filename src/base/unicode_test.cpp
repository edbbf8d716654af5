/*
 * Checks the conversions between encodings, the reading of invalid bytes, truncation, and the
 * tables for case and classes. The samples mix scripts and lengths, since an error in a range or a
 * shift may show in only one of them.
 */
#include "base/unicode.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(Unicode, ConvertsBetweenEncodings) {
    // The characters take 1, 2, 3 and 4 bytes, so each length of a UTF-8 sequence is read and
    // written.
    std::string text = "aé€😀";
    EXPECT_EQ(CodePoints(text), U"aé€😀");
    EXPECT_EQ(FromCodePoints(U"aé€😀"), text);
    EXPECT_EQ(ToUtf16(text), u"aé€😀");
    EXPECT_EQ(FromUtf16(u"aé€😀"), text);
    EXPECT_EQ(Utf16Length(text), 5u);
    // The "a" separates the two halves, so each is replaced on its own.
    EXPECT_EQ(FromUtf16(std::u16string{0xD83D, 'a', 0xDE00}), "\uFFFDa\uFFFD");
}

TEST(Unicode, InvalidBytesAreReplacedNotDropped) {
    const std::pair<std::string, std::string> cases[] = {
        {"a\x80z", "a\uFFFDz"},                                   // no lead byte
        {"\xE2\x82z", "\uFFFDz"},                                 // cut short
        {"\xE2\x82", "\uFFFD"},                                   // cut short at the end of the text
        {"\xC0\xAF", "\uFFFD\uFFFD"},                             // long form of "/"
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},                   // half of a pair
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},         // beyond the last code point
    };
    for (auto& [text, read] : cases) {
        EXPECT_EQ(FromCodePoints(CodePoints(text)), read);
        // The input is refused, but what was read from it is valid, because U+FFFD written out as
        // a character is allowed.
        EXPECT_FALSE(IsUtf8(text));
        EXPECT_TRUE(IsUtf8(read));
    }
}

TEST(Unicode, TruncationKeepsCharactersWhole) {
    struct {
        std::string_view text;
        size_t units;
        std::string_view cut;
    } cases[] = {
        {"abc", 2, "ab"},
        {"abc", 9, "abc"},
        {"a😀", 2, "a"},
        {"a😀", 3, "a😀"},
        {"ee\u0301", 2, "e"},        // the accent is a code point of its own
        {"🇩🇪🇫🇷", 6, "🇩🇪"},           // two flags
        {"a👩‍👧", 4, "a"},             // two people joined into one character
        {"a👍🏽", 3, "a"},
    };
    // Two flags have 4 units each, so after the first one 2 of the 6 are left and the second is
    // dropped whole. The two joined people need 2 + 1 + 2 = 5 units, but only 3 are left after the
    // "a".
    for (auto& c : cases) EXPECT_EQ(Truncate(c.text, c.units), c.cut) << c.text;
}

TEST(Unicode, KnowsUpperCaseLowerCaseAndCharacterClasses) {
    // Changing case and back may not restore a text: "ς" becomes "Σ", which becomes "σ".
    EXPECT_EQ(ToUpper("azéñœÿαωςяёıß1"), "AZÉÑŒŸΑΩΣЯЁIß1");
    EXPECT_EQ(ToLower("AZÉÑŒŸΑΩΣЯЁİẞ1"), "azéñœÿαωσяёiß1");
    EXPECT_TRUE(EqualIgnoreCase("Señor", "SEÑOR"));
    EXPECT_FALSE(EqualIgnoreCase("Señor", "SEÑORA"));

    const std::pair<CharClass, std::u32string_view> classes[] = {
        {CharClass::Letter, U"aZéßЖςأ中ʼ"},
        {CharClass::Digit, U"09٣"},
        {CharClass::Number, U"½Ⅳ²"},
        {CharClass::Mark, U"\u0301\uFE0F"},
        {CharClass::Punctuation, U".-_'@«¿"},
        {CharClass::Symbol, U"+$€😀"},
        {CharClass::Space, U" \t\n\u00A0\u2028"},
        {CharClass::Other, U"\x01\u200B"},
    };
    for (auto& [kind, codes] : classes) {
        for (char32_t code : codes) EXPECT_EQ(ClassOf(code), kind) << std::hex << uint32_t(code);
    }
}
