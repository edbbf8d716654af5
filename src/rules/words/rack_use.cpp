#include "rules/words/rack_use.h"

#include "base/strings.h"

namespace Lexaro {

// In these languages, hardly any word can be extended with an S. In the others, at least one word in six can.
bool IsPrecious(GameLocale locale, const Text& letter) {
    using enum GameLocale;
    static constexpr auto withoutHooks = {Italian, Italian_Radarevedo, Turkish};
    return letter == Tile::BLANK_LETTER || (letter == "s" && !std::ranges::count(withoutHooks, locale));
}

// What a tile on the rack is worth in later turns, in points.
static constexpr int BlankValue = 20, PreciousValue = 7, MinLetterValue = -4;
// What the rack loses for each further tile with the same letter, for a "q" without a "u", and for each vowel
// or consonant too many.
static constexpr int DuplicatePenalty = 4, LonelyQPenalty = 6, ImbalancePenalty = 3;

int LeaveValue(GameLocale locale, std::span<const Text> leave, int tilesInBag) {
    int value = 0, vowels = 0, consonants = 0;
    for (auto letter = leave.begin(); letter != leave.end(); ++letter) {
        const int points = CharacterMappings::GetScoreForLetter(locale, *letter);
        if (tilesInBag == 0) {
            // If the opponent finishes first, these points are taken from the player and given to the
            // opponent.
            value -= 2 * points;
        } else if (*letter == Tile::BLANK_LETTER) {
            value += BlankValue;
        } else {
            // Cheap letters fit into many words, but a second tile of the same letter is less useful.
            const int usefulness =
                IsPrecious(locale, *letter) ? PreciousValue : std::max(2 - points, MinLetterValue);
            const int sameBefore = int(std::count(leave.begin(), letter, *letter));
            value += usefulness - DuplicatePenalty * sameBefore;
            if (CharacterMappings::IsVowel(locale, *letter)) {
                ++vowels;
            } else {
                ++consonants;
            }
        }
    }
    auto hasLetter = [&](const char* letter) { return std::ranges::count(leave, Text(letter)) > 0; };
    if (tilesInBag > 0 && hasLetter("q") && !hasLetter("u")) value -= LonelyQPenalty;
    const int imbalance = std::max({0, vowels - consonants - 1, consonants - vowels - 2});
    return value - ImbalancePenalty * imbalance;
}

std::vector<int> LeaveValues(GameLocale locale, std::span<const Ref<Tile>> rack, int tilesInBag) {
    std::vector<int> values;
    for (unsigned keptSlots = 0; keptSlots < 1u << rack.size(); ++keptSlots) {
        std::vector<Text> leave;
        for (size_t slot = 0; slot < rack.size(); ++slot) {
            if (keptSlots >> slot & 1 && rack[slot]) {
                leave.push_back(rack[slot]->IsBlank ? Text(Tile::BLANK_LETTER) : rack[slot]->Content.Letter);
            }
        }
        values.push_back(LeaveValue(locale, leave, tilesInBag));
    }
    return values;
}

// How much more a tile is worth in an exchange than in LeaveValue, in hundredths of a point.
static int ExchangeBonus(GameLocale locale, const Tile& tile) {
    using enum GameLocale;
    if (tile.IsBlank) return 0;
    // In English, X and Z bring many points even in short words. So they aren't exchanged like other
    // expensive letters.
    static constexpr int xOrZBonus = 800;
    static constexpr auto englishLocales = {English_US, English_GB, English_NORVEX};
    const bool isXOrZ = tile.Content.Letter == "x" || tile.Content.Letter == "z";
    if (isXOrZ && std::ranges::count(englishLocales, locale) > 0) return xOrZBonus;
    if (!CharacterMappings::IsVowel(locale, tile.Content.Letter)) return 0;
    // The most useful vowel comes first, and others such as the Turkish "ı" come last. The differences are so
    // small that they decide only among equal choices.
    static constexpr std::string_view usefulVowels = "eaiou";
    const size_t place = usefulVowels.find(tile.Content.Letter);
    return -int(std::min(place, usefulVowels.size()));
}

std::vector<Ref<Tile>> TilesToExchange(GameLocale locale, std::span<const Ref<Tile>> rack, int tilesInBag) {
    auto values = LeaveValues(locale, rack, tilesInBag);
    for (int& value : values) value *= 100;  // to hundredths of a point
    for (size_t slot = 0; slot < rack.size(); ++slot) {
        if (!rack[slot]) continue;
        const int bonus = ExchangeBonus(locale, *rack[slot]);
        for (size_t keptSlots = 0; keptSlots < values.size(); ++keptSlots) {
            if (keptSlots >> slot & 1) values[keptSlots] += bonus;
        }
    }
    // The last value is left out: it stands for the whole rack, with nothing exchanged.
    const auto keptSlots = std::ranges::max_element(values.begin(), values.end() - 1) - values.begin();
    std::vector<Ref<Tile>> tiles;
    for (size_t slot = 0; slot < rack.size(); ++slot) {
        if (rack[slot] && !(keptSlots >> slot & 1)) tiles.push_back(rack[slot]);
    }
    return tiles;
}

EducationRack::EducationRack(GameLocale locale, std::vector<Text> letters)
    : _locale(locale), _letters(std::move(letters)) {
    std::ranges::sort(_letters);
}

bool EducationRack::IsAllVowels() const {
    return !_letters.empty() && std::ranges::all_of(_letters, [&](auto& letter) {
        return CharacterMappings::IsVowel(_locale, letter);
    });
}

bool EducationRack::IsAllConsonants() const {
    return !_letters.empty() && std::ranges::none_of(_letters, [&](auto& letter) {
        return CharacterMappings::IsVowel(_locale, letter);
    });
}

bool EducationRack::ContainsAny(std::span<const Text> letters) const {
    return std::ranges::any_of(
        letters, [&](auto& letter) { return std::ranges::binary_search(_letters, letter); });
}

std::vector<EducationRack::Run> EducationRack::FindTilesWithCountBeyondMaxAmount(int maxAmount) const {
    std::vector<Run> runs;
    for (auto at = _letters.begin(); at != _letters.end();) {
        auto end = std::ranges::upper_bound(at, _letters.end(), *at);
        if (end - at > maxAmount) runs.push_back({int(end - at), *at});
        at = end;
    }
    return runs;
}

TileUsage GetTileUsageForMove(
    GameLocale locale, std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles) {
    TileUsage usage;
    for (auto& tile : tiles) {
        Text letter = Tile::IsBlankTile(tile->Flags)
            ? Text(Tile::BLANK_LETTER)
            : Text(Tile::GetLetterForFlag(locale, tile->Flags).value_or(""));
        auto found = std::ranges::find(rack, letter);
        if (found == rack.end()) {
            throw InvalidOperation(
                Concat("Cannot remove tile '", letter, "' from rack ", Join(rack, ", "), "."));
        }
        rack.erase(found);
        usage.Play.push_back(Make<Tile>(tile->Flags, tile->BoardIndex.value_or(0)));
        usage.Play.back()->SetContent(locale);
    }
    for (auto& letter : rack) usage.Leave.push_back(Tile::CreateFromLocaleLetter({locale, letter}));
    return usage;
}

}
