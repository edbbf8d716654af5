/*
 * Finds the words that an edit of the content adds, and explains which of them players can't lay
 * and which edits hide or leave out everyday words. FindUnlikelyWords goes through the word lists
 * and definitions. For each, TakeEdit compares the file with a copy in accepted_words and then
 * renews the copy, so the same edit isn't reported again by the next call. WordsAdded turns the
 * difference into words, and FaultOf looks them up in the dawg of their language. The lookup reads
 * the dawgs and not the edited lists, so it shows an edit only if they were built after it.
 */
#include "server/checks/new_words.h"

#include "base/files.h"
#include "base/json.h"
#include "base/programs.h"
#include "base/strings.h"
#include "base/unicode.h"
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
    // Drops the sign, so the line must not be empty. The space after it goes with skipEmpty.
    const auto parts = Split(line.substr(1), " : ");
    // The one blank ending lets the loop below add each beginning as it is when the line has no "
    // : ". With no endings at all, it would add nothing.
    std::vector<Text> endings = {""};
    if (parts.size() > 1) endings = Split(parts[1], " ", /*skipEmpty=*/true);
    for (auto& beginning : Split(parts[0], " ", /*skipEmpty=*/true)) {
        // A locale in the line, such as en-us, isn't a word. The example above gives surfa,
        // surfano, chatta and chattano.
        if (ToGameLocale(beginning) != GameLocale::Unknown) continue;
        for (auto& ending : endings) words.push_back(Concat(beginning, ending));
    }
}

// Returns the words that are explained for the first time.
static std::vector<std::string> WordsExplained(std::string_view before, std::string_view now) {
    const Value old = ParseJson(before), explained = ParseJson(now);
    std::vector<std::string> words;
    for (auto& [word, meaning] : explained.As<Value::Map>()) {
        // A word that had a meaning before isn't new, even if the meaning has changed.
        if (old[word].None()) words.push_back(word.Str());
    }
    return words;
}

