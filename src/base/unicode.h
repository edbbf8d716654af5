// Unicode characters. Texts are UTF-8 everywhere, but rules about their length count UTF-16 units, as the
// server does. Bytes that aren't valid UTF-8 are read as U+FFFD, and so are single surrogates in UTF-16.
#pragma once
#include "base/text.h"

namespace Base {

// Removes the first code point from `rest`, which must not be empty, and returns it.
char32_t TakeCodePoint(std::string_view& rest);
void AppendCodePoint(std::string& text, char32_t code);
std::u32string CodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view codes);
bool IsUtf8(std::string_view text);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);
size_t Utf16Length(std::string_view text);

// Returns the first character as people count them: a letter with its accents, a flag, or a family that is
// joined into one picture.
std::string_view FirstCharacter(std::string_view text);
// Returns the longest start of the text that consists of whole characters and has at most `utf16Units` units.
std::string_view Truncate(std::string_view text, size_t utf16Units);

// ---- Classes ----

enum class CharClass : uint8_t { Other, Letter, Digit, Number, Mark, Punctuation, Symbol, Space };

CharClass ClassOf(char32_t code);  // Digit: of any script; Number: such as "½" and "Ⅳ"
inline bool IsLetter(char32_t c) {
    return ClassOf(c) == CharClass::Letter;
}
inline bool IsDigit(char32_t c) {
    return ClassOf(c) == CharClass::Digit;
}
inline bool IsLetterOrDigit(char32_t c) {
    return IsLetter(c) || IsDigit(c);
}
inline bool IsSpace(char32_t c) {
    return ClassOf(c) == CharClass::Space;
}

// ---- Case ----

// The rules are the same in every language. One character always becomes one character, so "ß" has no upper
// case.

char32_t ToUpper(char32_t code);  // also "ı" to "I"
char32_t ToLower(char32_t code);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualIgnoreCase(std::string_view a, std::string_view b);

char32_t WithoutAccent(char32_t letter);  // "é" to "e", "Ώ" to "Ω"

}
