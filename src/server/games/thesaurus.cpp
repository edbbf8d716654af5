#include "server/games/thesaurus.h"

#include <fstream>
#include <hunspell/hunspell.hxx>
#include <mutex>

#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/spelling.h"
#include "rules/word_filter/api/bad_word_filter.h"

namespace Lexaro::Server {

namespace {

constexpr size_t MaxSenses = 2;
constexpr size_t MaxSynonyms = 5;  // of a sense

// German verbs that change their stem, each with its other stems, without "ge". Verbs with a prefix follow
// these: "bekam" and "ankommst" follow "kommen". Verbs such as "sein" are left out, because their short forms
// have definitions.
constexpr std::pair<std::string_view, std::string_view> StrongVerbs[] = {
    {"beginnen", "begann"},
    {"bieten", "bot"},
    {"binden", "band"},
    {"bitten", "bat"},
    {"bleiben", "blieb"},
    {"brechen", "brich"},
    {"brennen", "brannt"},
    {"bringen", "bracht"},
    {"denken", "dacht"},
    {"dürfen", "darf durft"},
    {"essen", "iss ass"},
    {"fahren", "fuhr"},
    {"fallen", "fiel"},
    {"fangen", "fing"},
    {"finden", "fand"},
    {"fliegen", "flog"},
    {"fliehen", "floh"},
    {"fliessen", "floss"},
    {"frieren", "fror"},
    {"geben", "gib gab"},
    {"gehen", "ging gang"},
    {"gelten", "gilt galt"},
    {"geniessen", "genoss"},
    {"gewinnen", "gewann"},
    {"graben", "grub"},
    {"haben", "ha"},
    {"halten", "hielt"},
    {"hängen", "hing"},
    {"heben", "hob"},
    {"heissen", "hiess"},
    {"helfen", "hilf half hülf"},
    {"kommen", "kam"},
    {"kriechen", "kroch"},
    {"laden", "lud"},
    {"lassen", "liess"},
    {"laufen", "lief"},
    {"leiden", "litt"},
    {"leihen", "lieh"},
    {"lesen", "lies las"},
    {"liegen", "lag"},
    {"lügen", "log"},
    {"meiden", "mied"},
    {"mögen", "mag mocht"},
    {"nehmen", "nimm nahm"},
    {"nennen", "nannt"},
    {"pfeifen", "pfiff"},
    {"raten", "riet"},
    {"reissen", "riss"},
    {"rennen", "rannt"},
    {"riechen", "roch"},
    {"rufen", "rief"},
    {"saufen", "soff"},
    {"schaffen", "schuf"},
    {"schieben", "schob"},
    {"schlafen", "schlief"},
    {"schlagen", "schlug"},
    {"schreien", "schrie"},
    {"schwören", "schwor"},
    {"senden", "sandt"},
    {"sehen", "sieh sah"},
    {"singen", "sang"},
    {"sinken", "sank"},
    {"sitzen", "sass"},
    {"sprechen", "sprach"},
    {"springen", "sprang"},
    {"stechen", "stich stach"},
    {"stehen", "stand"},
    {"steigen", "stieg"},
    {"sterben", "stirb starb"},
    {"stossen", "stiess"},
    {"tragen", "trug"},
    {"treffen", "triff traf"},
    {"treten", "trat"},
    {"trinken", "trank"},
    {"tun", "tat tät tu"},
    {"wachsen", "wuchs"},
    {"wenden", "wandt"},
    {"werden", "word"},
    {"werfen", "wirf warf"},
    {"wissen", "wusst"},
    {"ziehen", "zog"},
    {"zwingen", "zwang"},
};

using Endings = std::vector<std::pair<std::string_view, std::string_view>>;  // of a form, and of its base

// A thesaurus has two files. NAME.idx has the position of each word in NAME.dat. There, a word has a line for
// each sense: the kind of word, then the words of this sense, separated by bars.
struct Thesaurus {
    GameLocale locale;
    std::string name{};  // empty in a language that has no thesaurus
    std::string_view label{};  // precedes the synonyms, so that players don't mistake them for a definition
    // Whether a line has a single synonym, and then the synonyms of that one.
    bool hasSynonymsOfSynonyms = false;
    // Hunspell's dictionary, which knows the base of most forms, and the letters with accents in it. German
    // has none.
    std::string dictionary{};
    std::u32string_view accentedLetters{};
    // Are tried before the dictionary, which takes many plurals for verbs, and the Turkish "oyundan" for a
    // form of "oy", not of "oyun".
    Endings plurals{};
    Endings endings{};  // of other regular forms

