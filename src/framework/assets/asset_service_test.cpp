#include "framework/assets/asset_service.h"

#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/scene.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "rooms.h"

using namespace Harbix;

namespace {

struct AssetServices : testing::Test {
    AssetServices() { RegisterRooms(); }
    ~AssetServices() override { Scene::UnloadAll(); }
    AssetService service;
    IAssetService& assets = service;
};

}

TEST_F(AssetServices, AssetsComeByNameAndType) {
    Ref<Sprite> coin;
    Connection load = assets.LoadAsset<Sprite>({"coin", "UI/common.ab"}, [&](auto& sprite) { coin = sprite; }, "Shop");
    ASSERT_TRUE(coin);
    EXPECT_EQ(coin->name, "coin");

    int nothing = 0;
    for (AssetConfig config : {AssetConfig("nothing", "ui/common.ab"), AssetConfig("coin", "no/such.ab"), AssetConfig("coin", "../../common.ab")}) {
        load = assets.LoadAsset<Sprite>(config, [&](auto& sprite) { nothing += sprite == nullptr; });
    }
    EXPECT_EQ(nothing, 3);

    Weak<Archive> archive = Archive::Named("ui/common.ab");
    coin = nullptr;
    assets.UnloadAssetBundleCacheContext("Other");
    EXPECT_TRUE(archive);
    assets.UnloadAssetBundleCacheContext("Shop");
    EXPECT_FALSE(archive);
}

TEST_F(AssetServices, TemplatesAndScenesAreMade) {
    Node& parent = Node::New("Board");
    Connection load = assets.CreateGameObjectAsync({"Tile", "ui/common.ab"}, [&](Node* tile) { EXPECT_EQ(tile->Path(), "Board/Tile"); }, &parent);
    EXPECT_EQ(parent.ChildCount(), 1);

    AssetConfig loading("Loading", "app/loading.ab");
    assets.LoadSceneAdditiveAsync(loading, [&](Scene* scene) { EXPECT_EQ(scene->Roots().size(), 1); });
    App::Step(0);
    EXPECT_TRUE(Scene::Named("Loading"));
    assets.UnloadScene(loading);
    EXPECT_FALSE(Scene::Named("Loading"));
}
