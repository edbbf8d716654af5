/*
 * Checks the text format of letter sets, the bytes of a new bag and the bag files of the offered
 * locales. Stored sets outlast a test, and the first one stored for a game stays. The last test
 * uses relative paths, so it must run from the folder that holds "content".
 */
#include "rules/board/letter_sets.h"

#include <gtest/gtest.h>

#include "rules/board/api/common_exception.h"
#include "rules/board/character_mappings.h"

using namespace Lexaro;

TEST(LetterSets, AreReadLineByLine) {
    constexpr GameLocale spanish = GameLocale::Spanish;
    EXPECT_EQ(ReadLetterSet(spanish, " \t2\r\nch\t1\na\t16\n"), (LetterSet{{0, 2}, {4, 1}, {1, 16}}));
    // In turn: no count, an empty one, no number, one above 255, a third field, a letter that
    // Spanish lacks, a repeated letter.
    for (auto text : {"a", "a\t", "a\tx", "a\t256", "a\t1\t9", "k\t1", "a\t1\na\t1"}) {
        EXPECT_THROW(ReadLetterSet(spanish, text), FormatError) << text;
    }
}

TEST(LetterSets, NewBagKeepsTheirOrder) {
    // No other test sets up the letters of this game.
    GameDefinition game{GameLocale::Spanish_MX, GameType::LEXARO, GameMode::CLASSIC};
    // The rejected set must leave nothing behind, as the next check shows.
    EXPECT_THROW(LetterSets::SetupLetterSet(game, {}), CommonException);
    EXPECT_THROW(LetterSets::NewBag(game), CommonException);

    LetterSets::SetupLetterSet(game, {{6, 12}, {1, 9}});
    LetterSets::SetupLetterSet(game, {{28, 1}});
    EXPECT_EQ(LetterSets::NewBag(game)->AvailableTiles(), (Bytes{6, 12, 1, 9}));
}

TEST(LetterSets, EveryLanguageHasAHundredTiles) {
    LetterSets::InitializeAllSets("content/rules/bags");
    for (GameLocale locale : LocalesInUse()) {
        SCOPED_TRACE(EnumName(locale));
        auto set = LetterSets::GetLetterSet({locale, GameType::LEXARO, GameMode::CLASSIC});
        EXPECT_EQ(int(set.size()), CharacterMappings::LetterCount(locale));
        for (auto& entry : set) EXPECT_GT(entry.count, 0);
        EXPECT_EQ(LetterSets::NewBag({locale, GameType::LEXARO, GameMode::CLASSIC})->TilesLeft(), 100);
    }
    // Stored sets don't spare the reading of the files, so a wrong folder still throws.
    EXPECT_THROW(LetterSets::InitializeAllSets("content/rules/boards"), IoError);
}