    std::once_flag readOnce{};
    std::unique_ptr<Hunspell> hunspell{};  // null without a dictionary
    bool isLatin1 = false;
    std::unordered_map<std::string, int> places{};  // in NAME.dat, by the word as tiles spell it

    std::ifstream OpenFile(const char* extension) const {
        return std::ifstream(Concat("/usr/share/mythes/", name, extension));
    }

    std::string ReadLine(std::istream& file) const {
        std::string line, text;
        std::getline(file, line);
        if (!isLatin1) return line;
        for (char c : line) AppendCodePoint(text, uint8_t(c));
        return text;
    }

    std::string ToTileSpelling(std::string_view word) const { return SpellWithTiles(locale, word); }

    void Read() {
        if (!dictionary.empty()) {
            const std::string path = "/usr/share/hunspell/" + dictionary;
            hunspell = std::make_unique<Hunspell>((path + ".aff").c_str(), (path + ".dic").c_str());
        }
        auto file = OpenFile(".idx");
        std::string line;
        std::getline(file, line);
        isLatin1 = line.starts_with("ISO8859-1");
        while (file) {
            line = ReadLine(file);
            const size_t bar = line.find('|');
            if (bar == line.npos || line.find(' ') < bar) continue;
            if (auto place = ParseNumber<int>(std::string_view(line).substr(bar + 1))) {
                places.try_emplace(ToTileSpelling(line.substr(0, bar)), *place);
            }
        }
    }

    // Removes words that don't explain `spelled` or aren't for players. A remark in brackets marks rare and
    // coarse words, but not all coarse words have one.
    void RemoveUseless(std::vector<Text>& words, const std::string& spelled) const {
        std::erase_if(words, [&](const Text& word) {
            const std::string_view text = word;
            return text.empty() || text.find('(') != text.npos || text.find("...") != text.npos ||
                ToTileSpelling(text) == spelled || Service<IBadWordFilter>()->ContainsBadWord(text);
        });
        words.resize(std::min(words.size(), MaxSynonyms));
    }

    std::optional<Explanation> FindWritten(const std::string& spelled) const {
        const auto* written = FindWrittenDefinition(locale, spelled);
        return written ? std::optional(*written) : std::nullopt;
    }

    // Returns what people have written about a word, or else its synonyms.
    std::optional<Explanation> Find(const std::string& spelled) const {
        if (auto written = FindWritten(spelled)) return written;
        const auto place = places.find(spelled);
        if (place == places.end()) return {};
        auto file = OpenFile(".dat");
        const auto header = Split(ReadLine(file.seekg(place->second)), "|");
        Text word = header[0];
        std::vector<std::string> senses;
        const size_t maxSenses = hasSynonymsOfSynonyms ? MaxSynonyms : MaxSenses;
        const int count = header.size() > 1 ? ParseNumber<int>(header[1]).value_or(0) : 0;
        for (int linesLeft = count; linesLeft > 0 && senses.size() < maxSenses; --linesLeft) {
            auto synonyms = Split(ReadLine(file), "|");
            // Forms of French verbs have chance synonyms: "étanche" for "boit". Their verbs are better.
            if (synonyms[0] == "(Verbe)" && !spelled.ends_with("r") && !spelled.ends_with("re")) continue;
            synonyms.erase(synonyms.begin());  // the kind of word
            if (hasSynonymsOfSynonyms) synonyms.resize(std::min<size_t>(synonyms.size(), 1));
            bool isAbbreviation = false;  // "EUR" doesn't explain "eur"
            for (auto& each : synonyms) {
                // The German thesaurus also lists the word itself, in its usual spelling.
                const Text withoutRemark = each.View().substr(0, each.View().find(" ("));
                if (ToLower(withoutRemark) != header[0]) continue;
                isAbbreviation = withoutRemark == ToUpper(withoutRemark);
                if (!isAbbreviation) word = withoutRemark;
            }
            if (isAbbreviation) continue;
            RemoveUseless(synonyms, spelled);
            const std::string sense = Join(synonyms, ", ");
            if (!sense.empty() && !std::ranges::count(senses, sense)) senses.push_back(sense);
        }
        if (senses.empty()) return {};
        return Explanation{word, Concat(label, Join(senses, "; "))};
    }

    using Search = std::optional<Explanation> (Thesaurus::*)(const std::string& spelled) const;

