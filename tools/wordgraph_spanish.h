// The Spanish grammar: makes forms that the spelling dictionary lacks.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

inline std::u32string WithoutAccents(std::u32string word) {
    for (char32_t& c : word) {
        const size_t vowel = std::u32string_view(U"áéíóúü").find(c);
        if (vowel != std::u32string_view::npos) c = U"aeiouu"[vowel];
    }
    return word;
}

// Verbs of which no further forms are made. The forms of the first one would be wrong. The others are
// offensive, and bad_words.txt lists their forms one by one. So computer players would play any new ones.
inline bool IsLeftAlone(std::u32string_view infinitive) {
    static constexpr std::u32string_view verbs[] = {U"autoimponer", U"joder", U"follar", U"cagar", U"chingar",
        U"encabronar", U"putear", U"masturbar", U"violar", U"sodomizar", U"desvirgar", U"prostituir",
        U"eyacular"};
    return std::ranges::find(verbs, infinitive) != std::end(verbs);
}

// Returns forms with a pronoun, such as "apagarlo", "siguiéndole" and "doblándose". The spelling dictionary
// has each verb with only some of its pronouns.
inline std::vector<std::u32string> SpanishObjects(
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
    if (takesObjects || takes(U"lo")) add({U"lo", U"la", U"los", U"las", U"le", U"les"});
    if (takes(U"me")) add({U"me", U"te", U"se", U"nos"});
    return found;
}

// Returns imperatives with a pronoun, such as "permíteme", "sígame" and "mátenlo". The spelling dictionary
// has them only for some verbs. They are made from forms such as "permite", "permita" and "permitan", with
// the pronouns that the infinitive can have.
inline std::vector<std::u32string> SpanishOrders(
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

// Returns the plural of a Spanish noun or adjective, which the list has in one form only. Returns "" for
// infinitives and other words.
inline std::u32string SpanishPlural(const std::u32string& word) {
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
