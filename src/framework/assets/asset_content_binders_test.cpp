#include "framework/binders/testing.h"

using namespace Harbix;

namespace {

struct AssetContentBinders : BinderTest {
    void Choose(const char* asset) {
        vm->_config.Set(asset ? Make<AssetConfig>(asset, "ui/common.ab") : nullptr);
        App::Step(0);
    }
};

}

TEST_F(AssetContentBinders, ATemplateComesAndTheNextOneTakesItsPlace) {
    Show(R"("AssetPrefabBinder": {"_dataSource": "@_config", "_loadingState": "@_flag", "_onLoadFailed": "@_done"})");
    App::Step(0);
    EXPECT_TRUE(vm->_flag);
    Choose("Tile");
    EXPECT_FALSE(vm->_flag);
    Choose("Button");
    ASSERT_EQ(screen->ChildCount(), 1);
    EXPECT_EQ(screen->Children()[0]->name, "Button");
    Choose("nothing");
    EXPECT_EQ(std::tuple(screen->ChildCount(), vm->done, vm->_flag.Value()), std::tuple(0, 1, true));
}

TEST_F(AssetContentBinders, AnAnimatedLogoWithoutAStillOneIsAlwaysSeen) {
    Show(R"("Image": {}, "AssetLogoStateBinder": {"_dataSource": "@_flag", "_activeState": 1, "_prefabSource": "@_config"})");
    Choose("Tile");
    EXPECT_EQ(screen->ChildCount(), 1);
    vm->_flag.Set(true);
    vm->_flag.Set(false);
    App::Step(0);
    EXPECT_EQ(screen->ChildCount(), 1);
    Choose(nullptr);
    EXPECT_EQ(screen->ChildCount(), 0);
}

TEST_F(AssetContentBinders, AStillLogoMakesWayForNothingElse) {
    Show(R"("Image": {}, "AssetLogoStateBinder": {"_dataSource": "@_flag", "_activeState": 1, "_imageSource": "@_config", "_setNativeSize": false})");
    App::Step(0);
    EXPECT_EQ(Read(":Image.enabled"), "false");
    Choose("coin");
    EXPECT_EQ(Read(":Image.sprite"), "coin");
    vm->_flag.Set(true);
    EXPECT_EQ(Read(":Image.enabled"), "true");
}