    std::optional<Explanation> FindByEndings(
        const std::string& form, const Endings& pairs, Search search = &Thesaurus::Find) const {
        for (auto& [ending, baseEnding] : pairs) {
            if (form.size() < ending.size() + 3 || !form.ends_with(ending)) continue;
            if (auto found =
                    (this->*search)(Concat(form.substr(0, form.size() - ending.size()), baseEnding))) {
                return found;
            }
        }
        return {};
    }

    // Thesauri explain many plurals by chance words. What people have written about the singular is better,
    // unless the dictionary says that the form isn't its plural: the French "pars" comes from "partir".
    std::optional<Explanation> FindWrittenSingular(const std::string& form) const {
        const auto found = FindByEndings(form, {{"s", ""}}, &Thesaurus::FindWritten);
        if (!found || !hunspell) return {};
        const auto stems = hunspell->stem(form);
        const bool isItsPlural =
            stems.empty() || (std::ranges::count(stems, found->word) && !std::ranges::count(stems, form));
        return isItsPlural ? found : std::nullopt;
    }

    // Looks up the base that Hunspell's dictionary gives for a form: "aller" for "vais". Tiles have no
    // accents, so this also tries the form with up to three of them. A word that is its own base has no
    // other: the Spanish "tomate" isn't a form of "tomar".
    std::optional<Explanation> FindInDictionary(const std::string& form) const {
        static constexpr int MaxAccents = 3;
        int triesLeft = 300;  // so that a made-up word with many vowels doesn't occupy the server
        if (!hunspell || std::ranges::count(hunspell->stem(form), form)) return {};
        std::optional<Explanation> found;
        for (int accents = 0; !found && accents <= MaxAccents; ++accents) {
            found = FindWithAccents(form, CodePoints(form), accents, triesLeft);
        }
        return found;
    }

    // Puts `accents` more accents on the letters from `start` on, in all possible ways.
    std::optional<Explanation> FindWithAccents(const std::string& form, std::u32string accented, int accents,
        int& triesLeft, size_t start = 0) const {
        if (accents == 0) return FindStem(form, FromCodePoints(accented));
        for (size_t i = start; i < accented.size(); ++i) {
            const char32_t plainLetter = accented[i];
            for (char32_t letter : accentedLetters) {
                if (WithoutAccent(letter) != plainLetter || --triesLeft < 0) continue;
                accented[i] = letter;
                if (auto found = FindWithAccents(form, accented, accents - 1, triesLeft, i + 1)) return found;
            }
            accented[i] = plainLetter;
        }
        return {};
    }

    std::optional<Explanation> FindStem(const std::string& form, const std::string& accented) const {
        std::vector<std::string> bases;
        for (auto& stem : hunspell->stem(accented)) {
            std::string base = ToTileSpelling(stem);
            // The dictionary leaves out prefixes: the Portuguese "prefiro" comes from "ferir". The French one
            // has them, and verbs that change their first letter: "vais" comes from "aller".
            if (locale != GameLocale::French) base = form.substr(0, form.find(base[0])) + base;
            bases.push_back(base);
        }
        // A short word is usually the most common one: "lleno" for "llena", not "llenar".
        std::ranges::stable_sort(bases, {}, [](auto& base) { return base.size(); });
        for (auto& base : bases) {
            if (auto found = Find(base)) return found;
        }
        return {};
    }

    // Looks up the infinitive of a German verb that has changed its stem: "lesen" for "las".
    std::optional<Explanation> FindStrongVerb(const std::string& form) const {
        for (std::string_view ending : {"", "e", "en", "n", "st", "t", "est", "et"}) {
            if (!form.ends_with(ending)) continue;
            const std::string stem = form.substr(0, form.size() - ending.size());
            for (auto& [verb, stems] : StrongVerbs) {
                for (auto& changedStem : Split(stems, " ")) {
                    if (!stem.ends_with(changedStem.View())) continue;
                    if (auto found = Find(Concat(stem.substr(0, stem.size() - changedStem.Size()), verb))) {
                        return found;
                    }
                }
            }
        }
        return {};
    }

    // Looks up the base of a German form, which may also have changed a vowel ("Häuser" for "Haus") or have
    // "ge" inside ("abgeholt" for "abholen").
    std::optional<Explanation> FindGermanBase(const std::string& form) const {
        std::u32string withoutUmlauts = CodePoints(form);
        std::ranges::transform(withoutUmlauts, withoutUmlauts.begin(), WithoutAccent);
        std::string withoutGe = form;
        static constexpr size_t MinLettersBehind = 3;  // "legen" isn't a form of "len"
        const size_t ge = form.find("ge");
        if (ge != form.npos && ge + 2 + MinLettersBehind <= form.size()) withoutGe.erase(ge, 2);
        for (auto& each : {form, FromCodePoints(withoutUmlauts), withoutGe}) {
            if (auto found = FindByEndings(each, endings)) return found;
            if (auto found = FindStrongVerb(each)) return found;
            if (auto found = Find(each)) return found;
        }
        return {};
    }

