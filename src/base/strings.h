// Functions that split, join, replace and trim texts.
#pragma once
#include "base/text.h"

namespace Base {

// Returns the pieces between the separators. An empty text has one empty piece, which `skipEmpty` leaves out,
// too.
std::vector<Text> Split(std::string_view text, std::string_view separator, bool skipEmpty = false);

// Returns the lines of a file that people edit, without their ends. Windows ends lines with "\r\n", and some
// editors begin a file with a byte order mark. The lines point into `text`, which must outlive them.
std::vector<std::string_view> SplitLines(std::string_view text);

template <std::ranges::input_range Range>
std::string Join(const Range& parts, std::string_view separator) {
    std::string joined;
    bool isFirst = true;
    for (auto& part : parts) {
        if (!std::exchange(isFirst, false)) joined += separator;
        Detail::Append(joined, part);
    }
    return joined;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to);

// Removes white space of any script from both ends, the start or the end. The result points into `text`,
// which must outlive it.
std::string_view Trim(std::string_view text);
std::string_view TrimStart(std::string_view text);
std::string_view TrimEnd(std::string_view text);

}
