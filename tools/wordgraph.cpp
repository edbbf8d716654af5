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
//   + word...             words that the lists lack, or that the rules in this file leave out
//   - word...             entries that aren't words
//   -s name...            names that are left out, with their genitives and plurals
//   -* name...            names that are left out, with all words that begin with them
//   = LOCALE... word...   all words of this length in these languages. For short words, which decide games
//   * sommer : ferien     German compounds: each first part with each last part
//   +lo verb...           Spanish verbs that take an object, if the spelling dictionary doesn't say so
//   / ending...           endings of the spelling dictionary that games don't use
//
// In the first two, "surf chatt : a ano" stands for each beginning with each ending.
#include <iostream>
#include <regex>

#include "base/files.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "rules/words/dawg.h"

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
    Words names;  // words that begin with these are wrong, too
    std::map<size_t, Words> exactly;  // for some lengths, all words that are allowed
    std::vector<Text> unwantedEndings;
    std::vector<std::pair<std::u32string, std::u32string>> compounds;  // their first and last parts
    Words verbsWithObjects;

    Corrections(const std::string& path, const Speller& speller, const std::string& localeName) {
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
            const bool isName = line.starts_with("-s ");
            if (!isName && !line.starts_with("+ ") && !line.starts_with("- ") && !line.starts_with("= ")) {
                continue;
            }
            bool isForUs = line[0] != '=';
            for (auto& word : WordsOf(line.substr(line.find(' ')))) {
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
                    (line[0] == '+' ? missing : wrong).insert(*letters);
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
        if (BeginsWithName(letters)) return false;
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

// Returns the word with an umlaut, once for each vowel that can have one. For example, "Müllmann" becomes
// "Müllmänn", from which its plural is made.
std::vector<std::u32string> WithUmlaut(const std::u32string& word, size_t from) {
    std::vector<std::u32string> changed;
    for (size_t i = from; i < word.size(); ++i) {
        const size_t vowel = std::u32string_view(U"aou").find(word[i]);
        if (vowel != std::u32string_view::npos) changed.emplace_back(word)[i] = U"äöü"[vowel];
    }
    return changed;
}

// Tells German names from other nouns, which are capitalised, too. A noun counts as a name if English has it
// only as a name, and if German has no declined forms of it.
class GermanNames {
public:
    GermanNames(const std::string& namesPath, const std::vector<std::string>& german)
        : _german(german.begin(), german.end()) {
        auto lines = ReadLines(namesPath);
        _names.insert(lines.begin(), lines.end());
    }
    bool operator()(const std::string& noun) const {
        return IsName(noun) || (noun.ends_with('s') && IsName(noun.substr(0, noun.size() - 1)));
    }

private:
    bool IsName(const std::string& noun) const {
        static constexpr const char* endings[] = {"es", "e", "en", "n", "er", "ern", "se", "nen"};
        auto isDeclined = [&](const std::string& stem) {
            return std::ranges::any_of(endings, [&](auto ending) { return _german.contains(stem + ending); });
        };
        return _names.contains(noun) && !_names.contains(ToLower(noun)) && !isDeclined(noun) &&
            std::ranges::none_of(WithUmlaut(CodePoints(noun), 1), isDeclined, FromCodePoints);
    }
    Words _names, _german;
};

constexpr std::string_view germanParticles[] = {"ab", "an", "auf", "aus", "bei", "ein", "fest", "los", "mit",
    "nach", "vor", "weg", "zu", "zurück", "zusammen"};

// Returns infinitives with "zu", such as "abzuholen" for "abholen". The list has only some of them. A word
// that ends in "n" is an infinitive if `words` has its participle: "holend" for "holen".
std::vector<std::string> GermanInfinitives(const std::vector<std::string>& verbs, const Words& words) {
    std::vector<std::string> infinitives;
    for (auto& line : verbs) {
        for (auto particle : germanParticles) {
            if (!line.starts_with(particle) || !line.ends_with('n')) continue;
            const std::string verb = line.substr(particle.size());
            // Two particles, as in "vor-aus-sagen".
            const bool hasMore =
                std::ranges::any_of(germanParticles, [&](auto other) { return verb.starts_with(other); });
            if (verb.size() > 3 && !hasMore && words.contains(verb + 'd')) {
                infinitives.push_back(Concat(particle, "zu", verb));
            }
        }
    }
    return infinitives;
}

// Returns forms of verbs that the lists lack, such as the imperative "spinn". Of some verbs they have hardly
// any form: of "zäumen", only "aufgezäumt".
std::vector<std::string> GermanVerbForms(const Words& german) {
    static constexpr std::string_view inseparable[] = {"be", "emp", "ent", "er", "ge", "miss", "ver", "zer"};
    auto has = [&](const auto&... parts) { return german.contains(Concat(parts...)); };
    // Separable verbs don't have these forms in one word: the imperative of "abholen" is "hol ab".
    auto isSeparable = [&](const std::string& verb) {
        for (size_t i = 2; i + 4 <= verb.size(); ++i) {
            const std::string particle = verb.substr(0, i);
            const std::string rest = verb.substr(i);
            if (!has(particle) || std::ranges::find(inseparable, particle) != std::end(inseparable)) continue;
            if (has(rest, 'd') || has(particle, "zu", rest) ||
                has(particle, "ge", rest.substr(0, rest.size() - 2), 't')) {
                return true;
            }
        }
        return false;
    };
    std::vector<std::string> forms;
    for (auto& verb : german) {
        const std::string stem = verb.substr(0, std::max<size_t>(verb.size(), 2) - 2);
        auto ends = [&](auto ending) { return stem.ends_with(ending); };
        if (!verb.ends_with("en") || stem.size() < 2 || ToLower(verb) != verb ||
            std::ranges::any_of(std::array{"el", "er", "ig"}, ends)) {
            continue;
        }
        if (isSeparable(verb)) continue;
        // Some verbs have an "e" before their endings: "redet", "rechnet".
        const bool endsLikeEnding = ends('d') || ends('t');
        const bool isHard = endsLikeEnding || has(stem, "ete");
        const std::string e = isHard ? "e" : "";
        const std::string participle = Concat("ge", stem, e, 't');
        const bool hasParticiple = has(participle) ||
            std::ranges::any_of(germanParticles, [&](auto particle) { return has(particle, participle); });
        const bool hasPast = has(stem, e, "te");
        const bool isRegular = hasParticiple && !has("ge", verb) && (hasPast || !has(stem, e, 't'));
        if (isRegular) {
            const std::string s = ends('s') || ends('x') || ends('z') || ends("ß") ? "" : "s";
            for (auto& ending :
                {std::string("e"), e + s + 't', e + 't', e + "te", e + "ten", e + "test", e + "tet"}) {
                forms.push_back(stem + ending);
            }
            if (!hasPast) forms.push_back(participle);
        }
        // After "ß", the forms for "du" and "er" are the same: "schließt".
        const bool hasPresent = !isHard && (has(stem, "st") || (ends("ß") && has(stem, 't')));
        const bool isIrregular = has(verb, 'd') &&
            (hasPast || hasPresent ||
                std::ranges::any_of(WithUmlaut(CodePoints(stem), 0),
                    [&](auto& changed) { return has(FromCodePoints(changed), 't'); }));
        // The imperative without an ending: "red", but not "rechn".
        if ((isRegular || isIrregular) && isHard == endsLikeEnding) forms.push_back(stem);
    }
    return forms;
}

// Finds German compounds, because no list has all of them.
class GermanCompounds {
public:
    explicit GermanCompounds(const std::vector<std::string>& german)
        : _german(german.begin(), german.end()) {}

    // Returns the singulars of compounds that the list has only in the plural. They are made like those of
    // their last parts: "Sonnenblumen" becomes "Sonnenblume", because there are "Blumen" and "Blume".
    std::vector<std::string> MissingSingulars() const {
        std::vector<std::string> missing;
        for (auto& line : _german) {
            auto ends = [&](auto ending) { return line.ends_with(ending); };
            // "Handlungen" doesn't come from "Lungen", and "Motoren" doesn't come from "Toren".
            if (std::ranges::none_of(std::array{"en", "eln", "ern"}, ends) ||
                std::ranges::any_of(std::array{"ungen", "toren"}, ends)) {
                continue;
            }
            const std::u32string plural = CodePoints(line);
            const std::u32string singular = plural.substr(0, plural.size() - 1);
            if (ToLower(plural[0]) == plural[0] || IsNoun(singular)) continue;
            const size_t last = LastPart(plural, 5);
            if (last < plural.size() && IsNoun(singular.substr(last))) {
                missing.push_back(FromCodePoints(singular));
            }
        }
        return missing;
    }

    // Returns compounds of the thesaurus that the list lacks, with the same forms as their last parts. The
    // lines look like "sitzbank|123", and are in lower case.
    std::vector<std::string> FromThesaurus(const std::vector<std::string>& lines) const {
        static constexpr const char* places[] = {"burg", "stadt", "dorf", "berg", "bach", "heim", "feld",
            "land", "furt", "see", "tal", "hausen", "hof", "ingen", "kirchen", "brück", "brücken", "insel",
            "inseln", "meer", "gebirge", "au", "ufer", "alb"};
        std::vector<std::string> found, verbs;
        for (auto& line : lines) {
            const std::string entry = line.substr(0, line.find('|'));
            const std::u32string word = CodePoints(entry);
            if (word.size() < 7 || !std::ranges::all_of(word, IsLetterOrDigit)) continue;
            if (!_german.contains(entry) && IsVerbWithParticle(entry)) verbs.push_back(entry);
            if ((_german.contains(entry) && !_verbs.contains(entry)) || IsNoun(word)) continue;
            if (std::ranges::any_of(places, [&](auto ending) { return entry.ends_with(ending); })) continue;
            const size_t last = LastPart(word, 3);
            if (last == word.size()) continue;
            AddForms(word, last, {U"", U"s", U"es"}, found);
            AddPlurals(word, last, found);
        }
        AddVerbs(verbs, found);
        return found;
    }

    // Returns words of the dictionary that the list lacks. The lines look like this:
    //   Regenjacke {f} | Regenjacken {pl} :: rain jacket | rain jackets
    std::vector<std::string> FromDictionary(const std::vector<std::string>& lines) {
        std::vector<std::string> found;
        std::vector<std::u32string> nouns;
        for (auto& line : lines) {
            const std::string german = line.substr(0, line.find(" :: "));
            if (german.starts_with('#') || german.find("[geogr.]") != german.npos ||
                german.find("[tm]") != german.npos) {
                continue;
            }
            LearnPlurals(german);
            for (auto& entry : Split(Replace(german, "|", ";"), ";", true)) {
                auto fields = Split(entry, " ", true);
                if (const auto verb = std::ranges::find_if_not(fields, IsObject); verb != fields.begin()) {
                    const bool isAlone =
                        verb != fields.end() && (verb + 1 == fields.end() || verb[1].View().starts_with('{'));
                    if (isAlone && verb->View().ends_with('n') && IsInSmallLetters(verb->View())) {
                        _verbs.insert(verb->Str());
                    }
                    continue;
                }
                const std::string text = fields.empty() ? "" : fields[0].Str();
                const std::string kind = fields.size() > 1 ? fields[1].Str() : "";
                const std::u32string word = CodePoints(text);
                const bool isSingular = kind == "{m}" || kind == "{f}" || kind == "{n}";
                const bool isPlural = kind == "{pl}";
                if (kind == "{f}") _feminine.insert(text);
                if (kind == "{m}") _masculine.insert(text);
                // The list has some short nouns only in lower case, such as "band". "Samt" would be a wrong
                // last part: "Standesamt" ends in "Amt", with an "s" before it.
                if (isSingular && text.size() == 4 && _german.contains(ToLower(text)) && text != "Samt") {
                    _german.insert(text);
                }
                if (word.size() < 5 || !std::ranges::all_of(word, IsLetterOrDigit)) continue;
                if ((ToLower(word[0]) != word[0]) != (isSingular || isPlural)) continue;  // a name
                if (!kind.empty() && kind[0] != '{') continue;  // a phrase
                if (kind == "{adj}" && !_german.contains(text) &&
                    std::u32string_view(U"aeiouy").find(word.back()) == std::u32string_view::npos) {
                    for (auto ending : {"e", "em", "en", "er", "es"}) found.push_back(text + ending);
                }
                if (isPlural && (text.ends_with("e") || text.ends_with("er") || text.ends_with("el"))) {
                    found.push_back(text + 'n');
                }
                if (isSingular) nouns.push_back(word);
                found.push_back(text);
            }
        }
        _german.insert(found.begin(), found.end());
        std::erase_if(_verbs, [this](auto& verb) { return _german.contains(verb); });
        AddVerbs({_verbs.begin(), _verbs.end()}, found);
        _german.insert(_verbs.begin(), _verbs.end());
        LearnPluralsOfLastParts();
        for (auto& word : nouns) {
            if (TakesS(word)) found.push_back(FromCodePoints(word) + 's');
            const size_t last = LastPart(word, 3);
            if (last == word.size()) continue;
            if (!_feminine.contains(FromCodePoints(word))) AddGenitive(word, last, found);
            std::vector<std::string> plurals;
            AddPlurals(word, last, plurals);
            std::erase(plurals, FromCodePoints(word));
            const bool isKnown =
                std::ranges::any_of(plurals, [this](auto& plural) { return _german.contains(plural); });
            if (!isKnown) found.insert(found.end(), plurals.begin(), plurals.end());
        }
        return found;
    }

    std::vector<std::string> VerbForms() const { return GermanVerbForms(_german); }

    std::vector<std::string> Join(const std::vector<std::pair<std::u32string, std::u32string>>& parts) const {
        std::vector<std::string> joined;
        for (auto& [first, last] : parts) {
            AddForms(first + last, first.size(), {U""}, joined);
            if (!_feminine.contains(Noun(last))) AddGenitive(first + last, first.size(), joined);
            AddPlurals(first + last, first.size(), joined);
        }
        return joined;
    }

private:
    // Whether this is the object in an entry such as "jdn. anrempeln", "etw./jdn. abdrängen" or "sich
    // aufplustern".
    static bool IsObject(const Text& field) {
        static constexpr std::string_view objects[] = {"jdn.", "jdm.", "jds.", "etw.", "sich"};
        return std::ranges::all_of(Split(field, "/"),
            [](auto& part) { return std::ranges::find(objects, part.View()) != std::end(objects); });
    }
    static bool IsInSmallLetters(std::string_view text) {
        const std::u32string word = CodePoints(text);
        return word.size() > 4 &&
            std::ranges::all_of(word, [](char32_t c) { return IsLetterOrDigit(c) && ToLower(c) == c; });
    }

    bool IsVerbWithParticle(std::string_view word) const {
        auto isParticle = [&](std::string_view particle) {
            return word.starts_with(particle) && word.size() > particle.size() + 3 &&
                _german.contains(Concat(word.substr(particle.size()), 'd'));
        };
        return word.ends_with('n') &&
            (std::ranges::any_of(germanParticles, isParticle) ||
                std::ranges::any_of(std::array{"durch", "rum", "um"}, isParticle));
    }

    // Adds the verbs and their infinitives with "zu". It adds no participles, because those of strong verbs
    // would be wrong.
    void AddVerbs(const std::vector<std::string>& verbs, std::vector<std::string>& found) const {
        found.insert(found.end(), verbs.begin(), verbs.end());
        for (auto& infinitive : GermanInfinitives(verbs, _german)) found.push_back(infinitive);
    }

    // Remembers the plurals in an entry of the dictionary. They follow their nouns, in the same order:
    //   Rock {m}; Damenrock {m} | Röcke {pl}; Damenröcke {pl} | Ballonrock {m}
    void LearnPlurals(const std::string& german) {
        std::vector<std::string> nouns;
        for (auto& group : Split(german, "|", true)) {
            std::vector<std::string> singulars, plurals;
            for (auto& entry : Split(group, ";", true)) {
                const auto fields = Split(entry, " ", true);
                if (fields.size() < 2) continue;
                if (fields[1] == "{pl}") plurals.push_back(fields[0].Str());
                if (fields[1] == "{m}" || fields[1] == "{f}" || fields[1] == "{n}") {
                    singulars.push_back(fields[0].Str());
                }
            }
            for (size_t i = 0; i < plurals.size() && plurals.size() == nouns.size(); ++i) {
                if (IsPlural(CodePoints(plurals[i]), CodePoints(nouns[i]))) {
                    _plurals[nouns[i]].insert(plurals[i]);
                }
            }
            nouns = std::move(singulars);
        }
    }

    // For nouns whose plural the dictionary has only in compounds: "Armbanduhren" contains "Uhren".
    void LearnPluralsOfLastParts() {
        std::unordered_map<std::string, Words> learnt;
        for (auto& [noun, plurals] : _plurals) {
            const std::u32string word = CodePoints(noun);
            const size_t last = LastPart(word, 3);
            if (last == word.size()) continue;
            for (auto& plural : plurals) {
                learnt[Noun(word.substr(last))].insert(Noun(CodePoints(plural).substr(last)));
            }
        }
        _plurals.merge(learnt);
    }

    // Whether this is the plural of the noun, and not of another word. Like "Glas" and "Gläser", they must
    // begin in the same way, apart from umlauts, and have about the same length.
    static bool IsPlural(std::u32string plural, const std::u32string& noun) {
        for (char32_t& c : plural) {
            const size_t vowel = std::u32string_view(U"äöüÄÖÜ").find(c);
            if (vowel != std::u32string_view::npos && noun.find(c) == noun.npos) c = U"aouAOU"[vowel];
        }
        return plural.size() <= noun.size() + 3 &&
            plural.starts_with(noun.substr(0, std::max<size_t>(noun.size(), 5) - 2));
    }

    static std::string Noun(std::u32string word) {
        word[0] = ToUpper(word[0]);
        return FromCodePoints(word);
    }
    bool IsNoun(const std::u32string& word) const { return _german.contains(Noun(word)); }

    // Whether compounds can begin with this, like "Sonnen", "Arbeits", "rot" and "sitz" (from "sitzen").
    bool IsFirstPart(std::u32string part) const {
        part[0] = ToLower(part[0]);
        return IsNoun(part) || (part.ends_with(U's') && IsNoun(part.substr(0, part.size() - 1))) ||
            _german.contains(FromCodePoints(part)) || _german.contains(FromCodePoints(part + U"en"));
    }

    // Returns where the last part of a compound begins, which is the longest noun at its end. Returns the
    // size of the word if it isn't a compound.
    size_t LastPart(const std::u32string& word, size_t least) const {
        // "Freundschaft" doesn't come from "Schaft".
        if (word.ends_with(U"schaft") || word.ends_with(U"schaften")) return word.size();
        size_t last = 3;
        while (last + least <= word.size() && !IsNoun(word.substr(last))) ++last;
        return last + least <= word.size() && IsFirstPart(word.substr(0, last)) ? last : word.size();
    }

    // Whether the genitive of a noun is made with "s", as in "Fakirs" and "Rückens". The list lacks many of
    // them. Nouns with plurals such as "Piraten" and "Verwandte" have other genitives.
    bool TakesS(const std::u32string& word) const {
        const std::string noun = FromCodePoints(word);
        if (_feminine.contains(noun) ||
            std::u32string_view(U"esßxz").find(word.back()) != std::u32string_view::npos ||
            IsNoun(word + U"es")) {
            return false;
        }
        if (!_masculine.contains(noun)) return true;
        const auto known = _plurals.find(noun);
        return known != _plurals.end() && std::ranges::none_of(known->second, [&](auto& plural) {
            return (plural.ends_with('n') && plural != noun) || plural + 'r' == noun;
        });
    }

    // Adds a compound with those endings that its last part can have. `last` is where this part begins.
    void AddForms(const std::u32string& word, size_t last, std::initializer_list<std::u32string_view> endings,
        std::vector<std::string>& forms) const {
        for (auto ending : endings) {
            const std::u32string form = word + std::u32string(ending);
            if (IsNoun(form.substr(last))) forms.push_back(FromCodePoints(form));
        }
    }

    // Adds the genitive, and the old dative as in "auf dem Tonbande". Words like "Schneemann" don't have this
    // one.
    void AddGenitive(const std::u32string& word, size_t last, std::vector<std::string>& forms) const {
        AddForms(word, last, {U"s", U"es"}, forms);
        if (IsNoun(word.substr(last) + U"es") && !word.ends_with(U"mann")) {
            AddForms(word, last, {U"e"}, forms);
        }
    }

    void AddPlurals(const std::u32string& word, size_t last, std::vector<std::string>& forms) const {
        auto known = _plurals.find(Noun(word.substr(last)));
        if (known != _plurals.end()) {
            for (std::u32string plural : known->second | std::views::transform(CodePoints)) {
                plural[0] = ToLower(plural[0]);
                AddForms(word.substr(0, last) + plural, last, {U"", U"n"}, forms);
            }
            return;
        }
        // "er" is left out, because it often makes a word for a person instead of a plural.
        AddForms(word, last, {U"n", U"en", U"e", U"nen"}, forms);
        for (auto& plural : WithUmlaut(word, last)) AddForms(plural, last, {U"", U"n", U"e", U"en"}, forms);
    }

    Words _german, _feminine, _masculine;
    Words _verbs;  // those that the dictionary has only with an object. They are also in _german
    std::unordered_map<std::string, Words> _plurals;  // some nouns have two, such as "Bank"
};

// Returns the spoken form of a word, such as "rausfinden" for "herausfinden". Returns "" if it has none.
std::u32string SpokenForm(const std::u32string& word) {
    static constexpr std::pair<std::u32string_view, std::u32string_view> beginnings[] = {{U"heraus", U"raus"},
        {U"hinaus", U"raus"}, {U"herein", U"rein"}, {U"hinein", U"rein"}, {U"herauf", U"rauf"},
        {U"hinauf", U"rauf"}, {U"herunter", U"runter"}, {U"hinunter", U"runter"}, {U"herüber", U"rüber"},
        {U"hinüber", U"rüber"}, {U"heran", U"ran"}, {U"herum", U"rum"}};
    for (auto& [written, spoken] : beginnings) {
        if (word.starts_with(written)) return std::u32string(spoken) + word.substr(written.size());
    }
    return U"";
}

std::u32string WithoutAccents(std::u32string word) {
    for (char32_t& c : word) {
        const size_t vowel = std::u32string_view(U"áéíóúü").find(c);
        if (vowel != std::u32string_view::npos) c = U"aeiouu"[vowel];
    }
    return word;
}

// Verbs of which no further forms are made. The forms of the first one would be wrong. The others are
// offensive, and bad_words.txt lists their forms one by one. So computer players would play any new ones.
bool IsLeftAlone(std::u32string_view infinitive) {
    static constexpr std::u32string_view verbs[] = {U"autoimponer", U"joder", U"follar", U"cagar", U"chingar",
        U"encabronar", U"putear", U"masturbar", U"violar", U"sodomizar", U"desvirgar", U"prostituir",
        U"eyacular"};
    return std::ranges::find(verbs, infinitive) != std::end(verbs);
}

// Returns forms with a pronoun, such as "apagarlo", "siguiéndole" and "doblándose". The spelling dictionary
// has each verb with only some of its pronouns.
std::vector<std::u32string> SpanishObjects(
    const std::u32string& verb, const std::vector<std::u32string>& forms, bool takesObjects) {
    const std::u32string infinitive = WithoutAccents(verb);
    const bool isVerb =
        infinitive.ends_with(U"ar") || infinitive.ends_with(U"er") || infinitive.ends_with(U"ir");
    if (!isVerb || IsLeftAlone(infinitive)) return {};
    auto takes = [&](std::u32string_view pronoun) {
        return std::ranges::any_of(
            forms, [&](auto& form) { return WithoutAccents(form) == infinitive + std::u32string(pronoun); });
    };
    std::vector<std::u32string> found;
    auto add = [&](std::initializer_list<const char32_t*> pronouns) {
        for (auto* pronoun : pronouns) {
            found.push_back(infinitive + pronoun);
            // The forms of "querer" contain "requeriendo", which belongs to another verb.
            for (auto& form : forms) {
                if (form.ends_with(U"ndo") && form[0] == verb[0] && form.size() <= verb.size() + 3) {
                    found.push_back(form + pronoun);
                }
            }
        }
    };
    if (takesObjects || takes(U"lo")) add({U"lo", U"la", U"los", U"las", U"le", U"les"});
    if (takes(U"me")) add({U"me", U"te", U"se", U"nos"});
    return found;
}

// Returns imperatives with a pronoun, such as "permíteme", "sígame" and "mátenlo". The spelling dictionary
// has them only for some verbs. They are made from forms such as "permite", "permita" and "permitan", with
// the pronouns that the infinitive can have.
std::vector<std::u32string> SpanishOrders(
    const std::u32string& verb, const std::vector<std::u32string>& forms) {
    // These verbs have short imperatives, such as "di" and "pon".
    static constexpr std::u32string_view shortOrders[] = {
        U"decir", U"poner", U"tener", U"venir", U"salir", U"hacer"};
    const std::u32string infinitive = WithoutAccents(verb);
    const bool isAr = infinitive.ends_with(U"ar");
    if (!isAr && !infinitive.ends_with(U"er") && !infinitive.ends_with(U"ir")) return {};
    if (IsLeftAlone(infinitive)) return {};

    std::set<std::u32string> known(forms.begin(), forms.end()), plain;
    for (auto& form : forms) plain.insert(WithoutAccents(form));
    std::vector<std::u32string> pronouns;
    for (auto* pronoun : {U"lo", U"la", U"los", U"las", U"le", U"les", U"me", U"nos"}) {
        if (plain.contains(infinitive + pronoun)) pronouns.emplace_back(pronoun);
    }
    if (pronouns.empty()) return {};
    const bool isReflexive = std::ranges::find(pronouns, U"me") != pronouns.end();

    const std::u32string stem = infinitive.substr(0, infinitive.size() - 1);
    auto isPast = [&](const std::u32string& form) {
        const std::u32string start = form.substr(0, form.size() - 2);
        if (form.ends_with(isAr ? infinitive + U"ía" : U"ía") || form.ends_with(stem + U"ba")) return true;
        if (form.ends_with(U"ra") || form.ends_with(U"re")) return known.contains(start + U"se");
        return form.ends_with(U"se") && (known.contains(start + U"ra") || known.contains(start + U"re"));
    };
    std::vector<std::u32string> orders;
    for (auto& form : known) {
        const bool endsInA = form.ends_with(U'a');
        if (form.size() < 2 || (!endsInA && !form.ends_with(U'e')) || !known.contains(form + U's') ||
            !known.contains(form + U'n') || isPast(form)) {
            continue;
        }
        const bool isToFriend = endsInA == isAr;  // otherwise it is the polite form
        auto add = [&](const std::u32string& order, auto& taken) {
            for (auto& pronoun : taken) orders.push_back(order + std::u32string(pronoun));
        };
        if (isToFriend) {
            if (std::ranges::any_of(shortOrders, [&](auto ending) { return infinitive.ends_with(ending); })) {
                continue;
            }
            add(form, pronouns);
            if (isReflexive) orders.push_back(form + U"te");
        } else {
            for (auto& order : {form, form + U'n'}) {
                add(order, pronouns);
                if (isReflexive) orders.push_back(order + U"se");
            }
        }
    }
    return orders;
}

// Makes forms of Turkish words by rule. The dictionary only has those that texts use: "süpürdüm" and
// "süpürdü", but not "süpürdün". In an ending, A stands for "a" or "e", I for one of "ı i u ü", and D for "d"
// or "t". The letters before the ending decide which one it is.
class TurkishForms {
public:
    explicit TurkishForms(std::unordered_set<std::u32string> known) : _known(std::move(known)) {}

    template <class Take>
    void ForEach(const Take& take) const {
        // `persons` is for forms like "gelir". `present` is for forms like "geliyor", and includes their
        // past.
        static const auto persons = Endings("Im sIn Iz sInIz lAr");
        static const auto present = Endings("Im sIn Iz sInIz lAr DI DIm DIn DIk DInIz lArDI");
        static const auto past = Endings(
            "DI DIm DIn DIk DInIz DIlAr mIş mIşIm mIşsIn mIşIz mIşsInIz mIşlAr sA sAm sAn sAk sAnIz sAlAr "
            "mAlI mAlIyIm mAlIsIn mAlIyIz mAlIsInIz mAlIlAr sIn sInlAr");
        static const auto future = Endings("cAk cAğIm cAksIn cAğIz cAksInIz cAklAr");
        static const auto wishes = Endings(
            "yIm lIm n rAk bilir bilirim bilirsin biliriz bilirsiniz bilirler "
            "bilecek bildi bildim bildin bildik bildiniz bildiler biliyor biliyorum biliyorsun biliyoruz biliyorsunuz biliyorlar");
        static const auto negative = Endings("m z zsIn yIz zsInIz zlAr DI DIm DIn DIk DInIz DIlAr");
        static const auto owned = Endings("I A DA DAn In");
        auto add = [&](const std::u32string& stem, const std::vector<std::u32string>& endings) {
            for (auto& ending : endings) take(Join(stem, ending));
        };
        // The stem is one like "gel", or one like "gele", which makes "gelemem" (I can't come).
        auto addNegative = [&](const std::u32string& stem) {
            add(Join(stem, U"mA"), negative);
            take(Join(stem, U"mIyor"));
            add(Join(stem, U"mIyor"), present);
        };
        for (auto& word : _known) {
            if (word.size() < 4) continue;
            // Without the last two or three letters.
            const std::u32string two = word.substr(0, word.size() - 2);
            const std::u32string three = word.substr(0, word.size() - 3);
            if (word.ends_with(U"yor")) add(word, present);
            if (IsVerb(three) && word == Join(three, U"mAk") && _known.contains(Join(three, U"DI"))) {
                add(three, past);
                addNegative(three);
                if (const std::u32string start = three.substr(0, three.size() - 1);
                    IsVowel(three.back()) && std::ranges::any_of(start, IsVowel)) {
                    take(Join(start, U"Iyor"));  // "oynuyor" from "oyna"
                    add(Join(start, U"Iyor"), present);
                }
                const std::u32string no = Join(three, U"mA");
                add(no, past);
                add(Join(no, U"yA"), future);
            }
            if (word.ends_with(U'r') && (IsVerb(two) || IsVerb(word.substr(0, word.size() - 1)))) {
                add(word, persons);
            }
            if ((word.ends_with(U"abilir") || word.ends_with(U"ebilir")) && word.size() > 6) {
                const std::u32string able = word.substr(0, word.size() - 5);  // "gele", "okuya"
                add(able, wishes);
                add(able, future);
                if (!able.ends_with(U"maya") && !able.ends_with(U"meye")) addNegative(able);
            }
            // Nouns such as "tavam" (my pan) also have forms such as "tavamda". Verbs can end in "m", too,
            // but only nouns have a form such as "tavanı".
            const std::u32string mine = word.substr(0, word.size() - 1);
            if (word.ends_with(U'm') && IsVowel(mine.back()) && _known.contains(mine) &&
                _known.contains(Join(mine, U"nI"))) {
                add(word, owned);
                take(Join(mine, U"nIz"));
                take(Join(mine, U"mIz"));
            }
        }
    }

private:
    static std::vector<std::u32string> Endings(std::string_view endings) {
        std::vector<std::u32string> found;
        for (auto& ending : Split(endings, " ", true)) found.push_back(CodePoints(ending));
        return found;
    }

    static bool IsVowel(char32_t c) {
        return std::u32string_view(U"aıoueiöü").find(c) != std::u32string_view::npos;
    }

    // Whether this is the stem of a verb. Negative stems, such as "gelme", don't count.
    bool IsVerb(const std::u32string& stem) const {
        const bool isNegative = stem.ends_with(U"ma") || stem.ends_with(U"me");
        return (!isNegative || stem == U"yama") && std::ranges::any_of(stem, IsVowel) &&
            _known.contains(Join(stem, U"mAk"));
    }

    static std::u32string Join(std::u32string word, std::u32string_view ending) {
        size_t vowel = 0;  // the index of the last vowel in the string below
        for (char32_t c : word) {
            if (IsVowel(c)) vowel = std::u32string_view(U"aıoueiöü").find(c);
        }
        for (char32_t c : ending) {
            if (c == U'A') c = vowel < 4 ? U'a' : U'e';
            if (c == U'I') c = U"ııuuiiüü"[vowel];
            if (c == U'D') {
                const bool isAfterHardLetter =
                    std::u32string_view(U"fstkçşhp").find(word.back()) != std::u32string_view::npos;
                c = isAfterHardLetter ? U't' : U'd';
            }
            if (IsVowel(c)) vowel = std::u32string_view(U"aıoueiöü").find(c);
            word += c;
        }
        return word;
    }

    std::unordered_set<std::u32string> _known;
};

// Returns the plural of a Spanish noun or adjective, which the list has in one form only. Returns "" for
// infinitives and other words.
std::u32string SpanishPlural(const std::u32string& word) {
    static constexpr std::u32string_view others[] = {
        U"ar", U"er", U"ir", U"ír", U"arse", U"erse", U"irse", U"írse", U"mente"};
    if (word.size() < 4 || std::ranges::any_of(others, [&](auto ending) { return word.ends_with(ending); })) {
        return U"";
    }
    const char32_t last = word.back();
    if (last == U'z') return word.substr(0, word.size() - 1) + U"ces";
    if (std::u32string_view(U"aeoáéó").find(last) != std::u32string_view::npos) return word + U's';
    return std::u32string_view(U"dlnr").find(last) != std::u32string_view::npos ? word + U"es" : U"";
}

}

int main(int count, char** arguments) try {
    if (count < 6) throw InvalidArgument("the arguments must be OUT LOCALE CORRECTIONS NAMES LIST...");
    std::string localeName = arguments[2];
    bool isShort = false;
    for (std::string_view ending : {"-common", "-familiar"}) {
        if (!localeName.ends_with(ending)) continue;
        localeName.resize(localeName.size() - ending.size());
        isShort = true;
    }
    const GameLocale locale = ToGameLocale(localeName);
    const Speller speller(locale);
    const Corrections corrections(arguments[3], speller, localeName);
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
            for (auto& line : lines) {
                std::vector<std::u32string> forms;
                endings.Inflect(line, [&](const std::u32string& form) { take(forms.emplace_back(form)); });
                if (locale == GameLocale::Turkish) turkish.insert(forms.begin(), forms.end());
                const std::string word = line.substr(0, line.find('/'));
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
            TurkishForms(std::move(turkish)).ForEach([&](const std::u32string& form) {
                if (form.size() > 4) take(form);
            });
            for (auto& line : uninflected) {
                if (!inflected.contains(line)) take(SpanishPlural(CodePoints(line)));
            }
        } else if (path.ends_with(".idx")) {
            for (auto& word : compounds.value().FromThesaurus(lines)) take(CodePoints(word));
        } else if (path.ends_with("de-en")) {
            takeGerman(compounds.value().FromDictionary(lines));
            takeGerman(compounds->Join(corrections.compounds));
            takeGerman(compounds->VerbForms());
        } else if (locale == GameLocale::German) {
            isName.emplace(arguments[4], lines);
            takeGerman(compounds.emplace(lines).MissingSingulars());
            if (!isShort) takeGerman(GermanInfinitives(lines, {lines.begin(), lines.end()}));
            takeGerman(lines);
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
