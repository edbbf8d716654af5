// Decides which forms of Turkish words count.
//
// content/words/stems/turkish.txt lists the stems, and the grammar here tells which endings they take. The
// spelling dictionary has mistakes, so its words only count if the grammar can form them, too. On the other
// hand, a stem has thousands of forms, and people use few of them. So most forms only count if the spelling
// dictionary has them. The everyday ones of more than four letters always count.
#include "wordgraph/grammars.h"

#include <regex>

#include "base/strings.h"
#include "base/unicode.h"

namespace Lexaro {

namespace {

// The endings of "gel" (come) have front vowels: "geldiler". Those of "kal" (stay) don't: "kaldılar".
constexpr std::u32string_view vowels = U"aıoueiöü";  // the last four are front vowels

bool IsVowel(char32_t c) {
    return vowels.find(c) != vowels.npos;
}

bool HasOneSyllable(std::u32string_view word) {
    return std::ranges::count_if(word, IsVowel) == 1;
}

// What the letters of a word tell about the next ending.
struct Sound {
    enum Last : uint8_t { Vowel, HardConsonant, SoftConsonant };
    enum Next : uint8_t { AnyLetter, NoVowel, OnlyVowel };
    static constexpr size_t Count = vowels.size() * 3 * 3;

    explicit Sound(std::u32string_view word = {}) { Add(word); }
    size_t Index() const { return (vowel * 3 + last) * 3 + next; }

    void Add(std::u32string_view letters) {
        for (char32_t c : letters) {
            const bool isHard = std::u32string_view(U"fstkçşhp").find(c) != std::u32string_view::npos;
            last = isHard ? HardConsonant : SoftConsonant;
            if (!IsVowel(c)) continue;
            last = Vowel;
            vowel = vowels.find(c);
        }
    }

