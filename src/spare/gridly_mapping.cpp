/*
 * Searches one table in both directions: from a locale to its column, and from a column to a
 * locale, whose ISO text then becomes part of an archive name. Each direction throws its own type
 * of exception if no row matches.
 */
#include "spare/gridly_mapping.h"

#include "base/strings.h"
#include "rules/board/character_mappings.h"

namespace Lexaro::GridlyMapping {

using enum GameLocale;

// If several locales share a column, the first of them is the one that the column stands for.
static constexpr std::pair<GameLocale, const char*> columns[] = {{English_US, "source_en"},
    {Unknown, "source_en"}, {English_NORVEX, "source_en"}, {English_GB, "source_enGB"},
    {Spanish, "source_esES"}, {Spanish_MX, "source_esES"}, {Portuguese, "source_ptBR"},
    {Italian, "source_itIT"}, {Italian_Radarevedo, "source_itIT"}, {German, "source_deDE"},
    {Turkish, "source_trTR"}, {French, "source_frFR"}};

Text ParseGameLocaleToColumnId(GameLocale locale) {
    // Unknown has a row too, so it yields source_en and doesn't throw.
    const auto* found = std::ranges::find(columns, locale, [](auto& column) { return column.first; });
    if (found == std::end(columns)) throw OutOfRange("locale");
    return found->second;
}

Text ParseColumnIdToLocaleIsoString(std::string_view columnId) {
    // For source_esES the search stops at Spanish and never gets to Spanish_MX, so the result is
    // es_es.
    const auto* found =
        std::ranges::find(columns, columnId, [](auto& column) { return std::string_view(column.second); });
    if (found == std::end(columns)) {
        throw InvalidOperation(
            Concat("Could not convert from Gridly ColumnId, ", columnId, ", to GameLocale"));
    }
    // Archive names have an underscore where the ISO text has a hyphen.
    return Replace(ToIsoString(found->first), "-", "_");
}

}
