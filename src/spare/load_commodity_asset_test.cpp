/*
 * Checks that a load reports failure for an empty or unknown commodity key and success for a known
 * one.
 */
#include "spare/load_commodity_asset.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "engine/sprite.h"
#include "platform/foundation/testing.h"

using namespace Lexaro;

struct CommodityAssets : testing::Test, RunningGame {};

TEST_F(CommodityAssets, AreLoadedByTheCommoditysKey) {
    Start();
    Testing::HeardLog log;
    // Must come before the loads, because the loader reads the asset's name and bundle from the
    // commodity.
    Service<IHarbixCommodityService>()->GetCommodity("Gems")->Asset =
        Make<AssetConfig>("coin", "ui/common.ab");
    std::string outcomes;
    Connections loads;
    auto succeeded = [&](auto&) { outcomes += '+'; };
    auto failed = [&] { outcomes += '-'; };
    for (const char* key : {"", "NoSuchThing", "Gems"}) {
        loads += LoadCommodityAssetTask<Sprite>(key, succeeded, failed, "Shop");
    }
    // Both failures report at once, but a successful load may finish later.
    WaitUntil([&] { return outcomes.size() == 3; });
    EXPECT_EQ(outcomes, "--+");
}
