#include "spare/home_turf.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "metagame/api/records/charms.h"
#include "rules/board/api/lexaro_errors.h"

using namespace Lexaro;

struct HomeTurfs : testing::Test, RunningGame {};

TEST_F(HomeTurfs, HaveNoCharmsAndAcceptOnlyOwnedItems) {
    Start();
    using Keys = Ref<ResponseOf<std::vector<Text>>>;
    Ref<ResponseOf<CharmsManifestResponse>> charms;
    Keys nothing, table, lamp;
    HomeTurf::GetCharms([&](auto answer) { charms = answer; });
    HomeTurf::Equip({}, {"HomeTurf.Table"}, [&](auto answer) { nothing = answer; });
    HomeTurf::Equip({"HomeTurf.Table"}, {}, [&](auto answer) { table = answer; });
    HomeTurf::Consume({{"HomeTurf.Lamp", 1}}, [&](auto answer) { lamp = answer; });
    Until([&] { return charms && nothing && table && lamp; });

    EXPECT_TRUE(charms->IsSuccess && charms->Data && charms->Data->Charms.empty());
    EXPECT_TRUE(nothing->IsSuccess && nothing->Data.empty());
    EXPECT_TRUE(LexaroErrors::Commodities::NoCommodityInUserInventory.Is(table->Error));
    EXPECT_TRUE(LexaroErrors::Commodities::NoCommodityInUserInventory.Is(lamp->Error));
}
