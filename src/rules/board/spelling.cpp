/*
 * Lowers the text by the locale's own rules, then spells each character that has no tile with
 * plainer letters.
 */
#include "rules/board/spelling.h"

#include "base/culture.h"
#include "base/unicode.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

std::string SpellWithTiles(GameLocale locale, std::string_view text) {
    std::string spelled;
    for (char32_t c : CodePoints(Culture::Of(ToIsoString(locale)).ToLower(text))) {
        const std::string letter = FromCodePoints(std::u32string_view(&c, 1));
        // This check comes before accents are removed, so a Spanish "ñ" keeps its own tile while
        // "ü" becomes "u".
        if (CharacterMappings::LetterId(locale, letter)) {
            spelled += letter;
        } else if (c == U'ß') {
            spelled += "ss";
        } else if (c == U'œ') {
            spelled += "oe";
        } else if (c == U'æ') {
            spelled += "ae";
        } else {
            AppendCodePoint(spelled, c == U'ı' ? U'i' : WithoutAccent(c));
        }
    }
    return spelled;
}

}
