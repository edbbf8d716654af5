#include "rules/board/letter_sets.h"

#include "base/files.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/bit_stream.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

std::string GameDefinition::ToString() const {
    return Concat("(locale=", EnumName(Locale), "), (game type=", EnumName(GameType), "), (game mode=", EnumName(GameMode), ")");
}

// Marker (8 bits), number of entries (5); of each entry letter id (5), score (4), count (4).
static constexpr uint32_t marker = 1;

Bytes TilebagSerializer::ToBinary(std::string_view text) const {
    auto lines = Split(Replace(text, "\r", ""), "\n");
    if (lines.size() > 31) throw FormatError("A letter set has at most 31 letters");
    BitWriter file;
    file.Write(marker, 8);
    file.Write(uint32_t(lines.size()), 5);
    for (auto& line : lines) {
        auto fields = Split(line, "\t");
        auto id = CharacterMappings::LetterId(_locale, fields[0]);
        if (!id) throw FormatError(Concat("There was no mapping found for the letter ", fields[0]));
        file.Write(*id, 5);
        for (size_t i : {1, 2}) {
            auto number = i < fields.size() ? ParseNumber<int>(fields[i]) : std::nullopt;
            if (!number || *number < 0 || *number > 15) throw FormatError(Concat("Score and count are numbers from 0 to 15: ", line));
            file.Write(uint32_t(*number), 4);
        }
    }
    return file.Data();
}

LetterSet TilebagSerializer::FromBinary(ByteView data) const {
    BitReader file(data);
    if (file.Read(8) != marker) throw FormatError("Not a tile bag file");
    LetterSet set(file.Read(5));
    std::set<uint8_t> letters;
    for (auto& entry : set) {
        entry.letterId = uint8_t(file.Read(5));
        entry.score = int(file.Read(4));
        entry.count = int(file.Read(4));
        if (entry.letterId >= CharacterMappings::LetterCount(_locale)) {
            throw FormatError(Concat("There was no mapping found for the id ", entry.letterId));
        }
        if (!letters.insert(entry.letterId).second) throw FormatError(Concat("A tile bag file has the letter ", entry.letterId, " twice"));
    }
    return set;
}

static std::mutex setsLock;
static std::map<GameDefinition, LetterSet>& Sets() {
    static std::map<GameDefinition, LetterSet> sets;
    return sets;
}

void LetterSets::InitializeAllSets(const std::filesystem::path& folder) {
    for (GameLocale locale : LocalesInUse()) {
        auto path = folder / (ToIsoString(locale) + ".txt").Str();
        auto text = ReadFile(path);
        if (!text) throw IoError("The file could not be found: " + path.string());
        while (!text->empty() && text->back() == '\n') text->pop_back();
        Bytes file = TilebagSerializer(locale).ToBinary(AsChars(*text));
        for (GameType type : EnumValues<GameType>()) {
            for (GameMode mode : EnumValues<GameMode>()) {
                if (IsValidCombination(type, mode)) SetupLetterSet({locale, type, mode}, file);
            }
        }
    }
}

void LetterSets::SetupLetterSet(const GameDefinition& definition, ByteView file) {
    std::lock_guard hold(setsLock);
    if (Sets().contains(definition)) return;
    if (file.empty()) throw CommonException(Concat("Tilebag can not be setup with empty data ", EnumName(definition.Locale)));
    Sets().emplace(definition, TilebagSerializer(definition.Locale).FromBinary(file));
}

LetterSet LetterSets::GetLetterSet(const GameDefinition& definition) {
    std::lock_guard hold(setsLock);
    auto found = Sets().find(definition);
    if (found == Sets().end()) throw CommonException("There was not an initial bag state found for " + definition.ToString());
    return found->second;
}

Ref<TileBagState> LetterSets::NewBag(const GameDefinition& definition) {
    auto bag = Make<TileBagState>();
    bag->Locale = ToIsoString(definition.Locale);
    Bytes tiles;
    for (auto& entry : GetLetterSet(definition)) tiles.insert(tiles.end(), {entry.letterId, uint8_t(entry.count)});
    bag->SetAvailableTiles(std::move(tiles));
    return bag;
}

}
