/*
 * Converts letter sets between tab-separated text and a packed bit format. ToBinary checks each
 * line while it writes, and FromBinary reads the fields in the same order and widths, so a change
 * to one must be made in the other.
 */
#include "spare/tile_bag_file.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "rules/board/character_mappings.h"
#include "spare/bit_stream.h"

namespace Lexaro {

// The file begins with a marker (8 bits) and the number of entries (5 bits). Each entry has a letter id
// (5 bits), a score (4 bits) and a count (4 bits).
static constexpr uint32_t marker = 1;

Bytes TilebagSerializer::ToBinary(std::string_view text) const {
    auto lines = Split(Replace(text, "\r", ""), "\n");
    // 31 is the largest number that fits into the 5 bits of the entry count.
    if (lines.size() > 31) throw FormatError("A letter set has at most 31 letters");
    BitWriter file;
    file.Write(marker, 8);
    file.Write(uint32_t(lines.size()), 5);
    for (auto& line : lines) {
        auto fields = Split(line, "\t");
        auto id = CharacterMappings::LetterId(_locale, fields[0]);
        if (!id) throw FormatError(Concat("There was no mapping found for the letter ", fields[0]));
        file.Write(*id, 5);
        for (size_t i : {1, 2}) {  // the score and the count
            // A missing field is treated like one that is no number, so "a" with a score but no
            // count is refused.
            auto number = i < fields.size() ? ParseNumber<int>(fields[i]) : std::nullopt;
            if (!number || *number < 0 || *number > 15) {
                throw FormatError(Concat("Score and count are numbers from 0 to 15: ", line));
            }
            file.Write(uint32_t(*number), 4);
        }
    }
    return file.Data();
}

LetterSet TilebagSerializer::FromBinary(ByteView data) const {
    BitReader file(data);
    if (file.Read(8) != marker) throw FormatError("Not a tile bag file");
    // The count sizes the set up front, and the loop then fills each entry in place; a count of 0
    // gives an empty set.
    LetterSet set(file.Read(5));
    std::set<uint8_t> letters;
    for (auto& entry : set) {
        entry.letterId = uint8_t(file.Read(5));
        // The score must still be read, or the next 4 bits would be mistaken for the count.
        file.Read(4);  // the score
        entry.count = uint8_t(file.Read(4));
        if (entry.letterId >= CharacterMappings::LetterCount(_locale)) {
            throw FormatError(Concat("There was no mapping found for the id ", entry.letterId));
        }
        const bool isNew = letters.insert(entry.letterId).second;
        if (!isNew) {
            throw FormatError(Concat("A tile bag file has the letter ", entry.letterId, " twice"));
        }
    }
    return set;
}

}
