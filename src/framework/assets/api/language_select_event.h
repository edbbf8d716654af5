// Raised when the player has chosen the language of the next game.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct LexaroLanguageSelectEvent : SingletonEvent<LexaroLanguageSelectEvent> {
    GameLocale Language{};
};

}
