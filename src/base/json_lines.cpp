#include "base/json_lines.h"

#include "base/files.h"
#include "base/json.h"

namespace Base {

namespace {

// A value in a file, with its place.
struct Entry {
    size_t line = 1;
    std::string name;  // of a member. Elements of lists may have one, too: the value of their "name" or "key"
    std::string text;  // only of texts
    bool isInList = false;
    std::vector<Entry> inner;  // the members of an object, or the elements of a list
};

// Reads values with their lines. The text must be valid JSON, which can have comments and single quotes.
class EntryReader {
public:
    explicit EntryReader(std::string_view json) : _rest(json) {}

    Entry Read() {
        SkipBlanksAndComments();
        Entry entry;
        entry.line = _line;
        const char first = _rest[0];
        if (first == '"' || first == '\'') {
            entry.text = ReadQuoted();
        } else if (first == '{' || first == '[') {
            Skip(1);
            while (HasNextEntry()) entry.inner.push_back(first == '{' ? ReadMember() : ReadElement());
        } else {
            Skip(std::min(_rest.find_first_of(",]}/ \t\r\n"), _rest.size()));
        }
        return entry;
    }

private:
    void Skip(size_t count) {
        _line += size_t(std::ranges::count(_rest.substr(0, count), '\n'));
        _rest.remove_prefix(count);
    }
    void SkipBlanksAndComments() {
        while (!_rest.empty()) {
            if (_rest.starts_with("//")) {
                Skip(std::min(_rest.find('\n'), _rest.size()));
            } else if (_rest.starts_with("/*")) {
                Skip(_rest.find("*/", 2) + 2);
            } else if (std::isspace(uint8_t(_rest[0])) || _rest.starts_with("\uFEFF")) {
                Skip(_rest[0] == '\xEF' ? 3 : 1);
            } else {
                return;
            }
        }
    }
    // Skips the comma before the next entry, or the bracket after the last one.
    bool HasNextEntry() {
        SkipBlanksAndComments();
        const bool isOver = _rest[0] == ']' || _rest[0] == '}';
        if (isOver || _rest[0] == ',') Skip(1);
        return !isOver;
    }
    Entry ReadMember() {
        SkipBlanksAndComments();
        const size_t line = _line;
        std::string name = ReadQuoted();
        SkipBlanksAndComments();
        Skip(1);  // the colon
        Entry member = Read();
        member.line = line;
        member.name = std::move(name);
        return member;
    }
    Entry ReadElement() {
        Entry element = Read();
        element.isInList = true;
        for (auto& member : element.inner) {
            if (member.name == "name" || member.name == "key") element.name = member.text;
        }
        return element;
    }
    std::string ReadQuoted() {
        const char quote = _rest[0];
        std::string text;
        size_t end = 1;
        for (; _rest[end] != quote; ++end) {
            if (_rest[end] == '\\') ++end;
            text += _rest[end];
        }
        Skip(end + 1);
        return text;
    }

    std::string_view _rest;
    size_t _line = 1;
};

// The beginning of a message that names a place in the file.
struct Place {
    size_t length = 0;
    size_t line = 0;
};

}

// Returns the length of the step that leads to this entry, such as ".Turns" or "[3]". Returns 0 if the message
// goes on with something else.
static size_t LengthOfStep(std::string_view message, const Entry& entry, size_t index) {
    const std::string inBrackets =
        entry.isInList ? Concat('[', index, ']') : Concat("[\"", entry.name, "\"]");
    if (message.starts_with(inBrackets)) return inBrackets.size();
    size_t start = 0;
    for (std::string_view separator : {".", "/", ": "}) {
        if (message.starts_with(separator)) start = separator.size();
    }
    std::string_view rest = message.substr(start);
    if (entry.name.empty() || !rest.starts_with(entry.name)) return 0;
    rest.remove_prefix(entry.name.size());
    const bool isWholeName =
        rest.empty() || std::string_view(".[/:,").find(rest[0]) != std::string_view::npos;
    return isWholeName ? start + entry.name.size() : 0;
}

// Follows the message into the entry as far as possible.
static Place FindPlace(const Entry& owner, std::string_view message) {
    Place longest;
    for (size_t index = 0; auto& entry : owner.inner) {
        Place place;
        if (const size_t step = LengthOfStep(message, entry, index++)) {
            place = FindPlace(entry, message.substr(step));
            place.length += step;
            if (place.line == 0) place.line = entry.line;
        } else if (entry.name == "children" || entry.name == "set" || entry.name == "templates") {
            place = FindPlace(entry, message);  // paths of nodes don't contain these names
        }
        if (place.length > longest.length) longest = place;
    }
    return longest;
}

// Returns the line of the second member with this name in the same object, or 0.
static size_t LineOfRepetition(const Entry& owner, std::string_view name) {
    size_t count = 0;
    for (auto& entry : owner.inner) {
        if (!entry.isInList && entry.name == name && ++count == 2) return entry.line;
        if (const size_t line = LineOfRepetition(entry, name)) return line;
    }
    return 0;
}

std::optional<size_t> LineOfPlace(
    std::string_view json, std::string_view message, std::string_view rootName) {
    try {
        ParseJson(json);
    } catch (const FormatError&) {
        return std::nullopt;
    }
    Entry root = EntryReader(json).Read();
    // ParseJson reports such a name without its line.
    constexpr std::string_view beforeName = "JSON: \"", afterName = "\" stands twice";
    if (const size_t end = message.find(afterName); message.starts_with(beforeName) && end != message.npos) {
        const size_t line =
            LineOfRepetition(root, message.substr(beforeName.size(), end - beforeName.size()));
        return line ? std::optional(line) : std::nullopt;
    }
    Place place = FindPlace(root, message);
    if (place.line == 0) {
        // The paths of nodes begin with the root.
        root.name = rootName;
        for (auto& member : root.inner) {
            if (member.name == "name") root.name = member.text;
        }
        Entry file;
        file.inner.push_back(std::move(root));
        place = FindPlace(file, message);
        // A template may have given the root another name.
        const size_t slash = message.find('/');
        if (place.line == 0 && slash < message.find(": ")) {
            place = FindPlace(file.inner[0], message.substr(slash + 1));
        }
    }
    return place.line ? std::optional(place.line) : std::nullopt;
}

std::string WithLine(const std::string& message, const std::filesystem::path& folder) {
    constexpr std::string_view ending = ".json: ";
    const size_t end = message.find(ending);
    if (end == message.npos) return message;
    const std::filesystem::path file = message.substr(0, end + ending.size() - 2);
    const auto json = ReadFile(folder / file);
    if (!json) return message;
    const std::string_view fault = std::string_view(message).substr(end + ending.size());
    const auto line = LineOfPlace(AsChars(*json), fault, file.stem().string());
    return line ? Concat(file.string(), ", line ", *line, ": ", fault) : message;
}

}
