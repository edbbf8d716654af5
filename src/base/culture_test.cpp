/*
 * Checks the cultures by comparing results with literal texts, mostly in tables of cases that a
 * loop runs through. Cultures are looked up by short names such as "de", so the lookup is tested
 * along the way. Only the last test changes the current culture, which the whole process shares,
 * and it sets the invariant one again at its end.
 */
#include "base/culture.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(Culture, FormatsAndReadsNumbers) {
    // Several numbers sit on an edge: 999.5 carries into a new digit, -0.004 loses its sign when
    // it rounds to 0, and 0.005 as a percentage is 0.5 and rounds up to 1.
    struct {
        std::string_view culture;
        Value number;
        std::string_view format, text;
    } cases[] = {
        {"en", 1234567, "N0", "1,234,567"},
        {"en", 999.5, "N0", "1,000"},
        {"en", -0.004, "N2", "0.00"},
        {"en", -1234.5f, "N2", "-1,234.50"},
        {"en", 0.125, "N2", "0.13"},
        {"en", 2.675, "F2", "2.68"},
        {"de", 1234.5, "N2", "1.234,50"},
        {"fr", 12345, "N0", "12\u00A0345"},
        {"en", 7, "D2", "07"},
        {"en", -7, "D3", "-007"},
        {"en", 255, "x2", "ff"},
        {"en", 10, "X2", "0A"},
        {"en", -1, "X", "FFFFFFFF"},
        {"en", 0.456, "P0", "46%"},
        {"de", 0.5, "P1", "50,0\u00A0%"},
        {"tr", 0.005, "P0", "%1"},
        {"en", 1234, "#,#.##", "1,234"},
        {"en", 0, "#,#.##", ""},
        {"de", 1234.567, "#,#.##", "1.234,57"},
        {"en", 0.5, "0.00 GB", "0.50 GB"},
        {"en", 5, "00", "05"},
        {"de", 1.5, "", "1,5"},
        {"en", *Decimal::Parse("1.50"), "", "1.50"},
        {"en", 1e20, "N0", "100,000,000,000,000,000,000"},
        {"en", std::nan(""), "N0", "NaN"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(Culture::Of(c.culture).FormatNumber(c.number, c.format), c.text)
            << c.culture << " " << c.format;
    }
    // A letter followed by a number counts as a standard format, so "Q2" isn't written out as a
    // pattern.
    EXPECT_THROW(Culture::Of("en").FormatNumber(1, "Q2"), FormatError);

    EXPECT_EQ(Culture::Of("de").ParseNumber("-1.234,5"), -1234.5);
    EXPECT_EQ(Culture::Of("fr").ParseNumber("1\u00A0234,5"), 1234.5);
    EXPECT_EQ(Culture::Of("fr").ParseNumber("1.5"), std::nullopt);
    EXPECT_EQ(Culture::Of("en").ParseNumber("1.5,0"), std::nullopt);
    EXPECT_EQ(Culture::Of("en-US").FormatMoney(*Decimal::Parse("-1234.5"), "USD"), "-$1,234.50");
    EXPECT_EQ(Culture::Of("fr").FormatMoney(*Decimal::Parse("1.99"), "EUR"), "1,99\u00A0€");
    EXPECT_EQ(Culture::Of("en").FormatMoney(5, "CHF"), "CHF\u00A05.00");
}

TEST(Culture, FormatsDates) {
    // Day and month differ, so a swapped order shows. The first of the month brings out "1er" and
    // "1º", and the afternoon hour tells 12 from 24 hours.
    DateTime date(2024, 2, 1, 15, 4, 5);
    const std::tuple<std::string_view, std::string_view, std::string_view> cases[] = {
        {"en-US", "d", "2/1/2024"},
        {"en-US", "G", "2/1/2024 3:04:05 PM"},
        {"en_gb", "g", "01/02/2024 15:04"},
        {"de", "D", "Donnerstag, 1. Februar 2024"},
        {"es", "D", "jueves, 1 de febrero de 2024"},
        {"fr", "d MMM yyyy", "1er févr. 2024"},
        {"fr", "d", "01/02/2024"},
        {"pt", "D", "quinta-feira, 1º de fevereiro de 2024"},
        {"xx", "dddd, MMMM d", "Thursday, February 1"},
        {"en-US", "u", "2024-02-01 15:04:05Z"},
        {"en-US", "h\\h mm'm'", "3h 04m"},
    };
    for (auto& [culture, format, text] : cases) {
        EXPECT_EQ(Culture::Of(culture).FormatDate(date, format), text);
    }
}

TEST(Culture, SortsNamesByLocalRules) {
    auto sorted = [](std::string_view culture, std::vector<std::string> names) {
        // The sort isn't stable, but different names have different keys, because a key ends with
        // the text itself. The expected order is therefore unique.
        std::ranges::sort(names, {}, [&](auto& name) { return Culture::Of(culture).SortKey(name); });
        return names;
    };
    using Names = std::vector<std::string>;
    // "Émile" and "émile" are equal in letters and in lower case, so the bytes of the texts
    // decide, and the capital comes first.
    EXPECT_EQ(sorted("en", {"zoe", "Émile", "emil", "Emily", "_x", "9", "Eve", "émile", "Emile", ""}),
        (Names{"", "_x", "9", "emil", "Emile", "Émile", "émile", "Emily", "Eve", "zoe"}));
    EXPECT_EQ(sorted("es", {"oso", "ñu", "nuez", "nz"}), (Names{"nuez", "nz", "ñu", "oso"}));
    EXPECT_EQ(sorted("de", {"Öl", "Ofen", "Ost", "Straße", "Strasse", "Strast"}),
        (Names{"Ofen", "Öl", "Ost", "Strasse", "Straße", "Strast"}));
    EXPECT_EQ(sorted("sv", {"ö", "ä", "å", "z", "a"}), (Names{"a", "z", "å", "ä", "ö"}));
    EXPECT_EQ(sorted("tr", {"ilk", "ırk", "hız", "ju"}), (Names{"hız", "ırk", "ilk", "ju"}));
    EXPECT_EQ(Culture::Of("tr").ToUpper("iı"), "İI");
    EXPECT_EQ(Culture::Of("tr").ToLower("İI"), "iı");
}

TEST(Culture, FillsPlaceholdersInTexts) {
    Culture::SetCurrent(Culture::Of("de"));
    // The number is rounded for "N0" but keeps its digits without a format.
    EXPECT_EQ(Format("{1} {{{0:N0}}} {0}", 1234.5, "ä"), "ä {1.235} 1234,5");
    EXPECT_EQ(FormatInvariant("{0}/{1:D2}/{2:yyyyMMdd}{3}", 1.5, 7, DateTime(2024, 1, 31), Text()),
        "1.5/07/20240131");
    Culture::SetCurrent(Culture::Invariant());
    EXPECT_EQ(Format("nothing"), "nothing");
    // With one argument, these are in turn a missing argument, two single braces, a place without
    // a number and an unknown format letter.
    for (auto wrong : {"{0}{1}", "{", "}", "{x}", "{0:Z}"}) {
        EXPECT_THROW(Format(wrong, 1), FormatError) << wrong;
    }
}
