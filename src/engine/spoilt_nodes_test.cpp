/*
 * Tests FindSpoiltNodes by replacing a piece of a page's JSON and comparing the looks before and
 * after. Compare joins all paths and messages into one string, so a test also fails if an edit
 * brings up more nodes than expected, and an empty string means that nothing was found. One test
 * lists edits that must be reported, and the others list edits that must not.
 */
#include "engine/spoilt_nodes.h"

#include <gtest/gtest.h>

#include "base/strings.h"
#include "engine/display.h"
#include "engine/register.h"
#include "engine/scene.h"

using namespace Engine;

namespace {

// A page with a title, a text field that shows a hint while it is empty, and a list that is longer than its
// place.
constexpr std::string_view Page = R"({"name": "Page", "children": [
    {"name": "Paper", "Image": {"color": "#ffffff"}},
    {"name": "Title", "rect": {"top": 20, "width": 300, "height": 60},
     "Label": {"text": "Games", "color": "#202020", "fontSize": 40}},
    {"name": "Subtitle", "rect": {"top": 100, "width": 300, "height": 60}, "Label": {"text": "{0} open"}},
    {"name": "Search", "rect": {"left": 20, "top": 200, "width": 400, "height": 80},
     "InputField": {"placeholder": "Hint"}, "Image": {"color": "#e0e0e0"},
     "children": [{"name": "Hint", "active": false, "Image": {"color": "#808080"}}]},
    {"name": "List", "rect": {"bottom": 0, "height": 600}, "RectMask": {}, "ScrollRect": {"content": "Rows"},
     "Image": {"color": "#f0f0f0"}, "children": [
        {"name": "Rows", "rect": {"top": 0, "height": 2000}, "children": [
            {"name": "Row", "rect": {"top": 400, "height": 80}, "Image": {"color": "#ff0000"}}]}]}
]})";

// Registers the engine before each test, and afterwards unloads the scenes before it closes the
// display, so that no scene outlives it.
struct SpoiltNodes : testing::Test {
    SpoiltNodes() { RegisterEngine(); }
    ~SpoiltNodes() override {
        Scene::UnloadAll();
        Display::Close();
    }

    static std::string Compare(std::string_view before, std::string_view now) {
        auto lookOf = [](std::string_view json) {
            return ScreenLook(*Template::Parse(json, "Page"), [](Node&) {});
        };
        std::vector<std::string> messages;
        // Both looks are temporary and may be gone before the loop's body runs. That works because
        // the result holds its own strings and doesn't point into the looks.
        for (auto& [path, message] : FindSpoiltNodes(lookOf(before), lookOf(now))) {
            messages.push_back(Concat(path, ": ", message));
        }
        return Join(messages, "; ");
    }
};

}

TEST_F(SpoiltNodes, AreThoseThatPlayersCanNoLongerSeeReadOrPress) {
    // Each case makes one edit and expects exactly one message, even where the edit touches
    // several nodes. Light lies over Title and Subtitle too, but is nearly transparent, so only
    // Search, which loses its presses, is expected. The case with two nodes called Hint expects a
    // path without the number that tells siblings apart.
    const struct {
        std::string_view from, to;
        std::string message;
    } cases[] = {
        {R"("left": 20)", R"("left": 1200)",
            "Page/Search: this button now lies outside the screen, or is cut off"},
        {R"("left": 20)", R"("left": 600)",
            "Page/Search: this button now lies mostly outside the screen, or is cut off"},
        {R"("ScrollRect": {"content": "Rows"},)", "", "Page/List: this list can no longer be scrolled"},
        {R"("width": 400)", R"("width": 40)",
            "Page/Search: this button was 400 × 80 large, and is now 40 × 80"},
        {R"("left": 20, "top": 200, "width": 400)", R"("left": 420, "top": 200, "right": 420)",
            "Page/Search: this button now has no room"},
        {R"("name": "Search")", R"("name": "Search", "scale": 0)",
            "Page/Search: this button is now invisible"},
        {"#202020", "#f8f8f8", "Page/Title: this text now has nearly the same colour as what lies behind it"},
        {R"("fontSize": 40)", R"("fontSize": 400)", "Page/Title: this text no longer fits into its place"},
        {R"("fontSize": 40)", R"("fontSize": 4)", "Page/Title: this text is now too small to read"},
        {R"("top": 100)", R"("top": 10)", "Page/Subtitle: this text now lies on the text Title"},
        {R"(#ff0000"}}]}]})",
            R"(#ff0000"}}]}]}, {"name": "Light", "rect": {"top": 0, "height": 300}, "Image": {"color": "#ffff0020"}})",
            "Page/Search: this button is now covered by Light"},
        {R"("children": [{"name": "Hint", "active": false,)",
            R"("children": [{"name": "Hint", "active": false}, {"name": "Hint", "active": false,)",
            "Page/Search/Hint: there are two nodes called Hint here. This one is hidden, and only the other one "
            "is ever shown"},
        {R"("placeholder": "Hint")", "",
            "Page/Search/Hint: this picture is hidden, and nothing shows it any more"},
    };
    for (auto& [from, to, message] : cases) {
        SCOPED_TRACE(to);
        const auto edited = Replace(Page, from, to);
        // If Page is changed and no longer contains the text to replace, the edit does nothing.
        // This stops the test there, with a clearer failure than a missing message.
        ASSERT_NE(edited, Page);

        EXPECT_EQ(Compare(Page, edited), message);
        // The edited page compared with itself gives nothing, since only what an edit changes is
        // reported, and not a state that was there before.
        EXPECT_EQ(Compare(edited, edited), "");
    }
}

