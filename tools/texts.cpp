// texts OUT FOLDER...
//
// Joins the texts of a language, which are in several files of a folder, into one table. Texts of a later
// folder replace those of the earlier ones. The first folder is English, so texts that a language lacks stay
// English.
//
// In languages other than English, straight apostrophes become curly ones. French punctuation marks get a
// non-breaking space. So translators don't have to type these characters.
#include <iostream>

#include "base/culture.h"
#include "base/files.h"
#include "base/json.h"
#include "base/json_lines.h"

using namespace Base;
namespace fs = std::filesystem;

// The numbers of the placeholders in a text, such as {0} and {1:N0}.
static std::set<char> PlaceholdersIn(std::string_view text) {
    std::set<char> numbers;
    for (size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) {
        numbers.insert(text.substr(at).size() > 1 ? text[at + 1] : ' ');
    }
    return numbers;
}

static OrderedMap<Text, Text> Read(const fs::path& folder) {
    OrderedMap<Text, Text> texts;
    for (auto& entry : std::set<fs::path>(fs::directory_iterator(folder), {})) {
        if (IsHiddenOrBackup(entry)) continue;
        try {
            auto bytes = ReadFile(entry);
            if (!bytes) throw IoError();
            for (auto& [key, text] : FromJson<OrderedMap<Text, Text>>(AsChars(*bytes), true)) {
                if (!texts.TryAdd(key, text)) throw FormatError(Concat(key, ": it is also in another file"));
                try {
                    Culture::Of("en-US").Format(text, std::vector<Value>(10, "1"));
                } catch (const Exception& failure) {
                    throw FormatError(Concat(key, ": ", failure.what()));
                }
            }
        } catch (const Exception& e) {
            throw FormatError(WithLine(Concat(entry.string(), ": ", e.what()), "."));
        }
    }
    return texts;
}

// Replaces apostrophes within words by curly ones, and the spaces at French punctuation marks by non-breaking
// ones.
static std::string Typeset(std::string_view text, bool isFrench) {
    constexpr std::string_view noBreak = "\u00A0";
    auto isLetter = [](char c) { return std::isalpha(uint8_t(c)) || uint8_t(c) >= 0x80; };
    // Placeholders count as letters.
    auto endsWord = [&](char c) { return isLetter(c) || c == '}'; };
    auto beginsWord = [&](char c) { return isLetter(c) || c == '{'; };
    std::string set;
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view rest = text.substr(i + 1);
        const bool isInside = i > 0 && !rest.empty();
        if (text[i] == '\'' && isInside && endsWord(text[i - 1]) && beginsWord(rest[0])) {
            set += "’";
        } else if (isFrench && text[i] == ' ' && isInside &&
            (std::string_view("!?:;%").find(rest[0]) != std::string_view::npos || rest.starts_with("»") ||
                set.ends_with("«"))) {
            set += noBreak;
        } else {
            set += text[i];
        }
    }
    return set;
}

// Returns the numbers of the placeholders that each text has in the languages beside this one.
static std::map<Text, std::set<char>> PlaceholdersBeside(const fs::path& language) {
    std::map<Text, std::set<char>> placeholders;
    for (auto& other : fs::directory_iterator(language.parent_path())) {
        if (!other.is_directory() || IsHiddenOrBackup(other) || other.path() == language) continue;
        for (auto& [key, text] : Read(other)) placeholders[key].merge(PlaceholdersIn(text));
    }
    return placeholders;
}

int main(int count, char** arguments) try {
    if (count < 3) throw InvalidArgument("Usage: texts OUT FOLDER...");
    auto all = Read(arguments[2]);
    for (const char* folder : std::span(arguments + 3, size_t(count) - 3)) {
        const std::string language = fs::path(folder).filename();
        const bool isEnglish = language.starts_with("en");
        auto placeholders = PlaceholdersBeside(folder);
        for (auto& [key, text] : Read(folder)) {
            if (!all.Contains(key)) continue;  // an update may have removed it
            // Each text may leave values out, but the game has no others.
            if (!std::ranges::includes(placeholders[key], PlaceholdersIn(text))) {
                throw FormatError(Concat(folder, ": ", key, " has a placeholder that no other language has"));
            }
            all.Set(
                key, isEnglish || text == nullptr ? text : Text(Typeset(text, language.starts_with("fr"))));
        }
    }
    if (!WriteFile(arguments[1], ToJson(all, true))) throw IoError(Concat("Can't write ", arguments[1]));
} catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
    return 1;
}