    uint8_t vowel = 0;  // the last one, as an index of `vowels`
    Last last = SoftConsonant;
    // "kitap" (book) becomes "kitab" before vowels, so each of the two can only stand before some endings.
    Next next = AnyLetter;
};

// What a word consists of so far. This decides which endings can follow.
enum Part : uint8_t {
    Noun,  // or an adjective: "ev" (house)
    PlainNoun,  // the same, or "evli" (married), which has no "evlili"
    Nouns,  // "ev" or "evler" (houses)
    Compound,  // "tereyağ", of which people only use forms such as "tereyağı" (butter)
    Owned,  // "ev" or "evim" (my house)
    OwnedByOthers,  // "evi" (his house)
    Place,  // "evde" (in the house) or "evin" (of the house)
    AtPlace,  // "evdeki" (the one in the house)
    Being,  // "evde" in "evdeyim" (I'm in the house)
    BeingThen,  // "evde" in "evdeyken" (while he is in the house)
    BeingThey,  // "evdeler" (they are in the house)
    Past,  // "evdeydi" (he was in the house) or "geldi" (he came)
    Verb,  // "gel"
    OpenVerb,  // "başla" (begin), or any other verb. It has no "başlayor"
    VerbBeforeYor,  // "başl" in "başlıyor"
    AbleVerb,  // "gelebil" (be able to come)
    Action,  // "gel" or "gelme" (don't come)
    Deed,  // "gel", "gelme" or "gelebil"
    Known,  // "geldik" in "geldiğim" (that I came)
    Infinitive,  // "gelmek"
    Usual,  // "gelir" (he usually comes)
    Unusual,  // "gelmez" (he doesn't usually come)
    Tense,  // "geliyor" (he is coming) or "gelecek" (he will come)
    Word,  // complete
    PartCount
};

// Which endings can follow a part, and what the word is then.
//
// Capital letters stand for several ones: A for "a" and "e", I for "ı", "i", "u" and "ü", D for "d" and "t",
// C for "c" and "ç", and K for "k" and "ğ". The letters around them decide. Consonants in brackets only
// follow vowels, and vowels in brackets only follow consonants. 0 is no ending.
struct Rule {
    Part part;
    std::u32string_view endings;
    Part result;
};

// These make the everyday forms.
constexpr Rule everydayRules[] = {
    {Noun, U"0", PlainNoun},
    {PlainNoun, U"0 lAr", Nouns},
    {Nouns, U"0 (I)m (I)n (I)mIz (I)nIz", Owned},
    {Nouns, U"(s)I", OwnedByOthers},
    {Owned, U"0 (y)I (y)A DA DAn (n)In (y)lA", Word},
    {OwnedByOthers, U"0 nI nA ndA ndAn nIn ylA", Word},

    {Verb, U"0", OpenVerb},
    {Verb, U"(I)yor", Tense},
    {VerbBeforeYor, U"Iyor", Tense},
    {OpenVerb, U"0 mA (y)AmA", Action},
    {OpenVerb, U"(y)In (y)InIz sAnA sAnIzA mAyIn mAyInIz mAsAnA mAsAnIzA", Word},
    {OpenVerb, U"mIyor (y)AmIyor", Tense},
    {OpenVerb, U"mAz (y)AmAz (y)IvermAz", Unusual},
    {OpenVerb, U"mAm mAyIz (y)AmAm (y)AmAyIz (y)IvermAm (y)IvermAyIz", Word},
    {OpenVerb, U"(y)IvermAsIn (y)IvermAsInlAr", Word},
    {OpenVerb, U"(y)IvermADI (y)IvermAsA", Past},
    {OpenVerb, U"(y)IvermIyor (y)IvermAyAcAK (y)IvermAmIş (y)IvermAmAlI", Tense},
    {Usual, U"0 (y)Im sIn (y)Iz sInIz lAr lArdI ken", Word},
    {Usual, U"DI sA", Past},
    {Unusual, U"0 sIn sInIz lAr", Word},
    {Unusual, U"DI sA", Past},
    {Action, U"0", Deed},
    {Action, U"(y)Abil", AbleVerb},
    {Action, U"(y)IverIr (y)AbilIr", Usual},
    {Action, U"(y)IverIyor (y)IverAcAK (y)IvermIş (y)IvermAlI", Tense},
    {Action, U"(y)IverDI (y)IversA", Past},
    {Action, U"(y)IversIn (y)IversInlAr", Word},
    {AbleVerb, U"0", Deed},
    {AbleVerb, U"Iyor", Tense},
    {Deed, U"0 sIn sInlAr (y)AyIm (y)AlIm (y)An (y)ArAk (y)Ip (y)IncA DIktAn mAk", Word},
    {Deed, U"DI sA", Past},
    {Deed, U"mIş (y)AcAK mAlI", Tense},
    {Deed, U"mA (y)Iş (y)AcAK", Noun},
    {Deed, U"DIK", Known},
    {Known, U"Im In ImIz InIz lArIm lArIn lArImIz lArInIz", Owned},
    {Known, U"I lArI", OwnedByOthers},
    {Tense, U"0 (y)Im sIn (y)Iz sInIz lAr lArdI DIr", Word},
    {Tense, U"(y)DI (y)sA", Past},
    {Past, U"0 m n k nIz lAr", Word},
};

constexpr Rule otherRules[] = {
    {Noun, U"lI sIz", Word},
    {PlainNoun, U"lIK CAsInA", Word},
    {Compound, U"(I)m (I)n (I)mIz (I)nIz lArIm lArIn lArImIz lArInIz", Owned},
    {Compound, U"lArI", OwnedByOthers},
    {Owned, U"DA (n)In", Place},
    {Owned, U"0 DAn (y)lA", Being},
    {Owned, U"(y)A CA", BeingThen},
    {Owned, U"CA CAdIr (y)AdIr", Word},
    {OwnedByOthers, U"ndA nIn", Place},
    {OwnedByOthers, U"0 ndAn ylA", Being},
    {OwnedByOthers, U"nA ncA", BeingThen},
    {OwnedByOthers, U"nAdIr ncA ncAdIr", Word},
    {Place, U"0", Being},
    {Place, U"lAr", BeingThey},
    {Place, U"lArdIr", Word},
    {Place, U"ki", AtPlace},
    {AtPlace, U"0", OwnedByOthers},
    {AtPlace, U"lAr", Nouns},

    {Being, U"0", BeingThen},
    {Being, U"0 (y)Im sIn (y)Iz sInIz DIr DIrlAr (y)ImdIr sIndIr (y)IzdIr sInIzdIr", Word},
    {BeingThen, U"(y)DI (y)sA", Past},
    {BeingThen, U"(y)ken (y)mIş (y)mIşIm (y)mIşsIn (y)mIşIz (y)mIşsInIz (y)mIşlAr (y)mIşçAsInA", Word},
    {BeingThey, U"0 mIş ken", Word},
    {BeingThey, U"DI sA", Past},
    {Past, U"ydI ydIm ydIn ydIk ydInIz ydIlAr lArdI ymIş ymIşIm ymIşsIn ymIşIz lArmIş", Word},
    {Past, U"ysA ysAm ysAn ysAk ysAnIz ysAlAr lArsA", Word},

    {Tense, U"0", BeingThen},
    {Tense, U"lAr", BeingThey},
    {Tense, U"DIrlAr lArdIr (y)ImdIr sIndIr (y)IzdIr sInIzdIr", Word},
    {Usual, U"0", BeingThen},
    {Usual, U"lAr", BeingThey},
    {Usual, U"lIK", Noun},
    {Usual, U"CAsInA", Word},
    {Action, U"(y)AbilIrdIr", Word},
    {Unusual, U"lIK", Noun},
    {Unusual, U"lAr", BeingThey},
    {Unusual, U"DAn ken CAsInA mIş mIşIm mIşsIn mIşIz mIşsInIz mIşlAr", Word},
    {Action, U"(y)Iver", Verb},
    {Action, U"(y)Adur (y)AdursIn", Word},
    {Deed, U"(y)A (y)AsIn (y)AsInIz (y)AlAr", Word},
    {Deed, U"(y)AydI", Past},
    {Deed, U"(y)AsIm (y)AsI (y)AsImIz (y)AsIlAr (y)AsIcA (y)AsIyA", Word},
    {Deed, U"(y)Agör (y)AgörsIn (y)AgörAlIm (y)AgörIn", Word},
    {Deed, U"(y)ArAktAn (y)IncAyA (y)AlI mAdAn (y)AmAdAn DIkçA", Word},
    {Deed, U"mAcAsInA mIşçAsInA", Word},
    {Deed, U"(y)An mIş mIşlIK mAklIK mAzlIK", Noun},
    {Deed, U"mAktA", Place},
    {Deed, U"mAk", Infinitive},
    {Infinitive, U"tI sA", Past},
    {Infinitive, U"lA lAdIr tAn tAndIr tAnsA tAdIr tIr sIzIn mIş ken", Word},
};

// All forms of the listed stems.
class Forms {
public:
    Forms() {
        for (auto& rule : everydayRules) AddRule(rule, /*isEveryday=*/true);
        for (auto& rule : otherRules) AddRule(rule, /*isEveryday=*/false);
    }

