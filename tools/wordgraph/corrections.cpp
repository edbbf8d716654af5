/*
 * Turns the corrections file into sets that tell whether a word may be in one particular list.
 * Line splits each row into its kind, locales and words, the constructor spells the words and puts
 * them into the set of that kind, and Allow answers from these sets. Words of `=` and `-*` lines
 * wait in local sets until the whole file is read, so the order of the lines doesn't matter.
 */
#include "wordgraph/corrections.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "wordgraph/sources.h"

namespace Lexaro {

namespace {

// Such as "-common en-us surf chatt : a ano".
struct Line {
    explicit Line(const std::string& text) : kind(text.substr(0, text.find(' '))) {
        const auto parts = Split(text.substr(kind.size()), " : ");
        const auto beginnings = Split(parts[0], " ", /*skipEmpty=*/true);
        std::vector<Text> endings = {""};
        if (parts.size() > 1) endings = Split(parts[1], " ", /*skipEmpty=*/true);
        if (kind == "-s") endings = {"", "s", "es"};

        // The locales end at the first part that ToGameLocale doesn't know. So the example above
        // has the locale en-us and four words: surfa, surfano, chatta and chattano.
        const auto firstWord = std::ranges::find(beginnings, GameLocale::Unknown, ToGameLocale);
        locales.assign(beginnings.begin(), firstWord);
        for (auto& beginning : std::span(firstWord, beginnings.end())) {
            for (auto& ending : endings) words.emplace_back(beginning, ending);
        }
    }

    bool IsFor(const Text& locale) const {
        return locales.empty() || std::ranges::find(locales, locale) != locales.end();
    }

    std::string kind;
    std::vector<Text> locales;
    std::vector<std::pair<Text, Text>> words;  // each beginning with each ending
};

}

Corrections::Corrections(const std::string& path, const DawgFile& list) {
    // Where the words of each kind of line go. Some kinds don't matter for this list.
    std::unordered_set<std::string> unused, wrongBeginnings, complete;
    const bool isShorter = list.DawgType != DawgType::Full;
    const bool isFamiliar = list.DawgType == DawgType::Familiar;
    // Words that go to `unused` are still spelled below, so a wrong letter stops the tool even if
    // this list ignores the kind.
    const std::map<std::string, std::unordered_set<std::string>*> kinds = {{"+", &_missing}, {"-", &_wrong},
        {"-s", &_wrong}, {"-*", &wrongBeginnings}, {"-common", isShorter ? &_unknown : &unused},
        {"-familiar", isFamiliar ? &_unknown : &unused}, {"=", &complete}};

    const Speller speller(list.Locale);
    size_t lineNumber = 0;
    for (auto& text : ReadLines(path)) {
        const std::string place = Concat(path, ':', ++lineNumber, ": ");
        if (text.empty() || text.starts_with('#')) continue;
        const Line line(text);
        if (!line.IsFor(ToIsoString(list.Locale))) continue;
        const bool isHint = line.kind == "*";
        const auto words = kinds.find(line.kind);
        if (!isHint && words == kinds.end()) {
            throw InvalidArgument(Concat(place, "no line begins with ", line.kind));
        }
        for (auto& [beginning, ending] : line.words) {
            if (isHint) {
                _hints.emplace_back(CodePoints(beginning), CodePoints(ending));
                continue;
            }
            const auto word = speller.Spell(CodePoints(beginning + ending));
            if (!word) {
                throw InvalidArgument(Concat(place, beginning, ending,
                    " may only have small letters, and only those of the language"));
            }
            words->second->insert(*word);
        }
    }

    // Sorting puts "ab" before "abc", which is then dropped. BeginsWrong needs this: if both were
    // kept, it would compare "abd" with "abc" only, and let it pass.
    for (auto& beginning : std::set(wrongBeginnings.begin(), wrongBeginnings.end())) {
        if (!BeginsWrong(beginning)) _wrongBeginnings.insert(beginning);
    }
    for (auto& word : complete) {
        // The length counts as complete even if another line leaves this word out.
        _completeLengths.insert(word.size());
        if (!_wrong.contains(word) && !BeginsWrong(word)) _missing.insert(word);
    }
}

bool Corrections::Allow(const std::string& word) const {
    if (_unknown.contains(word) || _wrong.contains(word) || BeginsWrong(word)) return false;
    // At a complete length, a word of the sources needs a `=` or `+` line to get in.
    return !_completeLengths.contains(word.size()) || _missing.contains(word);
}

bool Corrections::BeginsWrong(const std::string& word) const {
    // Whatever lies between a beginning and the word also has this beginning, so it isn't in the list.
    const auto next = _wrongBeginnings.upper_bound(word);
    // If the set is empty or the word sorts before all beginnings, there is no previous element to
    // look at.
    return next != _wrongBeginnings.begin() && word.starts_with(*std::prev(next));
}

}
