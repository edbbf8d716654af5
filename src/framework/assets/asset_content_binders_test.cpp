/*
 * Runs the content binders inside small screens written as JSON and checks what becomes visible.
 * The fixture's view model feeds configs, a flag and a text to the binders through "@" bindings,
 * and the tests then step the app so that loads can be answered. Textures come from a local
 * pretend server, and the video test builds its own tree with its own view model. Most checks look
 * at child nodes or at fields of the Image and RawImage parts.
 */
#include "base/files.h"
#include "engine/image.h"
#include "engine/video_player.h"
#include "framework/assets/api/video_config.h"
#include "framework/binders/testing.h"
#include "platform/network/testing.h"

using namespace Harbix;

namespace {

struct AssetContentBinders : BinderTest {
    // Sets _config, and runs a frame.
    void SetAsset(const char* asset) {
        vm->_config.Set(asset ? Make<AssetConfig>(asset, "ui/common.ab") : nullptr);
        // Loads are answered during this frame, so the tests can check the result right after the
        // call.
        App::Step(0);
    }
};

}

// _flag is true until the template's tree is shown.
TEST_F(AssetContentBinders, ANewTemplateReplacesThePreviousOne) {
    Show(R"("AssetPrefabBinder": {
        "_dataSource": "@_config", "_loadingState": "@_flag", "_onLoadFailed": "@_done"})");
    App::Step(0);
    EXPECT_TRUE(vm->_flag);

    SetAsset("Tile");
    EXPECT_FALSE(vm->_flag);

    SetAsset("Button");
    ASSERT_EQ(screen->ChildCount(), 1);
    EXPECT_EQ(screen->Children()[0]->name, "Button");

    // No such asset can be loaded, so the failure handler removes the button and reports once. The
    // flag stays true because a failed load doesn't end the loading state.
    SetAsset("nothing");
    EXPECT_EQ(screen->ChildCount(), 0);
    EXPECT_EQ(vm->doneCount, 1);
    EXPECT_TRUE(vm->_flag);
}

TEST_F(AssetContentBinders, AnAnimatedLogoAloneIsAlwaysShown) {
    Show(R"("Image": {}, "AssetLogoStateBinder": {
        "_dataSource": "@_flag", "_activeState": 1, "_prefabSource": "@_config"})");
    SetAsset("Tile");
    EXPECT_EQ(screen->ChildCount(), 1);

    // There is no _imageSource, so Render treats the logo as always animated and a state of false
    // doesn't remove the instance.
    vm->_flag.Set(true);
    vm->_flag.Set(false);
    App::Step(0);
    EXPECT_EQ(screen->ChildCount(), 1);

    SetAsset(nullptr);
    EXPECT_EQ(screen->ChildCount(), 0);
}

TEST_F(AssetContentBinders, AStillLogoAloneIsAlwaysShown) {
    Show(R"("Image": {}, "AssetLogoStateBinder": {
        "_dataSource": "@_flag", "_activeState": 1, "_imageSource": "@_config", "_setNativeSize": false})");
    App::Step(0);
    EXPECT_EQ(ReadField(":Image.enabled"), "false");

    SetAsset("coin");
    EXPECT_EQ(ReadField(":Image.sprite"), "coin");

    // Without a _prefabSource no instance can take the picture's place, even while the state is
    // true.
    vm->_flag.Set(true);
    EXPECT_EQ(ReadField(":Image.enabled"), "true");
}

TEST_F(AssetContentBinders, TexturesAreLoadedFromAnAddress) {
    Kindrel::Testing::PretendServer server;
    const Bytes picture = Texture(Bitmap(8, 2, {9, 9, 9, 255})).EncodePng();
    const auto sendPicture = [&](auto&, auto& response) {
        response.set_content(std::string(AsChars(picture)), "image/png");
    };
    server.SetFaults({sendPicture});

    Show(R"("ObservableTextureLoader": {"_observer": "@_text"}, "children": [
        {"name": "Face", "RawImage": {}, "RawImageTextureBinder": {
            "_texture": ["..:ObservableTextureLoader", "_texture"]}}])");
    App::Step(0);
    const auto& face = Part<RawImage>("Face");
    EXPECT_FALSE(*face.texture);

    vm->_text.Set(Concat(server.Address(), "/", getpid(), ".png"));
    server.RunUntil([&] { return bool(*face.texture); });
    EXPECT_EQ((*face.texture)->Width(), 8);
}

struct FilmVM : ObservableBehaviour {
    Observable<Ref<VideoConfig>> _film;
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _film); }
};

TEST_F(AssetContentBinders, ASpinnerShowsUntilTheVideoPlays) {
    REGISTER_PARTS(FilmVM);
    const auto folder = std::filesystem::path(testing::TempDir()) / Concat("films", getpid());
    // The config below names spring.mp4, but only this picture is written. Its width of 6 is what
    // the last check finds in the RawImage.
    WriteFile(folder / "spring.png", Texture(Bitmap(6, 4, {9, 9, 9, 255})).EncodePng());
    const auto cinemaTemplate = Template::Parse(R"({
        "name": "Cinema", "FilmVM": {}, "VideoPlayer": {}, "RawImage": {},
        "AssetVideoBinder": {
            "_dataSource": ["/:FilmVM", "_film"], "_videoPlayer": ".", "_rawImage": ".", "_spinner": "Wait"},
        "children": [{"name": "Wait", "active": false}]})");
    Node& cinema = cinemaTemplate->Instantiate();
    App::Step(0);

    auto film = Make<VideoConfig>();
    film->Url = (folder / "spring.mp4").string();
    cinema.Get<FilmVM>()->_film.Set(film);
    EXPECT_TRUE(cinema.Find("Wait")->ActiveSelf());

    // Prepare is answered in a later frame, which is why the spinner could still be seen above.
    App::Step(0);
    App::Step(0);
    EXPECT_FALSE(cinema.Find("Wait")->ActiveSelf());
    EXPECT_TRUE(cinema.Get<VideoPlayer>()->IsPlaying());
    ASSERT_TRUE(*cinema.Get<RawImage>()->texture);
    EXPECT_EQ((*cinema.Get<RawImage>()->texture)->Width(), 6);
    std::filesystem::remove_all(folder);
}