// Compares whole trimmed lines as a set, so lines that were just moved or indented aren't new. A
// line with any other change counts as new with all its words.
std::vector<std::string> WordsAdded(const std::string& file, std::string_view before, std::string_view now) {
    if (file.ends_with(".json")) return WordsExplained(before, now);
    // Holds for files directly in words, such as words/english.txt, but not for
    // words/common/english.txt. So `file` must be the path below content.
    const bool hasCorrections = fs::path(file).parent_path() == "words";
    std::set<std::string_view> oldLines;
    for (auto line : SplitLines(before)) oldLines.insert(Trim(line));
    std::vector<std::string> words;
    for (auto untrimmed : SplitLines(now)) {
        const std::string_view line = Trim(untrimmed);
        if (oldLines.contains(line) || line.empty() || line.starts_with('#')) continue;
        if (hasCorrections) {
            // Lines that begin with a minus take words away, so they yield nothing here.
            if (line.starts_with("+ ")) AddCorrectedWords(line, words);
        } else if (IsCorrection(line)) {
            // Keeps the sign and the whole line, by which FaultOf recognises a correction in the
            // wrong file.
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
    // Several locales can share a list. It is enough if one of them has the word, which is spelt
    // with the tiles of that locale before the lookup.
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
    // Must come before the test for letters, which a line such as "+ surf" would also fail, with a
    // message that fits less.
    if (IsCorrection(word)) return Concat("the line \"", word, "\" only works in content/", corrections);
    // Tests code points instead of bytes, because a letter such as ç has more than one byte in
    // UTF-8.
    const auto letters = CodePoints(word);
    const bool isList = !file.ends_with(".json");
    const bool isPlain =
        std::ranges::all_of(letters, [](char32_t c) { return IsLetter(c) && ToLower(c) == c; });
    if (isList && !isPlain) {
        return Concat("the line that begins with \"", word,
            "\" has no effect. Each line has one word in small letters, without a comma");
    }
    if (IsWord(word, language)) return "";
    if (file.ends_with(".json")) {
        return Concat("players can't lay ", word, ", so nobody sees what it means. Is it spelt correctly?");
    }
    // In the corrections file the word has already been added, so the advice to add it there would
    // be pointless.
    const std::string advice = file == corrections
        ? "It is too long, or another line leaves it out"
        : Concat("Also add this line to content/", corrections, ": + ", word);
    return Concat("players still can't lay ", word, ". ", advice);
}

// ---- Edited files ----

// A file that somebody has edited since the last call.
struct EditedWords {
    std::string file;      // the path below content, such as "words/english.txt"
    std::string language;  // such as "english"
    // The accepted copy and the present file. The checks hold string_views into these bytes, so
    // the EditedWords must outlive them.
    Bytes before, now;
    std::optional<Bytes> committed;  // the version of the last update, if git knows the file
};

// Returns the everyday words of a language, such as "english".
static std::vector<std::string> ReadEverydayWords(const fs::path& source, const std::string& language) {
    std::vector<std::string> words;
    for (const char* folder : {"familiar", "common"}) {
        // A missing list counts as empty, so a language can do without one or both. The bytes need
        // a name because the lines point into them.
        const Bytes read = ReadFile(source / "words" / folder / (language + ".txt")).value_or(Bytes());
        for (auto line : SplitLines(AsChars(read))) {
            if (!line.empty() && !line.starts_with('#')) words.emplace_back(line);
        }
    }
    return words;
}

static std::string Examples(const std::vector<std::string>& words) {
    return Join(words | std::views::take(5), ", ");
}

// Finds new lines such as "-* kot", which also leaves out "kotelett".
static void FindShortBeginnings(
    const fs::path& source, const EditedWords& edit, std::vector<std::string>& messages) {
    std::set<std::string_view> oldLines;
    for (auto line : SplitLines(AsChars(edit.before))) oldLines.insert(line);
    // Lines that came with an update are old, too, even if the accepted copy doesn't have them
    // yet.
    if (edit.committed) {
        for (auto line : SplitLines(AsChars(*edit.committed))) oldLines.insert(line);
    }
    for (auto line : SplitLines(AsChars(edit.now))) {
        if (!line.starts_with("-* ") || oldLines.contains(line)) continue;
        std::vector<std::string> beginnings;
        // Without its minus, "-* kot" becomes "* kot", and AddCorrectedWords drops the star as if
        // it were the sign. Endings work as well: "-* ko : t s" gives kot and kos.
        AddCorrectedWords(line.substr(1), beginnings);
        for (auto& beginning : beginnings) {
            auto words = ReadEverydayWords(source, edit.language);
            // Leaves the words that go beyond the beginning. The beginning itself is meant to be
            // left out, so it is no side effect.
            std::erase_if(
                words, [&](auto& word) { return !word.starts_with(beginning) || word == beginning; });
            if (words.empty()) continue;
            messages.push_back(Concat("content/", edit.file, ": \"-* ", beginning, "\" also leaves out ",
                Examples(words), ". To leave out a single word, write \"- ", beginning, '"'));
        }
    }
}

// Finds new entries of the bad words that everybody uses in another language.
static void FindHiddenWords(const fs::path& source, std::vector<std::string>& messages) {
    static constexpr const char* file = "rules/bad_words.txt";
    const fs::path copy = ContentFolder() / "accepted_words" / file;
    const auto edited = ReadFile(source / file);
    // Without a copy there is nothing to compare with, so the first call reports nothing and just
    // makes one.
    const bool isEdited = fs::exists(copy) && ReadFile(copy) != edited;
    // If the file equals the committed version, the change came with an update and isn't reported.
    if (isEdited && CommittedVersion(source / file) != edited) {
        const AllLanguageBadWordFilter before(copy), now(source / file);
        std::set<std::string> languages;
        for (GameLocale locale : LocalesInUse()) {
            // The set keeps a list that several locales share from being checked and reported
            // twice.
            languages.insert(fs::path(UnplayedWords::FileName(locale)).stem());
        }
        for (auto& language : languages) {
            auto words = ReadEverydayWords(source, language);
            // Keeps the words that the new list hides and the old one didn't, so earlier entries
            // aren't reported again.
            std::erase_if(words, [&](auto& word) { return !now.IsBadWord(word) || before.IsBadWord(word); });
            if (words.empty()) continue;
            messages.push_back(Concat("content/", file, ": chats now hide everyday words of the list ",
                language, ", too: ", Examples(words)));
        }
    }
    // The copy is renewed after the comparison, which needs the old one. It is removed first
    // because copy_file fails if the target exists. Errors are ignored; if the copy stays old, the
    // next call compares with it again.
    std::error_code ignored;
    fs::create_directories(copy.parent_path(), ignored);
    fs::remove(copy, ignored);
    fs::copy_file(source / file, copy, ignored);
}

// Returns nothing if the file is as it was, or if it is the one of the last update.
static std::optional<EditedWords> TakeEdit(
    const fs::path& path, const std::string& file, const std::string& language) {
    const fs::path copy = ContentFolder() / "accepted_words" / file;
    const auto before = ReadFile(copy);
    const auto now = ReadFile(path);
    if (!now || before == now) return std::nullopt;
    // Renews the copy before the returns below, so that a new file or an update is accepted
    // silently and later edits are compared with it.
    std::error_code ignored;
    fs::create_directories(copy.parent_path(), ignored);
    fs::remove(copy, ignored);
    fs::copy_file(path, copy, ignored);
    const auto committed = before ? CommittedVersion(path) : std::nullopt;
    // A file without a copy is seen for the first time, so there is no earlier state from which to
    // tell an edit.
    if (!before || committed == now) return std::nullopt;
    return EditedWords{file, language, *before, *now, committed};
}

std::vector<std::string> FindUnlikelyWords() {
    constexpr size_t mostByHand = 30;  // whoever adds more has a new list, whose other words help
    // canonical follows symbolic links, so this is the folder in which content/server really lies.
    // The accepted copies stay below ContentFolder().
    const fs::path source = fs::canonical(ContentFolder() / "server").parent_path();
    std::vector<std::string> messages;
    FindHiddenWords(source, messages);
    for (const char* folder : {"words", "server/definitions"}) {
        for (auto& entry : fs::recursive_directory_iterator(source / folder)) {
            const std::string file = entry.path().lexically_relative(source);
            const std::string language = entry.path().stem();
            // Passes over files that aren't named after a list in use. This comes before TakeEdit,
            // so they get no copy either.
            const bool hasWords = std::ranges::any_of(LocalesInUse(),
                [&](GameLocale locale) { return UnplayedWords::FileName(locale) == language + ".txt"; });
            if (!hasWords || IsHiddenOrBackup(entry)) continue;
            const auto edit = TakeEdit(entry, file, language);
            if (!edit) continue;
            // Comes before the limit on the number of words, so it also looks at long edits.
            FindShortBeginnings(source, *edit, messages);
            auto words = WordsAdded(file, AsChars(edit->before), AsChars(edit->now));
            if (edit->committed) {
                // A word must be new against both versions. If an update brought surf and somebody
                // added chatt, the accepted copy lacks both, but the committed version lacks just
                // chatt, so only chatt stays.
                const auto ownWords = WordsAdded(file, AsChars(*edit->committed), AsChars(edit->now));
                std::erase_if(words, [&](auto& word) { return !std::ranges::count(ownWords, word); });
            }
            // Counts what is left after the words of the update are gone: 30 are still checked, 31
            // aren't.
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
