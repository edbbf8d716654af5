// Which word list: a language's full one, its common words only, or those that everybody uses. Each is one file, "dawg_en-us-common.bin".
//
// Such a file is, in little-endian: int16 42, uint32 number of letters C, uint32 number of edges N, and N edges of 32 bits.
// Edges stand in lists, the list of first letters at the front. With L = ⌈log2 C⌉, an edge is from its lowest bit:
//   L bits  the letter, "a" = 0
//   1       this edge ends its list
//   1       unused
//   1       a word ends here
//   the rest: where the list of letters that follow begins, 0 for none
#pragma once
#include "rules/board/character_mappings.h"

namespace Lexaro {

enum class DawgType : int32_t { Full = 0, Common = 1, Familiar = 2 };
ENUM_NAMES(DawgType, Full, Common, Familiar)

Text GetSuffix(DawgType type, bool withSeparator);  // "", "common" or "-common"
DawgType FromSuffix(const Text& suffix);  // throws InvalidOperation for an unknown one

struct DawgFile {
    GameLocale Locale{};
    ::Lexaro::DawgType DawgType{};

    bool IsCommon() const { return DawgType == ::Lexaro::DawgType::Common; }
    Text FileName() const;

    bool operator==(const DawgFile&) const = default;
};

// Makes a file of words, each a string of letter numbers ("a" = 0), in any order. Throws InvalidArgument when there are
// no words, or more than a file can hold.
Bytes WriteDawg(std::vector<std::string> words, int charsetSize);

constexpr int DawgLetterBits(int charsetSize) {
    return std::bit_width(unsigned(charsetSize - 1));
}
constexpr int16_t DawgMarker = 42;

// Files that the build has made, from LEXARO_WORDS or the folder content/words beside the program. A language without a
// list has the next longer one instead.
DawgFile NearestDawgFile(DawgFile file);
Bytes ReadDawgFile(const DawgFile& file);  // throws IoError

}
