/*
 * Passes on the words of the sources as they are, with the forms that the spelling dictionary
 * gives for each entry, and has helpers that compare a word with a list written as one string.
 * IsAnyOf and EndsWithAny share AnyPart, which stops at the first match.
 */
#include "wordgraph/grammars.h"

#include "base/unicode.h"

namespace Lexaro {

void PlainWords(Sources sources, const Take& take) {
    for (auto& text : sources.texts) {
        for (auto& line : text) take(CodePoints(line));
    }
    for (auto& entry : sources.spelling.Entries()) {
        std::ranges::for_each(sources.spelling.Forms(entry), take);
    }
}

// `words` is in UTF-8 or UTF-32.
template <class View>
static bool AnyPart(View words, const auto& matches) {
    // Two spaces in a row make an empty part. Every word ends with that, so EndsWithAny would then
    // be true for all words.
    return std::ranges::any_of(
        std::views::split(words, ' '), [&](auto part) { return matches(View(part.begin(), part.end())); });
}

std::vector<std::u32string> Parts(std::u32string_view words) {
    std::vector<std::u32string> parts;
    for (auto part : std::views::split(words, U' ')) parts.emplace_back(part.begin(), part.end());
    return parts;
}

bool IsAnyOf(std::u32string_view word, std::u32string_view words) {
    return AnyPart(words, [&](auto other) { return word == other; });
}
bool IsAnyOf(std::string_view word, std::string_view words) {
    return AnyPart(words, [&](auto other) { return word == other; });
}

bool EndsWithAny(std::u32string_view word, std::u32string_view endings) {
    return AnyPart(endings, [&](auto ending) { return word.ends_with(ending); });
}
bool EndsWithAny(std::string_view word, std::string_view endings) {
    return AnyPart(endings, [&](auto ending) { return word.ends_with(ending); });
}

}
