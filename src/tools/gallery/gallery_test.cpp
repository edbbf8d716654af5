/*
 * Opens each page of the gallery in a hidden window and looks at the drawn pixels around the
 * middle of every node called "Stage". A page fails if it has no such node or if one stays in a
 * single colour, and the whole test fails if anything above Info is logged.
 */
#include "engine/camera.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/scene.h"
#include "framework/assets/asset_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"
#include "rooms.h"

using namespace Lexaro;

// More than one colour in the middle of the node, where its background has only one.
static bool ShowsSomething(Node& node) {
    auto& picture = Display::Picture();
    Vec2 middle = Camera::Of(node).WorldToScreen(node.Place().WorldPosition()).Flat();
    std::set<uint32_t> colors;
    for (int y = -14; y <= 14; ++y) {
        for (int x = -14; x <= 14; ++x) {
            // Screen heights count from the bottom and rows from the top: in a picture 650 high, a
            // middle at 100 lies in row 549. The square reaches 14 pixels to each side, so the
            // middle must be at least that far from the edges.
            colors.insert(std::bit_cast<uint32_t>(picture.Row(picture.height - 1 - int(middle.y) + y)[int(middle.x) + x]));
        }
    }
    return colors.size() > 1;
}

TEST(Gallery, EveryExampleShowsSomething) {
    RegisterRooms();
    CommonServiceFactory::Register<IAssetService, AssetService>();
    Display::OpenHidden(366, 650);
    Testing::HeardLog log;
    Scene& gallery = Scene::Load("gallery/Gallery");
    for (size_t page = 0; page < Archive::Named("gallery/pages.ab")->Files().size(); ++page) {
        std::vector<Node*> blank;
        App::Step(0.1);
        gallery.Find("Gallery/Stage")->Child(0).Walk([&](Node& node) {
            if (node.name == "Stage") blank.push_back(&node);
            return true;
        });
        EXPECT_FALSE(blank.empty());
        // A stage has up to 20 rounds of 5 frames, 6 seconds in all, and is done as soon as it has
        // once shown two colours.
        for (int i = 0; i < 20 && !blank.empty(); ++i) {
            for (int frame = 0; frame < 5; ++frame) App::Step(0.06);
            std::erase_if(blank, [](Node* stage) { return ShowsSomething(*stage); });
        }
        for (auto* stage : blank) ADD_FAILURE() << stage->Path();
        Hand::Tap("Next");
        App::Step(0.1);
    }
    for (auto& line : log.Lines()) EXPECT_EQ(line.level, LogLevel::Info) << line.message;
    Scene::UnloadAll();
}
