// Makes a word-graph file from word lists.
//
//   wordgraph OUT LOCALE CORRECTIONS NAMES LIST...
//
//   LOCALE   the language. With "-common" or "-familiar" at the end, a shorter list is made. It only contains
//            words of the full list, which must be the first LIST, and CORRECTIONS only remove words from it
//   NAMES    a list in which only names are capitalised. It tells German names from other nouns
//   LIST     a text with one word in each line, or one of these files:
//              .bin    the word graph of the full list
//              .dic    a spelling dictionary. Its endings are in the .aff file beside it
//              .idx    a German thesaurus. It must come after the list with the parts of its compounds
//              de-en   a German-English dictionary. It must come after that list, too
//
// Names, abbreviations, words with foreign letters and words that are longer than a board are left out.
// Accents that the alphabet doesn't have are removed, as on tiles: "été" becomes "ete".
//
// CORRECTIONS has these kinds of lines:
//
//   + word...             words that the lists lack, or that this program leaves out
//   - word...             entries that aren't words
//   -s name...            names that are left out, with their genitives and plurals
//   -* name...            names that are left out, with all words that begin with them
//   -common word...       words that only the full list has. People can lay them, but needn't know them
//   -familiar word...     words that the familiar list lacks, but not the common one
//   = LOCALE... word...   all words of this length in these languages. For short words, which decide games
//   * sommer : ferien     German compounds: each first part with each last part
//   +lo verb...           Spanish verbs that take an object, if the spelling dictionary doesn't say so
//   -/ entry...           entries of the Portuguese spelling dictionary that aren't words. Forms that no other
//                         entry has go, too. Words with a beginning stay: "repolegar"
//   / ending...           endings of the spelling dictionary that games don't use
//
// In the first two, "surf chatt : a ano" stands for each beginning with each ending. Before the words there can
// be LOCALES, such as "-common en-us lorry". Then the line is only for these languages.
//
// The grammars of French, German, Italian, Portuguese, Spanish and Turkish are in wordgraph_*.h. If one of them
// changes, the build makes only the lists of its language again. So no other language may use it.
#include <iostream>
#include <regex>

#include "base/files.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "rules/words/dawg.h"
#include "wordgraph_french.h"
#include "wordgraph_german.h"
#include "wordgraph_italian.h"
#include "wordgraph_portuguese.h"
#include "wordgraph_spanish.h"
#include "wordgraph_turkish.h"

using namespace Lexaro;

namespace {

constexpr size_t BoardSide = 15;

std::vector<std::string> ReadLines(const std::string& path) {
    std::ifstream in(path);
    if (!in) throw IoError(Concat("Cannot read ", path));
    std::vector<std::string> lines;
    for (std::string line; std::getline(in, line);) {
        if (!IsUtf8(line)) throw FormatError(Concat(path, " is not written in UTF-8: ", line));
        lines.push_back(line);
    }
    return lines;
}

// ---- Spelling dictionaries ----
// An entry such as "cant/RS" is a stem with flags, which name the endings that it can have.

struct CharacterSet {
    std::u32string characters;
    bool others;  // the set has all characters except these
    bool Has(char32_t c) const { return (characters.find(c) != characters.npos) != others; }
};

// `add` replaces `cut` at the end of a stem.
struct Ending {
    std::u32string cut, add;
    std::vector<CharacterSet> after;  // what the stem must end with
    // Endings that can follow this one: "torta" becomes "tortilla", and this becomes "tortillas".
    std::string flags;

    bool Fits(std::u32string_view stem) const {
        if (stem.size() < after.size() || !stem.ends_with(cut)) return false;
        auto character = stem.end() - ptrdiff_t(after.size());
        return std::ranges::all_of(after, [&](auto& set) { return set.Has(*character++); });
    }
};

// Comes before a stem: "posible" becomes "imposible".
struct Beginning {
    std::u32string add;
    std::vector<CharacterSet> before;  // what the stem must begin with

