// For tests: somebody who types as quickly as one can, a key each frame, with accents where his language has them.
#pragma once
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/hand.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

inline void TypeQuickly(GameLocale locale, std::string_view word) {  // as word lists or tiles have it
    std::string written = CharacterMappings::ConvertAllToMultiCharacters(locale, word);
    if (locale == GameLocale::French) written = Replace(Replace(written, "oe", "œ"), "e", "é");
    if (locale == GameLocale::Spanish) written = Replace(Replace(written, "u", "ü"), "a", "á");
    for (char32_t key : CodePoints(written)) Hand::Type(FromCodePoints(std::u32string_view(&key, 1)));
    Hand::Press(Key::Enter);
}

}
