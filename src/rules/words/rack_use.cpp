#include "rules/words/rack_use.h"

#include "base/strings.h"

namespace Lexaro {

EducationRack::EducationRack(GameLocale locale, std::vector<Text> letters) : _locale(locale), _letters(std::move(letters)) {
    std::ranges::sort(_letters);
}

bool EducationRack::IsAllVowels() const {
    return !_letters.empty() && std::ranges::all_of(_letters, [&](auto& letter) { return CharacterMappings::IsVowel(_locale, letter); });
}

bool EducationRack::IsAllConsonants() const {
    return !_letters.empty() && std::ranges::none_of(_letters, [&](auto& letter) { return CharacterMappings::IsVowel(_locale, letter); });
}

bool EducationRack::ContainsAny(std::span<const Text> letters) const {
    return std::ranges::any_of(letters, [&](auto& letter) { return std::ranges::binary_search(_letters, letter); });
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

TileUsage GetTileUsageForMove(GameLocale locale, std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles) {
    TileUsage usage;
    for (auto& tile : tiles) {
        Text letter = Tile::IsBlankTile(tile->Flags) ? Text(Tile::BLANK_LETTER) : Text(Tile::GetLetterForFlag(locale, tile->Flags).value_or(""));
        auto found = std::ranges::find(rack, letter);
        if (found == rack.end()) throw InvalidOperation(Concat("Cannot remove tile '", letter, "' from rack ", Join(rack, ", "), "."));
        rack.erase(found);
        usage.Play.push_back(Make<Tile>(tile->Flags, tile->BoardIndex.value_or(0)));
        usage.Play.back()->SetContent(locale);
    }
    for (auto& letter : rack) usage.Leave.push_back(Tile::CreateFromLocaleLetter({locale, letter}));
    return usage;
}

}