TEST_F(SpoiltNodes, AreNotThoseThatWereChangedOnPurpose) {
    // Several of these stay just short of a case above. A width of 150 instead of 400 is a factor
    // of 0.375, which is still more than a fifth, while 40 is too little. The case that removes
    // Subtitle expects nothing because a node that is gone has no counterpart to compare.
    const struct {
        std::string_view from, to;
    } cases[] = {
        {R"("left": 20)", R"("right": 20)"},
        {R"("width": 400)", R"("width": 150)"},
        {"#202020", "#c04040"},
        {R"("text": "Games")", R"("text": "All games")"},
        {R"("text": "{0} open")", R"("text": "")"},  // the game fills in another text
        {R"({"name": "Subtitle", "rect": {"top": 100, "width": 300, "height": 60}, "Label": {"text": "{0} open"}},)",
            ""},
        {R"("top": 400)", R"("top": 1500)"},  // the list can be scrolled
        {R"("active": false)", R"("active": true)"},  // the hint covers the field only while it is shown
        {R"("name": "Title")", R"("name": "Title", "active": false)"},
    };
    for (auto& [from, to] : cases) {
        SCOPED_TRACE(to);
        const auto edited = Replace(Page, from, to);
        // This matters even more here: an edit that does nothing would also give an empty string,
        // and the test would pass without testing anything.
        ASSERT_NE(edited, Page);

        EXPECT_EQ(Compare(Page, edited), "");
    }
}

TEST_F(SpoiltNodes, AreNotAlternativesThatWouldOnlyLieOutsideTogether) {
    // The game shows one of these buttons.
    constexpr std::string_view actions = R"({"name": "Actions", "children": [
        {"name": "Choice", "rect": {"top": 100, "width": 400, "height": 300}, "LayoutGroup": {}, "children": [
            {"name": "Buy", "active": false, "rect": {"width": 400, "height": 300}, "InputField": {}, "Image": {}},
            {"name": "Use", "active": false, "rect": {"width": 400, "height": 300}, "InputField": {}, "Image": {}},
            {"name": "Sell", "active": false, "rect": {"width": 400, "height": 300}, "InputField": {}, "Image": {}}
        ]}]})";
    // Each button is as large as Choice, 400 × 300, so there is room for only one at a time.
    // Moving Choice down by 600 must not be held against the buttons that would lie outside only
    // if all three were shown.
    const auto lower = Replace(actions, R"("top": 100)", R"("top": 700)");

    EXPECT_EQ(Compare(actions, lower), "");
}

TEST_F(SpoiltNodes, AreNotThoseThatWereOnlyPartlyVisibleAndMoveOn) {
    constexpr std::string_view ribbon =
        R"({"name": "Page", "children": [{"name": "Ribbon", "rect": {"left": -100, "width": 400}, "Image": {}}]})";

    // At -100, 300 of the ribbon's 400 units are visible, a share of 0.75. That is less than the
    // 0.9 a node must have had before its loss counts, so nothing is reported at -370, though only
    // 30 units are left.
    EXPECT_EQ(Compare(ribbon, Replace(ribbon, "-100", "-370")), "");
}
