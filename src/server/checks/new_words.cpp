#include "server/checks/new_words.h"

#include "base/files.h"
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

std::vector<std::string> WordsAdded(const std::string& file, std::string_view before, std::string_view now) {
    const bool hasCorrections = file.find('/') == std::string::npos;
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

static std::string AdviceFor(const std::string& file, const std::string& language, const std::string& word) {
    const bool isCorrected = file == language + ".txt";
    if (isCorrected) return "It is too long, or another line leaves it out";
    return Concat("Also add this line to content/words/", language, ".txt: + ", word);
}

std::vector<std::string> FindWordsThatStayUnknown() {
    constexpr size_t mostByHand = 30;  // whoever adds more has a new list, whose other words help
    std::vector<std::string> messages;
    const fs::path source = fs::canonical(ContentFolder() / "server").parent_path() / "words";
    for (auto& entry : fs::recursive_directory_iterator(source)) {
        const std::string file = entry.path().lexically_relative(source);
        const std::string language = entry.path().stem();
        const bool hasWords = std::ranges::any_of(LocalesInUse(),
            [&](GameLocale locale) { return UnplayedWords::FileName(locale) == language + ".txt"; });
        if (!hasWords || entry.path().extension() != ".txt") continue;
        const fs::path copy = ContentFolder() / "accepted/words" / file;
        const auto before = ReadFile(copy);
        const auto now = ReadFile(entry);
        if (!now || before == now) continue;
        auto words = before ? WordsAdded(file, AsChars(*before), AsChars(*now)) : std::vector<std::string>();
        if (const auto committed = words.empty() ? std::nullopt : CommittedVersion(entry)) {
            // The others have come with an update.
            const auto ownWords = WordsAdded(file, AsChars(*committed), AsChars(*now));
            std::erase_if(words, [&](auto& word) { return !std::ranges::count(ownWords, word); });
        }
        for (auto& word : words) {
            if (words.size() > mostByHand) break;
            const std::string start = Concat("content/words/", file, ": ");
            if (IsCorrection(word)) {
                messages.push_back(
                    Concat(start, "the line \"", word, "\" only works in content/words/", language, ".txt"));
            } else if (!IsWord(word, language)) {
                messages.push_back(
                    Concat(start, "players still can't lay ", word, ". ", AdviceFor(file, language, word)));
            }
        }
        std::error_code ignored;
        fs::create_directories(copy.parent_path(), ignored);
        fs::copy_file(entry, copy, fs::copy_options::overwrite_existing, ignored);
    }
    return messages;
}

}
