// For tests: somebody who types as quickly as one can, with accents where his language has them.
#pragma once
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/hand.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

// The word is as lists or tiles have it. From key to key `frames` go by; with 0 a slow computer hears of all in one.
inline void TypeQuickly(GameLocale locale, std::string_view word, size_t frames = 1) {
    const auto press = [&](Keystroke key) {
        if (!key.text.Empty()) Input::Post({Input::Event::Type, 0, {}, {}});  // one that writes comes twice
        Input::Post({Input::Event::Type, 0, {}, std::move(key)});
        for (size_t frame = 0; frame < frames; ++frame) Hand::makeFrame(Hand::frame);
    };
    std::string written = CharacterMappings::ConvertAllToMultiCharacters(locale, word);
    if (locale == GameLocale::French) written = Replace(Replace(written, "oe", "œ"), "e", "é");
    if (locale == GameLocale::Spanish) written = Replace(Replace(written, "u", "ü"), "a", "á");
    for (char32_t key : CodePoints(written)) press({.text = FromCodePoints(std::u32string_view(&key, 1))});
    press({.key = Key::Enter});
}

}
