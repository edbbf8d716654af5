// Conjugates Portuguese verbs. The spelling dictionary also has false forms of many irregular ones, such as
// "seguo" for "sigo".
//
// In the corrections, "*" stands before entries of the spelling dictionary that aren't words. Forms that no
// other entry has go, too. Words with a beginning stay: "repolegar".
#include "wordgraph/grammars.h"

#include "base/strings.h"
#include "base/unicode.h"

namespace Lexaro {

namespace {

// Makes the forms of verbs. They have no accents, because tiles have none. But they have cedillas.
class Verb {
public:
    // `infinitive` may have an accent: "pôr".
    explicit Verb(std::string_view infinitive) : _infinitive(Replace(infinitive, "ô", "o")) {
        // The first ones are forms of "prazer", "saber" and "estar", which the dictionary conjugates again.
        if (EndsWithAny(_infinitive, "ouver ouber stiver") || AddIrregular() || _infinitive.ends_with("or")) {
            return;
        }
        _stem = _infinitive.substr(0, _infinitive.size() - 2);
        if (_infinitive.ends_with("ar")) {
            AddFirstConjugation();
        } else {
            AddOtherConjugations();
        }
        Add(_infinitive, future);
    }

    std::vector<std::string> Forms() const { return _forms; }

private:
    struct Irregular {
        std::string_view infinitive;
        std::string_view beginnings;  // of its compounds. A star stands for all
        std::string_view present;  // and the imperative
        std::string_view past;  // "fiz", "fez", and what "fizeste" begins with
        std::string_view others;  // what "faça", "fazia", "farei" and "feito" begin with
    };
    static constexpr Irregular irregulars[] = {
        {"ser", "", "sou es e somos sois sao se sede", "fui foi fo", "sej er ser sid"},
        {"ir", "", "vou vais vai vamos ides vao ide va vas vades", "fui foi fo", "- i ir id"},
        {"estar", "sobr", "estou estas esta estamos estais estao estai", "estive esteve estive",
            "estej estav estar estad"},
        {"dar", "des re", "dou das da damos dais dao dai de des demos deis deem", "dei deu de",
            "- dav dar dad"},
        {"haver", "", "hei has ha hemos heis havemos haveis hao havei", "houve houve houve",
            "haj havi haver havid"},
        {"reaver", "", "reavemos reaveis reavei", "reouve reouve reouve", "- reavi reaver reavid"},
        {"ter", "a abs code con de desman entre man ob re reman reob sus",
            "tenho tens tem temos tendes tende", "tive teve tive", "tenh tinh ter tid"},
        {"vir", "a ad circun con contra de desa descon entre inter ob pro re rea recon sobre tele",
            "venho vens vem vimos vindes vinde", "vim veio vie", "venh vinh vir vind"},
        {"ver", "ante circun des entre inter pre re tele tres", "vejo ves ve vemos vedes veem vede",
            "vi viu vi", "vej vi ver vist"},
        {"prover", "des re", "provejo proves prove provemos provedes proveem provede", "provi proveu prove",
            "provej provi prover provid"},
        {"por", "*", "ponho poes poe pomos pondes poem ponde", "pus pos puse", "ponh punh por post"},
        {"fazer", "*", "faço fazes faz fazemos fazeis fazem faze fazei", "fiz fez fize", "faç fazi far feit"},
        {"dizer", "*", "digo dizes diz dizemos dizeis dizem dize dizei", "disse disse disse",
            "dig dizi dir dit"},
        {"trazer", "re", "trago trazes traz trazemos trazeis trazem traze trazei", "trouxe trouxe trouxe",
            "trag trazi trar trazid"},
        {"querer", "ben des entre mais mal", "quero queres quer queremos quereis querem quere querei",
            "quis quis quise", "queir queri querer querid"},
        {"saber", "*", "sei sabes sabe sabemos sabeis sabem sabei", "soube soube soube",
            "saib sabi saber sabid"},
        {"caber", "*", "caibo cabes cabe cabemos cabeis cabem cabei", "coube coube coube",
            "caib cabi caber cabid"},
        {"poder", "", "posso podes pode podemos podeis podem podei", "pude pode pude",
            "poss podi poder podid"},
        {"prazer", "a des", "prazo prazes praz prazemos prazeis prazem praze prazei", "prouve prouve prouve",
            "praz prazi prazer prazid"},
        {"ler", "re tre tres", "leio les le lemos ledes leem lede", "li leu le", "lei li ler lid"},
        {"crer", "des in", "creio cres cre cremos credes creem crede", "cri creu cre", "crei cri crer crid"},
        {"rir", "dessor entressor re ressor sor", "rio ris ri rimos rides riem ride", "ri riu ri",
            "ri ri rir rid"},
    };

