// What words mean: English ones from the WordNet files that Debian installs, others from a thesaurus, if their language has
// one. And which words some letters spell, in every language.
#include <fstream>

#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/games/api/records/word_finder_routes.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/dictionary_manager.h"
#include "rules/words/anagram_finder.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/games/thesaurus.h"

namespace Lexaro::Server {

namespace {

using Meanings = OrderedMap<Text, Text>;  // by the word

struct SmallWords : Record {
    OrderedMap<Text, Meanings> English;  // each word's meaning, by its part of speech
    std::vector<Text> NounsFirst, NoAnimals;
    Meanings German, GermanDeclined;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(SmallWords, English = 1, NounsFirst = 2, NoAnimals = 3, German = 4, GermanDeclined = 5);

const Content<SmallWords> smallWords{"small_words.json"};

const std::string folder = "/usr/share/wordnet/";

struct PartOfSpeech {
    std::string_view name, file, kinds;
    std::vector<std::pair<std::string_view, std::string_view>> endings;  // of a regular form, and of its base
};

const PartOfSpeech partsOfSpeech[] = {
    {"noun", "noun", "1", {{"s", ""}, {"es", ""}, {"ies", "y"}, {"men", "man"}}},
    {"verb", "verb", "2",
        {{"s", ""}, {"es", ""}, {"ies", "y"}, {"ed", "e"}, {"ed", ""}, {"ing", "e"}, {"ing", ""}}},
    {"adjective", "adj", "35", {{"er", "e"}, {"er", ""}, {"est", "e"}, {"est", ""}}},
    {"adverb", "adv", "4", {}},
};

// The lines of a sorted file that begin so.
std::vector<std::string> FindLines(const std::string& name, std::string_view key) {
    std::ifstream file(folder + name, std::ios::ate);
    std::string line;
    auto readLineFrom = [&](std::streamoff at) {
        file.clear();
        file.seekg(std::max<std::streamoff>(at - 1, 0));
        if (at > 0) std::getline(file, line);
        return bool(std::getline(file, line));
    };
    std::streamoff low = 0, high = file.tellg();
    while (low < high) {
        auto middle = (low + high) / 2;
        if (readLineFrom(middle) && line < key) {
            low = middle + 1;
        } else {
            high = middle;
        }
    }
    std::vector<std::string> found;
    for (bool isThere = readLineFrom(low); isThere && line.starts_with(key);
        isThere = bool(std::getline(file, line))) {
        found.push_back(line);
    }
    return found;
}

// The words of the line that begins with this one; none when there is no such line.
std::vector<Text> FindLine(const std::string& name, std::string_view word) {
    auto lines = FindLines(name, Concat(word, ' '));
    return lines.empty() ? std::vector<Text>() : Split(lines[0], " ", true);
}

std::vector<Text> BasesOf(const Text& word, const PartOfSpeech& part) {
    // the word itself, then what it is an irregular form of
    auto bases = FindLine(Concat(part.file, ".exc"), word);
    if (bases.empty()) bases.push_back(word);
    for (auto& [ending, instead] : part.endings) {
        if (word.Size() > ending.size() + 1 && word.View().ends_with(ending)) {
            bases.push_back(Concat(word.View().substr(0, word.Size() - ending.size()), instead));
        }
    }
    return bases;
}

struct Meaning {
    Text gloss;
    int commonness = 0;  // how often the word was met so in texts
};

bool HasAny(std::string_view meaning, std::span<const std::string_view> parts) {
    return std::ranges::any_of(parts, [&](auto part) { return meaning.find(part) != meaning.npos; });
}

// Some words of a family game have a meaning that isn't for families. These are much the same in all languages.
bool IsForEverybody(std::string_view meaning) {
    static constexpr std::string_view stems[] = {
        "sexual", "copulat", "genital", "penis", "vagina", "prostitut", "masturbat", "excrement"};
    return !HasAny(meaning, stems);
}

// How English glosses mark others. In Italian, "vulgar" would be in whatever "divulgare" explains.
bool IsMarkedAsCoarse(std::string_view gloss) {
    static constexpr std::string_view marks[] = {
        "obscen", "vulgar", "offensive", "disparag", "derogat", "ethnic slur"};
    return HasAny(gloss, marks);
}

// A gloss ends where its examples begin: `cause to do; "She forced him"`, sometimes with a colon, or without the blank.
std::string_view WithoutExamples(std::string_view gloss) {
    for (size_t quote = gloss.find('"'); quote != gloss.npos; quote = gloss.find('"', quote + 1)) {
        const std::string_view before = Trim(gloss.substr(0, quote));
        if (before.ends_with(';') || before.ends_with(':')) return before.substr(0, before.size() - 1);
    }
    return gloss;
}

// "yak%1:05:00:: 2 3": its second sense as a noun was met three times.
int TimesMet(const Text& base, const PartOfSpeech& part, int sense) {
    for (auto& line : FindLines("cntlist.rev", Concat(base, '%'))) {
        auto words = Split(line, " ", true);
        if (part.kinds.find(line[base.Size() + 1]) != part.kinds.npos &&
            ParseNumber<int>(words.at(1)) == sense) {
            return ParseNumber<int>(words.at(2)).value_or(0);
        }
    }
    return 0;
}

// A weaver is no bird in the first place.
bool IsNamedAfterVerb(std::string_view noun) {
    return noun.ends_with("er") &&
        (!FindLine("index.verb", noun.substr(0, noun.size() - 1)).empty() ||
            !FindLine("index.verb", noun.substr(0, noun.size() - 2)).empty());
}

// "02405302 05 n 02 yak 0 Bos_grunniens 0 …": 05 are the animals. An emperor is only short for an emperor moth.
bool IsAnimal(std::string_view words, const Text& base) {
    const auto named = Split(words, " ", true);
    const bool isShort =
        words.find(Concat(base, '_')) != words.npos || words.find(Concat('_', base, ' ')) != words.npos;
    return named.at(1) == "05" && named.at(4) == base && !isShort && !IsNamedAfterVerb(base) &&
        !std::ranges::count(smallWords->NoAnimals, base);
}

// The most common sense in which the word is written small: names and abbreviations can't be played. Where none was met in texts,
// their order says nothing, and an animal goes before its flesh, its fur and whoever is called so.
std::optional<Meaning> MeaningOf(const Text& base, const PartOfSpeech& part) {
    // word, kind, senses, …, how many were met, where each stands
    auto entry = FindLine(Concat("index.", part.file), base);
    size_t senses = entry.size() > 2 ? ParseNumber<int>(entry[2]).value_or(0) : 0;
    if (senses == 0 || senses >= entry.size()) return {};
    const bool isOrdered =
        part.name != "noun" || ParseNumber<int>(entry[entry.size() - senses - 1]).value_or(0) > 0;
    std::optional<Meaning> found;
    std::ifstream data(Concat(folder, "data.", part.file));
    for (int sense = 0; auto& offset : std::span(entry).last(senses)) {
        std::string line;
        std::getline(data.seekg(ParseNumber<int>(offset).value_or(0)), line);
        ++sense;
        size_t bar = line.find(" | ");
        std::string_view words = std::string_view(line).substr(0, bar);
        if (bar == line.npos ||
            (words.find(Concat(' ', base, ' ')) == words.npos &&
                words.find(Concat(' ', base, '(')) == words.npos)) {
            continue;
        }
        std::string_view gloss = std::string_view(line).substr(bar + 3);
        if (!IsForEverybody(gloss) || IsMarkedAsCoarse(gloss)) continue;
        const Text meaning = Trim(WithoutExamples(gloss));
        if (isOrdered || IsAnimal(words, base)) return Meaning{meaning, TimesMet(base, part, sense)};
        if (!found) found = Meaning{meaning};
    }
    return found;
}

// So that "lums" are explained by "lum".
std::optional<Meaning> OwnMeaningOf(const Text& base, const PartOfSpeech& part) {
    const auto* known = smallWords->English.Find(base);
    const auto* meaning = known ? known->Find(Concat(part.name)) : nullptr;
    return meaning ? std::optional(Meaning{*meaning}) : std::nullopt;
}

const Meanings::value_type* Find(const Meanings& words, std::string_view form) {
    const auto found =
        std::ranges::find(words, ToLower(form), [](auto& each) { return ToLower(each.first); });
    return found == words.end() ? nullptr : &*found;
}

const Meanings::value_type* FindDeclined(std::string_view form) {
    for (std::string_view ending : {"e", "em", "en", "er", "es", "m", "n", "r", "s"}) {
        const auto* base = form.ends_with(ending)
            ? Find(smallWords->GermanDeclined, form.substr(0, form.size() - ending.size()))
            : nullptr;
        if (base) return base;
    }
    return nullptr;
}

// What a thesaurus has: whoever reads it isn't to take the words for a meaning.
std::string_view Synonyms(GameLocale locale) {
    switch (locale) {
        case GameLocale::German: return "Verwandte Wörter: ";
        case GameLocale::Spanish: return "Sinónimos: ";
        case GameLocale::French: return "Synonymes : ";
        case GameLocale::Italian: return "Sinonimi: ";
        case GameLocale::Portuguese: return "Sinônimos: ";
        default: return "";
    }
}

void Explain(WordDefinition& word, const Text& function, const Text& meaning) {
    word.Exists = true;
    word.Function = function;
    word.Definition = meaning;
}

void DefineByThesaurus(WordDefinition& word, GameLocale locale) {
    const bool isGerman = locale == GameLocale::German;
    const Meanings::value_type* small = isGerman ? Find(smallWords->German, word.Word) : nullptr;
    if (isGerman && !small) small = Find(smallWords->GermanDeclined, word.Word);
    if (const auto entry = small ? std::nullopt : LookUp(locale, word.Word)) {
        if (IsForEverybody(entry->meaning)) {
            Explain(word, entry->word, Concat(Synonyms(locale), entry->meaning));
        }
        return;
    }
    if (isGerman && !small) small = FindDeclined(word.Word);
    if (small) Explain(word, small->first, small->second);
}

void DefineEnglish(WordDefinition& word) {
    if (word.Word.Empty() ||
        !std::ranges::all_of(word.Word.View(), [](char c) { return std::isalpha(uint8_t(c)); })) {
        return;
    }
    const Text small = ToLower(word.Word);
    if (const auto* known = smallWords->English.Find(small); known && !known->Empty()) {
        return Explain(word, known->Entries(0).first, known->Entries(0).second);
    }
    int best = 0;
    bool isItself = false;  // a building is more than a form of "build"
    for (auto& part : partsOfSpeech) {
        for (auto& base : BasesOf(small, part)) {
            auto meaning = OwnMeaningOf(base, part);
            if (!meaning) meaning = MeaningOf(base, part);
            if (!meaning) continue;
            // so many times as often as what stands before it
            const int clearly = isItself && base != small ? 3 : 2;
            if (!word.Exists || meaning->commonness > clearly * best) {
                best = meaning->commonness;
                isItself = base == small;
                Explain(word, isItself ? Concat(part.name) : Concat(part.name, ", from “", base, "”"),
                    meaning->gloss);
            }
            if (std::ranges::count(smallWords->NounsFirst, base)) return;
            if (base != small || !small.View().ends_with('s')) break;  // eyes are more than an opinion
        }
    }
}

Ref<WordDefinition> Define(const Text& word, GameLocale locale) {
    auto found = Make<WordDefinition>();
    found->Word = word;
    ToIsoString(locale).View().starts_with("en") ? DefineEnglish(*found) : DefineByThesaurus(*found, locale);
    return found;
}

Ref<Response> DefineWords(Call& call) {
    constexpr size_t mostWords = 16;
    auto response = Make<WordDefinitionResponse>();
    auto words = Split(call.names[1], ",", true);
    words.resize(std::min(words.size(), mostWords));
    for (auto& word : words) response->Definitions.push_back(Define(word, ToGameLocale(call.names[0])));
    return Response::Success<WordDefinitionResponse>(response);
}

// ---- Anagrams ----

WordsBySize Spell(const AnagramQuery& query) {
    const auto errors = query.Errors();
    if (!errors.empty()) {
        throw CommonException(LexaroErrors::LexaroDotCom::AnagramInvalidRequest(Join(errors, "; ")));
    }
    return Lexaro::FindAnagrams(*DictionaryManager::ForLocale(query.Locale)->Dawg(), query);
}

Ref<Response> FindWordsOf(Call& call) {
    auto request = call.Body<AnagramFinderRequest>();
    auto answer = Make<AnagramFinderResult>();
    for (auto& [length, found] :
        Spell({.Locale = request->Locale, .Input = request->Input, .MostLetters = 19})) {
        auto& words = answer->WordsBySize[length];
        for (auto& each : found) words.push_back(each.Word);
    }
    return Response::Success<AnagramFinderResult>(answer);
}

Ref<Response> FilterWordsOf(Call& call) {
    auto request = call.Body<AnagramFinderByFiltersRequest>();
    auto answer = Make<AnagramFinderByFiltersResult>();
    for (auto& [length, found] : Spell({request->Locale, request->Input, request->Starts, request->Contains,
             request->Ends, request->Length.value_or(0)})) {
        auto& words = answer->WordsBySizeWithPoints[length];
        for (auto& each : found) {
            auto& word = *words.emplace_back(Make<AnagramWord>());
            word.Score = each.Score;
            word.Word = each.Word;
        }
    }
    return Response::Success<AnagramFinderByFiltersResult>(answer);
}

}

Routes DefinitionRoutes() {
    return {{Api::DefineWords, DefineWords}, {Api::FindAnagrams, FindWordsOf},
        {Api::FilterAnagrams, FilterWordsOf}};
}

}
