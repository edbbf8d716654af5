// texts OUT FOLDER...: one table of keys and texts, joined from what the rooms say in a language (FOLDER/ROOM.json). Texts
// of a later folder replace those of the earlier ones: a language stands on English, which says whatever it does not.
// Apostrophes become curly outside English, and French signs keep to their word: no translator needs to think of them.
#include <iostream>

#include "base/files.h"
#include "base/json.h"

using namespace Base;
namespace fs = std::filesystem;

// The numbers of what is filled in: {0}, {1:N0}.
static std::set<char> FilledIn(std::string_view text) {
    std::set<char> numbers;
    for (size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) {
        numbers.insert(text.substr(at).size() > 1 ? text[at + 1] : ' ');
    }
    return numbers;
}

static OrderedMap<Text, Text> Read(const fs::path& folder) {
    OrderedMap<Text, Text> texts;
    for (auto& entry : std::set<fs::path>(fs::directory_iterator(folder), {})) {
        try {
            auto bytes = ReadFile(entry);
            if (!bytes) throw IoError();
            for (auto& [key, text] : FromJson<OrderedMap<Text, Text>>(AsChars(*bytes), true)) {
                if (!texts.TryAdd(key, text)) throw FormatError(Concat(key, " stands in another file, too"));
            }
        } catch (const Exception& e) {
            throw FormatError(Concat(entry.string(), ": ", e.what()));
        }
    }
    return texts;
}

static std::string SetInType(std::string_view text, bool isFrench) {
    constexpr std::string_view noBreak = "\u00A0";
    auto isLetter = [](char c) { return std::isalpha(uint8_t(c)) || uint8_t(c) >= 0x80; };
    std::string set;
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view rest = text.substr(i + 1);
        const bool isInside = i > 0 && !rest.empty();
        if (text[i] == '\'' && isInside && (isLetter(text[i - 1]) || text[i - 1] == '}') &&
            (isLetter(rest[0]) || rest[0] == '{')) {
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
    if (count < 3) throw InvalidArgument("call it with OUT FOLDER...");
    auto all = Read(arguments[2]);
    for (const char* folder : std::span(arguments + 3, size_t(count) - 3)) {
        const std::string language = fs::path(folder).filename();
        const bool isEnglish = language.starts_with("en");
        for (auto& [key, text] : Read(folder)) {
            if (!all.Contains(key)) {
                throw FormatError(Concat(folder, ": ", key, " is unknown in ", arguments[2]));
            }
            if (FilledIn(text) != FilledIn(all.At(key))) {
                throw FormatError(Concat(folder, ": ", key, " fills in other values than in ", arguments[2]));
            }
            all.Set(
                key, isEnglish || text == nullptr ? text : Text(SetInType(text, language.starts_with("fr"))));
        }
    }
    if (!WriteFile(arguments[1], ToJson(all, true))) throw IoError(Concat("Can't write ", arguments[1]));
} catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
    return 1;
}
