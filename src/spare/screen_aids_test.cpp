/*
 * Checks the developer aids against a captured log, and the safe area binder against a simulated
 * phone display with uneven margins.
 */
#include "spare/screen_aids.h"

#include "engine/display.h"
#include "framework/binders/testing.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/testing.h"

using namespace Harbix;

struct ScreenAids : BinderTest {};

TEST_F(ScreenAids, DebugToolsShowTextKeysAndTouchedNodes) {
    Kindrel::Testing::HeardLog log;
    LocalizationRepositoryDebug texts;
    texts.Initialize();
    EXPECT_EQ(texts.GetLocalizedValue("SHARE_TITLE", "Share"), "SHARE_TITLE");
    EXPECT_TRUE(log.Messages(LogLevel::Warn).empty());
    // The fallback "Share" is ignored even for a missing key: the caller gets the key back, and
    // the warning is the only difference from a known key.
    EXPECT_EQ(texts.GetLocalizedValue("NO_SUCH_KEY", "Share"), "NO_SUCH_KEY");
    EXPECT_EQ(log.Messages(LogLevel::Warn), std::vector<std::string>{"Missing localization key"});

    Display::OpenHidden(366, 650);
    Show(
        R"("Canvas": {}, "Image": {"color": "sky"}, "children": [{"name": "Button", "rect": {"width": 50, "height": 50}, "Image": {}}])");
    App::Step(0);
    // The origin of the screen's node is converted to a screen position, where the button lies
    // above the screen's own node. Both are hit, and the topmost gets index 0.
    TouchDebugService().LogTouchInput(Camera::Of(*screen).WorldToScreen(screen->Place().ToWorld({})).Flat());
    EXPECT_EQ(log.Messages(LogLevel::Info).back(), "TouchInputResults:\n[0] Button\n[1] Screen");
}

TEST_F(ScreenAids, ABarReachesBelowTheSafeArea) {
    struct Phone : QuietDisplay {
        Harbix::SafeArea SafeArea() const override {
            return {.TopMargin = 44,
                .BottomMargin = 34,
                .Height = 1222,
                .LeftMargin = 40,
                .RightMargin = 0,
                .Width = 692};
        }
    };
    CommonServiceFactory::Register<IDisplayService, Phone>();
    REGISTER_PARTS(SafeAreaResizeBinder);
    Show(
        R"("rect": {"width": 692, "height": 1222}, "children": [{"name": "Bar", "SafeAreaResizeBinder": {"_stretchTop": false}}])");
    App::Step(0);
    // Only the lower edge moves, since `_stretchTop` is false: offsetMin.y becomes -34, and the
    // height grows from 1222 to 1222 + 34 = 1256.
    EXPECT_EQ(screen->Find("Bar")->Rect()->Size(), (Vec2{692, 1256}));
}
