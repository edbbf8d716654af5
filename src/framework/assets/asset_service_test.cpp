/*
 * Runs the asset service against real archives, without a download. It covers sprites, atlas
 * tiers, templates and scenes, and checks when archives are let go.
 */
#include "framework/assets/asset_service.h"

#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/scene.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"
#include "all_features.h"

using namespace Harbix;

namespace {

struct AssetServices : testing::Test {
    AssetServices() { RegisterAllFeatures(); }
    // The scenes go before the members are destroyed, so their nodes never outlive the service.
    ~AssetServices() override { Scene::UnloadAll(); }
    AssetService service;
    IAssetService& assets = service;
};

}

TEST_F(AssetServices, AssetsAreLoadedByNameAndUnloadedByContext) {
    Ref<Sprite> frame;
    Connection load = assets.LoadAsset<Sprite>(
        {"Frame", "DLC/frames/frost.ab"}, [&](auto& sprite) { frame = sprite; }, "Shop");
    // The callback has already run, because nothing had to be downloaded.
    ASSERT_TRUE(frame);
    EXPECT_EQ(frame->name, "Frame");

    int failureCount = 0;
    // An unknown asset, an unknown archive and a path that leads out of the folder must each still
    // call back, with an empty sprite.
    for (AssetConfig config : {AssetConfig("nothing", "ui/common.ab"), AssetConfig("coin", "no/such.ab"),
             AssetConfig("coin", "../../common.ab")}) {
        load = assets.LoadAsset<Sprite>(config, [&](auto& sprite) { failureCount += sprite == nullptr; });
    }
    EXPECT_EQ(failureCount, 3);

    // A weak reference shows whether the archive lives without keeping it alive.
    Weak<Archive> archive = Archive::Named("dlc/frames/frost.ab");
    frame = nullptr;

    assets.UnloadAssetBundleCacheContext("Other");
    EXPECT_TRUE(archive);
    assets.UnloadAssetBundleCacheContext("Shop");
    EXPECT_FALSE(archive);
}

TEST_F(AssetServices, AtlasesForLessMemoryHaveHalfTheResolution) {
    Kindrel::Testing::GiveSettings({{"sprite-atlas-tiers-enabled", "true"}});
    Service<SpriteAtlasService> atlases;
    std::vector<Ref<Sprite>> gems;
    // Both passes ask for the same sprite, so only the tier can make a difference.
    for (auto tier : {SpriteAtlasTier::DEFAULT, SpriteAtlasTier::MEDIUM}) {
        atlases->SetCurrentTier(tier);
        Connection load = assets.LoadAsset<Sprite>(
            {"gems1", "lobby/store/art.ab"}, [&](auto& sprite) { gems.push_back(sprite); });
    }

    // A failed ASSERT leaves the test at once, so the tier is put back before it.
    atlases->SetCurrentTier(SpriteAtlasTier::DEFAULT);
    ASSERT_TRUE(gems.at(0) && gems.at(1));
    EXPECT_EQ(gems[0]->Size(), gems[1]->Size());
    // At equal size, half the pixels per unit, such as 50 instead of 100, means half the
    // resolution.
    EXPECT_EQ(gems[0]->pixelsPerUnit, 2 * gems[1]->pixelsPerUnit);
}

TEST_F(AssetServices, TemplatesAreInstantiatedAndScenesLoaded) {
    Node& parent = Node::New("Board");
    Connection load = assets.CreateGameObjectAsync(
        {"Tile", "ui/common.ab"}, [&](Node* tile) { EXPECT_EQ(tile->Path(), "Board/Tile"); }, &parent);
    // This also fails if the callback was never called, which the check inside it can't notice.
    EXPECT_EQ(parent.ChildCount(), 1);

    AssetConfig loading("Loading", "app/loading.ab");
    assets.LoadSceneAdditiveAsync(loading, [&](Scene* scene) { EXPECT_EQ(scene->Roots().size(), 1); });
    // Scenes are loaded through a routine, so the app has to take a step first.
    App::Step(0);
    EXPECT_TRUE(Scene::Named("Loading"));
    assets.UnloadScene(loading);
    EXPECT_FALSE(Scene::Named("Loading"));
}
