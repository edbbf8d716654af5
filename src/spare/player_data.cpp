/*
 * Takes a new game locale only if its form fits, then stores it and tells the listeners.
 */
#include "spare/player_data.h"

#include "base/unicode.h"
#include "sdk/core/logger.h"

namespace Corvane {

void GameLocaleProvider::GameLocaleChanged(const Text& locale) {
    // Code points are counted, not bytes, so a non-ASCII letter takes one place.
    const auto codes = CodePoints(locale.View());
    auto isWord = [](char32_t code) { return code == '_' || IsLetterOrDigit(code); };
    if (codes.size() != 5 || codes[2] != '_' || !std::ranges::all_of(codes, isWord)) {
        QDLogger::LogError(Concat("The game locale ", locale, " is not a valid ISO/IEC 15897"));
        return;
    }
    _locale = locale;
    OnGameLocaleChanged.Raise(_locale);
}

}
