// Makes Spanish forms that the spelling dictionary lacks: verbs with pronouns, and plurals.
//
// In the corrections, "*" stands before verbs that take an object, if the spelling dictionary doesn't say so.
#include "wordgraph/grammars.h"

#include "base/unicode.h"

namespace Lexaro {

namespace {

std::u32string WithoutAccents(std::u32string word) {
    for (char32_t& c : word) {
        const size_t vowel = std::u32string_view(U"áéíóúü").find(c);
        if (vowel != std::u32string_view::npos) c = U"aeiouu"[vowel];
    }
    return word;
}

bool IsVerb(std::u32string_view infinitive) {
    return EndsWithAny(infinitive, U"ar er ir");
}

// Verbs of which no further forms are made. The forms of the first one would be wrong. The others are
// offensive, and content/rules lists the forms of some one by one. So computer players would play new ones.
bool IsLeftAlone(std::u32string_view infinitive) {
    return IsAnyOf(infinitive,
        U"autoimponer joder follar cagar chingar encabronar putear masturbar violar sodomizar desvirgar prostituir "
        U"eyacular");
}

// Returns forms with a pronoun, such as "apagarlo", "siguiéndole" and "doblándose". The spelling dictionary
// has each verb with only some of its pronouns.
std::vector<std::u32string> WithObjects(
    const std::u32string& verb, const std::vector<std::u32string>& forms, bool takesObjects) {
    const std::u32string infinitive = WithoutAccents(verb);
    if (!IsVerb(infinitive) || IsLeftAlone(infinitive)) return {};
    auto takes = [&](std::u32string_view pronoun) {
        return std::ranges::any_of(
            forms, [&](auto& form) { return WithoutAccents(form) == infinitive + std::u32string(pronoun); });
    };
    std::vector<std::u32string> found;
    auto add = [&](std::u32string_view pronouns) {
        for (auto& pronoun : Parts(pronouns)) {
            found.push_back(infinitive + pronoun);
            // The forms of "querer" contain "requeriendo", which belongs to another verb. "Entiendo" isn't a
            // gerund either: gerunds are longer than the infinitive.
            for (auto& form : forms) {
                if (form.ends_with(U"ndo") && form[0] == verb[0] && form.size() > verb.size() &&
                    form.size() <= verb.size() + 3) {
                    found.push_back(form + pronoun);
                }
            }
        }
    };
    if (takesObjects || takes(U"lo")) add(U"lo la los las le les");
    if (takes(U"me")) add(U"me te se nos");
    return found;
}

// Returns imperatives with a pronoun, such as "permíteme", "sígame" and "mátenlo". The spelling dictionary
// has them only for some verbs. They are made from forms such as "permite", "permita" and "permitan", with
// the pronouns that the infinitive can have.
std::vector<std::u32string> Orders(const std::u32string& verb, const std::vector<std::u32string>& forms) {
    const std::u32string infinitive = WithoutAccents(verb);
    if (!IsVerb(infinitive) || IsLeftAlone(infinitive)) return {};
    const bool isAr = infinitive.ends_with(U"ar");
    // These verbs have short imperatives, such as "di" and "pon".
    const bool hasShortOrder = EndsWithAny(infinitive, U"decir poner tener venir salir hacer");

    std::set<std::u32string> known(forms.begin(), forms.end()), plain;
    for (auto& form : forms) plain.insert(WithoutAccents(form));
    std::vector<std::u32string> pronouns;
    for (auto& pronoun : Parts(U"lo la los las le les me nos")) {
        if (plain.contains(infinitive + pronoun)) pronouns.push_back(pronoun);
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
        auto add = [&](const std::u32string& order, const char32_t* reflexive) {
            for (auto& pronoun : pronouns) orders.push_back(order + pronoun);
            if (isReflexive) orders.push_back(order + reflexive);
        };
        if (!isToFriend) {
            add(form, U"se");
            add(form + U'n', U"se");
        } else if (!hasShortOrder) {
            add(form, U"te");
        }
    }
    return orders;
}

// Returns the plural of a Spanish noun or adjective, which the list has in one form only. Returns "" for
// infinitives and other words.
std::u32string Plural(const std::u32string& word) {
    if (word.size() < 4 || EndsWithAny(word, U"ar er ir ír arse erse irse írse mente")) return U"";
    if (word.ends_with(U'z')) return word.substr(0, word.size() - 1) + U"ces";
    if (EndsWithAny(word, U"a e o á é ó")) return word + U's';
    return EndsWithAny(word, U"d l n r") ? word + U"es" : U"";
}

}

void SpanishWords(Sources sources, const Take& take) {
    std::unordered_set<std::u32string> verbsWithObjects, inflected;
    for (auto& [verb, _] : sources.hints) verbsWithObjects.insert(verb);
    for (auto& entry : sources.spelling.Entries()) {
        std::vector<std::u32string> forms = sources.spelling.Forms(entry);
        for (auto& form : WithObjects(entry.stem, forms, verbsWithObjects.contains(entry.stem))) {
            forms.push_back(form);
        }
        std::ranges::for_each(forms, take);
        for (auto& order : Orders(entry.stem, forms)) {
            if (IsLong(order)) take(order);
        }
        inflected.insert(entry.stem);
    }
    for (auto& line : sources.texts.at(0)) {
        const std::u32string word = CodePoints(line);
        take(word);
        if (!inflected.contains(word)) take(Plural(word));
    }
}

}
