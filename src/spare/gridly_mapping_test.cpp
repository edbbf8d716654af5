/*
 * Converts languages to columns and back, then tries a shared column and input that has no row.
 */
#include "spare/gridly_mapping.h"

#include <gtest/gtest.h>

using namespace Lexaro;

TEST(GridlyMapping, ColumnsStandForLanguages) {
    const std::tuple<GameLocale, const char*, const char*> cases[] = {
        {GameLocale::German, "source_deDE", "de_de"},
        {GameLocale::English_US, "source_en", "en_us"},
        {GameLocale::Spanish, "source_esES", "es_es"},
    };
    for (auto [locale, column, archive] : cases) {
        EXPECT_EQ(GridlyMapping::ParseGameLocaleToColumnId(locale), column);
        EXPECT_EQ(GridlyMapping::ParseColumnIdToLocaleIsoString(column), archive);
    }
    // Not among the cases above, because it doesn't convert back to itself: source_esES leads to
    // es_es.
    EXPECT_EQ(GridlyMapping::ParseGameLocaleToColumnId(GameLocale::Spanish_MX), "source_esES");
    // The cast makes a locale that no row of the table has.
    EXPECT_THROW(GridlyMapping::ParseGameLocaleToColumnId(GameLocale(77)), OutOfRange);
    EXPECT_THROW(GridlyMapping::ParseColumnIdToLocaleIsoString("source_xx"), InvalidOperation);
}
