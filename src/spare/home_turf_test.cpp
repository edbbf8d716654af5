/*
 * Sends four requests from a started game and waits for all the answers. Unequipping an item that
 * the player lacks succeeds with an empty list, while equipping or consuming one is refused.
 */
#include "spare/home_turf.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "metagame/api/records/charms.h"
#include "rules/board/api/lexaro_errors.h"

using namespace Lexaro;

struct HomeTurfs : testing::Test, RunningGame {};

TEST_F(HomeTurfs, HaveNoCharmsAndAcceptOnlyOwnedItems) {
    Start();
    // These stay null until their answers arrive, which is what the wait below looks for.
    Ref<ResponseOf<CharmsManifestResponse>> charms;
    Ref<ResponseOf<std::vector<Text>>> unequipped, equipped, consumed;
    HomeTurf::GetCharms([&](auto answer) { charms = answer; });
    HomeTurf::Equip({}, {"HomeTurf.Table"}, [&](auto answer) { unequipped = answer; });
    HomeTurf::Equip({"HomeTurf.Table"}, {}, [&](auto answer) { equipped = answer; });
    HomeTurf::Consume({{"HomeTurf.Lamp", 1}}, [&](auto answer) { consumed = answer; });
    // The callbacks write to local variables by reference, so the test mustn't end before all four
    // have run.
    WaitUntil([&] { return charms && unequipped && equipped && consumed; });

    EXPECT_TRUE(charms->IsSuccess && charms->Data && charms->Data->Charms.empty());
    EXPECT_TRUE(unequipped->IsSuccess && unequipped->Data.empty());
    EXPECT_TRUE(LexaroErrors::Commodities::NoCommodityInUserInventory.Is(equipped->Error));
    EXPECT_TRUE(LexaroErrors::Commodities::NoCommodityInUserInventory.Is(consumed->Error));
}
