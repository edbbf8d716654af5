#include "rules/board/letter_sets.h"

#include <gtest/gtest.h>

#include "rules/board/api/common_exception.h"
#include "rules/board/character_mappings.h"

using namespace Lexaro;

TEST(LetterSets, FileIsPacked) {
    TilebagSerializer english(GameLocale::English_US);
    EXPECT_EQ(english.ToBinary("a\t1\t9"), (Bytes{0x01, 0x21, 0x44, 0x02}));
    EXPECT_EQ(english.ToBinary(" \t0\t2\r\na\t1\t9"), (Bytes{0x01, 0x02, 0x80, 0x84, 0x48}));
    EXPECT_EQ(english.FromBinary(Bytes{0x01, 0x02, 0x80, 0x84, 0x48}), (LetterSet{{0, 0, 2}, {1, 1, 9}}));
    for (auto text : {"", "a\t1\t9\n", "a\t1\t16", "a\t1", "a\t1\tx", "ñ\t1\t1"}) EXPECT_THROW(english.ToBinary(text), FormatError) << text;
}

TEST(LetterSets, HostileFilesAreRefused) {
    TilebagSerializer italian(GameLocale::Italian);
    EXPECT_THROW(italian.FromBinary(Bytes{0x01, 0x02, 0x80}), OutOfRange);                    // cut
    EXPECT_THROW(italian.FromBinary(Bytes{0x02, 0x21, 0x44, 0x02}), FormatError);              // foreign
    EXPECT_THROW(italian.FromBinary(TilebagSerializer(GameLocale::German).ToBinary("ö\t8\t1")), FormatError);
    EXPECT_THROW(italian.FromBinary(italian.ToBinary("a\t1\t1\na\t1\t1")), FormatError);
}

TEST(LetterSets, NewBagKeepsTheirOrder) {
    GameDefinition game{GameLocale::Spanish_MX, GameType::LEXARO, GameMode::CLASSIC};  // nobody else sets it up
    EXPECT_THROW(LetterSets::SetupLetterSet(game, {}), CommonException);
    EXPECT_THROW(LetterSets::NewBag(game), CommonException);
    TilebagSerializer spanish(GameLocale::Spanish_MX);
    LetterSets::SetupLetterSet(game, spanish.ToBinary("e\t1\t12\na\t1\t9"));
    LetterSets::SetupLetterSet(game, spanish.ToBinary("z\t1\t1"));
    EXPECT_EQ(LetterSets::NewBag(game)->AvailableTiles(), (Bytes{6, 12, 1, 9}));
}

TEST(LetterSets, OursHoldAHundredTiles) {
    LetterSets::InitializeAllSets("content/rules/bags");
    for (GameLocale locale : LocalesInUse()) {
        SCOPED_TRACE(EnumName(locale));
        auto set = LetterSets::GetLetterSet({locale, GameType::LEXARO, GameMode::CLASSIC});
        EXPECT_EQ(int(set.size()), CharacterMappings::LetterCount(locale));
        for (auto& entry : set) {
            EXPECT_GT(entry.count, 0);
            EXPECT_EQ(entry.score, CharacterMappings::CharacterScoreMap(locale)[entry.letterId]);
        }
        EXPECT_EQ(LetterSets::NewBag({locale, GameType::LEXARO, GameMode::CLASSIC})->TilesLeft(), 100);
    }
    EXPECT_THROW(LetterSets::InitializeAllSets("content/rules/boards"), IoError);
}
