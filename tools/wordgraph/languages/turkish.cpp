// Makes Turkish forms that the spelling dictionary lacks, and leaves out false ones. The dictionary only has
// those that texts use: "süpürdüm" and "süpürdü", but not "süpürdün".
//
// In an ending, A stands for "a" or "e", I for one of "ı i u ü", and D for "d" or "t". The letters before the
// ending decide which one it is.
#include "wordgraph/grammars.h"

namespace Lexaro {

namespace {

// Words of the spelling dictionary. They tell which forms each of them has.
class KnownWords {
public:
    explicit KnownWords(std::unordered_set<std::u32string> known) : _known(std::move(known)) {}

    // Returns forms that can be made from a word. The dictionary may already have them.
    std::vector<std::u32string> FormsOf(const std::u32string& word) const {
        if (word.size() < 4) return {};
        // `persons` and `conditions` are for forms like "gelir". `present` is for forms like "geliyor", and
        // includes their past.
        static const auto persons = Parts(U"Im sIn Iz sInIz lAr");
        static const auto conditions = Parts(U"DI DIm DIn DIk DInIz sA sAm sAn sAk sAnIz");
        static const auto present = Parts(U"Im sIn Iz sInIz lAr DI DIm DIn DIk DInIz lArDI");
        static const auto past = Parts(
            U"DI DIm DIn DIk DInIz DIlAr mIş mIşIm mIşsIn mIşIz mIşsInIz mIşlAr sA sAm sAn sAk sAnIz sAlAr "
            "mAlI mAlIyIm mAlIsIn mAlIyIz mAlIsInIz mAlIlAr sIn sInlAr");
        static const auto future = Parts(U"cAk cAğIm cAksIn cAğIz cAksInIz cAklAr");
        static const auto wishes = Parts(
            U"yIm lIm n rAk bilir bilirim bilirsin biliriz bilirsiniz bilirler bilecek bildi bildim bildin "
            "bildik bildiniz bildiler biliyor biliyorum biliyorsun biliyoruz biliyorsunuz biliyorlar");
        static const auto negative = Parts(U"m z zsIn yIz zsInIz zlAr DI DIm DIn DIk DInIz DIlAr");
        static const auto owned = Parts(U"I A DA DAn In");
        std::vector<std::u32string> forms;
        auto add = [&](const std::u32string& stem, const std::vector<std::u32string>& endings) {
            for (auto& ending : endings) forms.push_back(Join(stem, ending));
        };
        // The stem is one like "gel", or one like "gele", which makes "gelemem" (I can't come).
        auto addNegative = [&](const std::u32string& stem) {
            add(Join(stem, U"mA"), negative);
            forms.push_back(Join(stem, U"mIyor"));
            add(Join(stem, U"mIyor"), present);
        };

        // The word without its last letters.
        const std::u32string one = word.substr(0, word.size() - 1);
        const std::u32string two = word.substr(0, word.size() - 2);
        const std::u32string three = word.substr(0, word.size() - 3);
        if (word.ends_with(U"yor")) add(word, present);
        if (IsVerb(three) && word == Join(three, U"mAk") && _known.contains(Join(three, U"DI"))) {
            add(three, past);
            addNegative(three);
            const std::u32string start = three.substr(0, three.size() - 1);
            if (IsVowel(three.back()) && std::ranges::any_of(start, IsVowel)) {
                forms.push_back(Join(start, U"Iyor"));  // "oynuyor" from "oyna"
                add(Join(start, U"Iyor"), present);
            }
            const std::u32string no = Join(three, U"mA");
            add(no, past);
            add(Join(no, U"yA"), future);
        }
        // "affeder" comes from "affet".
        const bool isOfEt = word.ends_with(U"eder") && IsVerb(two.substr(0, two.size() - 1) + U't');
        if (word.ends_with(U'r') && (isOfEt || IsVerb(two) || IsVerb(one))) {
            // "kaçır" (abduct) is another verb than "kaç", but "çıkar" is also a form of "çık".
            const char32_t vowel = word[word.size() - 2];
            if (vowel == U'a' || vowel == U'e' || !IsVerb(word)) {
                add(word, persons);
                if (isOfEt || IsHabit(word)) add(word, conditions);
            }
        }
        if ((word.ends_with(U"abilir") || word.ends_with(U"ebilir")) && word.size() > 6) {
            const std::u32string able = word.substr(0, word.size() - 5);  // "gele", "okuya"
            add(able, wishes);
            add(able, future);
            if (!able.ends_with(U"maya") && !able.ends_with(U"meye")) addNegative(able);
        }
        // Nouns such as "tavam" (my pan) also have forms such as "tavamda". Verbs can end in "m", too,
        // but only nouns have a form such as "tavanı".
        if (word.ends_with(U'm') && IsVowel(one.back()) && _known.contains(one) &&
            _known.contains(Join(one, U"nI"))) {
            add(word, owned);
            forms.push_back(Join(one, U"nIz"));
            forms.push_back(Join(one, U"mIz"));
        }
        return forms;
    }

