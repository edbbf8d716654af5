// Cutting and joining texts.
#pragma once
#include "base/text.h"

namespace Base {

// The pieces between separators: of "" one empty piece, unless empty ones are left out.
std::vector<Text> Split(std::string_view text, std::string_view separator, bool skipEmpty = false);

template <std::ranges::input_range Range>
std::string Join(const Range& parts, std::string_view separator) {
    std::string joined;
    bool first = true;
    for (auto& part : parts) {
        if (!std::exchange(first, false)) joined += separator;
        Detail::Append(joined, part);
    }
    return joined;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to);

// Without white space of any script at the ends. A part of the text given: keep that alive.
std::string_view Trim(std::string_view text);
std::string_view TrimStart(std::string_view text);
std::string_view TrimEnd(std::string_view text);

}
