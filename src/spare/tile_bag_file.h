// Reads and writes letter sets in the platform's binary format, which also has the score of each letter. This
// game's letter sets are text files (see rules/board/letter_sets.h).
#pragma once
#include "rules/board/letter_sets.h"

namespace Lexaro {

// Both functions throw if the input is malformed.
class TilebagSerializer {
public:
    explicit TilebagSerializer(GameLocale locale) : _locale(locale) {}
    Bytes ToBinary(std::string_view text) const;  // lines of "letter<tab>score<tab>count"
    LetterSet FromBinary(ByteView file) const;

private:
    GameLocale _locale;
};

}
