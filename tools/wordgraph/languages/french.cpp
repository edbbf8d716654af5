// The French word list has "hésitée" and "hésités", as if all verbs had an object. So this leaves out the
// feminine and plural of participles that only have one form in the spelling dictionary.
#include "wordgraph/grammars.h"

#include "base/unicode.h"

namespace Lexaro {

static bool IsParticiple(std::u32string_view form) {
    return EndsWithAny(form, U"é u i") && !form.ends_with(U"ai");  // "j’allai"
}

// Only the flags of verbs begin with a small letter. Newer dictionaries don't name the part of speech.
static bool IsVerb(const SpellingDictionary::Entry& entry) {
    return !entry.flags.empty() && entry.flags[0] >= 'a' && entry.flags[0] <= 'z';
}

void FrenchWords(Sources sources, const Take& take) {
    sources.spelling.RemoveBeginnings();  // they only make names of units, such as "kmol"
    std::unordered_set<std::u32string> known, participles;
    for (auto& entry : sources.spelling.Entries()) {
        static constexpr std::string_view fragments[] = {"loc", "mg", "pfx", "sfx"};
        auto isOfKind = [&](std::string_view kind) { return entry.kind.starts_with(kind); };
        if (std::ranges::any_of(fragments, isOfKind)) continue;
        for (auto& form : sources.spelling.Forms(entry)) {
            if (IsVerb(entry) && IsParticiple(form)) participles.insert(form);
            known.insert(form);
        }
    }

    std::ranges::for_each(known, take);
    for (auto& line : sources.texts.at(0)) {
        const std::u32string word = CodePoints(line);
        const bool isOfParticiple = std::ranges::any_of(Parts(U"e s es"), [&](auto& ending) {
            return word.ends_with(ending) &&
                participles.contains(word.substr(0, word.size() - ending.size()));
        });
        if (known.contains(word) || !isOfParticiple) take(word);
    }
}

}
