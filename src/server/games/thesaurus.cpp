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
#include "server/core/content.h"

namespace Lexaro::Server {

namespace {

constexpr size_t MaxSenses = 2;
constexpr size_t MaxSynonyms = 5;  // of a sense

// The synonyms that aren't for a family game, by the language's name in GameLocale.
const Content<OrderedMap<Text, std::vector<Text>>> unfitSynonyms{"unfit_synonyms.json"};

// German verbs that change their stem, each with its other stems, without "ge". Verbs with a prefix follow
// these: "bekam" and "ankommst" follow "kommen".
constexpr std::pair<std::string_view, std::string_view> StrongVerbs[] = {
    {"beginnen", "begann begonn"},
    {"beissen", "biss"},
    {"bieten", "bot böt"},
    {"binden", "band bund"},
    {"bitten", "bat bet"},
    {"bleiben", "blieb"},
    {"brechen", "brich brach bräch"},
    {"brennen", "brannt"},
    {"bringen", "gebracht bracht brächt"},
    {"denken", "dacht dächt"},
    {"dringen", "drang drung"},
    {"dürfen", "darf durft dürft"},
    {"empfehlen", "empfiehl empfahl empfohl"},
    {"essen", "iss ass äss gess"},
    {"fahren", "fähr fuhr führ"},
    {"fallen", "fäll fiel"},
    {"fangen", "fäng fing"},
    {"finden", "fand fänd fund"},
    {"fliegen", "flog"},
    {"fliehen", "floh"},
    {"fliessen", "floss"},
    {"fressen", "friss frass"},
    {"frieren", "fror"},
    {"geben", "gib gab gäb"},
    {"gehen", "ging gang"},
    {"gelten", "gilt galt golt"},
    {"geniessen", "genoss"},
    {"geschehen", "geschieh geschah"},
    {"gewinnen", "gewann gewonn"},
    {"giessen", "goss"},
    {"graben", "gräb grub"},
    {"greifen", "griff"},
    {"haben", "ha hatt hätt"},
    {"halten", "hält hielt"},
    {"hängen", "hing hang"},
    {"heben", "hob"},
    {"heissen", "hiess"},
    {"helfen", "hilf half hülf holf"},
    {"kennen", "kannt"},
    {"kommen", "kam käm"},
    {"können", "kann konnt könnt"},
    {"kriechen", "kroch"},
    {"laden", "läd lud"},
    {"lassen", "läss liess"},
    {"laufen", "läuf lief"},
    {"leiden", "litt"},
    {"leihen", "lieh"},
    {"lesen", "lies las"},
    {"liegen", "lag läg leg"},
    {"lügen", "log"},
    {"meiden", "mied"},
    {"messen", "miss mass"},
    {"mögen", "mag mocht möcht"},
    {"müssen", "muss musst müsst"},
    {"nehmen", "nimm nahm nähm nomm"},
    {"nennen", "nannt"},
    {"pfeifen", "pfiff"},
    {"raten", "rät riet"},
    {"reissen", "riss"},
    {"reiten", "ritt"},
    {"rennen", "rannt"},
    {"riechen", "roch"},
    {"rufen", "rief"},
    {"saufen", "säuf soff"},
    {"schaffen", "schuf"},
    {"scheinen", "schien"},
    {"schieben", "schob"},
    {"schiessen", "schoss"},
    {"schlafen", "schläf schlief"},
    {"schlagen", "schläg schlug"},
    {"schliessen", "schloss"},
    {"schneiden", "schnitt"},
    {"schreiben", "schrieb"},
    {"schreien", "schrie"},
    {"schweigen", "schwieg"},
    {"schwimmen", "schwamm schwomm"},
    {"schwören", "schwor"},
    {"senden", "sandt"},
    {"sehen", "sieh sah säh"},
    {"sein", "bin bis ist sei seid sind war wär wes"},
    {"singen", "sang sung"},
    {"sinken", "sank sunk"},
    {"sitzen", "sass säss sess"},
    {"sprechen", "sprich sprach spräch sproch"},
    {"springen", "sprang sprung"},
    {"stechen", "stich stach stoch"},
    {"stehen", "stand ständ"},
    {"stehlen", "stiehl stahl stohl"},
    {"steigen", "stieg"},
    {"sterben", "stirb starb storb"},
    {"stinken", "stank"},
    {"stossen", "stöss stiess"},
    {"streichen", "strich"},
    {"streiten", "stritt"},
    {"tragen", "träg trug"},
    {"treffen", "triff traf träf troff"},
    {"treiben", "trieb"},
    {"treten", "tritt trat"},
    {"trinken", "trank trunk"},
    {"tun", "tat tät tu"},
    {"verlieren", "verlor"},
    {"wachsen", "wächs wuchs"},
    {"waschen", "wäsch wusch"},
    {"wenden", "wandt"},
    {"werden", "wird wirs wurd würd word"},
    {"werfen", "wirf warf worf"},
    {"wiegen", "wog"},
    {"wissen", "gewusst weiss wusst wüsst"},
    {"wollen", "will"},
    {"ziehen", "zog"},
    {"zwingen", "zwang zwung"},
};

using Endings = std::vector<std::pair<std::string_view, std::string_view>>;  // of a form, and of its base

// A thesaurus has two files. NAME.idx has the position of each word in NAME.dat. There, a word has a line for
// each sense: the kind of word, then the words of this sense, separated by bars.
struct Thesaurus {
    GameLocale locale;
    std::string name{};  // empty in a language that has no thesaurus
    std::string_view label{};  // precedes the synonyms, so that players don't mistake them for a definition
    // Hunspell's dictionary, which knows the base of most forms, and the letters with accents in it. German
    // has none.
    std::string dictionary{};
    std::u32string_view accentedLetters{};
    // What the dictionary leaves out behind some base words. It says that the Turkish "geldi" comes from
    // "gel", not from "gelmek".
    std::vector<std::string_view> stemEndings{""};
    std::string_view nounEnding{};  // the dictionary takes many nouns with this ending for verbs
    Endings plurals{};  // are tried before the dictionary, which takes many plurals for verbs
    // The endings of other regular forms.
    Endings endings{};
    // The endings of infinitives, and those that regular verbs have in their place. Endings that nouns have,
    // too, are left out. The first ending that leads to a word of the thesaurus counts.
    Endings verbEndings{};