    bool Fits(std::u32string_view stem) const {
        auto character = stem.begin();
        return stem.size() >= before.size() &&
            std::ranges::all_of(before, [&](auto& set) { return set.Has(*character++); });
    }
};

// The endings and beginnings of a spelling dictionary, from its .aff file.
class Endings {
public:
    Endings(const std::string& path, const std::vector<Text>& unwanted, bool hasBeginnings) {
        for (auto& line : ReadLines(path)) {
            auto fields = Split(line, " ", true);
            if (fields.size() == 2 && fields[0] == "FLAG") {
                _numbered = fields[1] == "num";
                _paired = fields[1] == "long";
            }
            if (fields.size() < 5) continue;
            const auto added = Split(fields[3], "/");
            const bool isArticle = added[0].View().find('\'') != std::string_view::npos;  // "l'"
            if (hasBeginnings && fields[0] == "PFX" && !isArticle) {
                _beginnings[fields[1].Str()].push_back({Part(added[0]), Sets(CodePoints(fields[4]))});
            }
            if (fields[0] != "SFX") continue;
            if (std::ranges::any_of(
                    unwanted, [&](auto& ending) { return added[0].View().ends_with(ending); })) {
                continue;
            }
            _endings[fields[1].Str()].push_back({Part(fields[2]), Part(added[0]), Sets(CodePoints(fields[4])),
                added.size() > 1 ? added[1].Str() : ""});
        }
    }

    template <class Take>
    void Inflect(std::string_view entry, const Take& take) const {
        // French entries also name the part of speech. These ones aren't words of their own.
        if (const size_t kind = entry.find(" po:"); kind != entry.npos) {
            static constexpr std::string_view fragments[] = {"loc", "mg", "pfx", "sfx"};
            if (std::ranges::any_of(
                    fragments, [&](auto other) { return entry.substr(kind + 4).starts_with(other); })) {
                return;
            }
            entry = entry.substr(0, kind);
        }
        const size_t slash = entry.find('/');
        const std::u32string stem = CodePoints(entry.substr(0, slash));
        const std::string_view flags = slash == entry.npos ? "" : entry.substr(slash + 1);
        TakeForms(stem, flags, true, take);
        ForEach(_beginnings, flags, [&](const Beginning& beginning) {
            if (!beginning.Fits(stem)) return;
            TakeForms(beginning.add + stem, flags, true, [&](const std::u32string& form) {
                // Short words decide games, so people choose them.
                if (form.size() > 4) take(form);
            });
        });
    }

private:
    static std::u32string Part(std::string_view text) { return text == "0" ? U"" : CodePoints(text); }

    // Reads a pattern such as "[^aeiou]r" or ".".
    static std::vector<CharacterSet> Sets(std::u32string_view pattern) {
        std::vector<CharacterSet> sets;
        for (size_t i = 0; i < pattern.size(); ++i) {
            if (pattern[i] == '.') {
                sets.push_back({U"", true});
            } else if (pattern[i] == '[') {
                size_t end = pattern.find(']', i);
                bool others = pattern[i + 1] == '^';
                sets.push_back(
                    {std::u32string(pattern.substr(i + 1 + others, end - i - 1 - others)), others});
                i = end;
            } else {
                sets.push_back({std::u32string(pattern.substr(i, 1)), false});
            }
        }
        return sets;
    }

    template <class Take>
    void TakeForms(
        const std::u32string& stem, std::string_view flags, bool canGrowOn, const Take& take) const {
        take(stem);
        ForEach(_endings, flags, [&](const Ending& ending) {
            if (ending.Fits(stem)) {
                TakeForms(stem.substr(0, stem.size() - ending.cut.size()) + ending.add,
                    canGrowOn ? ending.flags : "", false, take);
            }
        });
    }

    template <class Affix, class Do>
    void ForEach(const std::map<std::string, std::vector<Affix>>& affixes, std::string_view flags,
        const Do& act) const {
        while (!flags.empty()) {
            auto named = affixes.find(TakeFlag(flags));
            if (named != affixes.end()) std::ranges::for_each(named->second, act);
        }
    }

    std::string TakeFlag(std::string_view& flags) const {
        std::string_view all = flags;
        if (_numbered) {
            size_t comma = std::min(flags.find(','), flags.size());
            flags.remove_prefix(std::min(comma + 1, flags.size()));
            return std::string(all.substr(0, comma));
        }
        TakeCodePoint(flags);
        if (_paired && !flags.empty()) TakeCodePoint(flags);
        return std::string(all.substr(0, all.size() - flags.size()));
    }

