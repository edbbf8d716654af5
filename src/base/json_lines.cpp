#include "base/json_lines.h"

#include "base/files.h"
#include "base/json.h"

namespace Base {

namespace {

// Returns {"Levels", "3", "Turns"} for "Levels[3].Turns".
std::vector<std::string_view> StepsOf(std::string_view place) {
    constexpr std::string_view separators = "./:[]\"', ";
    std::vector<std::string_view> steps;
    for (size_t start = 0; (start = place.find_first_not_of(separators, start)) != place.npos;) {
        const size_t end = std::min(place.find_first_of(separators, start), place.size());
        steps.push_back(place.substr(start, end - start));
        start = end;
    }
    return steps;
}

// Reads a file, which must be valid, and follows the steps as far as possible.
class PlaceFinder {
public:
    PlaceFinder(std::string_view json, std::span<const std::string_view> steps) : _json(json), _steps(steps) {
        Read(/*found=*/1);
    }
    size_t Line() const { return _line; }  // counted from 1; 0 if not even the first step leads anywhere

private:
    // Reads a value. `found` is one more than the number of steps that lead to it. If others lead to it, it is 0.
    void Read(size_t found) {
        SkipBlanks();
        const char first = _json[_at];
        if (first == '"' || first == '\'') {
            ReadText();
        } else if (first != '{' && first != '[') {
            _at = std::min(_json.find_first_of(",]}/ \r\n", _at), _json.size());
        } else {
            ++_at;
            for (size_t index = 0; HasNextEntry(); ++index) {
                if (first == '[') {
                    Read(std::max(Follow(found, std::to_string(index)), Follow(found, NameOfNode())));
                    continue;
                }
                const std::string name = ReadText();
                const bool hasNodes = name == "children" || name == "set" || name == "templates";
                const size_t next = hasNodes ? found : Follow(found, name);
                SkipBlanks();
                ++_at;  // the colon
                Read(next);
            }
        }
    }

    void SkipBlanks() {
        while (_at < _json.size()) {
            const std::string_view rest = _json.substr(_at);
            if (rest.starts_with("//")) {
                _at = _json.find('\n', _at);
            } else if (rest.starts_with("/*")) {
                _at = _json.find("*/", _at + 2) + 2;
            } else if (std::isspace(uint8_t(rest[0])) || rest.starts_with("\uFEFF")) {
                _at += rest[0] == '\xEF' ? 3 : 1;
            } else {
                return;
            }
        }
    }
    // Skips the comma before the next entry, or the bracket after the last one.
    bool HasNextEntry() {
        SkipBlanks();
        const char next = _json[_at];
        if (next == ',' || next == ']' || next == '}') ++_at;
        SkipBlanks();
        return next != ']' && next != '}';
    }
    std::string ReadText() {
        const char quote = _json[_at++];
        std::string text;
        for (; _json[_at] != quote; ++_at) {
            if (_json[_at] == '\\') ++_at;
            text += _json[_at];
        }
        ++_at;
        return text;
    }
    // Nodes begin with their name: {"name": "Home", …
    std::string_view NameOfNode() const {
        constexpr std::string_view member = "\"name\": \"";
        const size_t first = _json.find_first_not_of(" \r\n\t", _at + 1);
        if (first == _json.npos || !_json.substr(first).starts_with(member)) return {};
        const size_t name = first + member.size();
        return _json.substr(name, _json.find('"', name) - name);
    }

    // Returns `found` for the entry with this name, which is here. Returns 0 if the message goes on with another.
    size_t Follow(size_t found, std::string_view name) {
        const auto steps = StepsOf(name);
        if (found == 0 || steps.empty()) return 0;
        const auto next = _steps.subspan(found - 1);
        if (!std::ranges::equal(next.first(std::min(next.size(), steps.size())), steps)) return 0;
        found += steps.size();
        if (found > _mostFound) {
            _mostFound = found;
            _line = 1 + size_t(std::ranges::count(_json.substr(0, _at), '\n'));
        }
        return found;
    }

    const std::string_view _json;
    const std::span<const std::string_view> _steps;
    size_t _at = 0, _mostFound = 0, _line = 0;
};

}

std::string WithLine(const std::string& message, const std::filesystem::path& folder) {
    constexpr std::string_view ending = ".json: ";
    const size_t end = message.find(ending);
    if (end == message.npos) return message;
    const std::filesystem::path file = message.substr(0, end) + ".json";
    const auto json = ReadFile(folder / file);
    if (!json) return message;
    const std::string fault = message.substr(end + ending.size());
    try {
        ParseJson(AsChars(*json));
    } catch (const FormatError&) {
        return message;  // it names the line already
    }
    const auto steps = StepsOf(fault);
    // If the first step leads nowhere, it may be the root of a screen.
    for (size_t skipped = 0; skipped < std::min<size_t>(steps.size(), 2); ++skipped) {
        const size_t line = PlaceFinder(AsChars(*json), std::span(steps).subspan(skipped)).Line();
        if (line) return Concat(file.string(), ", line ", line, ": ", fault);
    }
    return message;
}

}
