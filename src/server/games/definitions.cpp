// Explains words and finds anagrams. English words that nobody has defined are explained by the WordNet files
// that Debian installs.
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
#include "server/games/thesaurus.h"

namespace Lexaro::Server {

namespace {

const std::string WordNetFolder = "/usr/share/wordnet/";

struct PartOfSpeech {
    std::string_view name;
    std::string_view fileSuffix;  // in the names of its WordNet files: index.noun, data.noun, noun.exc
    std::string_view typeDigits;  // the digits that stand for it in cntlist.rev
    // The endings of regular forms, and the endings of their bases.
    std::vector<std::pair<std::string_view, std::string_view>> endings;
};

const PartOfSpeech PartsOfSpeech[] = {
    {"noun", "noun", "1", {{"s", ""}, {"es", ""}, {"ies", "y"}, {"men", "man"}}},
    {"verb", "verb", "2",
        {{"s", ""}, {"es", ""}, {"ies", "y"}, {"ed", "e"}, {"ed", ""}, {"ing", "e"}, {"ing", ""}}},
    {"adjective", "adj", "35", {{"er", "e"}, {"er", ""}, {"est", "e"}, {"est", ""}}},
    {"adverb", "adv", "4", {}},
};

// Finds the lines of a sorted WordNet file that begin with `key`.
std::vector<std::string> FindLines(const std::string& fileName, std::string_view key) {
    std::ifstream file(WordNetFolder + fileName, std::ios::ate);
    std::string line;
    // Reads the first line that begins at this position or behind it.
    auto readLineFrom = [&](std::streamoff position) {
        file.clear();
        file.seekg(std::max<std::streamoff>(position - 1, 0));
        if (position > 0) std::getline(file, line);
        return bool(std::getline(file, line));
    };
    std::streamoff low = 0;
    std::streamoff high = file.tellg();
    while (low < high) {
        auto middle = (low + high) / 2;
        if (readLineFrom(middle) && line < key) {
            low = middle + 1;
        } else {
            high = middle;
        }
    }
    std::vector<std::string> foundLines;
    for (bool hasLine = readLineFrom(low); hasLine && line.starts_with(key);
        hasLine = bool(std::getline(file, line))) {
        foundLines.push_back(line);
    }
    return foundLines;
}

// The words of the line that begins with `word`, or none if there is no such line.
std::vector<Text> FindEntry(const std::string& fileName, std::string_view word) {
    auto lines = FindLines(fileName, Concat(word, ' '));
    return lines.empty() ? std::vector<Text>() : Split(lines[0], " ", true);
}

// The words that `word` may be a form of, beginning with the word itself.
std::vector<Text> BasesOf(const Text& word, const PartOfSpeech& part) {
    // A line of an .exc file has an irregular form and its bases.
    auto bases = FindEntry(Concat(part.fileSuffix, ".exc"), word);
    if (bases.empty()) bases.push_back(word);
    for (auto& [ending, baseEnding] : part.endings) {
        if (word.Size() > ending.size() + 1 && word.View().ends_with(ending)) {
            bases.push_back(Concat(word.View().substr(0, word.Size() - ending.size()), baseEnding));
        }
    }
    return bases;
}

struct Meaning {
    Text gloss;
    int commonness = 0;  // how often the word has this meaning in WordNet's sample texts
};

// Whether a family game can show this meaning. WordNet also tells which ones are coarse.
bool IsFamilyFriendly(std::string_view gloss) {
    static constexpr std::string_view unfit[] = {"anal sex", "copulat", "derogat", "disparag", "ethnic slur",
        "excrement", "genital", "masturbat", "obscen", "offensive", "penis", "prostitut", "sexual", "vagina",
        "vulgar"};
    return std::ranges::none_of(unfit, [&](auto part) { return gloss.find(part) != gloss.npos; });
}

// Cuts off the examples, as in `cause to do; "She forced him"`. Sometimes a colon precedes them, or the
// blank is missing.
std::string_view WithoutExamples(std::string_view gloss) {
    for (size_t quote = gloss.find('"'); quote != gloss.npos; quote = gloss.find('"', quote + 1)) {
        const std::string_view before = Trim(gloss.substr(0, quote));
        if (before.ends_with(';') || before.ends_with(':')) return before.substr(0, before.size() - 1);
    }
    return gloss;
}

// How often a word has this sense in WordNet's sample texts. The line "yak%1:05:00:: 2 3" says that the
// second sense of the noun "yak" occurs three times.
int CountOccurrences(const Text& base, const PartOfSpeech& part, int sense) {
    for (auto& line : FindLines("cntlist.rev", Concat(base, '%'))) {
        auto words = Split(line, " ", true);
        if (part.typeDigits.find(line[base.Size() + 1]) != part.typeDigits.npos &&
            ParseNumber<int>(words.at(1)) == sense) {
            return ParseNumber<int>(words.at(2)).value_or(0);
        }
    }
    return 0;
}

// The most common sense of a word. Senses with a capital letter don't count, because names and
// abbreviations can't be played. WordNet sorts the senses by how often they occur in its sample texts.
std::optional<Meaning> FindMeaning(const Text& base, const PartOfSpeech& part) {
    // The entry has the word, its kind, the number of senses, …, and the position of each in the data file.
    auto entry = FindEntry(Concat("index.", part.fileSuffix), base);
    size_t senseCount = entry.size() > 2 ? ParseNumber<int>(entry[2]).value_or(0) : 0;
    if (senseCount >= entry.size()) return {};
    std::ifstream data(Concat(WordNetFolder, "data.", part.fileSuffix));
    for (int sense = 0; auto& offset : std::span(entry).last(senseCount)) {
        std::string line;
        std::getline(data.seekg(ParseNumber<int>(offset).value_or(0)), line);
        ++sense;
        size_t bar = line.find(" | ");
        std::string_view senseData = std::string_view(line).substr(0, bar);
        if (bar == line.npos) continue;
        const bool isWrittenSmall = senseData.find(Concat(' ', base, ' ')) != senseData.npos ||
            senseData.find(Concat(' ', base, '(')) != senseData.npos;
        if (!isWrittenSmall) continue;
        std::string_view gloss = std::string_view(line).substr(bar + 3);
        if (!IsFamilyFriendly(gloss)) continue;
        return Meaning{Trim(WithoutExamples(gloss)), CountOccurrences(base, part, sense)};
    }
    return {};
}

// A written definition of an English word begins with the part of speech: "noun: a small house".
struct WrittenMeaning {
    Text function, meaning;
};
std::optional<WrittenMeaning> FindWrittenMeaning(const Text& word) {
    const auto* written = FindWrittenDefinition(GameLocale::English_US, word.Str());
    if (!written) return {};
    const auto parts = Split(written->meaning, ": ");
    return WrittenMeaning{parts[0], Join(std::span(parts).subspan(1), ": ")};
}

// Returns what people have written about a word, or else what WordNet says. People write about the main
// meaning of a word, so it counts as the most common one.
std::optional<Meaning> FindMainMeaning(const Text& base, const PartOfSpeech& part) {
    const auto written = FindWrittenMeaning(base);
    if (written && written->meaning.Empty()) return {};
    if (!written || written->function != part.name) return FindMeaning(base, part);
    Meaning meaning{written->meaning};
    for (auto& each : PartsOfSpeech) {
        const auto other = FindMeaning(base, each);
        if (other) meaning.commonness = std::max(meaning.commonness, other->commonness);
    }
    return meaning;
}

void SetDefinition(WordDefinition& word, const Text& function, const Text& meaning) {
    if (meaning.Empty()) return;  // people want the game to say nothing about this word
    word.Exists = true;
    word.Function = function;
    word.Definition = meaning;
}

void DefineEnglish(WordDefinition& word) {
    if (word.Word.Empty() ||
        !std::ranges::all_of(word.Word.View(), [](char c) { return std::isalpha(uint8_t(c)); })) {
        return;
    }
    const Text lower = ToLower(word.Word);
    if (const auto written = FindWrittenMeaning(lower)) {
        return SetDefinition(word, written->function, written->meaning);
    }
    int bestCommonness = 0;  // the commonness of the chosen meaning
    bool isOwnMeaning = false;  // whether the chosen meaning is that of the word itself, not of a base
    for (auto& part : PartsOfSpeech) {
        for (auto& base : BasesOf(lower, part)) {
            const auto meaning = FindMainMeaning(base, part);
            if (!meaning) continue;
            // A later meaning must be clearly more common. That of a base even more so if the word has a
            // meaning of its own: a building is more than a form of "build".
            const int factor = isOwnMeaning && base != lower ? 3 : 2;
            if (!word.Exists || meaning->commonness > factor * bestCommonness) {
                bestCommonness = meaning->commonness;
                isOwnMeaning = base == lower;
                SetDefinition(word,
                    isOwnMeaning ? Concat(part.name) : Concat(part.name, ", from “", base, "”"),
                    meaning->gloss);
            }
            // A word in -s is often a plural. The only meaning that WordNet itself has for "eyes" is opinion.
            if (base != lower || !lower.View().ends_with('s')) break;
        }
    }
}

Ref<WordDefinition> DefineWord(const Text& word, GameLocale locale) {
    auto definition = Make<WordDefinition>();
    definition->Word = word;
    if (ToIsoString(locale).View().starts_with("en")) {
        DefineEnglish(*definition);
    } else if (const auto found = ExplainWord(locale, word)) {
        SetDefinition(*definition, found->word, found->meaning);
    }
    return definition;
}

Ref<Response> DefineWords(Call& call) {
    static constexpr size_t MaxWords = 16;
    auto response = Make<WordDefinitionResponse>();
    const GameLocale locale = ToGameLocale(call.pathArguments[0]);
    auto words = Split(call.pathArguments[1], ",", true);
    words.resize(std::min(words.size(), MaxWords));
    for (auto& word : words) response->Definitions.push_back(DefineWord(word, locale));
    return Response::Success<WordDefinitionResponse>(response);
}

// ---- Anagrams ----

// Throws CommonException if the query isn't valid.
WordsBySize SearchAnagrams(const AnagramQuery& query) {
    const auto errors = query.Errors();
    if (!errors.empty()) {
        throw CommonException(LexaroErrors::LexaroDotCom::AnagramInvalidRequest(Join(errors, "; ")));
    }
    return Lexaro::FindAnagrams(*DictionaryManager::ForLocale(query.Locale)->Dawg(), query);
}

Ref<Response> ListAnagrams(Call& call) {
    auto request = call.Body<AnagramFinderRequest>();
    auto answer = Make<AnagramFinderResult>();
    const AnagramQuery query{.Locale = request->Locale, .Input = request->Input, .MaxLetters = 19};
    for (auto& [length, found] : SearchAnagrams(query)) {
        auto& words = answer->WordsBySize[length];
        for (auto& each : found) words.push_back(each.Word);
    }
    return Response::Success<AnagramFinderResult>(answer);
}

Ref<Response> ListFilteredAnagrams(Call& call) {
    auto request = call.Body<AnagramFinderByFiltersRequest>();
    auto answer = Make<AnagramFinderByFiltersResult>();
    const AnagramQuery query{.Locale = request->Locale,
        .Input = request->Input,
        .Starts = request->Starts,
        .Contains = request->Contains,
        .Ends = request->Ends,
        .Length = request->Length.value_or(0)};
    for (auto& [length, found] : SearchAnagrams(query)) {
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
    return {{Api::DefineWords, DefineWords}, {Api::FindAnagrams, ListAnagrams},
        {Api::FilterAnagrams, ListFilteredAnagrams}};
}

}
