#include "base/unicode.h"

namespace Base {

namespace {

constexpr char32_t broken = 0xFFFD;

// Characters from first to last, in steps, whose other case lies at the same distance.
struct CaseRun {
    char32_t first, last;
    int step, distance;
};

#include "base/unicode_table.inc"

}

// ---- UTF-8 ----

char32_t TakeCodePoint(std::string_view& rest) {
    auto byte = [&](size_t i) { return i < rest.size() ? uint8_t(rest[i]) : 0; };
    uint8_t lead = byte(0);
    if (lead < 0x80) {
        rest.remove_prefix(1);
        return lead;
    }
    int more = lead >= 0xC2 && lead < 0xE0 ? 1
        : (lead & 0xF0) == 0xE0            ? 2
        : lead >= 0xF0 && lead < 0xF5      ? 3
                                           : 0;
    // What the second byte may be: no long forms, no halves of pairs, nothing above U+10FFFF.
    uint8_t low = lead == 0xE0 ? 0xA0
        : lead == 0xF0         ? 0x90
                               : 0x80,
            high = lead == 0xED ? 0x9F
        : lead == 0xF4          ? 0x8F
                                : 0xBF;
    char32_t code = lead & (0x3F >> more);
    int taken = 1;
    for (; taken <= more && byte(taken) >= low && byte(taken) <= high; ++taken) {
        code = code << 6 | (byte(taken) & 0x3F);
        low = 0x80;
        high = 0xBF;
    }
    rest.remove_prefix(taken);
    return more && taken == more + 1 ? code : broken;
}

void AppendCodePoint(std::string& text, char32_t code) {
    if (code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) code = broken;
    if (code < 0x80) {
        text += char(code);
        return;
    }
    int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    text += char(0xF0 << (3 - more) | code >> 6 * more);
    while (more--) text += char(0x80 | (code >> 6 * more & 0x3F));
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
        if (TakeCodePoint(text) == broken && !before.starts_with("\xEF\xBF\xBD")) return false;
    }
    return true;
}

// ---- UTF-16 ----

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    while (!text.empty()) {
        char32_t code = TakeCodePoint(text);
        if (code >= 0x10000) {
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
        if (code >= 0xD800 && code < 0xDC00 && i + 1 < units.size() && units[i + 1] >= 0xDC00 &&
            units[i + 1] < 0xE000) {
            code = 0x10000 + ((code - 0xD800) << 10) + (units[++i] - 0xDC00);
        }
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
    auto flagLetter = [](char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; };
    if (text.empty()) return text;
    auto rest = text;
    char32_t last = TakeCodePoint(rest);
    bool halfFlag = flagLetter(last);
    while (!rest.empty()) {
        auto after = rest;
        char32_t next = TakeCodePoint(after);
        bool belongs = ClassOf(next) == CharClass::Mark || next == joiner ||
            (last == joiner && next >= 0x2190) ||
                       // skin, region
            (next >= 0x1F3FB && next <= 0x1F3FF) || (next >= 0xE0020 && next < 0xE0080) ||
            (halfFlag && flagLetter(next)) || (last == '\r' && next == '\n');
        if (!belongs) break;
        halfFlag = false;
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
        if (units > utf16Units) break;
        utf16Units -= units;
        bytes += character.size();
    }
    return text.substr(0, bytes);
}

// ---- Classes and case ----

CharClass ClassOf(char32_t code) {
    auto next = std::ranges::upper_bound(classStarts, uint32_t(code) << 4 | 15);
    return CharClass(next[-1] & 15);
}

static char32_t Change(std::span<const CaseRun> runs, char32_t code) {
    auto run = std::ranges::lower_bound(runs, code, {}, &CaseRun::last);
    bool inside = run != runs.end() && code >= run->first && (code - run->first) % run->step == 0;
    return inside ? code + run->distance : code;
}
char32_t ToUpper(char32_t code) {
    return Change(upperRuns, code);
}
char32_t ToLower(char32_t code) {
    return Change(lowerRuns, code);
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
    return small == letter ? found->second : ToUpper(char32_t(found->second));
}

bool EqualIgnoreCase(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty()) {
        if (ToUpper(TakeCodePoint(a)) != ToUpper(TakeCodePoint(b))) return false;
    }
    return a.empty() && b.empty();
}

}
