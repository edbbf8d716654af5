/*
 * Reads how many tiles of each letter a new bag holds and keeps one such set per game definition.
 * InitializeAllSets reads a file for each offered locale and stores its set under every valid pair
 * of type and mode. GetLetterSet and NewBag look a set up and throw if it isn't there, so setup
 * has to come before the first bag. The sets live in one map for the whole process, guarded by a
 * mutex.
 */
#include "rules/board/letter_sets.h"

#include "base/files.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

std::string GameDefinition::ToString() const {
    return Concat("(locale=", EnumName(Locale), "), (game type=", EnumName(GameType),
        "), (game mode=", EnumName(GameMode), ")");
}

LetterSet ReadLetterSet(GameLocale locale, std::string_view text) {
    LetterSet set;
    for (auto line : SplitLines(text)) {
        if (line.empty()) continue;
        const auto fields = Split(line, "\t");
        const auto id = CharacterMappings::LetterId(locale, fields[0]);
        // Stays empty for a missing or third field and for a number that doesn't fit, such as 256,
        // so one check below covers them all.
        const auto count = fields.size() == 2 ? ParseNumber<uint8_t>(fields[1]) : std::nullopt;
        if (!id || !count) {
            throw FormatError(Concat(
                "A line is a letter of the language, a tab and how many tiles it has, up to 255. The letter of "
                "blank tiles is a space: ",
                line));
        }
        if (std::ranges::count(set, *id, &TileBagEntity::letterId)) {
            throw FormatError(Concat("The letter stands there twice: ", fields[0]));
        }
        set.push_back({*id, *count});
    }
    return set;
}

// Must be held while the map is used. It can't be locked twice by one thread, so NewBag goes
// through GetLetterSet without holding it.
static std::mutex letterSetsMutex;
static std::map<GameDefinition, LetterSet>& LetterSetsByGame() {
    static std::map<GameDefinition, LetterSet> sets;
    return sets;
}

// A failing file ends the loop, but the sets of the locales before it stay stored. A second call
// reads the files again and changes no stored set.
void LetterSets::InitializeAllSets(const std::filesystem::path& folder) {
    for (GameLocale locale : LocalesInUse()) {
        auto path = folder / (ToIsoString(locale) + ".txt").Str();
        auto text = ReadFile(path);
        if (!text) throw IoError("The file could not be found: " + path.string());
        const LetterSet set = ReadLetterSet(locale, AsChars(*text));
        for (GameType type : EnumValues<GameType>()) {
            for (GameMode mode : EnumValues<GameMode>()) {
                if (IsValidCombination(type, mode)) SetupLetterSet({locale, type, mode}, set);
            }
        }
    }
}

void LetterSets::SetupLetterSet(const GameDefinition& definition, LetterSet set) {
    std::lock_guard lock(letterSetsMutex);
    // Comes before the check for an empty set, so empty data for a game that already has a set is
    // ignored rather than reported.
    if (LetterSetsByGame().contains(definition)) return;
    if (set.empty()) {
        throw CommonException(
            Concat("Tilebag can not be setup with empty data ", EnumName(definition.Locale)));
    }
    LetterSetsByGame().emplace(definition, std::move(set));
}

LetterSet LetterSets::GetLetterSet(const GameDefinition& definition) {
    std::lock_guard lock(letterSetsMutex);
    auto entry = LetterSetsByGame().find(definition);
    if (entry == LetterSetsByGame().end()) {
        throw CommonException("There was not an initial bag state found for " + definition.ToString());
    }
    // The copy is made while the lock is still held, so callers never share data with the map.
    return entry->second;
}

Ref<TileBagState> LetterSets::NewBag(const GameDefinition& definition) {
    auto bag = Make<TileBagState>();
    bag->Locale = ToIsoString(definition.Locale);
    Bytes tiles;
    // Flattens the set into pairs of id and count: {6, 12}, {1, 9} becomes the bytes 6, 12, 1, 9.
    for (auto& entry : GetLetterSet(definition)) tiles.insert(tiles.end(), {entry.letterId, entry.count});
    bag->SetAvailableTiles(std::move(tiles));
    return bag;
}

}
