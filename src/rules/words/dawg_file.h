// Names, reads and writes the files of word lists. A language can have three lists: all words, common words,
// and familiar words that everybody uses. Each list is one file, such as "dawg_en-us-common.bin".
//
// A file consists of, in little-endian: int16 42, uint32 number of letters C, uint32 number of edges N, and N
// edges of 32 bits. Edges are stored in lists. The first list has the first letters of all words. With
// L = ⌈log2 C⌉, an edge consists of, from its lowest bit:
//   L bits  the letter, "a" = 0
//   1 bit   set on the last edge of a list
//   1 bit   unused
//   1 bit   set if this letter completes a word
//   rest    the index at which the list of the letters that follow begins, or 0
#pragma once
#include "rules/board/character_mappings.h"

namespace Lexaro {

// From the longest list to the shortest. If a list is missing, the one before it takes its place.
enum class DawgType : int32_t { Full = 0, Common = 1, Familiar = 2 };
ENUM_NAMES(DawgType, Full, Common, Familiar)

Text GetSuffix(DawgType type, bool withSeparator);  // "", "common" or "-common"
DawgType FromSuffix(const Text& suffix);  // throws InvalidOperation for an unknown suffix

struct DawgFile {
    GameLocale Locale{};
    ::Lexaro::DawgType DawgType{};

    bool IsCommon() const { return DawgType == ::Lexaro::DawgType::Common; }
    Text FileName() const;

    bool operator==(const DawgFile&) const = default;
};

// Returns the contents of a file with these words. Each word is a string of letter numbers ("a" = 0). The
// words may be in any order. Throws InvalidArgument if there are no words, or more than a file can hold.
Bytes WriteDawg(std::vector<std::string> words, int charsetSize);

constexpr int DawgLetterBits(int charsetSize) {
    return std::bit_width(unsigned(charsetSize - 1));
}
constexpr int16_t DawgMarker = 42;

// These two functions use the files that the build has made. The files are in the folder that the
// environment variable LEXARO_WORDS names, or else in content/words beside the program. If a language has
// no list of the wanted type, its next longer list is used.
DawgFile NearestDawgFile(DawgFile file);
Bytes ReadDawgFile(const DawgFile& file);  // throws IoError

}