    // `line` is one of the list of stems, which explains the form.
    void AddLine(std::u32string_view line) {
        const size_t colon = std::min(line.find(U": "), line.size());
        const auto words = Parts(line.substr(0, colon));
        const std::u32string changed = words.size() > 1 ? words[1] : U"";
        std::u32string stem = words[0];
        const bool isEveryday = TakeStar(stem);
        _everydayStems.push_back({stem, {Word, Sound()}});  // the word itself always counts
        const bool isVerb = EndsWithAny(stem, U"mak mek") && (changed.empty() || changed.ends_with(U'r'));
        if (isVerb) stem.resize(stem.size() - 3);

        AddStem(isVerb, stem, changed, isEveryday);
        if (colon == line.size()) return;
        for (auto& ending : Parts(line.substr(colon + 2))) {
            const bool isEverydayToo = TakeStar(ending);
            AddStem(isVerb, stem + ending, /*changed=*/U"", isEverydayToo);
        }
    }

    bool Has(std::u32string_view word) const {
        uint32_t place = 0;
        for (size_t i = 0; i < word.size(); ++i) {
            const auto next = _places.find(Step(place, word[i]));
            if (next == _places.end()) return false;
            place = next->second;
            for (auto& stem : _stems[place]) {
                if (CanEndWith(stem, word.substr(i + 1))) return true;
            }
        }
        return false;
    }

