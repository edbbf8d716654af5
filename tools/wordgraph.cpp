// Makes a word-graph file, which has the words that players can lay.
//
//   wordgraph OUT LIST CORRECTIONS SOURCE...
//
//   LIST          a locale, such as "en-us", or one of its shorter lists: "en-us-common" or "en-us-familiar"
//   CORRECTIONS   what people have corrected by hand. wordgraph/corrections.h explains the lines
//   SOURCE        a text, mostly with one word in each line, a spelling dictionary (.dic) with its .aff file
//                 beside it, or the full list (.bin), which each shorter one needs
//
// The words come from the sources (wordgraph/sources.h). The grammar of the language leaves out wrong ones,
// and makes forms that are missing (wordgraph/grammars.h). WordList decides which of them count. The recipe
// "A language" in docs/recipes.md tells how to add a language.
#include <iostream>
#include <regex>

#include "base/files.h"
#include "base/unicode.h"
#include "rules/words/dawg.h"
#include "wordgraph/corrections.h"
#include "wordgraph/grammars.h"

using namespace Lexaro;

namespace {

// Collects the words that count. Names, abbreviations, words with foreign letters and words that are longer
// than a board don't.
class WordList {
public:
    // If there is a full list, only its words count.
    WordList(const DawgFile& file, const Corrections& corrections, const std::optional<Bytes>& fullList)
        : _speller(file.Locale), _corrections(corrections) {
        if (fullList) {
            _full.emplace(*fullList, file.Locale);
        } else {
            _words.assign(corrections.Missing().begin(), corrections.Missing().end());
        }
    }

    void Add(std::u32string_view word) {
        const auto letters = _speller.Spell(word);
        if (!letters || letters->size() < 2 || letters->size() > BoardSide) return;
        if (!_corrections.Allow(*letters) || !IsInFullList(*letters)) return;
        const bool isAbbreviation = !HasVowel(word) || IsRomanNumeral(word);
        if (!isAbbreviation || _corrections.Missing().contains(*letters)) _words.push_back(*letters);
    }

    const std::vector<std::string>& Words() const { return _words; }

private:
    static constexpr size_t BoardSide = 15;

    bool IsInFullList(std::string_view letters) const {
        if (!_full) return true;
        std::string word;
        for (char letter : letters) word += Dawg::IndexToLetter(letter, _full->Locale());
        return _full->HasWord(word);
    }

    static bool HasVowel(std::u32string_view word) {
        return std::ranges::any_of(word, [](char32_t c) {
            return c > 0x7F || std::u32string_view(U"aeiouy").find(c) != std::u32string_view::npos;
        });
    }

    // Only finds numerals of three letters or more, because many shorter ones are words.
    static bool IsRomanNumeral(std::u32string_view word) {
        static const std::regex numeral("m{0,3}(cm|cd|d?c{0,3})(xc|xl|l?x{0,3})(ix|iv|v?i{0,3})");
        return word.size() > 2 && word.find_first_not_of(U"mdclxvi") == word.npos && word != U"mix" &&
            word != U"dix" && std::regex_match(FromCodePoints(word), numeral);
    }

    Speller _speller;
    const Corrections& _corrections;
    std::optional<Dawg> _full;
    std::vector<std::string> _words;  // in the spelling of tiles
};

// Reads a name such as "en-us-common".
DawgFile ListNamed(std::string_view name) {
    for (DawgType type : {DawgType::Common, DawgType::Familiar}) {
        const Text suffix = GetSuffix(type, /*withSeparator=*/true);
        if (name.ends_with(suffix)) return {ToGameLocale(name.substr(0, name.size() - suffix.Size())), type};
    }
    return {ToGameLocale(name)};
}

}

int main(int count, char** arguments) try {
    if (count < 5) throw InvalidArgument("the arguments must be OUT LIST CORRECTIONS SOURCE...");
    const DawgFile file = ListNamed(arguments[2]);
    const Corrections corrections(arguments[3], file);
    Sources sources(std::span(arguments + 4, arguments + count));
    sources.hints = corrections.Hints();

    WordList list(file, corrections, sources.fullList);
    const std::string language = ToIsoString(file.Locale).Str().substr(0, 2);
    const bool hasGrammar = file.DawgType == DawgType::Full && Grammars.contains(language);
    Grammar* giveWords = hasGrammar ? Grammars.at(language) : PlainWords;
    giveWords(std::move(sources), [&](std::u32string_view word) { list.Add(word); });

    const Bytes graph = WriteDawg(list.Words(), CharacterMappings::LetterCount(file.Locale) - 1);
    if (!WriteFile(arguments[1], graph)) throw IoError(Concat("Can't write ", arguments[1]));
    return 0;
} catch (const std::exception& e) {
    std::cerr << "wordgraph: " << e.what() << "\n";
    return 1;
}
