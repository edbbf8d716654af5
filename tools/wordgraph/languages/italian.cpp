// The Italian spelling dictionary gives all verbs the regular endings, also the irregular ones: it has
// "vederò" beside "vedrò". This removes such forms, and adds those like "candisco", which some verbs lack.
// Other irregular forms are entries of their own.
//
// In the corrections, "*" stands before endings of the spelling dictionary that games don't use.
#include "wordgraph/grammars.h"

#include "base/unicode.h"

namespace Lexaro {

namespace {

// Endings that a group of verbs doesn't have.
struct Gap {
    // Ends of infinitives: "vedere" also stands for "rivedere".
    std::u32string_view verbs;
    // These end like one of `verbs`, but have the endings.
    std::u32string_view otherVerbs;
    // What follows the stem, which is the infinitive without "ere", "ire" or "iare".
    std::u32string_view endings;
};

constexpr Gap gaps[] = {
    // "presi", not "prendei"
    {U"gliere ggere ngere rgere lgere nguere ncere rcere acere uocere rrere ompere primere sumere mettere scrivere "
     U"vivere uovere iovere uotere noscere rescere nascere idere udere adere rodere plodere ardere mordere chiedere "
     U"ledere vedere ondere tundere prendere tendere scendere ccendere offendere difendere spendere appendere "
     U"dipendere vilipendere gnere tenere manere alere olere parere sapere avere ellere dirigere erigere redigere "
     U"ligere redimere imbevere",
        U"convergere divergere urgere stridere elidere prudere plaudere preludere",
        U"ei erono etti ette ettero"},
    // "vedrò", not "vederò"
    {U"avere potere dovere sapere vedere cadere vivere tenere volere valere manere parere dolere essere bere",
        U"prevedere provvedere ravvedere convivere sopravvivere tessere combere",
        U"erò erai erà eremo erete eranno erei eresti erebbe eremmo ereste erebbero"},
    // "so", not "sapo"
    {U"avere sapere volere", U"", U"o i e é ono a ano iamo iate"},
    {U"potere dovere", U"", U"o i ono a ano iamo iate"},
    {U"tenere dolere", U"", U"o i e é ono a ano"},
    // "piaccio", not "piaco"
    {U"manere valere parere acere uocere gliere", U"", U"o ono a ano"},
    // "salgo", not "salo", and "appaio", not "apparo"
    {U"salire apparire comparire trasparire", U"", U"o ono a ano"},
    // "muoio", not "moro", and "finisco", not "fino"
    {U"ire",
        U"sentire orbire audire aprire offrire coprire vertire bollire seguire vestire dormire fuggire ghiottire "
        U"languire mentire nutrire partire pentire servire tossire cucire sdrucire salire apparire comparire "
        U"trasparire",
        U"o e ono a ano"},
    {U"asservire smentire bipartire tripartire spartire", U"", U"o e ono a ano"},
    // "invii", not "invi"
    {U"avviare deviare inviare sviare traviare forviare fuorviare spiare obliare", U"", U"i ino"},
};

// These verbs in "ire" have neither "-o" nor "-isco".
constexpr std::u32string_view others = U"salire empire morire udire uscire benedire maledire predire";

// Corrects the forms of an entry of the spelling dictionary.
void Correct(const std::u32string& entry, std::vector<std::u32string>& forms) {
    if (entry.size() < 4) return;
    // Participles don't take two pronouns: there is "dartelo", but no "datotelo".
    if (EndsWithAny(entry, U"to so")) {
        const std::u32string start = entry.substr(0, entry.size() - 1);
        std::erase_if(forms, [&](auto& form) {
            return form.size() > start.size() + 3 && form.starts_with(start) &&
                EndsWithAny(form, U"telo tela teli tele tene mici tici vici cisi visi");
        });
    }
    if (!entry.ends_with(U"re")) return;

    const std::u32string stem = entry.substr(0, entry.size() - (entry.ends_with(U"iare") ? 4 : 3));
    std::unordered_set<std::u32string> wrong;
    for (auto& gap : gaps) {
        if (!EndsWithAny(entry, gap.verbs) || EndsWithAny(entry, gap.otherVerbs)) continue;
        for (auto& ending : Parts(gap.endings)) {
            wrong.insert(stem + ending);
            wrong.insert(U"ri" + stem + ending);
            if (ending != U"i") continue;
            for (auto& pronoun : Parts(U"mi ti ci lo la li le gli ne")) wrong.insert(stem + U'i' + pronoun);
        }
    }
    const bool isRegular = std::ranges::find(forms, stem + U"ono") != forms.end();
    if (entry.ends_with(U"ire") && isRegular && wrong.contains(stem + U"ono") &&
        !EndsWithAny(entry, others)) {
        for (auto& ending : Parts(U"isco isci isce iscono isca iscano")) forms.push_back(stem + ending);
    }
    // "Essere" and "bere" have no regular forms, except for the infinitive and its pronouns.
    const bool isIrregular = entry == U"essere" || entry == U"bere";
    std::erase_if(forms, [&](auto& form) {
        return wrong.contains(form) || (isIrregular && !form.starts_with(entry.substr(0, entry.size() - 1)));
    });
}

}

void ItalianWords(Sources sources, const Take& take) {
    for (auto& [ending, _] : sources.hints) sources.spelling.RemoveEndingsIn(ending);
    for (auto& entry : sources.spelling.Entries()) {
        std::vector<std::u32string> forms = sources.spelling.Forms(entry);
        Correct(entry.stem, forms);
        std::ranges::for_each(forms, take);
    }
    for (auto& line : sources.texts.at(0)) take(CodePoints(line));
}

}
