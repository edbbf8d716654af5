#include "rules/word_filter/all_language_bad_word_filter.h"

#include "base/files.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"

namespace Lexaro {

static constexpr std::string_view SYMBOL_REPLACEMENTS = "@#$%&*";
static constexpr std::pair<std::string_view, std::string_view> SYMBOL_CONVERSION[] = {
    {"$", "s"},
    {"#", "h"},
    {"@", "a"},
    {"&", "and"},
    {"!", "i"},
    {"+", "t"},
    {"/", "l"},
    {"\\", "l"},
    {"()", "o"},
    {"1", "l"},
    {"8", "ate"},
    {"5", "s"},
    {"0", "o"},
    {"3", "e"},
    {"ç", "c"},
    {"é", "e"},
    {"â", "a"},
    {"ê", "e"},
    {"î", "i"},
    {"ô", "o"},
    {"û", "u"},
    {"à", "a"},
    {"è", "e"},
    {"ì", "i"},
    {"ò", "o"},
    {"ù", "u"},
    {"á", "a"},
    {"í", "i"},
    {"ó", "o"},
    {"ú", "u"},
    {"Á", "a"},
    {"É", "e"},
    {"Í", "i"},
    {"Ó", "o"},
    {"Ú", "u"},
    {"Â", "a"},
    {"Ê", "e"},
    {"Î", "i"},
    {"Ô", "o"},
    {"Û", "u"},
    {"Ñ", "n"},
    {"ä", "a"},
    {"ö", "o"},
    {"ü", "u"},
    {"ñ", "n"},
};

AllLanguageBadWordFilter::AllLanguageBadWordFilter(const std::filesystem::path& list) {
    auto file = ReadFile(list);
    if (!file) throw IoError("cannot read the list of bad words, " + list.string());
    for (auto& line : Split(AsChars(*file), "\n", true)) {
        if (!line.View().starts_with('#')) {
            for (auto& entry : Split(Trim(line), " ", true)) AddEntry(entry);
        }
    }
}

// "kiss/es/ing" adds "kiss", "kisses" and "kissing". "kiss-/es" adds only "kisses".
void AllLanguageBadWordFilter::AddEntry(std::string_view entry) {
    if (entry.ends_with('*')) {
        _badBeginnings.emplace_back(entry.substr(0, entry.size() - 1));
        return;
    }
    auto parts = Split(entry, "/");
    std::string stem = parts.front().Str();
    if (stem.ends_with('-')) {
        stem.pop_back();
    } else {
        _badWords.insert(stem);
    }
    for (size_t i = 1; i < parts.size(); ++i) _badWords.insert(stem + parts[i].Str());
}

std::string AllLanguageBadWordFilter::ConvertSymbolsInWord(std::string_view text) {
    std::string converted(text);
    for (auto [symbol, letters] : SYMBOL_CONVERSION) {
        if (converted.find(symbol) != std::string::npos) converted = Replace(converted, symbol, letters);
    }
    return converted;
}

bool AllLanguageBadWordFilter::IsListed(std::string_view word) const {
    return _badWords.contains(word) ||
        std::ranges::any_of(_badBeginnings, [&](auto& beginning) { return word.starts_with(beginning); });
}

bool AllLanguageBadWordFilter::IsBadWord(std::string_view word) const {
    // Computer players ask this for thousands of moves, and most of these words need no conversion.
    if (std::ranges::all_of(word, [](char c) { return c >= 'a' && c <= 'z'; })) return IsListed(word);

    const std::string lower = ToLower(word);
    auto letters = CodePoints(lower);
    std::erase_if(letters, [](char32_t c) { return !IsLetter(c); });
    return IsListed(FromCodePoints(letters)) || IsListed(ConvertSymbolsInWord(lower));
}

bool AllLanguageBadWordFilter::ContainsBadWord(std::string_view phrase) const {
    return std::ranges::any_of(Split(phrase, " ", true), [this](auto& piece) { return IsBadWord(piece); });
}

bool AllLanguageBadWordFilter::IsBadOrPlural(std::string_view word) const {
    const std::string lower = ToLower(word);
    for (std::string_view ending : {"", "s", "es"}) {
        if (!lower.ends_with(ending)) continue;
        const std::string stem = lower.substr(0, lower.size() - ending.size());
        if (IsBadWord(stem) || IsBadWord(ConvertSymbolsInWord(stem))) return true;
    }
    return false;
}

std::string AllLanguageBadWordFilter::RunFilter(std::string_view input, bool atPunctuation) const {
    auto text = CodePoints(input);
    auto isSeparator = [atPunctuation](
                           char32_t c) { return atPunctuation ? !IsLetterOrDigit(c) : c == U' '; };
    auto randomSymbol = [] {
        const int index = ThreadSafeRandom::Random().Next(int(SYMBOL_REPLACEMENTS.size()));
        return char32_t(SYMBOL_REPLACEMENTS[index]);
    };
    for (auto begin = text.begin(); begin != text.end();) {
        auto end = std::find_if(begin, text.end(), isSeparator);
        if (IsBadOrPlural(FromCodePoints({begin, end}))) std::generate(begin, end, randomSymbol);
        begin = std::find_if_not(end, text.end(), isSeparator);
    }
    return FromCodePoints(text);
}

bool IsOffensiveWord(std::string_view word) {
    return Service<IBadWordFilter>()->IsBadWord(word) || Service<UnplayedWords>()->IsBadWord(word);
}

}
