#include "server/checks/new_words.h"

#include "base/files.h"
#include "base/json.h"
#include "base/programs.h"
#include "base/strings.h"
#include "rules/board/character_mappings.h"
#include "rules/board/spelling.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/dawg.h"
#include "server/core/content.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

static bool IsCorrection(std::string_view line) {
    return line.starts_with('+') || line.starts_with('-');
}

// Adds the words of a line such as "+ en-us surf chatt : a ano".
static void AddCorrectedWords(std::string_view line, std::vector<std::string>& words) {
    const auto parts = Split(line.substr(1), " : ");
    std::vector<Text> endings = {""};
    if (parts.size() > 1) endings = Split(parts[1], " ", /*skipEmpty=*/true);
    for (auto& beginning : Split(parts[0], " ", /*skipEmpty=*/true)) {
        if (ToGameLocale(beginning) != GameLocale::Unknown) continue;
        for (auto& ending : endings) words.push_back(Concat(beginning, ending));
    }
}

// Returns the words that are explained for the first time.
static std::vector<std::string> WordsExplained(std::string_view before, std::string_view now) {
    const Value old = ParseJson(before);
    std::vector<std::string> words;
    for (auto& [word, meaning] : ParseJson(now).As<Value::Map>()) {
        if (old[word].None()) words.push_back(word.Str());
    }
    return words;
}

std::vector<std::string> WordsAdded(const std::string& file, std::string_view before, std::string_view now) {
    if (file.ends_with(".json")) return WordsExplained(before, now);
    const bool hasCorrections = fs::path(file).parent_path() == "words";
    std::set<std::string_view> oldLines;
    for (auto line : SplitLines(before)) oldLines.insert(Trim(line));
    std::vector<std::string> words;
    for (auto untrimmed : SplitLines(now)) {
        const std::string_view line = Trim(untrimmed);
        if (oldLines.contains(line) || line.empty() || line.starts_with('#')) continue;
        if (hasCorrections) {
            if (line.starts_with("+ ")) AddCorrectedWords(line, words);
        } else if (IsCorrection(line)) {
            words.emplace_back(line);
        } else {
            // A line of stems/turkish.txt goes on with endings, as in "kitap* kitabı: çı* lık".
            words.emplace_back(line.substr(0, line.find_first_of(" *:")));
        }
    }
    return words;
}

// Whether players can lay the word in a language, such as "english".
static bool IsWord(const std::string& word, const std::string& language) {
    return std::ranges::any_of(LocalesInUse(), [&](GameLocale locale) {
        if (UnplayedWords::FileName(locale) != language + ".txt") return false;
        const auto list = Dawg::GetOrCreateCache({locale}, ReadDawgFile);
        return list->HasWord(
            CharacterMappings::ConvertAllMultiCharacters(locale, SpellWithTiles(locale, word)));
    });
}

// Returns what is wrong with a new word, or an empty text.
static std::string FaultOf(const std::string& word, const std::string& file, const std::string& language) {
    const std::string corrections = Concat("words/", language, ".txt");
    if (IsCorrection(word)) return Concat("the line \"", word, "\" only works in content/", corrections);
    if (IsWord(word, language)) return "";
    if (file.ends_with(".json")) {
        return Concat("players can't lay ", word, ", so nobody sees what it means. Is it spelt correctly?");
    }
    const std::string advice = file == corrections
        ? "It is too long, or another line leaves it out"
        : Concat("Also add this line to content/", corrections, ": + ", word);
    return Concat("players still can't lay ", word, ". ", advice);
}

// Returns the words that somebody has added to a file since the last call, but not those of an update.
static std::vector<std::string> TakeNewWords(const fs::path& path, const std::string& file) {
    const fs::path copy = ContentFolder() / "accepted_words" / file;
    const auto before = ReadFile(copy);
    const auto now = ReadFile(path);
    if (!now || before == now) return {};
    auto words = before ? WordsAdded(file, AsChars(*before), AsChars(*now)) : std::vector<std::string>();
    if (const auto committed = words.empty() ? std::nullopt : CommittedVersion(path)) {
        const auto ownWords = WordsAdded(file, AsChars(*committed), AsChars(*now));
        std::erase_if(words, [&](auto& word) { return !std::ranges::count(ownWords, word); });
    }
    std::error_code ignored;
    fs::create_directories(copy.parent_path(), ignored);
    fs::copy_file(path, copy, fs::copy_options::overwrite_existing, ignored);
    return words;
}

std::vector<std::string> FindWordsThatStayUnknown() {
    constexpr size_t mostByHand = 30;  // whoever adds more has a new list, whose other words help
    const fs::path source = fs::canonical(ContentFolder() / "server").parent_path();
    std::vector<std::string> messages;
    for (const char* folder : {"words", "server/definitions"}) {
        for (auto& entry : fs::recursive_directory_iterator(source / folder)) {
            const std::string file = entry.path().lexically_relative(source);
            const std::string language = entry.path().stem();
            const bool hasWords = std::ranges::any_of(LocalesInUse(),
                [&](GameLocale locale) { return UnplayedWords::FileName(locale) == language + ".txt"; });
            if (!hasWords || IsHiddenOrBackup(entry)) continue;
            const auto words = TakeNewWords(entry, file);
            if (words.size() > mostByHand) continue;
            for (auto& word : words) {
                const auto fault = FaultOf(word, file, language);
                if (!fault.empty()) messages.push_back(Concat("content/", file, ": ", fault));
            }
        }
    }
    return messages;
}

}
