// Whether a rack that was dealt is one to play with. English and Spanish have rules for it.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/tile.h"

namespace Lexaro {

struct RackRule {
    const char* name;
    bool (*holds)(GameLocale locale, std::span<const Ref<Tile>> rack);
};

std::span<const RackRule> RackRulesOf(GameLocale locale);  // none for most languages

// In any language: without a vowel or without a consonant hardly a word can be laid.
bool IsPlayable(GameLocale locale, std::span<const Ref<Tile>> rack);

}