    static constexpr std::string_view subjunctive = "a as amos ais am";
    static constexpr std::string_view future = "ei as a emos eis ao ia ias iamos ieis iam";
    // What follows the vowel in "cantaste", "cantaram", "cantasse" and "cantarmos".
    static constexpr std::string_view past =
        "ste mos stes ram ra ras ramos reis r res rmos rdes rem sse sses ssemos sseis ssem";

    void Add(std::string_view stem, std::string_view endings) {
        for (auto& ending : Split(endings, " ")) _forms.push_back(Concat(stem, ending));
    }

    bool AddIrregular() {
        for (auto& verb : irregulars) {
            if (!_infinitive.ends_with(verb.infinitive)) continue;
            const std::string beginning = _infinitive.substr(0, _infinitive.size() - verb.infinitive.size());
            const bool isCompound = verb.beginnings == "*" || IsAnyOf(beginning, verb.beginnings);
            if (!beginning.empty() && !isCompound) continue;
            const auto pasts = Split(verb.past, " "), others = Split(verb.others, " ");
            Add(beginning, verb.present);
            Add(beginning, Concat(pasts[0], " ", pasts[1]));
            Add(Concat(beginning, pasts[2]), past);
            if (others[0].View() != "-") Add(Concat(beginning, others[0]), subjunctive);
            Add(Concat(beginning, others[1]), "a as amos eis am");
            Add(Concat(beginning, others[2]), future);
            Add(Concat(beginning, others[3]), "o a os as");
            Add(_infinitive, "es mos des em");
            Add(_infinitive.substr(0, _infinitive.size() - 1), "ndo");
            return true;
        }
        return false;
    }

    void AddFirstConjugation() {
        Add(_stem, "amos ais ai ou ava avas avamos aveis avam ando");
        AddParticiple(_stem + "ad");
        Add(_stem + "a", past);
        Add(BeforeE(_stem), "ei emos eis");
        // What "passeio" and "odeio" begin with. In Portugal, some more verbs have such forms, too.
        std::vector<std::string> stressed = {_stem};
        if (_stem.ends_with('e')) stressed = {_stem + "i"};
        const std::string withE = _stem.substr(0, _stem.size() - 1) + "ei";
        if (IsAnyOf(_infinitive, "ansiar incendiar intermediar mediar odiar remediar")) stressed = {withE};
        const bool hasBoth = IsAnyOf(_infinitive, "comerciar licenciar negociar premiar sentenciar");
        if (hasBoth) stressed.push_back(withE);
        for (auto& stem : stressed) {
            Add(stem, "o as a am");
            Add(BeforeE(stem), "e es em");
        }
    }

    void AddOtherConjugations() {
        const bool isEr = _infinitive.ends_with("er");
        Add(_stem, isEr ? "emos eis ei eu endo" : "imos is iu indo");
        Add(_stem, "i ia ias iamos ieis iam");
        Add(_stem + (isEr ? "e" : "i"), past);
        AddParticiple(IrregularParticiple().value_or(_stem + "id"));
        for (auto& stem : FirstPersons()) Add(stem, Concat("o ", subjunctive));
        if (EndsWithAny(_infinitive, "azer uzir requerer")) _forms.push_back(_stem);  // "jaz", "conduz"
        const bool isUir = _infinitive.ends_with("uir") && !EndsWithAny(_infinitive, "guir quir");
        if (_stem.ends_with('o')) {  // "roer"
            Add(_stem, "is i em");
        } else if (_stem.ends_with('a') || isUir || _infinitive.ends_with("arguir")) {
            Add(_stem, "is i em");
            if (EndsWithAny(_infinitive, "construir destruir")) {
                Add(_stem.substr(0, _stem.size() - 1), "ois oi oem");
            }
        } else {
            Add(Stressed(), "es e em");
        }
    }

    void AddParticiple(const std::string& stem) { Add(stem, "o a os as issimo issima issimos issimas"); }

    std::optional<std::string> IrregularParticiple() const {
        static constexpr std::pair<std::string_view, std::string_view> participles[] = {
            {"abrir", "abert"}, {"cobrir", "cobert"}, {"screver", "scrit"}};
        for (auto& [verb, participle] : participles) {
            if (!_infinitive.ends_with(verb) || _infinitive == "desabrir") continue;
            return Concat(_infinitive.substr(0, _infinitive.size() - verb.size()), participle);
        }
        return std::nullopt;
    }

