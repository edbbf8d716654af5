/*
 * Checks the copying of shared fields and both ways in which a parcel's type is found.
 */
#include "spare/parcel_kinds.h"

#include <gtest/gtest.h>

#include "rules/play/api/records/classic_parcels.h"
#include "wire/testing.h"

using namespace Lexaro;

TEST(ParcelKinds, AHeaderCopiesItsSharedFieldsFromTheRules) {
    ClassicLexaroDataParcel rules;
    rules.Locale = GameLocale::German;
    rules.RandomSeed = 7;
    rules.NextGameId = "next";
    auto header = CreateFromGameRules(rules);
    header->StartContext = StartContext::Random;
    EXPECT_EQ(header->RandomSeed, 7);
    EXPECT_EQ(header->NextGameId, Text("next"));
    EXPECT_EQ(ToString(*header), "German - Random");
    // The classes of the rules and the player state aren't in the table of names, so their types
    // come from their base classes.
    EXPECT_EQ(ParcelTypeOf(rules), DataParcelType::GAME_RULES);
    EXPECT_EQ(ParcelTypeOf(*header), DataParcelType::GAME_HEADER);
    EXPECT_EQ(ParcelTypeOf(LexaroPlayerStateDataParcel()), DataParcelType::PLAYER_STATE);
}
