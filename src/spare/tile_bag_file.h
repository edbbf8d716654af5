// A letter set as the platform packs it: with what each letter is worth, which its alphabet says, too. This game's are lines of text
// (rules/board/letter_sets.h).
#pragma once
#include "rules/board/letter_sets.h"

namespace Lexaro {

// Both throw for what does not fit.
class TilebagSerializer {
public:
    explicit TilebagSerializer(GameLocale locale) : _locale(locale) {}
    Bytes ToBinary(std::string_view text) const;  // lines of "letter<tab>score<tab>count"
    LetterSet FromBinary(ByteView file) const;

private:
    GameLocale _locale;
};

}
