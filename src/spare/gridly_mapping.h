// Languages as the columns of the table in which translators work.
#pragma once
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro::GridlyMapping {

inline constexpr const char* DESCRIPTIONS_COLUMN = "descriptions";

Text ParseGameLocaleToColumnId(GameLocale locale);                   // "source_deDE"
Text ParseColumnIdToLocaleIsoString(std::string_view columnId);      // "de_de", as archives are named

}