    // How flags are written: as numbers ("12,7") or pairs of characters ("S.a0"). Otherwise each flag is one
    // character.
    bool _numbered = false, _paired = false;
    std::map<std::string, std::vector<Ending>> _endings;
    std::map<std::string, std::vector<Beginning>> _beginnings;
};

// ---- What counts as a word ----

class Speller {
public:
    explicit Speller(GameLocale locale) {
        auto number = [&](std::string_view letter) {
            return std::string(1, char(Dawg::LetterToIndex(letter, locale)));
        };
        for (auto letter : CharacterMappings::CharacterMap(locale).subspan(1)) {
            if (!CharacterMappings::IsMultiCharacter(locale, letter)) {
                _numbers[CodePoints(letter)[0]] = number(letter);
            }
        }
        for (auto& [plain, accented] : accents) {
            std::string numbers;
            for (char c : std::string_view(plain)) numbers += _numbers[uint8_t(c)];
            for (char32_t c : CodePoints(accented)) {
                if (_numbers[c].empty()) _numbers[c] = numbers;
            }
        }
        for (auto& [letter, character] : CharacterMappings::CharacterConversion(locale)) {
            _pairs.emplace_back(*Spell(CodePoints(letter)), number(letter));
        }
    }

    // Returns the numbers of a word's letters, in the spelling of tiles. Returns nothing if the word has
    // foreign letters or capitals.
    std::optional<std::string> Spell(std::u32string_view word) const {
        std::string letters;
        for (char32_t c : word) {
            if (c >= _numbers.size() || _numbers[c].empty()) return std::nullopt;
            letters += _numbers[c];
        }
        for (auto& [pair, letter] : _pairs) {
            if (letters.find(pair) != letters.npos) letters = Replace(letters, pair, letter);
        }
        return letters;
    }

private:
    static constexpr std::pair<const char*, const char*> accents[] = {{"a", "àáâãäå"}, {"ae", "æ"},
        {"c", "ç"}, {"e", "èéêë"}, {"i", "ìíîï"}, {"n", "ñ"}, {"o", "òóôõöø"}, {"oe", "œ"}, {"ss", "ß"},
        {"u", "ùúûü"}, {"y", "ýÿ"}};
    std::array<std::string, 0x180> _numbers;  // the letters of each character: mostly one, but two for "ß"
    // Two letters that have one tile, such as the Spanish "ch".
    std::vector<std::pair<std::string, std::string>> _pairs;
};

bool HasVowel(std::u32string_view word) {
    return std::ranges::any_of(word, [](char32_t c) {
        return c > 0x7F || std::u32string_view(U"aeiouy").find(c) != std::u32string_view::npos;
    });
}

// Only finds numerals of three letters or more, because many shorter ones are words.
bool IsRomanNumeral(std::u32string_view word) {
    static const std::regex numeral("m{0,3}(cm|cd|d?c{0,3})(xc|xl|l?x{0,3})(ix|iv|v?i{0,3})");
    return word.size() > 2 && word.find_first_not_of(U"mdclxvi") == word.npos && word != U"mix" &&
        word != U"dix" && std::regex_match(FromCodePoints(word), numeral);
}

using Words = std::unordered_set<std::string>;

// What people have corrected by hand.
struct Corrections {
    Words missing, wrong;
    Words unknown;  // words that most people don't know, so a shorter list lacks them
    Words names;  // words that begin with these are wrong, too
    std::map<size_t, Words> exactly;  // for some lengths, all words that are allowed
    std::vector<Text> unwantedEndings;
    std::vector<std::pair<std::u32string, std::u32string>> compounds;  // their first and last parts
    Words verbsWithObjects;
    Words wrongEntries;

