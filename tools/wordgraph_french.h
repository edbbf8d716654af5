// The French grammar: tells which participles have no feminine and no plural.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// The plain list has "hésitée" and "hésités", as if all verbs had an object. The spelling dictionary only has
// "hésité".
class FrenchParticiples {
public:
    // Takes an entry of the spelling dictionary and its forms.
    void Add(std::string_view entry, const std::vector<std::u32string>& forms) {
        _known.insert(forms.begin(), forms.end());
        if (entry.find(" po:v") == entry.npos) return;
        std::ranges::copy_if(
            forms, std::inserter(_participles, _participles.end()), [](std::u32string_view form) {
                // "J’allai" isn't a participle.
                return form.ends_with(U'é') || form.ends_with(U'u') ||
                    (form.ends_with(U'i') && !form.ends_with(U"ai"));
            });
    }

    // Tells whether a word would be the feminine or plural of a participle that has none.
    bool IsWrong(const std::u32string& word) const {
        if (_known.contains(word)) return false;
        return std::ranges::any_of(
            std::initializer_list<std::u32string_view>{U"e", U"s", U"es"}, [&](auto ending) {
                return word.ends_with(ending) &&
                    _participles.contains(word.substr(0, word.size() - ending.size()));
            });
    }

private:
    std::unordered_set<std::u32string> _known, _participles;
};

}
