// A letter, and the locale to whose alphabet it belongs.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct LocaleLetter {
    GameLocale Locale{};
    Text Letter;  // an entry of the locale's alphabet; " " for a blank

    friend bool operator==(const LocaleLetter&, const LocaleLetter&) = default;
};

}
