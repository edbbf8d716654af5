/*
 * Converts between UTF-8, code points and UTF-16, and looks up classes and case by binary search
 * in tables. Reading starts at TakeCodePoint, which shortens the caller's view by at least one
 * byte, so loops that run until the view is empty come to an end. AppendCodePoint is the way back
 * to UTF-8. Truncate adds up whole characters from FirstCharacter, which in turn asks ClassOf
 * which code points are marks.
 */
#include "base/unicode.h"

namespace Base {

namespace {

constexpr char32_t ReplacementCharacter = 0xFFFD;  // stands for invalid input

// Every character from `first` to `last`, in steps of `step`. Adding `distance` gives its other case.
struct CaseRun {
    char32_t first, last;
    int step, distance;
};

#include "base/unicode_table.inc"

}

// ---- UTF-8 ----

char32_t TakeCodePoint(std::string_view& rest) {
    // Reads 0 past the end. No following byte may be 0, so a sequence that is cut short fails the
    // range check below without a test of its own.
    auto byte = [&](size_t i) { return i < rest.size() ? uint8_t(rest[i]) : 0; };
    uint8_t lead = byte(0);
    if (lead < 0x80) {
        rest.remove_prefix(1);
        return lead;
    }
    int followingBytes = 0;  // how many bytes must follow
    // 0xC0 and 0xC1 could only begin overlong forms, and 0xF5 and above only code points that are
    // too large. They keep 0 following bytes and are invalid, like a continuation byte without a
    // lead.
    if (lead >= 0xC2 && lead < 0xE0) {
        followingBytes = 1;
    } else if ((lead & 0xF0) == 0xE0) {
        followingBytes = 2;
    } else if (lead >= 0xF0 && lead < 0xF5) {
        followingBytes = 3;
    }
    // The range of the second byte depends on the first one. This excludes overlong forms, surrogates, and
    // code points above U+10FFFF.
    uint8_t low = 0x80;
    if (lead == 0xE0) low = 0xA0;
    if (lead == 0xF0) low = 0x90;
    uint8_t high = 0xBF;
    if (lead == 0xED) high = 0x9F;
    if (lead == 0xF4) high = 0x8F;
    // The mask keeps the payload of the lead byte: 5, 4 or 3 bits for 1, 2 or 3 following bytes.
    // For "€", E2 82 AC, the code grows from 0x2 to 0x82 to 0x20AC.
    char32_t code = lead & (0x3F >> followingBytes);
    int length = 1;
    for (; length <= followingBytes && byte(length) >= low && byte(length) <= high; ++length) {
        code = code << 6 | (byte(length) & 0x3F);
        // Only the second byte can have a narrower range.
        low = 0x80;
        high = 0xBF;
    }
    // Removes just the bytes that fit together, so the byte that broke a sequence is read again as
    // a new start. "\xE2\x82z" gives one U+FFFD and then "z".
    rest.remove_prefix(length);
    return followingBytes && length == followingBytes + 1 ? code : ReplacementCharacter;
}

void AppendCodePoint(std::string& text, char32_t code) {
    // Surrogates and codes that are too large have no valid UTF-8 form, so the text stays valid
    // whatever the caller passes.
    if (code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) code = ReplacementCharacter;
    if (code < 0x80) {
        text += char(code);
        return;
    }
    int followingBytes = 3;  // how many bytes follow the first one
    if (code < 0x800) {
        followingBytes = 1;
    } else if (code < 0x10000) {
        followingBytes = 2;
    }
    // The cast drops the bits above the lowest 8, which turns the shifted 0xF0 into 0xC0, 0xE0 or
    // 0xF0. For "é", 0xE9, the lead is 0xC0 | 3 = 0xC3, and the loop adds 0x80 | 0x29 = 0xA9.
    text += char(0xF0 << (3 - followingBytes) | code >> 6 * followingBytes);
    while (followingBytes > 0) {
        --followingBytes;
        text += char(0x80 | (code >> 6 * followingBytes & 0x3F));
    }
}

std::u32string CodePoints(std::string_view text) {
    std::u32string codes;
    while (!text.empty()) codes += TakeCodePoint(text);
    return codes;
}

std::string FromCodePoints(std::u32string_view codes) {
    std::string text;
    for (char32_t code : codes) AppendCodePoint(text, code);
    return text;
}

bool IsUtf8(std::string_view text) {
    while (!text.empty()) {
        auto before = text;
        // A text may really contain U+FFFD. Its own three bytes tell it apart from the replacement
        // for invalid input.
        if (TakeCodePoint(text) == ReplacementCharacter && !before.starts_with("\xEF\xBF\xBD")) return false;
    }
    return true;
}

// ---- UTF-16 ----

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    while (!text.empty()) {
        char32_t code = TakeCodePoint(text);
        if (code >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 that pairs don't store.
            // U+1F600 becomes 0xD7C0 + 0x7D = 0xD83D and 0xDC00 + 0x200 = 0xDE00.
            units += char16_t(0xD7C0 + (code >> 10));
            units += char16_t(0xDC00 + (code & 0x3FF));
        } else {
            units += char16_t(code);
        }
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t code = units[i];
        const char16_t next = i + 1 < units.size() ? units[i + 1] : 0;
        const bool isPair = code >= 0xD800 && code < 0xDC00 && next >= 0xDC00 && next < 0xE000;
        if (isPair) {
            code = 0x10000 + ((code - 0xD800) << 10) + (next - 0xDC00);
            ++i;
        }
        // A surrogate without its partner arrives here unchanged, and AppendCodePoint replaces it.
        AppendCodePoint(text, code);
    }
    return text;
}