    void GiveEverydayForms(const Take& take) const {
        for (auto& [text, stem] : _everydayStems) GiveEverydayForms(text, stem, take);
    }

private:
    struct Stem {
        Part part;
        Sound sound;
    };
    struct Ending {
        std::u32string text;
        Stem result;
        bool isEveryday;
    };

    static bool TakeStar(std::u32string& word) {
        const bool hasStar = word.ends_with(U'*');
        if (hasStar) word.pop_back();
        return hasStar;
    }

    // ---- Stems ----

    void AddStem(bool isVerb, const std::u32string& stem, const std::u32string& changed, bool isEveryday) {
        _isEveryday = isEveryday;
        if (isVerb) {
            AddVerb(stem, changed);
        } else {
            AddNoun(stem, changed);
        }
    }

    // `accusative` is empty if it is regular.
    void AddNoun(const std::u32string& word, const std::u32string& accusative) {
        const Sound sound(word);
        const Part part = EndsWithAny(word, U"lı li lu lü sız siz suz süz") ? PlainNoun : Noun;
        if (accusative == U"-") {
            Add(word, Word, sound);
            return;
        }
        if (accusative == U"=") {  // "siz" (you) has no "sizim"
            Add(word, Owned, sound);
            return;
        }
        if (accusative.empty()) {
            const std::u32string start = word.substr(0, word.size() - 1);
            const bool softens = word.ends_with(U'k') && IsVowel(start.back()) && !HasOneSyllable(word);
            AddWithChange(word, softens ? start + U'ğ' : word, part, sound);
            return;
        }
        const std::u32string beforeVowel = accusative.substr(0, accusative.size() - 1);
        if (IsVowel(word.back()) && beforeVowel == word + U'n') {  // "tereyağını"
            Add(word, OwnedByOthers, sound);
            AddCompound(word.substr(0, word.size() - 1));
            return;
        }
        Sound changed = sound;
        changed.vowel = Sound(accusative).vowel;  // "saat" (hour) has "saati", so it also has "saatler"
        if (beforeVowel == word + U'y') {  // "su" (water) has "suyu"
            changed.last = Sound::SoftConsonant;
            Add(beforeVowel, BeingThen, changed);  // "suydu"
        }
        AddWithChange(word, beforeVowel, part, changed);
        const bool addsOnlyVowel = beforeVowel == word && changed.last == Sound::Vowel;
        if (addsOnlyVowel) {  // "cami" (mosque) has "camisi" and "camii"
            changed.last = Sound::SoftConsonant;
            changed.next = Sound::OnlyVowel;
            Add(word, part, changed);
        }
    }

    // `compound` is one like "tereyağ". Some of the forms are false, but the spelling dictionary lacks those.
    void AddCompound(std::u32string compound) {
        Add(compound, Compound, Sound(compound));
        const size_t softened = std::u32string_view(U"ğbcd").find(compound.back());
        if (softened != std::u32string_view::npos) {  // "atkuyruğu" (ponytail) has "atkuyrukları"
            compound.back() = U"kpçt"[softened];
            Add(compound, Compound, Sound(compound));
        }
        if (compound.ends_with(U's')) {  // "akşamsefası" (a flower) has "akşamsefaları"
            compound.pop_back();
            Add(compound, Compound, Sound(compound));
        }
    }

