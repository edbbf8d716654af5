// The columns that languages have in Gridly, the table in which translators work.
#pragma once
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro::GridlyMapping {

inline constexpr const char* DESCRIPTIONS_COLUMN = "descriptions";

Text ParseGameLocaleToColumnId(GameLocale locale);  // such as "source_deDE"
Text ParseColumnIdToLocaleIsoString(std::string_view columnId);  // such as "de_de", as in archive names

}
