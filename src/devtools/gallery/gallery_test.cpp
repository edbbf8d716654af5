/*
 * Opens the gallery scene on a hidden display and steps through its pages in the order of the
 * archive's files, tapping Next once per file. On each page the test gathers the stages and gives
 * them up to six seconds of app time to differ from their corner pixel somewhere near the middle.
 * Stages that are still plain then fail by path, and so does a log line of another level than
 * Info.
 */
#include "engine/camera.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/scene.h"
#include "framework/assets/asset_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"
#include "all_features.h"
#include "framework/shell/api/testing.h"

using namespace Lexaro;

// Whether there is another colour near the middle of the node than in its corner.
static bool ShowsSomething(Node& node) {
    auto& picture = Display::Picture();
    auto colorAt = [&](Vec2 local) {
        Vec2 pixel = Camera::Of(node).WorldToScreen(node.Place().ToWorld(local)).Flat();
        // Rows count the other way from the screen's y: in a picture 650 high, y 0 reads row 649.
        return picture.Row(picture.height - 1 - int(pixel.y))[int(pixel.x)];
    };
    for (float x = -40; x <= 40; x += 2) {
        for (float y = -20; y <= 20; y += 2) {
            if (colorAt({x, y}) != colorAt(node.Rect()->LocalRect().Min())) return true;
        }
    }
    return false;
}

TEST(Gallery, EveryExampleShowsSomething) {
    RegisterAllFeatures();
    CommonServiceFactory::Register<IAssetService, AssetService>();
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<IDisplayService, QuietDisplay>();
    Display::OpenHidden(366, 650);
    Testing::HeardLog log;

    Scene& gallery = Scene::Load("gallery/Gallery");
    for (auto& page : Archive::Named("gallery/pages.ab")->Files()) {
        std::vector<Node*> blank;
        App::Step(0.1);
        EXPECT_EQ(Concat(*gallery.Find("Gallery/Header/Title")->Get<Label>()->text, ".json"), page);
        // Starting at the child keeps the outer Stage itself out of the list.
        gallery.Find("Gallery/Stage")->Child(0).Walk([&](Node& node) {
            if (node.name == "Stage") blank.push_back(&node);
            return true;
        });
        EXPECT_FALSE(blank.empty());

        for (int i = 0; i < 20 && !blank.empty(); ++i) {
            for (int frame = 0; frame < 5; ++frame) App::Step(0.06);
            // A stage is dropped once it has shown something, so one that blinks needn't be
            // visible at the end.
            std::erase_if(blank, [](Node* stage) { return ShowsSomething(*stage); });
        }

        for (auto* stage : blank) ADD_FAILURE() << stage->Path();
        Hand::Tap("Next");
        App::Step(0.1);
    }
    for (auto& line : log.Lines()) EXPECT_EQ(line.level, LogLevel::Info) << line.message;
    Scene::UnloadAll();
}