    // `usual` is a form like "gelir", or empty if it is regular.
    void AddVerb(const std::u32string& stem, std::u32string usual) {
        Sound sound(stem);
        const bool endsWithVowel = sound.last == Sound::Vowel;
        if (usual.empty()) {
            usual = stem;
            if (!endsWithVowel) usual += (HasOneSyllable(stem) ? U"aaaaeeee" : U"ııuuiiüü")[sound.vowel];
            usual += U'r';
        }
        Add(usual, Usual, Sound(usual));

        const bool isOpen = stem.ends_with(U'a') || stem.ends_with(U'e');
        if (isOpen) {
            const std::u32string beforeYor = stem.substr(0, stem.size() - 1);
            Sound soundBeforeYor = sound;  // "de" (say) has no other vowel
            soundBeforeYor.Add(beforeYor);
            Add(beforeYor, VerbBeforeYor, soundBeforeYor);
        }
        std::u32string beforeVowel = usual.substr(0, usual.size() - (endsWithVowel ? 1 : 2));
        if (stem == U"de" || stem == U"ye") {  // "ye" (eat) has "yiyen"
            beforeVowel = stem.substr(0, 1) + U"iy";
            sound.last = Sound::SoftConsonant;
        }
        AddWithChange(stem, beforeVowel, isOpen ? OpenVerb : Verb, sound);
    }

    // `beforeVowel` is what the word becomes before a vowel. It may be the same.
    void AddWithChange(
        const std::u32string& word, const std::u32string& beforeVowel, Part part, Sound sound) {
        if (beforeVowel == word) {
            Add(word, part, sound);
            return;
        }
        sound.next = Sound::NoVowel;
        Add(word, part, sound);
        sound.next = Sound::OnlyVowel;
        sound.last = Sound::SoftConsonant;
        Add(beforeVowel, part, sound);
    }

    void Add(const std::u32string& text, Part part, Sound sound) {
        uint32_t place = 0;
        for (char32_t letter : text) {
            const auto [next, isNew] = _places.try_emplace(Step(place, letter), uint32_t(_stems.size()));
            if (isNew) _stems.emplace_back();
            place = next->second;
        }
        _stems[place].push_back({part, sound});
        if (_isEveryday) _everydayStems.push_back({text, {part, sound}});
    }

    static uint64_t Step(uint32_t place, char32_t letter) { return uint64_t(place) << 32 | letter; }

    // ---- Endings ----

    void AddRule(const Rule& rule, bool isEveryday) {
        for (auto& ending : Parts(rule.endings)) {
            Sound sound;
            for (sound.vowel = 0; sound.vowel < vowels.size(); ++sound.vowel) {
                for (Sound::Last last : {Sound::Vowel, Sound::HardConsonant, Sound::SoftConsonant}) {
                    for (Sound::Next next : {Sound::AnyLetter, Sound::NoVowel, Sound::OnlyVowel}) {
                        sound.last = last;
                        sound.next = next;
                        AddEnding(rule, ending, sound, isEveryday);
                    }
                }
            }
        }
    }

    // Adds the ending as it is behind words with this sound.
    void AddEnding(const Rule& rule, std::u32string_view ending, Sound before, bool isEveryday) {
        auto& endings = _endings[rule.part][before.Index()];
        if (ending == U"0") {
            endings.push_back({U"", {rule.result, before}, isEveryday});
            return;
        }
        Sound sound = before;
        const std::u32string text = Spell(ending, sound);
        const bool fits =
            before.next == Sound::AnyLetter || IsVowel(text[0]) == (before.next == Sound::OnlyVowel);
        if (!fits) return;
        sound.next = ending.ends_with(U'K') ? Sound::NoVowel : Sound::AnyLetter;
        endings.push_back({text, {rule.result, sound}, isEveryday});
        if (!ending.ends_with(U'K')) return;
        sound.last = Sound::SoftConsonant;
        sound.next = Sound::OnlyVowel;
        endings.push_back({text.substr(0, text.size() - 1) + U'ğ', {rule.result, sound}, isEveryday});
    }

