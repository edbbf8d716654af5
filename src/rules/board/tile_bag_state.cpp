/*
 * Keeps a bag of tiles as a list of letter ids with counts, and draws, exchanges and returns
 * tiles. A random draw picks a position in that list, so the order of the entries helps to decide
 * the letter. An entry whose count falls to 0 stays, and a returned letter takes its old place
 * again. The ids have a meaning only together with Locale, which must be set before tiles are.
 */
#include "rules/board/api/records/tile_bag_state.h"

#include "platform/foundation/random.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

TileBagState::Entry* TileBagState::FindEntry(std::string_view letter) {
    auto id = CharacterMappings::LetterId(ToGameLocale(Locale), letter);
    // A letter without an id gives an empty optional, which equals no entry, so the result is
    // null.
    auto found = std::ranges::find(_entries, id, [](auto& entry) { return std::optional(entry.letter); });
    return found == _entries.end() ? nullptr : &*found;
}

LocaleLetter TileBagState::LetterOf(const Entry& entry) const {
    GameLocale locale = ToGameLocale(Locale);
    return {locale, CharacterMappings::CharacterMap(locale)[entry.letter]};
}

LocaleLetter TileBagState::DrawFrom(Entry& entry) {
    // The count must be above 0, or the byte would wrap to 255.
    --entry.count;
    return LetterOf(entry);
}

int TileBagState::TilesLeft() const {
    int tilesLeft = 0;
    for (auto& entry : _entries) tilesLeft += entry.count;
    return tilesLeft;
}

int TileBagState::Count(std::string_view letter) const {
    auto* entry = const_cast<TileBagState*>(this)->FindEntry(letter);
    return entry ? entry->count : 0;
}

std::vector<LocaleLetter> TileBagState::Enumerate() const {
    std::vector<LocaleLetter> letters;
    for (auto& entry : _entries) letters.insert(letters.end(), entry.count, LetterOf(entry));
    return letters;
}

std::optional<LocaleLetter> TileBagState::TryPullLetter(IRandom& random) {
    int tilesLeft = TilesLeft();
    if (tilesLeft == 0) return std::nullopt;
    int index = random.Next(0, tilesLeft);
    auto entry = _entries.begin();
    // With the counts 2, 0, 1, 1, the number 2 passes the first entry and becomes 0, skips the
    // empty one, and stops at the third. The number must be below tilesLeft, or the loop would
    // leave the list.
    for (; index >= entry->count; ++entry) index -= entry->count;
    return DrawFrom(*entry);
}

std::optional<LocaleLetter> TileBagState::TryPullSpecificLetter(std::string_view letter) {
    Entry* entry = FindEntry(letter);
    return entry && entry->count ? std::optional(DrawFrom(*entry)) : std::nullopt;
}

std::optional<LocaleLetter> TileBagState::TryPullUniqueLetter(
    std::span<const LocaleLetter> letters, IRandom& random, int retries) {
    auto isExcluded = [&](const LocaleLetter& letter) {
        return std::ranges::count(letters, letter.Letter, &LocaleLetter::Letter) > 0;
    };
    // Draws again while the letter is one to avoid. When no retries are left, the last draw stands
    // whatever it is.
    for (;; --retries) {
        auto drawnLetter = TryPullLetter(random);
        if (!drawnLetter || !isExcluded(*drawnLetter) || retries == 0) return drawnLetter;
        size_t otherTileCount = 0;
        for (auto& entry : _entries) {
            if (!isExcluded(LetterOf(entry))) otherTileCount += entry.count;
        }
        if (otherTileCount < letters.size()) return drawnLetter;
        // The tile goes back to its existing entry, so a retry starts from the same bag.
        ReturnLetter(*drawnLetter);
    }
}

void TileBagState::ReturnLetter(const LocaleLetter& letter) {
    Entry* entry = FindEntry(letter.Letter);
    if (!entry) {
        auto id = CharacterMappings::LetterId(ToGameLocale(Locale), letter.Letter);
        if (!id) throw InvalidArgument(Concat("No letter of this bag's language: ", letter.Letter));
        entry = &_entries.emplace_back(*id, uint8_t(0));
    }
    // The count is a byte, so one more tile would turn 255 into 0.
    if (entry->count == 255) throw InvalidOperation("A bag holds at most 255 tiles of a letter");
    ++entry->count;
}

void TileBagState::ReturnLetters(std::span<const LocaleLetter> letters) {
    for (auto& letter : letters) ReturnLetter(letter);
}

std::optional<std::vector<LocaleLetter>> TileBagState::TryExchangeTiles(
    std::span<const LocaleLetter> letters, IRandom& random, size_t uniqueCount) {
    // Each round below takes exactly one tile out of the bag, so this check also guarantees that
    // every draw has a value.
    if (TilesLeft() < std::max(MinTilesToExchange, int(letters.size()))) return std::nullopt;
    std::vector<LocaleLetter> drawnLetters;
    for (size_t i = 0; i < letters.size(); ++i) {
        drawnLetters.push_back(
            *(i < uniqueCount ? TryPullUniqueLetter(letters, random) : TryPullLetter(random)));
    }
    // Returned only after all draws, so the old tiles can't be drawn in their own exchange.
    ReturnLetters(letters);
    return drawnLetters;
}

Bytes TileBagState::AvailableTiles() const {
    Bytes tiles;
    for (auto& entry : _entries) tiles.insert(tiles.end(), {entry.letter, entry.count});
    return tiles;
}

void TileBagState::SetAvailableTiles(Bytes tiles) {
    std::vector<Entry> entries;
    size_t letterCount =
        tiles.empty() ? 0 : CharacterMappings::CharacterMap(ToGameLocale(Locale.Or(""))).size();
    if (tiles.size() % 2) throw InvalidDataSupplied("A letter of a tile bag has no count");
    for (size_t i = 0; i < tiles.size(); i += 2) {
        // Drops the blank bit, so 0x85 and 0x05 are the same letter and count as a duplicate
        // below.
        uint8_t letter = tiles[i] & 0x7F;
        if (letter >= letterCount) {
            throw InvalidDataSupplied(Concat("No letter of ", Locale, " has the id ", letter));
        }
        if (std::ranges::count(entries, letter, &Entry::letter)) {
            throw InvalidDataSupplied("A letter stands in a tile bag twice");
        }
        entries.push_back({letter, tiles[i + 1]});
    }
    // Replaced only when all pairs are valid, so an exception leaves the old contents.
    _entries = std::move(entries);
}

}
