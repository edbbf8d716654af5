// Makes German compounds and forms of verbs that the lists lack, and tells names from other nouns.
//
// In the corrections, "* sommer : ferien" stands for a compound and its forms.
#include "wordgraph/grammars.h"

#include "base/strings.h"
#include "base/unicode.h"

namespace Lexaro {

namespace {

using Words = std::unordered_set<std::string>;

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
class Names {
public:
    Names(const std::vector<std::string>& english, const std::vector<std::string>& german)
        : _names(english.begin(), english.end()), _german(german.begin(), german.end()) {}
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

// Words that a verb can begin with, and from which "zu" and "ge" separate it: "abzuholen", "abgeholt".
constexpr std::string_view particles[] = {"ab", "an", "auf", "aus", "bei", "ein", "empor", "fest", "fort",
    "heim", "her", "heran", "heraus", "herbei", "herein", "herum", "herunter", "hervor", "hin", "hinaus",
    "hinein", "hinunter", "hoch", "los", "mit", "nach", "nieder", "vor", "voran", "voraus", "vorbei", "weg",
    "weiter", "zu", "zurück", "zusammen"};
// Those that only some verbs separate: "umzuziehen", but "zu umarmen".
constexpr std::string_view prefixes[] = {"durch", "über", "um", "unter"};

// Whether a verb already has a particle, as in "vor-aus-sagen". "beißen" doesn't come from "bei".
bool HasParticle(std::string_view verb, const Words& words) {
    auto isParticle = [&](std::string_view particle) {
        return verb.starts_with(particle) && words.contains(Concat(verb.substr(particle.size()), 'd'));
    };
    return std::ranges::any_of(particles, isParticle) || std::ranges::any_of(prefixes, isParticle);
}

// Returns infinitives with "zu", such as "abzuholen" for "abholen". The list has only some of them. A word
// that ends in "n" is an infinitive if `words` has its participle: "holend" for "holen".
std::vector<std::string> Infinitives(const std::vector<std::string>& verbs, const Words& words) {
    std::vector<std::string> infinitives;
    for (auto& line : verbs) {
        for (auto particle : particles) {
            if (!line.starts_with(particle) || !line.ends_with('n')) continue;
            const std::string verb = line.substr(particle.size());
            if (verb.size() > 3 && words.contains(verb + 'd') && !HasParticle(verb, words)) {
                infinitives.push_back(Concat(particle, "zu", verb));
            }
        }
    }
    return infinitives;
}

// Returns forms of verbs that the lists lack, such as the imperative "spinn". Of some verbs they have hardly
// any form: of "zäumen", only "aufgezäumt".
std::vector<std::string> MissingForms(const Words& german) {
    auto has = [&](const auto&... parts) { return german.contains(Concat(parts...)); };
    // Separable verbs don't have these forms in one word: the imperative of "abholen" is "hol ab".
    auto isSeparable = [&](const std::string& verb) {
        for (size_t i = 2; i + 4 <= verb.size(); ++i) {
            const std::string particle = verb.substr(0, i);
            const std::string rest = verb.substr(i);
            if (!has(particle) || IsAnyOf(particle, "be emp ent er ge miss ver zer")) continue;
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
        if (!verb.ends_with("en") || stem.size() < 2 || ToLower(verb) != verb) continue;
        if (EndsWithAny(stem, "el er ig") || isSeparable(verb)) continue;
        // Some verbs have an "e" before their endings: "redet", "rechnet".
        const bool endsLikeEnding = EndsWithAny(stem, "d t");
        const bool isHard = endsLikeEnding || has(stem, "ete");
        const std::string e = isHard ? "e" : "";
        const std::string participle = Concat("ge", stem, e, 't');
        const bool hasParticiple = has(participle) ||
            std::ranges::any_of(particles, [&](auto particle) { return has(particle, participle); });
        const bool hasPast = has(stem, e, "te");
        const bool isRegular = hasParticiple && !has("ge", verb) && (hasPast || !has(stem, e, 't'));
        if (isRegular) {
            const std::string s = EndsWithAny(stem, "s x z ß") ? "" : "s";
            for (auto& ending :
                {std::string("e"), e + s + 't', e + 't', e + "te", e + "ten", e + "test", e + "tet"}) {
                forms.push_back(stem + ending);
            }
            if (!hasPast) forms.push_back(participle);
        }
        // After "ß", the forms for "du" and "er" are the same: "schließt".
        const bool hasPresent = !isHard && (has(stem, "st") || (stem.ends_with("ß") && has(stem, 't')));
        const bool isIrregular = has(verb, 'd') &&
            (hasPast || hasPresent ||
                std::ranges::any_of(WithUmlaut(CodePoints(stem), 0),
                    [&](auto& changed) { return has(FromCodePoints(changed), 't'); }));
        // The imperative without an ending: "red", but not "rechn".
        if ((isRegular || isIrregular) && isHard == endsLikeEnding) forms.push_back(stem);
    }
    return forms;
}

// The irregular verbs: infinitive, present with "du" and "er", past, subjunctive, and participle.
constexpr std::string_view irregularVerbs =
    "backen backst backt backte backte gebacken, befehlen befiehlst befiehlt befahl befähle befohlen, "
    "beginnen beginnst beginnt begann begänne begonnen, beißen beißt beißt biss bisse gebissen, "
    "bergen birgst birgt barg bärge geborgen, biegen biegst biegt bog böge gebogen, "
    "bieten bietest bietet bot böte geboten, binden bindest bindet band bände gebunden, "
    "bitten bittest bittet bat bäte gebeten, blasen bläst bläst blies bliese geblasen, "
    "bleiben bleibst bleibt blieb bliebe geblieben, braten brätst brät briet briete gebraten, "
    "brechen brichst bricht brach bräche gebrochen, brennen brennst brennt brannte brennte gebrannt, "
    "bringen bringst bringt brachte brächte gebracht, denken denkst denkt dachte dächte gedacht, "
    "dringen dringst dringt drang dränge gedrungen, dürfen darfst darf durfte dürfte gedurft, "
    "essen isst isst aß äße gegessen, fahren fährst fährt fuhr führe gefahren, "
    "fallen fällst fällt fiel fiele gefallen, fangen fängst fängt fing finge gefangen, "
    "fechten fichtst ficht focht föchte gefochten, finden findest findet fand fände gefunden, "
    "flechten flichtst flicht flocht flöchte geflochten, fliegen fliegst fliegt flog flöge geflogen, "
    "fliehen fliehst flieht floh flöhe geflohen, fließen fließt fließt floss flösse geflossen, "
    "fressen frisst frisst fraß fräße gefressen, frieren frierst friert fror fröre gefroren, "
    "geben gibst gibt gab gäbe gegeben, gehen gehst geht ging ginge gegangen, "
    "gelten giltst gilt galt gälte gegolten, genießen genießt genießt genoss genösse genossen, "
    "gewinnen gewinnst gewinnt gewann gewänne gewonnen, gießen gießt gießt goss gösse gegossen, "
    "gleichen gleichst gleicht glich gliche geglichen, gleiten gleitest gleitet glitt glitte geglitten, "
    "graben gräbst gräbt grub grübe gegraben, greifen greifst greift griff griffe gegriffen, "
    "haben hast hat hatte hätte gehabt, halten hältst hält hielt hielte gehalten, "
    "hauen haust haut haute haute gehauen, heben hebst hebt hob höbe gehoben, "
    "heißen heißt heißt hieß hieße geheißen, helfen hilfst hilft half hülfe geholfen, "
    "kennen kennst kennt kannte kennte gekannt, klingen klingst klingt klang klänge geklungen, "
    "kneifen kneifst kneift kniff kniffe gekniffen, kommen kommst kommt kam käme gekommen, "
    "können kannst kann konnte könnte gekonnt, kriechen kriechst kriecht kroch kröche gekrochen, "
    "laden lädst lädt lud lüde geladen, lassen lässt lässt ließ ließe gelassen, "
    "laufen läufst läuft lief liefe gelaufen, leiden leidest leidet litt litte gelitten, "
    "leihen leihst leiht lieh liehe geliehen, lesen liest liest las läse gelesen, "
    "liegen liegst liegt lag läge gelegen, lügen lügst lügt log löge gelogen, "
    "mahlen mahlst mahlt mahlte mahlte gemahlen, meiden meidest meidet mied miede gemieden, "
    "messen misst misst maß mäße gemessen, mögen magst mag mochte möchte gemocht, "
    "müssen musst muss musste müsste gemusst, nehmen nimmst nimmt nahm nähme genommen, "
    "nennen nennst nennt nannte nennte genannt, pfeifen pfeifst pfeift pfiff pfiffe gepfiffen, "
    "quellen quillst quillt quoll quölle gequollen, raten rätst rät riet riete geraten, "
    "reiben reibst reibt rieb riebe gerieben, reißen reißt reißt riss risse gerissen, "
    "reiten reitest reitet ritt ritte geritten, rennen rennst rennt rannte rennte gerannt, "
    "riechen riechst riecht roch röche gerochen, ringen ringst ringt rang ränge gerungen, "
    "rinnen rinnst rinnt rann ränne geronnen, rufen rufst ruft rief riefe gerufen, "
    "saufen säufst säuft soff söffe gesoffen, scheiden scheidest scheidet schied schiede geschieden, "
    "scheinen scheinst scheint schien schiene geschienen, schieben schiebst schiebt schob schöbe geschoben, "
    "schießen schießt schießt schoss schösse geschossen, "
    "schlafen schläfst schläft schlief schliefe geschlafen, "
    "schlagen schlägst schlägt schlug schlüge geschlagen, "
    "schleichen schleichst schleicht schlich schliche geschlichen, "
    "schleifen schleifst schleift schliff schliffe geschliffen, "
    "schließen schließt schließt schloss schlösse geschlossen, "
    "schlingen schlingst schlingt schlang schlänge geschlungen, "
    "schmeißen schmeißt schmeißt schmiss schmisse geschmissen, "
    "schmelzen schmilzt schmilzt schmolz schmölze geschmolzen, "
    "schneiden schneidest schneidet schnitt schnitte geschnitten, "
    "schreiben schreibst schreibt schrieb schriebe geschrieben, "
    "schreien schreist schreit schrie schriee geschrien, "
    "schreiten schreitest schreitet schritt schritte geschritten, "
    "schweigen schweigst schweigt schwieg schwiege geschwiegen, "
    "schwellen schwillst schwillt schwoll schwölle geschwollen, "
    "schwimmen schwimmst schwimmt schwamm schwämme geschwommen, "
    "schwinden schwindest schwindet schwand schwände geschwunden, "
    "schwingen schwingst schwingt schwang schwänge geschwungen, "
    "schwören schwörst schwört schwor schwüre geschworen, sehen siehst sieht sah sähe gesehen, "
    "senden sendest sendet sandte sendete gesandt, singen singst singt sang sänge gesungen, "
    "sinken sinkst sinkt sank sänke gesunken, sinnen sinnst sinnt sann sänne gesonnen, "
    "sitzen sitzt sitzt saß säße gesessen, sollen sollst soll sollte sollte gesollt, "
    "spinnen spinnst spinnt spann spänne gesponnen, sprechen sprichst spricht sprach spräche gesprochen, "
    "springen springst springt sprang spränge gesprungen, stechen stichst sticht stach stäche gestochen, "
    "stehen stehst steht stand stünde gestanden, stehlen stiehlst stiehlt stahl stähle gestohlen, "
    "steigen steigst steigt stieg stiege gestiegen, sterben stirbst stirbt starb stürbe gestorben, "
    "stinken stinkst stinkt stank stänke gestunken, stoßen stößt stößt stieß stieße gestoßen, "
    "streichen streichst streicht strich striche gestrichen, "
    "streiten streitest streitet stritt stritte gestritten, tragen trägst trägt trug trüge getragen, "
    "treffen triffst trifft traf träfe getroffen, treiben treibst treibt trieb triebe getrieben, "
    "treten trittst tritt trat träte getreten, trinken trinkst trinkt trank tränke getrunken, "
    "vergessen vergisst vergisst vergaß vergäße vergessen, "
    "verlieren verlierst verliert verlor verlöre verloren, wachsen wächst wächst wuchs wüchse gewachsen, "
    "waschen wäschst wäscht wusch wüsche gewaschen, weichen weichst weicht wich wiche gewichen, "
    "weisen weist weist wies wiese gewiesen, wenden wendest wendet wandte wendete gewandt, "
    "werben wirbst wirbt warb würbe geworben, werden wirst wird wurde würde geworden, "
    "werfen wirfst wirft warf würfe geworfen, wiegen wiegst wiegt wog wöge gewogen, "
    "winden windest windet wand wände gewunden, wissen weißt weiß wusste wüsste gewusst, "
    "wollen willst will wollte wollte gewollt, ziehen ziehst zieht zog zöge gezogen, "
    "zwingen zwingst zwingt zwang zwänge gezwungen";

// Returns all forms of the irregular verbs, also with the beginnings that they can have: "losging",
// "missriet".
std::vector<std::string> IrregularForms(const Words& german) {
    std::vector<std::string> forms;
    for (auto& line : Split(irregularVerbs, ", ")) {
        const auto parts = Split(line, " ");
        const std::string verb = parts[0].Str();
        const std::string past = parts[3].Str();
        const std::string stem = verb.substr(0, verb.size() - 2);
        const std::string e = EndsWithAny(stem, "d t") ? "e" : "";
        std::vector<std::string> own = {stem + 'e', stem + e + 't', parts[1].Str(), parts[2].Str()};
        auto inflect = [&](const std::string& form) {
            for (auto ending : {"", "n", "st", "t"}) own.push_back(form + ending);
        };
        inflect(parts[4].Str());
        if (past.ends_with('e')) {
            inflect(past);
        } else {
            const char* you = EndsWithAny(past, "d t s ß") ? "est" : "st";  // "du"
            const char* youAll = EndsWithAny(past, "d t") ? "et" : "t";  // "ihr"
            for (auto ending : {"", "en", you, youAll}) own.push_back(past + ending);
        }
        auto addWith = [&](std::string_view beginning) {
            for (auto& form : own) forms.push_back(Concat(beginning, form));
        };
        // "einweichen" and "begleiten" are regular: "weichte ein", "begleitete". "Wenden" has both pasts.
        const std::string regular = Concat(stem, e, "te");
        auto isIrregular = [&](std::string_view beginning) {
            return german.contains(Concat(beginning, verb)) &&
                (parts[4].View() == regular || !german.contains(Concat(beginning, regular)));
        };
        addWith("");
        forms.insert(forms.end(), {stem + "est", stem + "et"});  // "Sehet!"
        for (auto particle : particles) {
            if (!isIrregular(particle)) continue;
            addWith(particle);
            forms.push_back(Concat(particle, parts[5].Str()));
        }
        for (auto prefix : prefixes) {
            if (isIrregular(prefix)) addWith(prefix);
        }
        for (auto prefix : {"be", "ent", "er", "ge", "miss", "ver", "zer"}) {
            const bool isVerb = german.contains(Concat(prefix, verb, 'd'));
            if (isVerb && !german.contains(Concat(prefix, regular))) addWith(prefix);
        }
    }
    return forms;
}

// Returns forms that regular verbs with particles have in subordinate clauses, where they are one word: "wenn
// du umrührst". They are made from the forms without the particle.
std::vector<std::string> JoinedForms(const Words& german) {
    Words irregular;
    for (auto& line : Split(irregularVerbs, ", ")) irregular.insert(Split(line, " ")[0].Str());
    std::vector<std::string> forms;
    for (auto& word : german) {
        // "abnormen" is an adjective, and has "abnormem", too.
        if (!word.ends_with('n') || ToLower(word) != word ||
            german.contains(word.substr(0, word.size() - 1) + 'm')) {
            continue;
        }
        auto join = [&](std::string_view particle, bool isSeparable) {
            if (!word.starts_with(particle)) return;
            const std::string verb = word.substr(particle.size());
            // "abgeraten" comes from "abraten".
            const bool isParticiple =
                verb.starts_with("ge") && german.contains(Concat(particle, verb.substr(2)));
            if (verb.size() < 4 || irregular.contains(verb) || isParticiple || !german.contains(verb + 'd') ||
                HasParticle(verb, german)) {
                return;
            }
            auto add = [&](const std::string& form) {
                if (german.contains(form)) forms.push_back(Concat(particle, form));
            };
            const bool isShort = !verb.ends_with("en");  // "wackeln", "rudern"
            const std::string stem = verb.substr(0, verb.size() - (isShort ? 1 : 2));
            const bool hasE = stem.ends_with('d') || stem.ends_with('t') || german.contains(stem + "ete");
            const std::string root = stem + (hasE ? "e" : "");
            if (isShort) add(stem.substr(0, stem.size() - 2) + stem.back() + 'e');
            add(stem + 'e');
            for (auto ending : {"st", "t", "te", "test", "ten", "tet"}) add(root + ending);
            for (auto ending : {"t", "te", "tem", "ten", "ter", "tes"}) {
                if (isSeparable) add(Concat("ge", root, ending));
            }
        };
        for (auto particle : particles) join(particle, true);
        for (auto prefix : prefixes) join(prefix, false);
    }
    return forms;
}

// Finds German compounds, because no list has all of them.
class Compounds {
public:
    explicit Compounds(const std::vector<std::string>& german) : _german(german.begin(), german.end()) {}

    // Returns the singulars of compounds that the list has only in the plural. They are made like those of
    // their last parts: "Sonnenblumen" becomes "Sonnenblume", because there are "Blumen" and "Blume".
    std::vector<std::string> MissingSingulars() const {
        std::vector<std::string> missing;
        for (auto& line : _german) {
            // "Handlungen" doesn't come from "Lungen", and "Motoren" doesn't come from "Toren".
            if (!EndsWithAny(line, "en eln ern") || EndsWithAny(line, "ungen toren")) continue;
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
        static constexpr std::string_view places =
            "burg stadt dorf berg bach heim feld land furt see tal hausen hof ingen kirchen brück brücken insel "
            "inseln meer gebirge au ufer alb";
        std::vector<std::string> found, verbs;
        for (auto& line : lines) {
            const std::string entry = line.substr(0, line.find('|'));
            const std::u32string word = CodePoints(entry);
            if (word.size() < 7 || !std::ranges::all_of(word, IsLetterOrDigit)) continue;
            if (!_german.contains(entry) && IsVerbWithParticle(entry)) verbs.push_back(entry);
            if ((_german.contains(entry) && !_verbs.contains(entry)) || IsNoun(word)) continue;
            if (EndsWithAny(entry, places)) continue;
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
                // An old spelling, as in "Gräuel {m}; Greuel {m} [alt]".
                if (entry.View().find("[alt]") != std::string_view::npos) continue;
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

    std::vector<std::string> VerbForms() const {
        std::vector<std::string> forms = MissingForms(_german);
        Words known = _german;
        known.insert(forms.begin(), forms.end());
        for (auto& more : {IrregularForms(known), JoinedForms(known)}) {
            forms.insert(forms.end(), more.begin(), more.end());
        }
        return forms;
    }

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
        return std::ranges::all_of(
            Split(field, "/"), [](auto& part) { return IsAnyOf(part, "jdn. jdm. jds. etw. sich"); });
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
            (std::ranges::any_of(particles, isParticle) ||
                std::ranges::any_of(std::array{"durch", "rum", "um"}, isParticle));
    }

    // Adds the verbs and their infinitives with "zu". It adds no participles, because those of strong verbs
    // would be wrong.
    void AddVerbs(const std::vector<std::string>& verbs, std::vector<std::string>& found) const {
        found.insert(found.end(), verbs.begin(), verbs.end());
        for (auto& infinitive : Infinitives(verbs, _german)) found.push_back(infinitive);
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
        if (word.ends_with(U"ismus") && word.substr(last) == U"mus") return word.size();  // "Nazismus"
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
                if (plural == U"Baue") continue;  // only those of animals: other compounds have "Bauten"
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

}

// The texts are a German word list, an English one, a German-English dictionary and a German thesaurus.
void GermanWords(Sources sources, const Take& take) {
    const std::vector<std::string>& german = sources.texts.at(0);
    const Names isName(sources.texts.at(1), german);
    auto takeAll = [&](const std::vector<std::string>& lines) {
        for (auto& line : lines) {
            std::u32string word = CodePoints(line);
            if (word.empty() || isName(line)) continue;
            // Nouns are still capitalised here, so they get no spoken form: there is no "Rausgeber".
            take(SpokenForm(word));
            word[0] = ToLower(word[0]);
            take(word);
        }
    };
    takeAll(german);
    takeAll(Infinitives(german, {german.begin(), german.end()}));
    Compounds compounds(german);
    takeAll(compounds.MissingSingulars());
    takeAll(compounds.FromDictionary(sources.texts.at(2)));
    takeAll(compounds.Join(sources.hints));
    takeAll(compounds.VerbForms());
    for (auto& word : compounds.FromThesaurus(sources.texts.at(3))) take(CodePoints(word));
}

}