    // `type` is "common", "familiar" or, for the full list, "".
    Corrections(const std::string& path, const Speller& speller, const std::string& localeName,
        const std::string& type) {
        for (auto& line : ReadLines(path)) {
            if (line.starts_with("/ ")) unwantedEndings = Split(line.substr(2), " ", true);
            if (line.starts_with("* ")) {
                const auto parts = Split(line.substr(2), " : ");
                for (auto& first : Split(parts.at(0), " ", true)) {
                    for (auto& last : Split(parts.at(1), " ", true)) {
                        compounds.emplace_back(CodePoints(first), CodePoints(last));
                    }
                }
            }
            if (line.starts_with("-* ")) {
                for (auto& name : Split(line.substr(3), " ", true)) {
                    names.insert(speller.Spell(CodePoints(name)).value());
                }
            }
            if (line.starts_with("+lo ")) {
                for (auto& verb : Split(line.substr(4), " ", true)) verbsWithObjects.insert(verb.Str());
            }
            if (line.starts_with("-/ ")) {
                for (auto& entry : Split(line.substr(3), " ", true)) wrongEntries.insert(entry.Str());
            }
            const bool isName = line.starts_with("-s ");
            const bool isUnknown = (type != "" && line.starts_with("-common ")) ||
                (type == "familiar" && line.starts_with("-familiar "));
            if (!isName && !isUnknown && !line.starts_with("+ ") && !line.starts_with("- ") &&
                !line.starts_with("= ")) {
                continue;
            }
            const auto words = WordsOf(line.substr(line.find(' ')));
            bool isForUs = words.at(0).find('-') == std::string::npos;  // the line names no languages
            for (auto& word : words) {
                if (word.find('-') != std::string::npos) {
                    isForUs |= word == localeName;
                    continue;
                }
                auto letters = speller.Spell(CodePoints(word));
                if (!letters) throw InvalidArgument(Concat(path, ": ", word, " has foreign letters"));
                if (!isForUs) continue;
                if (line[0] == '=') {
                    exactly[letters->size()].insert(*letters);
                } else {
                    (line[0] == '+' ? missing : isUnknown ? unknown : wrong).insert(*letters);
                }
                for (auto ending : {"s", "es"}) {
                    if (isName) wrong.insert(*speller.Spell(CodePoints(word + ending)));
                }
            }
        }
        std::erase_if(missing, [this](auto& word) {
            return exactly.contains(word.size()) && !exactly[word.size()].contains(word);
        });
        for (auto& [length, words] : exactly) missing.insert(words.begin(), words.end());
    }

    bool Allow(const std::string& letters) const {
        if (BeginsWithName(letters) || unknown.contains(letters)) return false;
        auto only = exactly.find(letters.size());
        return only == exactly.end() ? !wrong.contains(letters) : only->second.contains(letters);
    }

private:
    bool BeginsWithName(const std::string& letters) const {
        for (size_t length = 1; !names.empty() && length <= letters.size(); ++length) {
            if (names.contains(letters.substr(0, length))) return true;
        }
        return false;
    }

    static std::vector<std::string> WordsOf(const std::string& text) {
        const auto parts = Split(text, " : ");
        const std::vector<Text> endings =
            parts.size() > 1 ? Split(parts[1], " ", true) : std::vector<Text>{""};
        std::vector<std::string> words;
        for (auto& beginning : Split(parts[0], " ", true)) {
            for (auto& ending : endings) words.push_back(Concat(beginning, ending));
        }
        return words;
    }
};

}

