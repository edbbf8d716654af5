// Tells whether a rack has a good mixture of letters. Only English and Spanish have rules for that.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/tile.h"

namespace Lexaro {

struct RackRule {
    const char* name;
    bool (*holds)(GameLocale locale, std::span<const Ref<Tile>> rack);
};

std::span<const RackRule> RackRulesOf(GameLocale locale);  // none for most languages

// Whether the rack has both a vowel and a consonant, without which hardly any word can be played. This
// applies to all languages.
bool IsPlayable(GameLocale locale, std::span<const Ref<Tile>> rack);

}