    // Writes an ending with the letters that it has behind this sound, which becomes that of the whole word.
    static std::u32string Spell(std::u32string_view ending, Sound& sound) {
        std::u32string text;
        for (size_t i = 0; i < ending.size(); ++i) {
            char32_t letter = ending[i];
            if (letter == U'(') {
                letter = ending[i + 1];
                i += 2;
                const bool isVowel = letter == U'A' || letter == U'I';
                if (isVowel == (sound.last == Sound::Vowel)) continue;
            }
            const bool isHard = sound.last == Sound::HardConsonant;
            switch (letter) {
                case U'A': letter = U"aaaaeeee"[sound.vowel]; break;
                case U'I': letter = U"ııuuiiüü"[sound.vowel]; break;
                case U'D': letter = isHard ? U't' : U'd'; break;
                case U'C': letter = isHard ? U'ç' : U'c'; break;
                case U'K': letter = U'k'; break;
            }
            text += letter;
            sound.Add({&letter, 1});
        }
        return text;
    }

    bool CanEndWith(const Stem& stem, std::u32string_view letters) const {
        if (letters.empty() && stem.part == Word) return stem.sound.next != Sound::OnlyVowel;
        for (auto& ending : _endings[stem.part][stem.sound.Index()]) {
            // Most endings already differ in their first letter. Comparing it takes no call.
            const bool beginsAlike = ending.text.empty() || letters.starts_with(ending.text[0]);
            if (!beginsAlike || !letters.starts_with(ending.text)) continue;
            if (CanEndWith(ending.result, letters.substr(ending.text.size()))) return true;
        }
        return false;
    }

    void GiveEverydayForms(const std::u32string& word, const Stem& stem, const Take& take) const {
        static constexpr size_t BoardSide = 15;
        if (word.size() > BoardSide) return;
        if (stem.part == Word && stem.sound.next != Sound::OnlyVowel && IsLong(word)) take(word);
        for (auto& ending : _endings[stem.part][stem.sound.Index()]) {
            if (ending.isEveryday) GiveEverydayForms(word + ending.text, ending.result, take);
        }
    }

    // Each stem is at the place to which its letters lead, one after the other. All begin at place 0.
    std::unordered_map<uint64_t, uint32_t> _places;  // by Step()
    std::vector<std::vector<Stem>> _stems{1};  // by their places
    std::vector<std::pair<std::u32string, Stem>> _everydayStems;
    bool _isEveryday = false;  // whether the stem that is being added is one
    std::array<std::array<std::vector<Ending>, Sound::Count>, PartCount> _endings;
};

}

void TurkishWords(Sources sources, const Take& take) {
    static const std::regex lineForm("[^ :]+( [^ :]+)?(: [^ :]+( [^ :]+)*)?");
    static constexpr std::u32string_view characters = U"abcçdefgğhıijklmnoöprsştuüvyz*-=: ";
    Forms forms;
    for (auto& line : sources.texts.at(0)) {
        if (line.empty() || line.starts_with('#')) continue;
        const std::u32string text = CodePoints(line);
        if (text.find_first_not_of(characters) != text.npos) {
            throw InvalidArgument(
                Concat("Stems may only have small Turkish letters, without a circumflex: ", line));
        }
        if (!std::regex_match(line, lineForm)) {
            throw InvalidArgument(Concat("The list of stems has a wrong line: ", line));
        }
        forms.AddLine(text);
    }
    forms.GiveEverydayForms(take);
    for (auto& entry : sources.spelling.Entries()) {
        for (auto& form : sources.spelling.Forms(entry)) {
            if (forms.Has(form)) take(form);
        }
    }
}

}
