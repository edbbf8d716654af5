/*
 * Builds small node trees from JSON templates, runs a frame with App::Step and compares the
 * rectangles that come out of it. The fixture registers the engine before each test and shuts the
 * app down afterwards, so no test depends on another one's nodes. Positions are read after a step,
 * and each later change to a tree is followed by another step before it is checked.
 */
#include "engine/layout.h"

#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/label.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"

using namespace Engine;

namespace {

struct Layouts : testing::Test {
    Layouts() { RegisterEngine(); }
    ~Layouts() override { App::ShutDown(); }

    // Returns the x, y, width and height of each child, counted from the upper left corner of the root.
    static std::string PlacesOf(Node& root) {
        std::string places;
        auto outer = root.Rect()->WorldRect();
        // Inactive children are listed as well, so a test can show that a group has left them
        // where they were.
        for (size_t i = 0; i < root.ChildCount(); ++i) {
            auto r = root.Child(i).Rect()->WorldRect();
            // World y points upwards, so the distance from the top is the root's upper edge minus
            // the child's: 100 - 95 = 5 for a child that begins 5 below the top of a root 100
            // high.
            places += Concat(
                i ? " | " : "", r.x - outer.x, " ", outer.Max().y - r.Max().y, " ", r.width, " ", r.height);
        }
        return places;
    }
};

// Throws once for each axis it is asked to arrange, which is what the report count in the last
// test relies on.
struct BrokenLayout : Component, ILayoutController {
    void LayoutAxis(int) override { throw InvalidOperation("a layout that fails"); }
};

}

TEST_F(Layouts, GroupsDivideTheirSpaceAmongChildren) {
    struct Case {
        const char* group;
        const char* children;
        const char* places;
    };
    // In the first case 200 - 2 * 5 padding - 2 * 10 spacing leaves 170. The set widths 30 and 50
    // take 80, so the middle child gets 90 and starts at 5 + 30 + 10 = 45. With shares of 3 and 1,
    // a width of 200 becomes 150 and 50. A child that prefers 300 beside a fixed 100 shrinks to
    // 100, still above its minimum of 50.
    for (auto& [group, children, places] :
        std::initializer_list<Case>{
            // Children keep a size that was set. A child that fills its parent gets the space that is left.
            {R"("direction": "Row", "spacing": 10, "padding": 5)",
                R"({"rect": {"width": 30}}, {}, {"rect": {"width": 50, "height": 20}})",
                "5 5 30 90 | 45 5 90 90 | 145 5 50 20"},
            {R"("spacing": 10)", R"({"rect": {"height": 30}}, {"rect": {"height": 20, "width": 50}})",
                "0 0 200 30 | 0 40 50 20"},
            {R"("childAlignment": "LowerRight")",
                R"({"rect": {"height": 30, "width": 50}}, {"rect": {"height": 20, "width": 50}})",
                "150 50 50 30 | 150 80 50 20"},
            // LayoutElements get shares of the space that is left. If there is too little, those that can
            // shrink do so, down to their minimum.
            {R"("direction": "Row")",
                R"({"LayoutElement": {"flexibleWidth": 3}}, {"LayoutElement": {"flexibleWidth": 1}})",
                "0 0 150 100 | 150 0 50 100"},
            {R"("direction": "Row")",
                R"({"LayoutElement": {"preferredWidth": 300, "minWidth": 50}}, {"rect": {"width": 100}})",
                "0 0 100 100 | 100 0 100 100"},
            // Inactive children, and those that ignore the group, are left out.
            {R"("direction": "Row")",
                R"({"rect": {"width": 10}, "active": false}, {"rect": {"width": 10}, "LayoutElement": {"ignoreLayout": true}}, {"rect": {"width": 10}})",
                "95 0 10 100 | 95 0 10 100 | 0 0 10 100"},
        }) {
        auto& root = Template::Parse(Concat(R"({"rect": {"width": 200, "height": 100}, "LayoutGroup": {)",
                                         group, R"(}, "children": [)", children, "]}"))
                         ->Instantiate();
        App::Step(0.1);

        EXPECT_EQ(PlacesOf(root), places) << group;

        // Removes the tree at once, so that the next case's step has only its own root to arrange.
        root.DestroyNow();
    }
}

TEST_F(Layouts, SizesFitTheirContent) {
    auto& root = Template::Parse(R"({
        "rect": {"width": 300, "height": 10}, "LayoutGroup": {"padding": 10}, "SizeFitter": {"verticalFit": "PreferredSize"},
        "children": [
            {"name": "Title", "Label": {"text": "One", "fontSize": 20}},
            {"name": "Row", "LayoutGroup": {"direction": "Row"}, "children": [{"rect": {"width": 40, "height": 40}}, {"name": "Text", "Label": {"text": "A"}}]}
        ]})")
                     ->Instantiate();
    App::Step(0.1);
    auto& label = *root.Find("Title")->Get<Label>();
    // The height of one line depends on the font, so it is measured here and the later
    // expectations are built from it.
    float line = root.Find("Title")->Rect()->Size().y;
    EXPECT_GT(line, 15);
    // Upper padding, title, the row with its child of 40, lower padding. The height of 10 in the
    // template is replaced.
    EXPECT_EQ(root.Rect()->Size().y, 10 + line + 40 + 10);

    label.text = "one two three four five six seven eight nine ten eleven twelve";
    App::Step(0.1);
    // The tolerance of about one line accepts two to four lines, as the exact wrapping depends on
    // the font.
    EXPECT_NEAR(root.Find("Title")->Rect()->Size().y, 3 * line, line * 1.01);
    EXPECT_EQ(root.Rect()->Size().y, 60 + root.Find("Title")->Rect()->Size().y);

    // With the text hidden, the other child alone decides the row's height: 10 + 70 + 10 = 90
    // besides the title.
    root.Find("Row/Text")->SetActive(false);
    root.Find("Row")->Child(0).Rect()->SetSize({40, 70});
    App::Step(0.1);
    EXPECT_EQ(root.Rect()->Size().y, 90 + root.Find("Title")->Rect()->Size().y);
}

TEST_F(Layouts, AFailingLayoutIsReportedAndTheOthersAreArranged) {
    // Static, so that the reporter can count without a capture. It is reset because a static keeps
    // its value when the test is repeated in one process.
    static int reportCount;
    reportCount = 0;
    MainThread::SetReporter([](std::string_view, const std::exception_ptr&) { ++reportCount; });
    auto& root = Template::Parse(R"({"rect": {"width": 100, "height": 50}, "LayoutGroup": {}, "children": [
        {"LayoutGroup": {"direction": "Row"}, "children": [{"rect": {"width": 20, "height": 10}}]}]})")
                     ->Instantiate();
    root.Add<BrokenLayout>();

    App::Step(0.1);

    MainThread::SetReporter(nullptr);
    EXPECT_EQ(reportCount, 2) << "one for the width and one for the height";
    EXPECT_EQ(PlacesOf(root.Child(0)), "0 0 20 10");
}
