// Characters beyond ASCII. Texts are UTF-8 everywhere; lengths that rules speak of count UTF-16 units, as the server does.
// Bytes that are no UTF-8 read as U+FFFD, and so do halves of a pair in UTF-16.
#pragma once
#include "base/text.h"

namespace Base {

// Takes the first code point off a text that is not empty.
char32_t TakeCodePoint(std::string_view& rest);
void AppendCodePoint(std::string& text, char32_t code);
std::u32string CodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view codes);
bool IsUtf8(std::string_view text);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);
size_t Utf16Length(std::string_view text);

// The first character as a person counts them: a letter with its accents, a flag, a family joined into one picture.
std::string_view FirstCharacter(std::string_view text);
// The longest start of the text that ends with a whole character and has at most that many UTF-16 units.
std::string_view Truncate(std::string_view text, size_t utf16Units);

// ---- Classes ----

enum class CharClass : uint8_t { Other, Letter, Digit, Number, Mark, Punctuation, Symbol, Space };

CharClass ClassOf(char32_t code);  // Digit: of any script; Number: "½", "Ⅳ"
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

// ---- Case, the same in every language: one character for one, so that "ß" stays in upper case ----

char32_t ToUpper(char32_t code);  // also "ı" to "I"
char32_t ToLower(char32_t code);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualIgnoreCase(std::string_view a, std::string_view b);

char32_t WithoutAccent(char32_t letter);  // "é" to "e", "Ώ" to "Ω"

}