    // What a line has: the synonyms of the word in one sense, those of all senses, or a single synonym and
    // then the synonyms of that one.
    enum class Line { OneSense, AllSenses, OneSynonym };
    Line line = Line::OneSense;

    std::once_flag readOnce{};
    std::unique_ptr<Hunspell> hunspell{};  // null without a dictionary
    bool isLatin1 = false;
    struct Entry {
        std::string word;  // as tiles spell it, so several entries can have the same: "pêche" and "péché"
        int place;  // in NAME.dat
        auto operator<=>(const Entry&) const = default;
    };
    std::vector<Entry> entries{};  // in order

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
                entries.push_back({ToTileSpelling(line.substr(0, bar)), *place});
            }
        }
        std::ranges::sort(entries);
    }

    // Removes words that don't explain `spelled` or aren't for players. A remark in brackets marks rare and
    // coarse words, but not all coarse words have one.
    void RemoveUseless(std::vector<Text>& words, const std::string& spelled) const {
        std::erase_if(words, [&](const Text& word) {
            const std::string_view text = word;
            return text.empty() || text.find('(') != text.npos || text.find("...") != text.npos ||
                ToTileSpelling(text) == spelled || Service<IBadWordFilter>()->ContainsBadWord(text) ||
                (line != Line::OneSense && IsUnfit(word));
        });
        words.resize(std::min(words.size(), MaxSynonyms));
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

    // Looks up the base of a regular form.
    std::optional<Explanation> FindBase(const std::string& form) const {
        if (auto found = FindByEndings(form, endings)) return found;
        for (auto& [infinitive, forms] : verbEndings) {
            for (auto& ending : Split(forms, " ")) {
                if (auto found = FindByEndings(form, {{ending, infinitive}})) return found;
            }
        }
        return {};
    }

    // Looks up the base that Hunspell's dictionary gives for a form: "aller" for "vais". Tiles have no
    // accents, so this also tries the form with up to three of them. A word that is its own base has no
    // other: the Spanish "tomate" isn't a form of "tomar".
    std::optional<Explanation> FindInDictionary(const std::string& form) const {
        static constexpr int MaxAccents = 3;
        int triesLeft = 300;  // so that a made-up word with many vowels doesn't occupy the server
        if (!hunspell || std::ranges::count(hunspell->stem(form), form)) return {};
        if (!nounEnding.empty() && form.ends_with(nounEnding)) return {};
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
            const std::string base = ToTileSpelling(stem);
            // The dictionary leaves out prefixes: the Portuguese "revelar" comes from "velar", and "prefiro"
            // from "ferir". So the prefix is put back. Only French verbs change their first letter: "vais"
            // comes from "aller".
            size_t place = form.find(base.substr(0, 3));
            if (place == form.npos) place = locale == GameLocale::French ? 0 : form.find(base[0]);
            if (place != form.npos) bases.push_back(form.substr(0, place) + base);
        }
        // A short word is usually the most common one: "lleno" for "llena", not "llenar".
        std::ranges::stable_sort(bases, {}, [](auto& base) { return base.size(); });
        for (auto& base : bases) {
            for (auto& ending : stemEndings) {
                if (auto found = Find(Concat(base, ending))) return found;
            }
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

    // Looks up the German noun in -e of a form in -en: "Akten" comes from "Akte", not from "Akt". Adjectives
    // have no -e: "alten" comes from "alt".
    std::optional<Explanation> FindNounInE(const std::string& form) const {
        if (!form.ends_with("en")) return {};
        const auto shorter = Find(form.substr(0, form.size() - 2));
        const bool isAdjective = shorter && ToLower(shorter->word) == shorter->word;
        return isAdjective ? std::nullopt : Find(form.substr(0, form.size() - 1));
    }

    // Looks up the base of a German form, which may also have changed a vowel ("Häuser" for "Haus") or have
    // "ge" or "zu" inside ("abgeholt" and "abzuholen" for "abholen").
    std::optional<Explanation> FindGermanBase(const std::string& form) const {
        if (auto found = FindStrongVerb(form)) return found;
        std::u32string withoutUmlauts = CodePoints(form);
        std::ranges::transform(withoutUmlauts, withoutUmlauts.begin(), WithoutAccent);
        if (auto found = FindBase(FromCodePoints(withoutUmlauts))) return found;
        for (std::string_view inserted : {"ge", "zu"}) {
            static constexpr size_t MinLettersBehind = 3;
            const size_t at = form.find(inserted);
            if (at == form.npos) continue;
            const std::string rest = form.substr(at + inserted.size());
            if (rest.size() < MinLettersBehind) continue;
            const std::string shortened = Concat(form.substr(0, at), rest);
            for (auto search : {&Thesaurus::Find, &Thesaurus::FindStrongVerb, &Thesaurus::FindBase}) {
                if (auto found = (this->*search)(shortened)) return found;
            }
        }
        return {};
    }

    std::optional<Explanation> FindWritten(const std::string& spelled) const {
        const auto* written = FindWrittenDefinition(locale, spelled);
        return written ? std::optional(*written) : std::nullopt;
    }

    // Thesauri explain many plurals by chance words. What people have written about the singular is better,
    // unless the dictionary says that the form isn't its plural: the French "pars" comes from "partir".
    std::optional<Explanation> FindWrittenSingular(const std::string& form) const {
        if (!hunspell) return {};
        const auto stems = hunspell->stem(form);
        for (auto& pairs : {plurals, Endings{{"s", ""}, {"x", ""}}}) {
            auto found = FindByEndings(form, pairs, &Thesaurus::FindWritten);
            const bool isItsPlural = found && !std::ranges::count(stems, form) &&
                (stems.empty() || std::ranges::count(stems, found->word));
            if (isItsPlural) return found;
        }
        return {};
    }

    // Returns what people have written about a word, or else its synonyms. The meaning is empty if no sense
    // of the word is for a family game.
    std::optional<Explanation> Find(const std::string& spelled) const {
        if (auto written = FindWritten(spelled)) return written;
        auto senses = ReadSenses(spelled);
        if (senses.empty()) return {};
        std::ranges::stable_sort(senses, {}, &Sense::usage);
        // The others aren't what people think of first.
        const Usage lastUsage = std::max(senses[0].usage, Usage::Normal);
        std::erase_if(senses, [&](auto& sense) {
            return sense.usage > lastUsage ||
                std::ranges::any_of(sense.synonyms, [&](auto& word) { return IsUnfit(word); });
        });
        if (senses.empty()) return Explanation{};
        senses.resize(std::min(senses.size(), line == Line::OneSynonym ? MaxSynonyms : MaxSenses));
        std::vector<std::string> meanings;
        for (auto& sense : senses) meanings.push_back(Join(sense.synonyms, ", "));
        return Explanation{senses[0].word, Concat(label, Join(meanings, "; "))};
    }

    // How usual a word is in one of its senses, as far as the thesaurus tells this.
    enum class Usage { Main, Normal, Special };
    struct Sense {
        Usage usage = Usage::Special;
        Text word;  // in its usual spelling
        std::vector<Text> synonyms;
    };

    std::vector<Sense> ReadSenses(const std::string& spelled) const {
        std::vector<Sense> senses;
        const auto places = std::ranges::equal_range(entries, spelled, {}, &Entry::word);
        if (places.empty()) return senses;
        auto file = OpenFile(".dat");
        for (auto& [_, place] : places) {
            const auto header = Split(ReadLine(file.seekg(place)), "|");
            const int count = header.size() > 1 ? ParseNumber<int>(header[1]).value_or(0) : 0;
            for (int linesLeft = count; linesLeft > 0; --linesLeft) {
                Sense sense = ReadSense(ReadLine(file), header[0], spelled);
                const bool isNew = !std::ranges::count(senses, sense.synonyms, &Sense::synonyms);
                if (isNew && !sense.synonyms.empty()) senses.push_back(std::move(sense));
            }
        }
        return senses;
    }

    // Returns no synonyms if the line doesn't explain the word.
    Sense ReadSense(std::string_view text, std::string_view word, const std::string& spelled) const {
        static constexpr std::string_view WiderTermMark = " (Oberbegriff)";
        auto words = Split(text, "|");
        const Text kind = words[0];
        words.erase(words.begin());
        Sense sense;
        sense.word = word;
        if (locale == GameLocale::French) {
            // Forms of verbs are explained by chance words, "boit" by "étanche". Their verbs are better.
            if (kind == "(Verbe)" && !word.ends_with("r") && !word.ends_with("re")) return {};
            if (kind != "(Adjectif Verbe)") sense.usage = Usage::Normal;
        }
        std::vector<Text> widerTerms;
        for (auto& each : words) {
            // The German thesaurus lists the word itself, too, with remarks: "Birne (ugs.)" for "Kopf".
            const size_t remark = each.View().find(" (");
            const Text withoutRemark = each.View().substr(0, remark);
            if (ToLower(withoutRemark) == word) {
                if (withoutRemark == ToUpper(withoutRemark)) return {};  // an abbreviation: "EUR" isn't "eur"
                sense.word = withoutRemark;
                if (remark == each.View().npos) sense.usage = Usage::Normal;
                if (each.View().find("Hauptform") != each.View().npos) sense.usage = Usage::Main;
            }
            if (each.View().ends_with(WiderTermMark)) {
                widerTerms.push_back(each.View().substr(0, each.Size() - WiderTermMark.size()));
            } else {
                sense.synonyms.push_back(each);
            }
        }
        if (line == Line::OneSynonym) sense.synonyms.resize(std::min<size_t>(sense.synonyms.size(), 1));
        RemoveUseless(sense.synonyms, spelled);
        // Wider terms are only used if there are no words of the same meaning.
        if (sense.synonyms.empty()) {
            RemoveUseless(widerTerms, spelled);
            sense.synonyms = std::move(widerTerms);
        }
        return sense;
    }

    bool IsUnfit(const Text& synonym) const {
        const auto* unfit = unfitSynonyms->Find(EnumName(locale));
        return unfit && std::ranges::count(*unfit, synonym) > 0;
    }
};

Thesaurus thesauri[] = {
    {.locale = GameLocale::German,
        .name = "th_de_DE_v2",
        .label = "Verwandte Wörter: ",
        .endings = {{"en", ""}, {"n", ""}, {"e", ""}, {"er", ""}, {"es", ""}, {"s", ""}, {"em", ""},
            {"t", "en"}, {"st", "en"}, {"e", "en"}, {"te", "en"}, {"ten", "en"}, {"est", "en"}, {"et", "en"},
            {"ete", "en"}, {"eten", "en"}, {"", "en"}, {"lt", "ln"}, {"rt", "rn"}, {"lst", "ln"},
            {"rst", "rn"}, {"lte", "ln"}, {"rte", "rn"}, {"ere", ""}, {"eren", ""}, {"ste", ""}, {"sten", ""},
            {"in", "e"}, {"innen", "e"}, {"in", ""}, {"innen", ""}}},
    {.locale = GameLocale::Spanish,
        .name = "th_es_ES_v2",
        .label = "Sinónimos: ",
        .dictionary = "es_ES",
        .accentedLetters = U"áéíóúü",
        .plurals = {{"s", ""}, {"es", ""}, {"ces", "z"}},
        .endings = {{"a", "o"}, {"as", "o"}},
        .verbEndings =
            {
                {"ir", "ido ida idos idas ieron"},
                {"er", "ido ida idos idas emos ia ias iamos ian iendo erme erte erse erlo erla erle ernos"},
                {"ar",
                    "ado ada ados adas ando an amos aba abas abamos aban aste aron ara aras aran are aremos "
                    "aria arias arian e es emos en arme arte arse arlo arla arle"},
            }},
    {.locale = GameLocale::French,
        .name = "thes_fr",
        .label = "Synonymes : ",
        .dictionary = "fr",
        .accentedLetters = U"àâçéèêëîïôùûü",
        .plurals = {{"ions", "ion"}},
        .endings = {{"s", ""}, {"x", ""}, {"te", "t"}, {"tes", "t"}},
        .line = Thesaurus::Line::AllSenses},
    {.locale = GameLocale::Italian,
        .name = "th_it_IT_v2",
        .label = "Sinonimi: ",
        .dictionary = "it_IT",
        .accentedLetters = U"àèéìòù",
        .nounEnding = "ino",
        .plurals = {{"i", "o"}, {"i", "e"}, {"e", "a"}, {"he", "a"}, {"hi", "o"}},
        .endings = {{"a", "o"}, {"e", "o"}},
        .verbEndings =
            {
                {"are", "ato ata ati ate ando avo avi ava avamo avano iamo arono assi asse assero"},
                {"ire", "ito ita iti ite uto uta uti ute endo isco isci isce iscono isca iscano"},
                {"ere", "uto uta uti ute endo evo evi eva evamo evano iamo ete ono"},
            },
        .line = Thesaurus::Line::AllSenses},
    {.locale = GameLocale::Portuguese,
        .name = "th_pt_BR",
        .label = "Sinônimos: ",
        .dictionary = "pt_BR",
        .accentedLetters = U"áâãàéêíóôõú",
        .plurals = {{"oes", "ao"}, {"s", ""}, {"res", "r"}, {"ses", "s"}, {"zes", "z"}, {"les", "l"},
            {"ns", "m"}, {"is", "l"}},
        .endings = {{"a", "o"}, {"as", "o"}},
        .line = Thesaurus::Line::OneSynonym},
    {.locale = GameLocale::Turkish,
        .dictionary = "tr_TR",
        .accentedLetters = U"âîû",
        .stemEndings = {"", "mak", "mek"}},
};

}

std::optional<Explanation> ExplainWord(GameLocale locale, std::string_view word) {
    auto thesaurus = std::ranges::find(thesauri, locale, &Thesaurus::locale);
    if (thesaurus == std::end(thesauri)) return {};
    std::call_once(thesaurus->readOnce, [&] { thesaurus->Read(); });
    const std::string spelled = thesaurus->ToTileSpelling(word);
    if (auto found = thesaurus->FindWritten(spelled)) return found;
    if (auto found = thesaurus->FindWrittenSingular(spelled)) return found;
    if (auto found = thesaurus->Find(spelled)) return found;
    if (auto found = thesaurus->FindByEndings(spelled, thesaurus->plurals)) return found;
    if (auto found = thesaurus->FindInDictionary(spelled)) return found;
    const bool isGerman = locale == GameLocale::German;
    if (auto found = isGerman ? thesaurus->FindNounInE(spelled) : std::nullopt) return found;
    if (auto found = thesaurus->FindBase(spelled)) return found;
    return isGerman ? thesaurus->FindGermanBase(spelled) : std::nullopt;
}

}
