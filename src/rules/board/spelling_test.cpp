/*
 * Checks spellings in several languages, since a character that one language keeps may be replaced
 * in another.
 */
#include "rules/board/spelling.h"

#include <gtest/gtest.h>

using namespace Lexaro;

TEST(Spelling, UsesOnlyTheLettersOfTiles) {
    using enum GameLocale;
    // Each case has the locale, the written text and the expected spelling. "ışık" is expected to
    // stay in Turkish but to become "isik" in English, so the result depends on the locale and not
    // on the character alone.
    const std::tuple<GameLocale, const char*, const char*> cases[] = {
        {French, "Dérive", "derive"},
        {French, "cŒur", "coeur"},
        {Portuguese, "súcias", "sucias"},
        {Portuguese, "AÇÃO", "açao"},
        {Spanish, "niño", "niño"},
        // Elsewhere, "ü" stands for the Spanish letter "ll". Here it is a "u" with an accent.
        {Spanish, "PINGÜINO", "pinguino"},
        {Turkish, "IŞIK", "ışık"},
        {Turkish, "İğne", "iğne"},
        {Turkish, "kâğıt", "kağıt"},
        {English_US, "ışık", "isik"},
        {German, "Straße", "strasse"},
        {German, "Öl", "öl"},
        {English_US, "5 €", "5 €"},
    };
    for (auto& [locale, written, spelled] : cases) EXPECT_EQ(SpellWithTiles(locale, written), spelled);
}