    std::optional<Explanation> Explain(const std::string& spelled) const {
        if (auto found = FindWrittenSingular(spelled)) return found;
        if (auto found = Find(spelled)) return found;
        if (auto found = FindByEndings(spelled, plurals)) return found;
        if (auto found = FindInDictionary(spelled)) return found;
        return locale == GameLocale::German ? FindGermanBase(spelled) : FindByEndings(spelled, endings);
    }
};

Thesaurus thesauri[] = {
    {.locale = GameLocale::German,
        .name = "th_de_DE_v2",
        .label = "Verwandte Wörter: ",
        .plurals = {{"n", ""}},
        .endings = {{"en", ""}, {"n", ""}, {"e", ""}, {"er", ""}, {"es", ""}, {"s", ""}, {"em", ""},
            {"t", "en"}, {"st", "en"}, {"e", "en"}, {"te", "en"}, {"ten", "en"}, {"est", "en"}, {"et", "en"},
            {"ete", "en"}, {"eten", "en"}, {"", "en"}, {"lt", "ln"}, {"rt", "rn"}, {"rte", "rn"}, {"ere", ""},
            {"ste", ""}, {"sten", ""}, {"in", "e"}, {"in", ""}}},
    {.locale = GameLocale::Spanish,
        .name = "th_es_ES_v2",
        .label = "Sinónimos: ",
        .dictionary = "es_ES",
        .accentedLetters = U"áéíóúü",
        .plurals = {{"s", ""}, {"es", ""}, {"ces", "z"}},
        .endings = {{"a", "o"}, {"as", "o"}, {"ado", "ar"}, {"ada", "ar"}, {"ido", "er"}, {"ido", "ir"},
            {"emos", "er"}, {"e", "ar"}, {"an", "ar"}, {"en", "ar"}, {"ia", "er"}}},
    {.locale = GameLocale::French,
        .name = "thes_fr",
        .label = "Synonymes : ",
        .dictionary = "fr",
        .accentedLetters = U"àâçéèêëîïôùûü",
        .endings = {{"s", ""}, {"x", ""}}},
    {.locale = GameLocale::Italian,
        .name = "th_it_IT_v2",
        .label = "Sinonimi: ",
        .dictionary = "it_IT",
        .accentedLetters = U"àèéìòù",
        .plurals = {{"i", "o"}, {"i", "e"}, {"e", "a"}, {"he", "a"}, {"hi", "o"}},
        .endings = {{"a", "o"}, {"e", "o"}, {"ato", "are"}, {"ata", "are"}, {"ando", "are"}, {"ito", "ire"},
            {"uto", "ire"}, {"uto", "ere"}, {"endo", "ere"}}},
    {.locale = GameLocale::Portuguese,
        .name = "th_pt_BR",
        .label = "Sinônimos: ",
        .hasSynonymsOfSynonyms = true,
        .dictionary = "pt_BR",
        .accentedLetters = U"áâãàéêíóôõú",
        .plurals = {{"oes", "ao"}, {"s", ""}, {"res", "r"}, {"ses", "s"}, {"zes", "z"}, {"ns", "m"},
            {"is", "l"}},
        .endings = {{"a", "o"}, {"as", "o"}}},
    {.locale = GameLocale::Turkish,
        .dictionary = "tr_TR",
        .accentedLetters = U"âîû",
        .plurals = {{"dan", ""}, {"den", ""}, {"da", ""}, {"de", ""}, {"dır", ""}, {"dir", ""}, {"dur", ""},
            {"dür", ""}, {"la", ""}, {"le", ""}, {"lar", ""}, {"ler", ""}}},
};

}

std::optional<Explanation> ExplainWord(GameLocale locale, std::string_view word) {
    auto thesaurus = std::ranges::find(thesauri, locale, &Thesaurus::locale);
    if (thesaurus == std::end(thesauri)) return {};
    const std::string spelled = SpellWithTiles(locale, word);
    if (const auto* written = FindWrittenDefinition(locale, spelled)) return *written;
    std::call_once(thesaurus->readOnce, [&] { thesaurus->Read(); });
    return thesaurus->Explain(spelled);
}

}
