// texts OUT FOLDER...
//
// Joins the texts of a language, which are in several files of a folder, into one table. Texts of a later
// folder replace those of the earlier ones. The first folder is English, so texts that a language lacks stay
// English.
//
// In languages other than English, straight apostrophes become curly ones. French punctuation marks get a
// non-breaking space. So translators don't have to type these characters.
#include <iostream>

#include "base/files.h"
#include "base/json.h"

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
                if (!texts.TryAdd(key, text)) throw FormatError(Concat(key, " is also in another file"));
            }
        } catch (const Exception& e) {
            throw FormatError(Concat(entry.string(), ": ", e.what()));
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

int main(int count, char** arguments) try {
    if (count < 3) throw InvalidArgument("Usage: texts OUT FOLDER...");
    auto all = Read(arguments[2]);
    for (const char* folder : std::span(arguments + 3, size_t(count) - 3)) {
        const std::string language = fs::path(folder).filename();
        const bool isEnglish = language.starts_with("en");
        for (auto& [key, text] : Read(folder)) {
            if (!all.Contains(key)) {
                throw FormatError(Concat(folder, ": ", key, " doesn't exist in ", arguments[2]));
            }
            if (PlaceholdersIn(text) != PlaceholdersIn(all.At(key))) {
                throw FormatError(
                    Concat(folder, ": ", key, " has other placeholders than in ", arguments[2]));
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
