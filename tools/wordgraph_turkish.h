// The Turkish grammar: makes forms that the spelling dictionary lacks.
#pragma once
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Makes forms of Turkish words by rule. The dictionary only has those that texts use: "süpürdüm" and
// "süpürdü", but not "süpürdün". In an ending, A stands for "a" or "e", I for one of "ı i u ü", and D for "d"
// or "t". The letters before the ending decide which one it is.
class TurkishForms {
public:
    explicit TurkishForms(std::unordered_set<std::u32string> known) : _known(std::move(known)) {}

    template <class Take>
    void ForEach(const Take& take) const {
        // `persons` is for forms like "gelir". `present` is for forms like "geliyor", and includes their
        // past.
        static const auto persons = Endings("Im sIn Iz sInIz lAr");
        static const auto present = Endings("Im sIn Iz sInIz lAr DI DIm DIn DIk DInIz lArDI");
        static const auto past = Endings(
            "DI DIm DIn DIk DInIz DIlAr mIş mIşIm mIşsIn mIşIz mIşsInIz mIşlAr sA sAm sAn sAk sAnIz sAlAr "
            "mAlI mAlIyIm mAlIsIn mAlIyIz mAlIsInIz mAlIlAr sIn sInlAr");
        static const auto future = Endings("cAk cAğIm cAksIn cAğIz cAksInIz cAklAr");
        static const auto wishes = Endings(
            "yIm lIm n rAk bilir bilirim bilirsin biliriz bilirsiniz bilirler "
            "bilecek bildi bildim bildin bildik bildiniz bildiler biliyor biliyorum biliyorsun biliyoruz biliyorsunuz biliyorlar");
        static const auto negative = Endings("m z zsIn yIz zsInIz zlAr DI DIm DIn DIk DInIz DIlAr");
        static const auto owned = Endings("I A DA DAn In");
        auto add = [&](const std::u32string& stem, const std::vector<std::u32string>& endings) {
            for (auto& ending : endings) take(Join(stem, ending));
        };
        // The stem is one like "gel", or one like "gele", which makes "gelemem" (I can't come).
        auto addNegative = [&](const std::u32string& stem) {
            add(Join(stem, U"mA"), negative);
            take(Join(stem, U"mIyor"));
            add(Join(stem, U"mIyor"), present);
        };
        for (auto& word : _known) {
            if (word.size() < 4) continue;
            // Without the last two or three letters.
            const std::u32string two = word.substr(0, word.size() - 2);
            const std::u32string three = word.substr(0, word.size() - 3);
            if (word.ends_with(U"yor")) add(word, present);
            if (IsVerb(three) && word == Join(three, U"mAk") && _known.contains(Join(three, U"DI"))) {
                add(three, past);
                addNegative(three);
                if (const std::u32string start = three.substr(0, three.size() - 1);
                    IsVowel(three.back()) && std::ranges::any_of(start, IsVowel)) {
                    take(Join(start, U"Iyor"));  // "oynuyor" from "oyna"
                    add(Join(start, U"Iyor"), present);
                }
                const std::u32string no = Join(three, U"mA");
                add(no, past);
                add(Join(no, U"yA"), future);
            }
            if (word.ends_with(U'r') && (IsVerb(two) || IsVerb(word.substr(0, word.size() - 1)))) {
                add(word, persons);
            }
            if ((word.ends_with(U"abilir") || word.ends_with(U"ebilir")) && word.size() > 6) {
                const std::u32string able = word.substr(0, word.size() - 5);  // "gele", "okuya"
                add(able, wishes);
                add(able, future);
                if (!able.ends_with(U"maya") && !able.ends_with(U"meye")) addNegative(able);
            }
            // Nouns such as "tavam" (my pan) also have forms such as "tavamda". Verbs can end in "m", too,
            // but only nouns have a form such as "tavanı".
            const std::u32string mine = word.substr(0, word.size() - 1);
            if (word.ends_with(U'm') && IsVowel(mine.back()) && _known.contains(mine) &&
                _known.contains(Join(mine, U"nI"))) {
                add(word, owned);
                take(Join(mine, U"nIz"));
                take(Join(mine, U"mIz"));
            }
        }
    }

private:
    static std::vector<std::u32string> Endings(std::string_view endings) {
        std::vector<std::u32string> found;
        for (auto& ending : Split(endings, " ", true)) found.push_back(CodePoints(ending));
        return found;
    }

    static bool IsVowel(char32_t c) {
        return std::u32string_view(U"aıoueiöü").find(c) != std::u32string_view::npos;
    }

    // Whether this is the stem of a verb. Negative stems, such as "gelme", don't count.
    bool IsVerb(const std::u32string& stem) const {
        const bool isNegative = stem.ends_with(U"ma") || stem.ends_with(U"me");
        return (!isNegative || stem == U"yama") && std::ranges::any_of(stem, IsVowel) &&
            _known.contains(Join(stem, U"mAk"));
    }

    static std::u32string Join(std::u32string word, std::u32string_view ending) {
        size_t vowel = 0;  // the index of the last vowel in the string below
        for (char32_t c : word) {
            if (IsVowel(c)) vowel = std::u32string_view(U"aıoueiöü").find(c);
        }
        for (char32_t c : ending) {
            if (c == U'A') c = vowel < 4 ? U'a' : U'e';
            if (c == U'I') c = U"ııuuiiüü"[vowel];
            if (c == U'D') {
                const bool isAfterHardLetter =
                    std::u32string_view(U"fstkçşhp").find(word.back()) != std::u32string_view::npos;
                c = isAfterHardLetter ? U't' : U'd';
            }
            if (IsVowel(c)) vowel = std::u32string_view(U"aıoueiöü").find(c);
            word += c;
        }
        return word;
    }

    std::unordered_set<std::u32string> _known;
};

}