    // Returns what "subo" and "suba" begin with. Many verbs change their stem here: "sentir" has "sinto".
    std::vector<std::string> FirstPersons() const {
        static constexpr std::pair<std::string_view, std::string_view> irregular[] = {{"medir", "meç"},
            {"ouvir", "ouç"}, {"parir", "pair"}, {"pedir", "peç"}, {"perder", "perc"},
            {"requerer", "requeir"}, {"valer", "valh"}};
        if (EndsWithAny(_infinitive,
                "abolir aborrir aguerrir colorir combalir comedir demolir embair empedernir esbaforir "
                "espavorir despavorir extorquir florir foragir fremir precaver renhir ressequir retorquir")) {
            return {};  // they have no such forms
        }
        for (auto& [verb, stem] : irregular) {
            if (_infinitive.ends_with(verb)) {
                return {Concat(_infinitive.substr(0, _infinitive.size() - verb.size()), stem)};
            }
        }
        if (_stem.ends_with('a')) return {_stem + "i"};  // "caio"
        const std::string stem = _infinitive.ends_with("arguir") ? _stem : BeforeA(_stem);
        if (!_infinitive.ends_with("ir") || stem.ends_with('u')) return {stem};
        std::string changed = stem;
        const size_t vowel = stem.find_last_of("aeiou");
        if (vowel != stem.npos && stem[vowel] == 'e') changed[vowel] = 'i';
        if (vowel != stem.npos && stem[vowel] == 'o') changed[vowel] = 'u';
        // Both "emerjo" and "emirjo" are right.
        return EndsWithAny(_infinitive, "ergir plodir clodir rodir cernir premir")
            ? std::vector{stem, changed}
            : std::vector{changed};
    }

    // Returns what "sobes", "sobe" and "sobem" begin with.
    std::string Stressed() const {
        auto with = [&](char vowel) {
            std::string changed = _stem;
            changed[_stem.find_last_of("aeiou")] = vowel;
            return changed;
        };
        // "Assumir" and "ebulir" aren't like "sumir" and "bulir".
        if (IsAnyOf(_infinitive, "bulir sumir") ||
            EndsWithAny(_infinitive, "acudir consumir cuspir entupir escapulir fugir subir")) {
            return with('o');
        }
        if (EndsWithAny(_infinitive, "cerzir denegrir gredir prevenir")) return with('i');
        if (EndsWithAny(_infinitive, "polir sortir")) return with('u');
        return _infinitive.ends_with("frigir") ? with('e') : _stem;
    }

    // Both keep the sound of a stem before another vowel: "tocar" has "toque", and "dirigir" has "dirijo".
    static std::string BeforeE(const std::string& stem) {
        const std::string start = stem.substr(0, stem.size() - 1);
        if (stem.ends_with('c')) return start + "qu";
        if (stem.ends_with('g')) return stem + "u";
        return stem.ends_with("ç") ? stem.substr(0, stem.size() - 2) + "c" : stem;
    }
    static std::string BeforeA(const std::string& stem) {
        const std::string start = stem.substr(0, stem.size() - 1);
        if (stem.ends_with('c')) return start + "ç";
        if (stem.ends_with('g')) return start + "j";
        return stem.ends_with("gu") ? start : stem;
    }

    std::string _infinitive, _stem;
    std::vector<std::string> _forms;
};

constexpr std::string_view conjugations = "abcdefghituw";  // the flags that only verbs have

bool IsVerb(const SpellingDictionary::Entry& entry) {
    return EndsWithAny(entry.stem, U"ar er ir or ôr") &&
        entry.flags.find_first_of(conjugations) != std::string::npos;
}

// Returns the flags of a verb without those for forms that it doesn't have, or that Verb makes.
std::string FlagsOf(const SpellingDictionary::Entry& verb) {
    // "L" and "b" stand for words such as "cansadinha" and "mexidinha". Verbs with a participle of their own
    // have none, and auxiliary ones have no nouns such as "pagador" and "pagamento", either.
    std::string flags = verb.flags;
    std::ranges::replace(flags, 'b', 'L');
    const bool isAuxiliary = flags.find('f') != flags.npos && !verb.stem.ends_with(U"querer");
    const bool isIrregular = isAuxiliary || EndsWithAny(verb.stem, U"fazer dizer brir screver");
    std::erase_if(flags, [&](char flag) {
        return conjugations.find(flag) != conjugations.npos || (isIrregular && flag == 'L') ||
            (isAuxiliary && (flag == 'j' || flag == 'M'));
    });
    return flags;
}

}

void PortugueseWords(Sources sources, const Take& take) {
    std::unordered_set<std::u32string> wrongEntries;
    for (auto& [entry, _] : sources.hints) wrongEntries.insert(entry);
    for (SpellingDictionary::Entry entry : sources.spelling.Entries()) {
        const bool isVerb = IsVerb(entry);
        if (isVerb) entry.flags = FlagsOf(entry);
        const bool isWrong = wrongEntries.contains(entry.stem);
        bool hasBeginning = false;
        for (auto& form : sources.spelling.Forms(entry)) {
            const bool isStem = form.ends_with(entry.stem);
            hasBeginning |= isStem && form.size() > entry.stem.size();  // from here on, all forms have one
            if (isWrong && !hasBeginning) continue;
            take(form);
            if (!isVerb || !isStem) continue;
            for (auto& line : Verb(FromCodePoints(form)).Forms()) {
                const std::u32string conjugated = CodePoints(line);
                if (!hasBeginning || IsLong(conjugated)) take(conjugated);
            }
        }
    }
}

}
