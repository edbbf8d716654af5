/*
 * Looks through the coach's messages in all languages for what players would see wrongly.
 * FindCoachFaults reads the files into a map by file name, then checks each one by itself for
 * placeholders that aren't filled in, and against the others for messages that it lacks. Both
 * checks go through Groups, so they don't see a group that isn't listed there. The map is sorted,
 * so the order of the faults doesn't depend on the order in the folder.
 */
#include "server/checks/coach_check.h"

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/coach.h"
#include "rules/modes/coaching.h"
#include "server/core/content_faults.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

namespace {

using Messages = OrderedMap<Text, Text>;
using Languages = std::map<std::string, Ref<CoachTexts>>;  // by file

// Pairs the name shown in a fault with a pointer to the member, so that one loop serves all
// groups. The names matter: FindUnknownPlaceholders takes a group for one about missed moves if
// its name starts with "Missed".
constexpr std::pair<const char*, Messages CoachTexts::*> Groups[] = {
    {"Praise", &CoachTexts::Praise},
    {"Missed", &CoachTexts::Missed},
    {"MissedBySwap", &CoachTexts::MissedBySwap},
    {"MissedByPass", &CoachTexts::MissedByPass},
    {"Warnings", &CoachTexts::Warnings},
};

}

// Leaves out files that can't be read, because FindRuleFaults reports them.
static Languages ReadLanguages(const fs::path& folder) {
    Languages languages;
    for (auto& entry : fs::directory_iterator(folder)) {
        const std::string file = entry.path().filename();
        // Also lets through names that fit no language, so that FindCoachFaults can report them.
        if (!file.starts_with("coach") || !file.ends_with(".json")) continue;
        try {
            languages[file] = FromJson<CoachTexts>(AsChars(ReadFile(entry).value()), true);
        } catch (const std::exception&) {}
    }
    return languages;
}

// The game looks for "coach.de.json" if the player's language is "de-de".
static bool IsForALanguage(const std::string& file) {
    return file == "coach.json" || std::ranges::any_of(LocalesInUse(), [&](GameLocale locale) {
        return file == Concat("coach.", ToIsoString(locale).View().substr(0, 2), ".json");
    });
}

// Returns what looks like a placeholder, such as "<move_score>". A text can also have formats, such as <b>, and a
// < of its own, such as "<3".
static std::vector<std::string> PlaceholdersIn(const Text& message) {
    static const std::set<std::string_view> formats = {"align", "alpha", "b", "br", "color", "cspace", "font",
        "i", "link", "nobr", "noparse", "s", "size", "sprite", "sub", "sup", "u", "voffset"};
    const std::string_view text = message.View();
    auto isPartOfName = [](char c) { return std::isalpha(uint8_t(c)) || c == '_'; };
    std::vector<std::string> found;
    for (size_t start = text.find('<'); start != text.npos; start = text.find('<', start + 1)) {
        const auto inner = text.substr(start + 1);
        const std::string_view name(inner.begin(), std::ranges::find_if_not(inner, isPartOfName));
        // The name is empty if no letter or underscore follows, as in "<3" or "</b>". Formats are
        // recognised without their values: "<color=red>" counts as "color".
        if (name.empty() || formats.contains(name)) continue;
        // Keeps the brackets, because FindUnknownPlaceholders compares them too. The search also
        // ends at another <, so a placeholder that isn't closed doesn't swallow the format behind
        // it.
        found.emplace_back(text.substr(start, text.find_first_of("<>", start + 1) - start + 1));
    }
    return found;
}

static void FindUnknownPlaceholders(const CoachTexts& texts, ContentFaults& faults) {
    using namespace CoachPlaceholders;
    for (auto& [group, messages] : Groups) {
        for (auto& [key, message] : texts.*messages) {
            std::vector<std::string_view> filled = {MoveScore, PointsFromBoard};
            const bool isAboutMissedMove = std::string_view(group).starts_with("Missed");
            if (isAboutMissedMove) filled.push_back(PointsMissed);
            // The letter and its count are filled in only for this message, whichever group it is
            // in.
            if (key == TooManySameTilesKey) filled.insert(filled.end(), {Letter, LetterCount});
            for (auto& placeholder : PlaceholdersIn(message)) {
                if (std::ranges::count(filled, placeholder)) continue;
                faults.Add(Concat(group, '.', key),
                    Concat("nobody fills in ", placeholder, ". Possible here: ", Join(filled, " ")));
            }
        }
    }
}

// Players see the name of a message if the message is missing. Each language needs those that most have.
static void FindMissingMessages(const CoachTexts& texts, const Languages& languages, ContentFaults& faults) {
    for (auto& [group, messages] : Groups) {
        std::map<Text, size_t> languageCounts;  // by the name of the message
        for (auto& [file, others] : languages) {
            for (auto& name : ((*others).*messages).Keys()) ++languageCounts[name];
        }
        for (auto& [name, count] : languageCounts) {
            // Of three languages two must have the message, because 2 * 2 > 3, and of four
            // languages three. A misspelt name is therefore found by the right one that is missing
            // from the same file.
            const bool isUsual = 2 * count > languages.size();
            // A message that is there but empty counts as missing as well.
            if (!isUsual || !(texts.*messages).Get(name).Empty()) continue;
            faults.Add(group, Concat("the message ", name, " is missing or misspelt"));
        }
    }
}

std::vector<std::string> FindCoachFaults(const fs::path& folder) {
    // All files must be read before the first is checked, because FindMissingMessages compares
    // each with the whole set.
    const Languages languages = ReadLanguages(folder);
    std::vector<std::string> faults;
    if (!fs::exists(folder / "coach.json")) {
        faults.emplace_back(
            "content/rules/coach.json is missing. The coach needs it for all other languages");
    }
    for (auto& [file, texts] : languages) {
        ContentFaults ofFile(Concat("content/rules/", file));
        if (!IsForALanguage(file))
            ofFile.Add("", "nobody reads this file, because there is no such language");
        FindUnknownPlaceholders(*texts, ofFile);
        FindMissingMessages(*texts, languages, ofFile);
        for (auto& fault : ofFile.Messages()) faults.push_back(fault);
    }
    return faults;
}

}
