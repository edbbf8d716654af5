#include "server/games/thesaurus.h"

#include <fstream>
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

// A thesaurus has two files. NAME.idx has the position of each word in NAME.dat. There, a word has a line for
// each sense: the kind of word, then the words of this sense, separated by bars.
struct Thesaurus {
    GameLocale locale;
    std::string name;
    // The endings of regular forms, and the endings of their bases.
    std::vector<std::pair<std::string_view, std::string_view>> endings;
    // The endings of infinitives, and those that regular verbs have in their place. Endings that nouns have,
    // too, are left out. The first ending that leads to a word of the thesaurus counts.
    std::vector<std::pair<std::string_view, std::string_view>> verbEndings{};

    std::once_flag readOnce{};
    bool isLatin1 = false;
    std::unordered_map<std::string, std::streamoff>
        positions{};  // in NAME.dat, by the word as tiles spell it

    std::ifstream OpenFile(const char* extension) const {
        return std::ifstream(Concat("/usr/share/mythes/", name, extension));
    }

    std::string ReadLine(std::ifstream& file) const {
        std::string line, text;
        std::getline(file, line);
        if (!isLatin1) return line;
        for (char c : line) AppendCodePoint(text, uint8_t(c));
        return text;
    }

    std::string ToTileSpelling(std::string_view word) const { return SpellWithTiles(locale, word); }