    // Whether the dictionary is wrong. It was made from texts, with their mistakes, and from lists that a
    // program had filled.
    bool IsFalse(const std::u32string& word) const {
        // These forms of verbs are also adjectives or nouns, so they have the endings of nouns.
        static constexpr std::u32string_view adjectives =
            U"açmaz affedilmez akmaz aldırmaz anlaşılmaz anlatılmaz aşılmaz aymaz ayrılmaz benzemez bilinmez "
            "bilmez bitmez bölünmez çekilmez çıkmaz çözülmez dayanılmaz değişmez dokunulmaz dönmez durmaz "
            "eğilmez erişilmez eskimez geçilmez görünmez inanılmaz kaçınılmaz korkmaz olmaz ölmez paslanmaz "
            "sarsılmaz solmaz sönmez söylenmez taşınmaz tükenmez ulaşılmaz unutulmaz usanmaz uslanmaz "
            "utanmaz uzlaşmaz vazgeçilmez yanılmaz yaramaz yenilmez yetmez yılmaz yorulmaz";
        // Words like "çocuksu" (childlike), and others that only look like them.
        static constexpr std::u32string_view likenesses =
            U"ağaçsı ağsı ansı aslansı ayrıksı balıksı billursu böceksi buğdaysı bulutsu camsı canavarsı "
            "çamursu çanaksı çiçeksi çocuksu destansı dikensi eksi erkeksi etsi fındıksı gereksi gezegensi "
            "giysi güveysi hayaletsi hayvansı hepsi insansı ipeksi ipliksi jelatinsi kabuksu kadınsı "
            "kalkansı kaysı kelebeksi kemiksi kıkırdaksı kılsı kirpiksi köksü köpeksi köpüksü kumsu kuşsu "
            "kürsü lastiksi leyleksi lifsi limonsu macunsu mantarsı masalsı maymunsu meleksi odunsu otsu "
            "ördeksi pamuksu parmaksı robotsu sinsi soğansı sümüksü süngersi sürüngensi sütsü şahsı şeritsi "
            "şeytansı taşsı tavuksu telsi tepsi tiksi topraksı tütsü tüysü unsu üçgensi üveysi yabansı yadsı "
            "yakınsı yansı yaratıksı yarsı yatsı yılansı yıldızsı yoksu yumuşaksı zamksı";
        static const auto infinitiveCases = Parts(U"A I In InA InI InIn");
        static const auto cases = Parts(U"A I In DA lA InA InI InIn IndA IndAn");
        static const auto casesAfterVowels = Parts(
            U"yA yI ylA DA DAn DIr DI DAki nA nI nIn ndA ndAn ndAki ndI lAr lArA lArI lArIn lArDA lArDAn lArlA "
            "m");
        auto isFormOf = [&](const std::u32string& stem, const std::vector<std::u32string>& endings) {
            return word.starts_with(stem) &&
                std::ranges::any_of(endings, [&](auto& ending) { return word == Join(stem, ending); });
        };
        for (size_t length = 2; length + 2 <= word.size(); ++length) {
            const std::u32string stem = word.substr(0, length);
            if (word[length] == U'm' && IsVerb(stem) && _known.contains(Join(stem, U"DI"))) {
                // "gelmeki" should be "gelmeyi", and nobody says "etmezi".
                const std::u32string negative = Join(stem, U"mAz");
                if (isFormOf(Join(stem, U"mAk"), infinitiveCases) ||
                    (!IsAnyOf(negative, adjectives) && isFormOf(negative, cases))) {
                    return true;
                }
            }
            // The program made a word like "çocuksu" from each noun. After "s" and "m", other words end like
            // that, such as "hissi".
            const char32_t last = stem.back();
            if (word[length] == U's' && !IsVowel(last) && last != U's' && last != U'm' &&
                _known.contains(stem) && !_known.contains(stem + U's')) {
                const std::u32string likeness = Join(stem, U"sI");
                if (!IsAnyOf(likeness, likenesses) &&
                    (word == likeness || isFormOf(likeness, casesAfterVowels))) {
                    return true;
                }
            }
        }
        return false;
    }

private:
    static bool IsVowel(char32_t c) {
        return std::u32string_view(U"aıoueiöü").find(c) != std::u32string_view::npos;
    }

    // Whether this is the stem of a verb. Negative stems, such as "gelme", don't count.
    bool IsVerb(const std::u32string& stem) const {
        // Nouns that look like infinitives: "ırmak" is a river.
        static constexpr std::u32string_view nouns = U"ahmak başmak damak emek ırmak tokmak yamak yaşmak";
        const bool isNegative = stem.ends_with(U"ma") || stem.ends_with(U"me");
        const std::u32string infinitive = Join(stem, U"mAk");
        return (!isNegative || stem == U"yama") && std::ranges::any_of(stem, IsVowel) &&
            _known.contains(infinitive) && !IsAnyOf(infinitive, nouns);
    }

    // Whether this is a form like "gelir" (he comes). "satır" (a line) and "gitar" only look like one.
    bool IsHabit(const std::u32string& word) const {
        static constexpr std::u32string_view irregular =
            U"alır bilir bulur denir durur gelir görür kalır konur olur ölür sanır varır verir vurur yenir";
        static constexpr std::u32string_view nouns = U"eter tatar";
        if (IsAnyOf(word, irregular) || IsVerb(word.substr(0, word.size() - 1))) return true;
        const std::u32string stem = word.substr(0, word.size() - 2);
        const bool isLong = std::ranges::count_if(stem, IsVowel) > 1;
        return !IsAnyOf(word, nouns) && (word == Join(stem, U"Ar") || (isLong && word == Join(stem, U"Ir")));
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

void TurkishWords(Sources sources, const Take& take) {
    std::unordered_set<std::u32string> words;
    for (auto& entry : sources.spelling.Entries()) {
        for (auto& form : sources.spelling.Forms(entry)) words.insert(form);
    }
    const KnownWords known(words);
    for (auto& word : words) {
        if (!known.IsFalse(word)) take(word);
        for (auto& form : known.FormsOf(word)) {
            if (IsLong(form)) take(form);
        }
    }
}

}
