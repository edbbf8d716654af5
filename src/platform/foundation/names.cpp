/*
 * Checks e-mail addresses and display names, and reduces names to simpler characters.
 * IsValidEmailAddress splits at the first @ and has IsMailbox and IsDomain check the halves, while
 * LooksLikeEmailAddress only compares the positions of the @, the last dot and blanks. PlainName
 * and IsValidDisplayName share IsNameCharacter, but PlainName checks neither length nor bad words,
 * so its result can still be refused.
 */
#include "platform/foundation/names.h"

#include "base/strings.h"
#include "base/unicode.h"

namespace Kindrel {

namespace {

bool IsAsciiLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

// Whether the text has only letters, digits, combining marks, underscores and hyphens.
bool IsWord(std::string_view text) {
    return std::ranges::all_of(CodePoints(text), [](char32_t c) {
        return IsLetterOrDigit(c) || ClassOf(c) == CharClass::Mark || c == '_' || c == '-';
    });
}

// Checks the part before the @. `runs` are its pieces between dots.
bool IsMailbox(const std::vector<Text>& runs) {
    // A single character must be an ASCII letter: "a" passes and "7" doesn't, though "77" does.
    if (runs.size() == 1 && CodePoints(runs[0]).size() == 1) return IsAsciiLetter(runs[0].Str()[0]);
    return std::ranges::all_of(runs, [](const Text& run) { return !run.Empty() && IsWord(run); });
}

// Whether the text is a number from 0 to 255, as in an IP address.
bool IsAddressByte(std::string_view digits) {
    int value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    // from_chars accepts a minus and stops at the first character that isn't a digit. So '-' is
    // refused, and `end` must be the end of the text: "12a" fails.
    return digits.size() <= 3 && !digits.empty() && digits[0] != '-' && error == std::errc() &&
        end == digits.data() + digits.size() && value <= 255;
}

// Checks the part after the @. `labels` are its pieces between dots.
bool IsDomain(std::vector<Text> labels) {
    if (labels.size() == 4 && std::ranges::all_of(labels, IsAddressByte)) return true;
    auto topLevel = labels.back();
    labels.pop_back();
    auto isLabel = [](const Text& label) {
        return !label.Empty() && IsAsciiLetter(label.Str()[0]) && CodePoints(label).size() >= 2 &&
            IsWord(label);
    };
    // With a single piece, such as "localhost", no label is left before the top level, so the
    // domain is refused.
    if (labels.empty() || topLevel.Size() < 2 || topLevel.Size() > 4) return false;
    return std::ranges::all_of(topLevel.View(), IsAsciiLetter) && std::ranges::all_of(labels, isLabel);
}

bool IsGreekOrCyrillic(char32_t c) {
    return c >= 0x370 && c < 0x500;
}

bool IsNameCharacter(char32_t c) {
    return c == ',' || c == '.' || c == ' ' || (IsLetterOrDigit(c) && (c < 0x80 || IsGreekOrCyrillic(c)));
}

}

bool IsValidEmailAddress(std::string_view address) {
    size_t at = address.find('@');
    if (at == address.npos) return false;
    return IsMailbox(Split(address.substr(0, at), ".")) && IsDomain(Split(address.substr(at + 1), "."));
}

bool LooksLikeEmailAddress(std::string_view address) {
    const size_t at = address.find('@');
    const size_t dot = address.rfind('.');
    const bool hasBlanks = address.find_first_of(" \t\r\n") != address.npos;
    // Without a dot, `dot` is npos and fails the last comparison. An empty text already fails the
    // count, before size() - 1 could wrap around.
    return !hasBlanks && std::ranges::count(address, '@') == 1 && at > 0 && at + 1 < dot &&
        dot < address.size() - 1;
}

bool IsValidDisplayName(std::string_view name, bool (*isBadWord)(std::string_view word)) {
    name = Trim(name);
    auto characters = CodePoints(name);
    int length = int(Utf16Length(name));
    if (length < DisplayNameMinLength || length > DisplayNameMaxLength) return false;
    if (!std::ranges::all_of(characters, IsNameCharacter)) return false;
    std::erase_if(characters, [](char32_t c) { return !IsLetterOrDigit(c); });
    // The second check is made without commas, dots and blanks, so that "b.a d" is also tested as
    // "bad".
    return !isBadWord(name) && !isBadWord(FromCodePoints(characters));
}

std::string PlainName(std::string_view name, bool isGerman) {
    static constexpr std::pair<char32_t, std::string_view> replacements[] = {{U'-', " "}, {U'ß', "ss"},
        {U'ı', "i"}, {U'İ', "I"}, {U'æ', "ae"}, {U'Æ', "Ae"}, {U'œ', "oe"}, {U'Œ', "Oe"}, {U'ø', "o"},
        {U'Ø', "O"}, {U'ł', "l"}, {U'Ł', "L"}, {U'đ', "d"}, {U'Đ', "D"}, {U'ð', "d"}, {U'Ð', "D"},
        {U'þ', "th"}, {U'Þ', "Th"}, {U'ħ', "h"}, {U'Ħ', "H"}};
    std::string plain;
    for (char32_t c : CodePoints(name)) {
        // Must come before the steps below, which would drop the accent without adding an e:
        // "schön" becomes "schoen" in German, otherwise "schon".
        if (isGerman && std::u32string_view(U"äöüÄÖÜ").find(c) != std::u32string_view::npos) {
            AppendCodePoint(plain, WithoutAccent(c));
            plain += 'e';
            continue;
        }
        auto replacement = std::ranges::find(replacements, c, &std::pair<char32_t, std::string_view>::first);
        if (replacement != std::end(replacements)) {
            plain += replacement->second;
        } else if (IsNameCharacter(c)) {
            // A character that neither this step nor the next accepts is left out.
            AppendCodePoint(plain, c);
        } else if (IsNameCharacter(WithoutAccent(c))) {
            AppendCodePoint(plain, WithoutAccent(c));
        }
    }
    return plain;
}

bool IsValidCharSet(std::string_view name) {
    // Wider than IsNameCharacter: all of ASCII passes here, and so does punctuation from any
    // script.
    return std::ranges::all_of(CodePoints(name),
        [](char32_t c) { return c < 0x80 || IsGreekOrCyrillic(c) || ClassOf(c) == CharClass::Punctuation; });
}

}