    void ReadIndex() {
        auto file = OpenFile(".idx");
        std::string line;
        std::getline(file, line);
        isLatin1 = line.starts_with("ISO8859-1");
        while (file) {
            line = ReadLine(file);
            const size_t bar = line.find('|');
            if (bar == line.npos || line.find(' ') < bar) continue;
            if (auto place = ParseNumber<int>(std::string_view(line).substr(bar + 1))) {
                positions.try_emplace(ToTileSpelling(line.substr(0, bar)), *place);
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

    // Looks up the base of a regular form.
    std::optional<ThesaurusEntry> FindBase(const std::string& form) const {
        auto findBase = [&](std::string_view ending,
                            std::string_view baseEnding) -> std::optional<ThesaurusEntry> {
            if (form.size() < ending.size() + 3 || !form.ends_with(ending)) return {};
            return Find(Concat(form.substr(0, form.size() - ending.size()), baseEnding));
        };
        for (auto& [ending, baseEnding] : endings) {
            if (auto found = findBase(ending, baseEnding)) return found;
        }
        for (auto& [infinitive, forms] : verbEndings) {
            for (auto& ending : Split(forms, " ")) {
                if (auto found = findBase(ending, infinitive)) return found;
            }
        }
        return {};
    }

    // Looks up the infinitive of a German verb that has changed its stem: "lesen" for "las".
    std::optional<ThesaurusEntry> FindStrongVerb(const std::string& form) const {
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
    // "ge" or "zu" inside ("abgeholt" and "abzuholen" for "abholen").
    std::optional<ThesaurusEntry> FindGermanBase(const std::string& form) const {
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

    std::optional<ThesaurusEntry> Find(const std::string& spelled) const {
        const auto position = positions.find(spelled);
        if (position == positions.end()) return {};
        auto file = OpenFile(".dat");
        file.seekg(position->second);
        const auto header = Split(ReadLine(file), "|");
        std::vector<Text> senses;
        Text asWritten;  // with capital letters, which the index lacks
        const int count = header.size() > 1 ? ParseNumber<int>(header[1]).value_or(0) : 0;
        for (int linesLeft = count; linesLeft > 0 && senses.size() < MaxSenses; --linesLeft) {
            std::vector<Text> words, widerTerms;
            for (auto& word : Split(ReadLine(file), "|")) {
                static constexpr std::string_view WiderTermMark = " (Oberbegriff)";
                const Text withoutRemark = word.View().substr(0, word.View().find(" ("));
                if (asWritten.Empty() && ToLower(withoutRemark) == header[0]) asWritten = withoutRemark;
                if (word.View().ends_with(WiderTermMark)) {
                    widerTerms.push_back(word.View().substr(0, word.Size() - WiderTermMark.size()));
                } else {
                    words.push_back(word);
                }
            }
            // The first entry is the kind of word.
            if (!words.empty()) words.erase(words.begin());
            RemoveUseless(words, spelled);
            // Wider terms are only used if there are no words of the same meaning.
            if (words.empty()) {
                RemoveUseless(widerTerms, spelled);
                words = widerTerms;
            }
            if (!words.empty()) senses.push_back(Join(words, ", "));
        }
        if (senses.empty()) return {};
        return ThesaurusEntry{asWritten.OrIfEmpty(header[0]), Join(senses, "; ")};
    }
};

Thesaurus thesauri[] = {
    {.locale = GameLocale::German,
        .name = "th_de_DE_v2",
        .endings = {{"en", ""}, {"n", ""}, {"e", ""}, {"er", ""}, {"es", ""}, {"s", ""}, {"em", ""},
            {"t", "en"}, {"st", "en"}, {"e", "en"}, {"te", "en"}, {"ten", "en"}, {"est", "en"}, {"et", "en"},
            {"ete", "en"}, {"eten", "en"}, {"", "en"}, {"lt", "ln"}, {"rt", "rn"}, {"lst", "ln"},
            {"rst", "rn"}, {"lte", "ln"}, {"rte", "rn"}, {"ere", ""}, {"eren", ""}, {"ste", ""}, {"sten", ""},
            {"in", "e"}, {"innen", "e"}, {"in", ""}, {"innen", ""}}},
    {.locale = GameLocale::Spanish,
        .name = "th_es_ES_v2",
        .endings = {{"s", ""}, {"es", ""}, {"ces", "z"}, {"a", "o"}, {"as", "o"}, {"a", "ar"}, {"an", "ar"},
            {"o", "ar"}, {"e", "er"}, {"en", "er"}},
        .verbEndings =
            {
                {"ir",
                    "ire ira iran iremos iria irian iste ieron iera ieran iendo ido ida idos idas imos ian "
                    "i id irme irte irse irlo irla irle irnos irlos irlas irles"},
                {"er",
                    "ere era eremos eria erian iste ieron iera ieran iendo ido ida idos idas emos ian i ed "
                    "erme erte erse erlo erla erle ernos erlos erlas erles"},
                {"ar",
                    "ara are aran aras aremos arian amos aba abas aban abamos aste aron ando ado ados emos "
                    "en ad arme arte arse arlo arla arle arnos arlos arlas arles ame"},
            }},
    {.locale = GameLocale::French,
        .name = "thes_fr",
        .endings = {{"s", ""}, {"x", ""}, {"e", ""}, {"es", ""}, {"aux", "al"}, {"e", "er"}, {"es", "er"},
            {"ent", "er"}, {"ez", "er"}},
        .verbEndings =
            {
                {"er", "ant ons ait aient era eras eront erez erons erait eraient ions ee ees"},
                {"ir", "issant issent issait issons ira iront irait it"},
                {"dre", "dons dent dait daient dant dra dront drait"},
                {"tre", "tons tent tait taient tant tra tront trait"},
                {"vre", "vons vent vait vaient vant vra vront vrait"},
            }},
    {.locale = GameLocale::Italian,
        .name = "th_it_IT_v2",
        .endings = {{"i", "o"}, {"i", "e"}, {"e", "a"}, {"a", "o"}, {"e", "o"}, {"he", "a"}, {"hi", "o"},
            {"a", "are"}, {"o", "are"}, {"e", "ere"}},
        .verbEndings =
            {
                {"are",
                    "ando ato ata ati avo avi ava avamo avate avano ammo aste arono iamo ano erai eremo "
                    "erete eranno erei eresti erebbe erebbero assi asse assero armi arti arsi arlo arla "
                    "arli arle arci arvi argli arne ami aci atemi atelo"},
                {"ire",
                    "endo ito ita iti ite uto uta uti ute isco isci isce iscono isca iscano ivo ivi iva "
                    "ivano irono iamo ono irai ira iremo irete iranno irei iresti irebbe irebbero issi isse "
                    "issero irmi irti irsi irlo irla irli irle irci irvi irgli irne"},
                {"ere",
                    "endo uto uta uti ute evo evi eva evamo evate evano ono iamo ete erai eremo erete "
                    "eranno erei eresti erebbe erebbero essi esse essero ermi erti ersi erlo erla erli erle "
                    "erci ervi ergli erne imi ilo ila"},
            }},
    {.locale = GameLocale::Portuguese,
        .name = "th_pt_BR",
        .endings = {{"oes", "ao"}, {"s", ""}, {"es", ""}, {"ns", "m"}, {"is", "l"}, {"a", "o"}, {"as", "o"},
            {"a", "ar"}, {"o", "ar"}, {"e", "er"}},
        .verbEndings =
            {
                {"ir",
                    "irei ira iremos irao iria iriam imos iu iram isse issem indo ido idos irem irmos iam i"},
                {"er",
                    "erei era eremos erao eria eriam eriamos emos ia eu eram esse essem endo em i erem "
                    "ermos iam iamos"},
                {"ar",
                    "ara arei aras aremos arao ariam ariamos ava avas avam avamos ei aste ou aram amos am "
                    "em emos assem ando ado ados arem armos e"},
            }},
};

}

std::optional<ThesaurusEntry> LookUpInThesaurus(GameLocale locale, std::string_view word) {
    auto thesaurus = std::ranges::find(thesauri, locale, &Thesaurus::locale);
    if (thesaurus == std::end(thesauri)) return {};
    std::call_once(thesaurus->readOnce, [&] { thesaurus->ReadIndex(); });
    const std::string spelled = thesaurus->ToTileSpelling(word);
    if (auto found = thesaurus->Find(spelled)) return found;
    if (auto found = thesaurus->FindBase(spelled)) return found;
    return locale == GameLocale::German ? thesaurus->FindGermanBase(spelled) : std::nullopt;
}

}
