/*
 * Tests rows of a scroll list that expand to fill the screen, and a controller that merges
 * successive sets of event data. The fixture builds a hidden display and a screen with two rows
 * from one template, then moves the app forward in small steps, so that animations advance without
 * real waiting. Tests drive the rows by taps, direct calls or a back key event, and read the
 * outcome from the scene. Rows share the knowledge of which one is expanded, so what happens to
 * one row decides what another may do.
 */
#include <gtest/gtest.h>

#include "engine/display.h"
#include "engine/hand.h"
#include "engine/painter.h"
#include "engine/scroll_rect.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/event_branding.h"
#include "framework/shell/expando.h"
#include "platform/foundation/testing.h"
#include "all_features.h"

using namespace Lexaro;
using enum Expando::State;

namespace {

struct LockableList : Component, ILockable {
    bool locked = false;
    bool IsLocked() const override { return locked; }
    void SetLock(bool on) override { locked = on; }
};

// The services are registered before the screen is instantiated, so that its parts can find them.
// The window's 325 pixels stand for 1300 units, the height that an expanded row must reach.
struct Expandos : testing::Test {
    Expandos() {
        RegisterAllFeatures();
        Display::OpenHidden(183, 325);
        CommonServiceFactory::Register<IPopupsService, QuietPopups>();
        CommonServiceFactory::Register<ITriggerService, QuietTriggers>();
        // Both rows come from the same template. The list clips its children to 600 by 500, so an
        // expanded row must escape this mask to fill the screen.
        const auto screenTemplate = Template::Parse(R"({
            "name": "Screen", "Canvas": {},
            "templates": {
                "Small": {"name": "Small", "ExpandoContent": {}},
                "Large": {"name": "Large", "ExpandoContent": {"_contentRectTransformLayout": "Details"},
                    "children": [{"name": "Details", "RectTransformLayout": {}}]},
                "Row": {"ExpandoLoader": {"_expandoSkeleton": "globals/prefabs/Expando",
                    "_collapsedContent": "Small", "_expandedContent": "Large"}}},
            "children": [{
                "name": "List", "rect": {"width": 600, "height": 500}, "RectMask": {},
                "ScrollRect": {"content": "Rows"}, "children": [{"name": "Rows", "children": [
                    {"name": "First", "template": "Row", "rect": {"top": 0, "height": 200}},
                    {"name": "Second", "template": "Row", "rect": {"top": 220, "height": 200}}]}]}]})");
        screenTemplate->Instantiate();
        Hand::Find("List").Add<LockableList>();
        Wait(0.1);
    }
    ~Expandos() override {
        App::ShutDown();
        Testing::Reset();
        Display::Close();
    }
    static void Wait(double seconds = 0.5) {
        for (double t = 0; t < seconds; t += 0.05) App::Step(0.05);
    }
    static Expando& Of(const char* row) { return *Hand::Find(row).GetFirstInChildren<Expando>(); }
    // Returns whether anything has reacted to the key.
    static bool PressBackKey() {
        BackButtonEvent back;
        PriorityEvents<BackButtonEvent>::Raise(back);
        // The event is new for each press, so the flag tells about this press alone.
        return back.stopPropagation;
    }
};

}

TEST_F(Expandos, AnExpandedRowFillsTheScreenUntilTheBackKey) {
    auto model = Make<ModelBase>();
    Hand::Find("First").Get<ViewModel<>>()->Bind(model);
    Hand::Tap("First");
    // The first row is already expanding, so this request must have no effect.
    Of("Second").Expand();
    Wait();

    EXPECT_EQ(Of("Second").CurrentState, COLLAPSED);
    EXPECT_NEAR(Of("First").Rect()->Size().y, 1300, 1);
    // The model was bound to the row while it was collapsed, and must reach the large content too.
    EXPECT_EQ(Hand::Find("Large").Get<ViewModel<>>()->ModelObject().Get(), model.Get());
    EXPECT_EQ(Hand::Obstacle("Collapse"), "");  // not cut off, although it lies outside the list
    EXPECT_FALSE(*Hand::Find("List").Get<ScrollRect>()->enabled);
    EXPECT_EQ(Hand::Find("Details/Small").Rect()->Size().y, 200);

    EXPECT_TRUE(PressBackKey());
    // No time has passed since the first press, so a row that is still collapsing must already let
    // the key go.
    EXPECT_FALSE(PressBackKey());
    Wait();
    EXPECT_EQ(Hand::Find("First/Expando/Inside/Collapsed/Small").Rect()->Size(), Vec2(600, 200));
    EXPECT_TRUE(*Hand::Find("List").Get<ScrollRect>()->enabled);
}

// The row is destroyed 0.1 seconds into its animation. The shared state must be released then, or
// no other row could expand.
TEST_F(Expandos, DestroyingAnExpandingRowLetsOthersExpand) {
    Of("First").Expand();
    Wait(0.1);

    Hand::Find("First").DestroyNow();
    EXPECT_FALSE(Expando::IsExpanded());

    Of("Second").Expand();
    Wait();
    EXPECT_EQ(Of("Second").CurrentState, EXPANDED);

    Expando::CollapseAllExpandos();
    EXPECT_EQ(Of("Second").CurrentState, COLLAPSING);
}

TEST(DlcController, KeepsConfigurationsThatNewDataLack) {
    // Both enumerators have the value 0, so the lookup of Tune finds nothing only if the key also
    // depends on the enum's type.
    enum class Art { Map };
    enum class Sound { Tune };
    struct Season : DLCDataCommon {
        std::map<Key, AssetConfig> DynamicData() const override {
            return {{KeyOf(Art::Map), {"Map", "season.ab"}}};
        }
    };
    auto season = Make<Season>();
    season->HasBannerConfiguration = true;
    season->BannerText.Key = "SPRING";
    // HasLogoConfiguration isn't set, so this prefab must be ignored and the logo stays invalid.
    season->LogoStaticPrefab = {"Unused", "season.ab"};
    auto usual = Make<LogoModel>();
    DlcController event(usual);

    event.LoadModel(season);

    EXPECT_FALSE(usual->LogoSprite.IsValid());
    EXPECT_EQ(event.GetDynamicAsset(Art::Map)->assetName, "Map");
    EXPECT_FALSE(event.GetDynamicAsset(Sound::Tune));

    // These data have a logo but no banner: the logo is replaced, while the banner text from the
    // first load remains.
    auto next = Make<DLCDataCommon>();
    next->HasLogoConfiguration = true;
    next->LogoStaticPrefab = {"Sun", "summer.ab"};
    event.LoadModel(next);
    EXPECT_EQ(usual->LogoSprite.assetName, "Sun");
    EXPECT_EQ(event.InfoModel->BannerModel->Text.Key, "SPRING");
}
