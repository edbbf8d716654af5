// The tiles of a match that haven't been drawn yet. Client and server draw the same tiles, because the random
// numbers, the tiles and the order of the letters are the same on both sides. So a letter keeps its place
// when its last tile is drawn, and a new letter comes last.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "rules/board/api/records/locale_letter.h"

namespace Kindrel {
class IRandom;
}

namespace Lexaro {

struct TileBagState : Record {
    static constexpr int MinTilesToExchange = 7;

    Text Locale;  // a code such as "en-us"; must be set before the tiles

    int TilesLeft() const;
    int Count(std::string_view letter) const;
    std::vector<LocaleLetter> Enumerate() const;  // one entry for each tile

    // Each draw uses one random number. If the bag is empty, no number is used.
    std::optional<LocaleLetter> TryPullLetter(IRandom& random);
    std::optional<LocaleLetter> TryPullSpecificLetter(std::string_view letter);
    // Draws a letter that isn't in `letters`, if the bag has enough others. Draws again at most `retries`
    // times.
    std::optional<LocaleLetter> TryPullUniqueLetter(
        std::span<const LocaleLetter> letters, IRandom& random, int retries = 50);

    void ReturnLetter(const LocaleLetter& letter);
    void ReturnLetters(std::span<const LocaleLetter> letters);

    // Exchanges letters for new ones. The old ones return to the bag after all new ones have been drawn.
    // Returns nullopt if the bag has fewer than MinTilesToExchange tiles, or fewer than `letters`. The first
    // `uniqueCount` new letters are drawn with TryPullUniqueLetter.
    std::optional<std::vector<LocaleLetter>> TryExchangeTiles(
        std::span<const LocaleLetter> letters, IRandom& random, size_t uniqueCount = 0);

    // The tiles as they are sent and saved: the id and the count of each letter, in order.
    Bytes AvailableTiles() const;
    void SetAvailableTiles(Bytes tiles);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    struct Entry {
        uint8_t letter;  // the letter's id
        uint8_t count;
    };
    Entry* FindEntry(std::string_view letter);
    LocaleLetter LetterOf(const Entry& entry) const;
    LocaleLetter DrawFrom(Entry& entry);

    std::vector<Entry> _entries;
};

}
