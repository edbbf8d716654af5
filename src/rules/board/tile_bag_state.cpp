#include "rules/board/api/records/tile_bag_state.h"

#include "platform/foundation/random.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

TileBagState::Entry* TileBagState::Find(std::string_view letter) {
    auto id = CharacterMappings::LetterId(ToGameLocale(Locale), letter);
    auto found = std::ranges::find(_entries, id, [](auto& entry) { return std::optional(entry.letter); });
    return found == _entries.end() ? nullptr : &*found;
}

LocaleLetter TileBagState::LetterOf(const Entry& entry) const {
    GameLocale locale = ToGameLocale(Locale);
    return {locale, CharacterMappings::CharacterMap(locale)[entry.letter]};
}

LocaleLetter TileBagState::Take(Entry& entry) {
    --entry.count;
    return LetterOf(entry);
}

int TileBagState::TilesLeft() const {
    int left = 0;
    for (auto& entry : _entries) left += entry.count;
    return left;
}

int TileBagState::Count(std::string_view letter) const {
    auto* entry = const_cast<TileBagState*>(this)->Find(letter);
    return entry ? entry->count : 0;
}

std::vector<LocaleLetter> TileBagState::Enumerate() const {
    std::vector<LocaleLetter> letters;
    for (auto& entry : _entries) letters.insert(letters.end(), entry.count, LetterOf(entry));
    return letters;
}

std::optional<LocaleLetter> TileBagState::TryPullLetter(IRandom& random) {
    int left = TilesLeft();
    if (left == 0) return std::nullopt;
    int drawn = random.Next(0, left);
    auto entry = _entries.begin();
    for (; drawn >= entry->count; ++entry) drawn -= entry->count;
    return Take(*entry);
}

std::optional<LocaleLetter> TileBagState::TryPullSpecificLetter(std::string_view letter) {
    Entry* entry = Find(letter);
    return entry && entry->count ? std::optional(Take(*entry)) : std::nullopt;
}

std::optional<LocaleLetter> TileBagState::TryPullUniqueLetter(
    std::span<const LocaleLetter> letters, IRandom& random, int retries) {
    auto among = [&](const LocaleLetter& letter) {
        return std::ranges::count(letters, letter.Letter, &LocaleLetter::Letter) > 0;
    };
    for (;; --retries) {
        auto drawn = TryPullLetter(random);
        if (!drawn || !among(*drawn) || retries == 0) return drawn;
        size_t others = 0;
        for (auto& entry : _entries) {
            if (!among(LetterOf(entry))) others += entry.count;
        }
        if (others < letters.size()) return drawn;
        ReturnLetter(*drawn);
    }
}

void TileBagState::ReturnLetter(const LocaleLetter& letter) {
    Entry* entry = Find(letter.Letter);
    if (!entry) {
        auto id = CharacterMappings::LetterId(ToGameLocale(Locale), letter.Letter);
        if (!id) throw InvalidArgument(Concat("No letter of this bag's language: ", letter.Letter));
        entry = &_entries.emplace_back(*id, uint8_t(0));
    }
    if (entry->count == 255) throw InvalidOperation("A bag holds at most 255 tiles of a letter");
    ++entry->count;
}

void TileBagState::ReturnLetters(std::span<const LocaleLetter> letters) {
    for (auto& letter : letters) ReturnLetter(letter);
}

std::optional<std::vector<LocaleLetter>> TileBagState::TryExchangeTiles(
    std::span<const LocaleLetter> letters, IRandom& random, size_t unique) {
    if (TilesLeft() < std::max(MinTilesToExchange, int(letters.size()))) return std::nullopt;
    std::vector<LocaleLetter> drawn;
    for (size_t i = 0; i < letters.size(); ++i) {
        drawn.push_back(*(i < unique ? TryPullUniqueLetter(letters, random) : TryPullLetter(random)));
    }
    ReturnLetters(letters);
    return drawn;
}

Bytes TileBagState::AvailableTiles() const {
    Bytes tiles;
    for (auto& entry : _entries) tiles.insert(tiles.end(), {entry.letter, entry.count});
    return tiles;
}

void TileBagState::SetAvailableTiles(Bytes tiles) {
    std::vector<Entry> entries;
    size_t letters = tiles.empty() ? 0 : CharacterMappings::CharacterMap(ToGameLocale(Locale.Or(""))).size();
    if (tiles.size() % 2) throw InvalidDataSupplied("A letter of a tile bag has no count");
    for (size_t i = 0; i < tiles.size(); i += 2) {
        uint8_t letter = tiles[i] & 0x7F;
        if (letter >= letters) {
            throw InvalidDataSupplied(Concat("No letter of ", Locale, " has the id ", letter));
        }
        if (std::ranges::count(entries, letter, &Entry::letter)) {
            throw InvalidDataSupplied("A letter stands in a tile bag twice");
        }
        entries.push_back({letter, tiles[i + 1]});
    }
    _entries = std::move(entries);
}

}
