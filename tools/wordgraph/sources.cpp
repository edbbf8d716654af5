/*
 * Sorts the given files by how their names end, and makes word forms from spelling dictionaries. A
 * .dic file brings in the .aff file beside it, whose rules go into two tables by flag: one for
 * endings, one for beginnings. Forms() splits the flags of an entry, looks them up in each table
 * and applies the rules that fit. The .aff file also tells how flags are written, so entries keep
 * theirs unsplit until then.
 */
#include "wordgraph/sources.h"

#include "base/files.h"
#include "base/strings.h"
#include "base/unicode.h"

namespace Lexaro {

std::vector<std::string> ReadLines(const std::string& path) {
    const auto file = ReadFile(path);
    if (!file) throw IoError(Concat("Cannot read ", path));
    std::vector<std::string> lines;
    for (auto line : SplitLines(AsChars(*file))) {
        if (!IsUtf8(line)) throw FormatError(Concat(path, " is not written in UTF-8: ", line));
        lines.emplace_back(line);
    }
    return lines;
}

// A later .dic or .bin file replaces an earlier one, while texts add up in the order of the paths.
// The Turkish grammar takes the one at 0, so that order matters.
Sources::Sources(std::span<char*> paths) {
    for (const std::string path : paths) {
        if (path.ends_with(".dic")) {
            spelling = SpellingDictionary(path);
        } else if (path.ends_with(".bin")) {
            fullList = ReadFile(path);
            if (!fullList) throw IoError(Concat("Cannot read ", path));
        } else {
            texts.push_back(ReadLines(path));
        }
    }
}

// ---- Spelling dictionaries ----

SpellingDictionary::Entry::Entry(std::string_view line) {
    static constexpr std::string_view beforeKind = " po:";
    if (const size_t end = line.find(beforeKind); end != line.npos) {
        kind = line.substr(end + beforeKind.size());
        line = line.substr(0, end);
    }
    const size_t slash = std::min(line.find('/'), line.size());
    stem = CodePoints(line.substr(0, slash));
    // Without a slash, the whole line is the stem. The limit is needed then, as substr() throws if
    // it starts beyond the end.
    flags = line.substr(std::min(slash + 1, line.size()));
}

SpellingDictionary::SpellingDictionary(const std::string& path) {
    for (auto& line : ReadLines(path)) _entries.emplace_back(line);
    // Rules look like this: SFX R r ción/S [aeiou]r
    auto part = [](std::string_view text) { return text == "0" ? U"" : CodePoints(text); };
    for (auto& line : ReadLines(path.substr(0, path.size() - 3) + "aff")) {
        const auto fields = Split(line, " ", /*skipEmpty=*/true);
        if (fields.size() == 2 && fields[0] == "FLAG") {
            _numbered = fields[1] == "num";
            _paired = fields[1] == "long";
        }
        // The header of a group, such as "SFX R Y 12", has only four fields and holds no rule.
        if (fields.size() < 5) continue;
        const auto added = Split(fields[3], "/");
        const Rule rule{.cut = part(fields[2]),
            .add = part(added[0]),
            .beside = Pattern(CodePoints(fields[4])),
            .flags = added.size() > 1 ? added[1].Str() : ""};
        const bool isArticle = rule.add.ends_with(U'\'');  // "l'"
        if (fields[0] == "SFX") _endings[fields[1].Str()].push_back(rule);
        if (fields[0] == "PFX" && !isArticle) _beginnings[fields[1].Str()].push_back(rule);
    }
}

// Reads a pattern such as "[^aeiou]r" or ".".
std::vector<SpellingDictionary::CharacterSet> SpellingDictionary::Pattern(std::u32string_view text) {
    std::vector<CharacterSet> sets;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '.') {
            sets.push_back({U"", /*others=*/true});
        } else if (text[i] == '[') {
            const size_t end = text.find(']', i);
            const bool others = text[i + 1] == '^';
            // `others` counts as 1 here and skips the "^". In "[^ab]r", `end` is 4, so this takes
            // two characters from 2 on, and the loop goes on with "r".
            sets.push_back({std::u32string(text.substr(i + 1 + others, end - i - 1 - others)), others});
            i = end;
        } else {
            sets.push_back({std::u32string(1, text[i]), /*others=*/false});
        }
    }
    return sets;
}

std::vector<std::u32string> SpellingDictionary::Forms(const Entry& entry) const {
    std::vector<std::u32string> forms, longer;
    AddForms(entry.stem, entry.flags, /*canGrowOn=*/true, forms);
    for (auto* beginning : Named(entry.flags, _beginnings)) {
        const std::u32string start = entry.stem.substr(0, beginning->beside.size());
        // A stem shorter than the pattern leaves fewer letters than sets, so it doesn't fit.
        if (!std::ranges::equal(beginning->beside, start, &CharacterSet::Has)) continue;
        AddForms(beginning->add + entry.stem, entry.flags, /*canGrowOn=*/true, longer);
    }
    std::ranges::copy_if(longer, std::back_inserter(forms), IsLong);
    return forms;
}

// At most two endings follow each other: the first call passes on the flags of the rule, the
// second passes none. With "SFX R r ción/S [aeiou]r", "crear" fits through "ar", loses "r" and
// becomes "creación", which then takes the endings of S. Nothing removes duplicates.
void SpellingDictionary::AddForms(const std::u32string& stem, std::string_view flags, bool canGrowOn,
    std::vector<std::u32string>& forms) const {
    forms.push_back(stem);
    for (auto* ending : Named(flags, _endings)) {
        const std::u32string end = stem.substr(stem.size() - std::min(stem.size(), ending->beside.size()));
        if (!std::ranges::equal(ending->beside, end, &CharacterSet::Has) || !stem.ends_with(ending->cut)) {
            continue;
        }
        AddForms(stem.substr(0, stem.size() - ending->cut.size()) + ending->add,
            canGrowOn ? ending->flags : "", /*canGrowOn=*/false, forms);
    }
}

void SpellingDictionary::RemoveEndingsIn(std::u32string_view end) {
    for (auto& [flag, endings] : _endings) {
        std::erase_if(endings, [&](auto& ending) { return ending.add.ends_with(end); });
    }
}

// Returns the rules that the flags of an entry name.
std::vector<const SpellingDictionary::Rule*> SpellingDictionary::Named(
    std::string_view flags, const Rules& rules) const {
    // These point into the tables, so they must not be kept while rules are removed.
    std::vector<const Rule*> named;
    while (!flags.empty()) {
        const auto found = rules.find(TakeFlag(flags));
        // The flags of an entry name endings and beginnings alike, so some are missing from this
        // table.
        if (found == rules.end()) continue;
        for (auto& rule : found->second) named.push_back(&rule);
    }
    return named;
}

// Removes the first flag, and returns it.
std::string SpellingDictionary::TakeFlag(std::string_view& flags) const {
    const std::string_view all = flags;
    if (_numbered) {
        const size_t comma = std::min(flags.find(','), flags.size());
        // "12,7" gives "12" and leaves "7", which has no comma and leaves nothing.
        flags.remove_prefix(std::min(comma + 1, flags.size()));
        return std::string(all.substr(0, comma));
    }
    TakeCodePoint(flags);
    if (_paired && !flags.empty()) TakeCodePoint(flags);
    // `all` still has the whole text, so the difference is the length of the flag in bytes.
    return std::string(all.substr(0, all.size() - flags.size()));
}

}
