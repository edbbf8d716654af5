// For tests: types like a very quick player, with the accents that the language has.
#pragma once
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/hand.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

// `word` may be spelt as in the word lists or as on tiles. After each key, `frames` frames pass. With 0, all
// keys arrive in one frame, as on a slow computer.
inline void TypeQuickly(GameLocale locale, std::string_view word, size_t frames = 1) {
    const auto press = [&](Keystroke key) {
        // A key that writes text arrives as two events: the key itself, then its text.
        if (!key.text.Empty()) Input::Post({.kind = Input::Event::Type, .pointer = 0});
        Input::Post({.kind = Input::Event::Type, .pointer = 0, .keystroke = std::move(key)});
        for (size_t frame = 0; frame < frames; ++frame) Hand::makeFrame(Hand::FrameSeconds);
    };
    std::string written = CharacterMappings::ConvertAllToMultiCharacters(locale, word);
    if (locale == GameLocale::French) written = Replace(Replace(written, "oe", "œ"), "e", "é");
    if (locale == GameLocale::Spanish) written = Replace(Replace(written, "u", "ü"), "a", "á");
    for (char32_t key : CodePoints(written)) press({.text = FromCodePoints(std::u32string_view(&key, 1))});
    press({.key = Key::Enter});
}

}
