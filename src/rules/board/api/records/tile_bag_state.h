// The tiles of a match that nobody has drawn yet. Client and server draw alike, because counts, order of letters and the
// random source are the same on both sides: a letter keeps its place when it runs out, and comes last when it is new.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "rules/board/api/records/locale_letter.h"

namespace Kindrel {
class IRandom;
}

namespace Lexaro {

struct TileBagState : Record {
    Text Locale;  // code; set before the tiles

    int TilesLeft() const;
    int Count(std::string_view letter) const;
    std::vector<LocaleLetter> Enumerate() const;  // each letter as often as it is there

    // One random number a draw, none from an empty bag.
    std::optional<LocaleLetter> TryPullLetter(IRandom& random);
    std::optional<LocaleLetter> TryPullSpecificLetter(std::string_view letter);
    // Not one of those letters, if the bag has enough others; drawn again at most so often.
    std::optional<LocaleLetter> TryPullUniqueLetter(
        std::span<const LocaleLetter> letters, IRandom& random, int retries = 50);

    void ReturnLetter(const LocaleLetter& letter);
    void ReturnLetters(std::span<const LocaleLetter> letters);

    // New letters for old, which go back when all new ones are drawn. Nothing happens with fewer than 7 tiles in the bag.
    // `unique`: how many of the first new letters are drawn to differ from the old ones.
    std::optional<std::vector<LocaleLetter>> TryExchangeTiles(
        std::span<const LocaleLetter> letters, IRandom& random, size_t unique = 0);

    // As they travel: the id and the count of each letter, in order.
    Bytes AvailableTiles() const;
    void SetAvailableTiles(Bytes tiles);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    struct Entry {
        uint8_t letter;  // its id
        uint8_t count;
    };
    Entry* Find(std::string_view letter);
    LocaleLetter LetterOf(const Entry& entry) const;
    LocaleLetter Take(Entry& entry);

    std::vector<Entry> _entries;
};

}
