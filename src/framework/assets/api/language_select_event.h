#pragma once
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// The next game is to be played in this language.
struct LexaroLanguageSelectEvent : SingletonEvent<LexaroLanguageSelectEvent> {
    GameLocale Language{};
};

}
