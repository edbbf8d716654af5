/*
 * Cuts and rebuilds UTF-8 texts by moving the start or end of a view, and copies characters only
 * where a result has to own them. Split and Replace search for byte sequences, while the trimming
 * functions decode code points, so that white space of several bytes is recognized. Trim runs
 * TrimStart first and gives TrimEnd only what that left over.
 */
#include "base/strings.h"

#include "base/unicode.h"

namespace Base {

std::vector<Text> Split(std::string_view text, std::string_view separator, bool skipEmpty) {
    std::vector<Text> pieces;
    for (;;) {
        // An empty separator would be found at 0 each time and the loop would never end, so the
        // whole text becomes one piece.
        size_t end = separator.empty() ? text.npos : text.find(separator);
        auto piece = text.substr(0, end);
        if (!skipEmpty || !piece.empty()) pieces.push_back(piece);
        if (end == text.npos) return pieces;
        text.remove_prefix(end + separator.size());
    }
}

std::vector<std::string_view> SplitLines(std::string_view text) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        auto line = text.substr(0, text.find('\n'));
        // The last line may lack a '\n'. For "b" the limit removes 1 byte, where size + 1 would go
        // past the end.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        if (line.ends_with('\r')) line.remove_suffix(1);
        lines.push_back(line);
    }
    return lines;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    if (from.empty()) return std::string(text);
    std::string out;
    size_t at = text.find(from);
    while (at != text.npos) {
        out += text.substr(0, at);
        out += to;
        text.remove_prefix(at + from.size());
        at = text.find(from);
    }
    out += text;
    return out;
}

std::string_view TrimStart(std::string_view text) {
    while (!text.empty()) {
        auto rest = text;
        if (!IsSpace(TakeCodePoint(rest))) break;
        text = rest;
    }
    return text;
}

std::string_view TrimEnd(std::string_view text) {
    while (!text.empty()) {
        size_t start = text.size() - 1;
        while (start > 0 && (text[start] & 0xC0) == 0x80) --start;
        auto last = text.substr(start);
        // Something is left of `last` if its bytes aren't one valid character.
        if (!IsSpace(TakeCodePoint(last)) || !last.empty()) break;
        text = text.substr(0, start);
    }
    return text;
}

std::string_view Trim(std::string_view text) {
    return TrimEnd(TrimStart(text));
}

}
