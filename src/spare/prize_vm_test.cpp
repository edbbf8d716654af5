/*
 * Binds two prizes in turn to one view and checks the picture and the choice to equip.
 */
#include "spare/prize_vm.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "framework/mvvm/observer.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;

struct PrizeViews : testing::Test, RunningGame {};

TEST_F(PrizeViews, ShowPicturesAndSelectOnlyWearableItems) {
    Start();
    auto& view = AwaitNode("Lobby").Add<PrizeVM>();
    auto show = [&](const char* commodityKey) {
        auto prize = Make<Prize>();
        prize->CommodityKey = commodityKey;
        view.Bind(prize);
    };
    // This gives the commodity a picture that can be loaded.
    Service<IHarbixCommodityService>()->GetCommodity("Gems")->Asset =
        Make<AssetConfig>("coin", "ui/common.ab");
    show("Gems");
    WaitUntil([&] { return Observer(&view, "commodityImage").GetValue<Ref<Sprite>>() != nullptr; });
    Observer(&view, "OnSelect").InvokeAction();
    // Gems aren't a vanity item, so selecting them changes nothing.
    EXPECT_FALSE(view.UseToggled());

    show("Tile.Woods.Cherry");
    Observer(&view, "OnSelect").InvokeAction();
    // The same view must follow the new prize's kind.
    EXPECT_TRUE(view.UseToggled());
}