size_t Utf16Length(std::string_view text) {
    size_t units = 0;
    while (!text.empty()) units += TakeCodePoint(text) >= 0x10000 ? 2 : 1;
    return units;
}

// ---- Whole characters ----

std::string_view FirstCharacter(std::string_view text) {
    constexpr char32_t joiner = 0x200D;
    auto isFlagLetter = [](char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; };  // a flag has two of them
    if (text.empty()) return text;
    auto rest = text;
    char32_t last = TakeCodePoint(rest);
    bool isHalfFlag = isFlagLetter(last);
    while (!rest.empty()) {
        auto after = rest;
        char32_t next = TakeCodePoint(after);
        const bool isMark = ClassOf(next) == CharClass::Mark || next == joiner;
        // Letters below U+2190 aren't drawn into the character by a joiner, so an "a" after one
        // starts a new character.
        const bool isJoinedSymbol = last == joiner && next >= 0x2190;
        const bool isSkinTone = next >= 0x1F3FB && next <= 0x1F3FF;
        const bool isRegion = next >= 0xE0020 && next < 0xE0080;  // for flags such as that of Wales
        const bool isOtherHalfOfFlag = isHalfFlag && isFlagLetter(next);
        const bool isLineEnd = last == '\r' && next == '\n';
        if (!isMark && !isJoinedSymbol && !isSkinTone && !isRegion && !isOtherHalfOfFlag && !isLineEnd) break;
        // A flag ends after its second letter. Without this, a row of flags would count as a
        // single character.
        isHalfFlag = false;
        last = next;
        rest = after;
    }
    return text.substr(0, text.size() - rest.size());
}

std::string_view Truncate(std::string_view text, size_t utf16Units) {
    size_t bytes = 0;
    while (bytes < text.size()) {
        auto character = FirstCharacter(text.substr(bytes));
        size_t units = Utf16Length(character);
        // Tested before the subtraction, which therefore can't wrap around. A character that
        // doesn't fit ends the result, even if a shorter one follows.
        if (units > utf16Units) break;
        utf16Units -= units;
        bytes += character.size();
    }
    return text.substr(0, bytes);
}

// ---- Classes and case ----

CharClass ClassOf(char32_t code) {
    // An entry of classStarts is the first code point of a range, shifted by 4 bits, and the class of that
    // range.
    auto next = std::ranges::upper_bound(classStarts, uint32_t(code) << 4 | 15);
    // The 15 makes the search pass an entry that starts exactly at `code`, whatever its class, so
    // next[-1] is the range that contains it. This needs a sorted table whose first range starts
    // at 0.
    return CharClass(next[-1] & 15);
}

static char32_t ChangeCase(std::span<const CaseRun> runs, char32_t code) {
    // Finds the first run that doesn't end before `code`, so the runs must be sorted and must not
    // overlap. With a step of 2, codes at odd distances from `first` stay as they are.
    auto run = std::ranges::lower_bound(runs, code, {}, &CaseRun::last);
    bool isInRun = run != runs.end() && code >= run->first && (code - run->first) % run->step == 0;
    return isInRun ? code + run->distance : code;
}
char32_t ToUpper(char32_t code) {
    return ChangeCase(upperRuns, code);
}
char32_t ToLower(char32_t code) {
    return ChangeCase(lowerRuns, code);
}

std::string ToUpper(std::string_view text) {
    std::string upper;
    while (!text.empty()) AppendCodePoint(upper, ToUpper(TakeCodePoint(text)));
    return upper;
}
std::string ToLower(std::string_view text) {
    std::string lower;
    while (!text.empty()) AppendCodePoint(lower, ToLower(TakeCodePoint(text)));
    return lower;
}

char32_t WithoutAccent(char32_t letter) {
    char32_t small = ToLower(letter);
    auto found = std::ranges::lower_bound(accented, small, {}, &std::pair<uint16_t, uint16_t>::first);
    if (found == std::end(accented) || found->first != small) return letter;
    // The table is searched by small letters, so the base of a capital has to be raised again: "Ώ"
    // goes by way of "ώ" and "ω" to "Ω".
    return small == letter ? found->second : ToUpper(char32_t(found->second));
}

bool EqualIgnoreCase(std::string_view a, std::string_view b) {
    // Sizes can't be compared up front, because case can change the number of bytes: "ı" has two
    // and equals "I", which has one.
    while (!a.empty() && !b.empty()) {
        if (ToUpper(TakeCodePoint(a)) != ToUpper(TakeCodePoint(b))) return false;
    }
    return a.empty() && b.empty();
}

}