int main(int count, char** arguments) try {
    if (count < 6) throw InvalidArgument("the arguments must be OUT LOCALE CORRECTIONS NAMES LIST...");
    std::string localeName = arguments[2], type;
    for (std::string_view ending : {"-common", "-familiar"}) {
        if (!localeName.ends_with(ending)) continue;
        localeName.resize(localeName.size() - ending.size());
        type = ending.substr(1);
    }
    const bool isShort = type != "";
    const GameLocale locale = ToGameLocale(localeName);
    const Speller speller(locale);
    const Corrections corrections(arguments[3], speller, localeName, type);
    std::vector<std::string> words;
    if (!isShort) words.assign(corrections.missing.begin(), corrections.missing.end());
    std::optional<Dawg> full;
    auto isInFull = [&](std::string_view letters) {
        if (!full) return true;
        std::string word;
        for (char letter : letters) word += Dawg::IndexToLetter(letter, locale);
        return full->HasWord(word);
    };
    auto take = [&](std::u32string_view word) {
        auto letters = speller.Spell(word);
        if (!letters || letters->size() < 2 || letters->size() > BoardSide || !corrections.Allow(*letters) ||
            !isInFull(*letters)) {
            return;
        }
        if (corrections.missing.contains(*letters) || (HasVowel(word) && !IsRomanNumeral(word))) {
            words.push_back(*letters);
        }
    };

    std::optional<GermanCompounds> compounds;
    std::optional<GermanNames> isName;
    // Spanish words of the plain list. If the spelling dictionary lacks one, its plural is made by rule.
    std::vector<std::string> uninflected;
    // French words of the plain list. Some of them are wrong, which only the spelling dictionary tells.
    std::vector<std::u32string> unchecked;
    auto takeGerman = [&](const std::vector<std::string>& lines) {
        for (auto& line : lines) {
            std::u32string word = CodePoints(line);
            if (word.empty() || isName.value()(line)) continue;
            // Nouns are still capitalised here, so they get no spoken form: there is no "Rausgeber".
            if (!isShort) take(SpokenForm(word));
            word[0] = ToLower(word[0]);
            take(word);
        }
    };
    for (std::string path : std::span(arguments + 5, arguments + count)) {
        if (path.ends_with(".bin")) {
            full.emplace(ReadFile(path).value(), locale);
            continue;
        }
        auto lines = ReadLines(path);
        if (path.ends_with(".dic")) {
            // In French, beginnings only make names of units, such as "kmol".
            const bool hasBeginnings = locale != GameLocale::French;
            Endings endings(
                path.substr(0, path.size() - 3) + "aff", corrections.unwantedEndings, hasBeginnings);
            Words inflected;
            std::unordered_set<std::u32string> turkish;
            FrenchParticiples participles;
            for (auto& line : lines) {
                if (locale == GameLocale::Portuguese) {
                    PortugueseForms(line, endings, corrections.wrongEntries, take);
                    continue;
                }
                std::vector<std::u32string> forms;
                endings.Inflect(line, [&](const std::u32string& form) { forms.push_back(form); });
                if (locale == GameLocale::Turkish) {  // its grammar checks them all together
                    turkish.insert(forms.begin(), forms.end());
                    continue;
                }
                const std::string word = line.substr(0, line.find('/'));
                if (localeName.starts_with("it-")) CorrectItalianForms(CodePoints(word), forms);
                std::ranges::for_each(forms, take);
                if (locale == GameLocale::French) participles.Add(line, forms);
                inflected.insert(word);
                if (locale != GameLocale::Spanish) continue;
                for (auto& form :
                    SpanishObjects(CodePoints(word), forms, corrections.verbsWithObjects.contains(word))) {
                    take(forms.emplace_back(form));
                }
                for (auto& order : SpanishOrders(CodePoints(word), forms)) {
                    // Short words decide games, so people choose them.
                    if (order.size() > 4) take(order);
                }
            }
            TurkishForms(std::move(turkish)).ForEach(take);
            for (auto& line : uninflected) {
                if (!inflected.contains(line)) take(SpanishPlural(CodePoints(line)));
            }
            for (auto& word : unchecked) {
                if (!participles.IsWrong(word)) take(word);
            }
        } else if (path.ends_with(".idx")) {
            for (auto& word : compounds.value().FromThesaurus(lines)) take(CodePoints(word));
        } else if (path.ends_with("de-en")) {
            takeGerman(compounds.value().FromDictionary(lines));
            takeGerman(compounds->Join(corrections.compounds));
            takeGerman(compounds->VerbForms());
        } else if (locale == GameLocale::German) {
            isName.emplace(ReadLines(arguments[4]), lines);
            takeGerman(compounds.emplace(lines).MissingSingulars());
            if (!isShort) takeGerman(GermanInfinitives(lines, {lines.begin(), lines.end()}));
            takeGerman(lines);
        } else if (locale == GameLocale::French && !isShort) {
            std::ranges::transform(lines, std::back_inserter(unchecked), CodePoints);
        } else {
            for (auto& line : lines) take(CodePoints(line));
            if (locale == GameLocale::Spanish) uninflected = std::move(lines);
        }
    }

    if (!WriteFile(arguments[1], WriteDawg(std::move(words), CharacterMappings::LetterCount(locale) - 1))) {
        throw IoError(Concat("Can't write ", arguments[1]));
    }
    return 0;
} catch (const std::exception& e) {
    std::cerr << "wordgraph: " << e.what() << "\n";
    return 1;
}
