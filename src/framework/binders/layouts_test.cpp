/*
 * Builds small screens from JSON text, lets the app take a step and compares where the nodes end
 * up with numbers worked out by hand. The fixture's Show makes a node of 500 x 500 with children
 * of given sizes, and Places and CornerOf turn anchored positions into lower left corners that are
 * easy to compare. Layouts do their work during App::Step, so a test changes something, steps and
 * then reads. Tests that depend on the window register a display service, keep a reference to it
 * and change its values while the screen is shown.
 */
#include "engine/layout.h"
#include "engine/parts.h"
#include "engine/renderer.h"
#include "engine/scroll_rect.h"
#include "framework/binders/rect_layout_manager.h"
#include "framework/binders/rect_transform_layout.h"
#include "framework/binders/testing.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/common_service_factory.h"

using namespace Harbix;

namespace {

// The tests change the width while a screen is shown. 732 is the narrow window they start from.
struct Window : QuietDisplay {
    float width = 732;
    float Width() const override { return width; }
};

struct Arrangements : BinderTest {
    // The test gets the same object that is registered, so that a later change of its width
    // reaches the nodes.
    static Ref<Window> OpenWindow() {
        auto window = Make<Window>();
        CommonServiceFactory::Register<IDisplayService>(window);
        return window;
    }
    // Shows a node with children of these sizes. A child with a negative width is inactive.
    void Show(std::string rest, std::initializer_list<Vec2> sizes) {
        std::string children;
        for (Vec2 size : sizes) {
            // The comma goes before each child but the first. The sign of the width only carries
            // the active flag, and the size itself is written without it. A width of 0 would count
            // as inactive too.
            children += Concat(children.empty() ? "" : ",", R"({"name": "Child", "active": )",
                size.x > 0 ? "true" : "false", R"(, "rect": {"width": )", std::abs(size.x), R"(, "height": )",
                size.y, "}}");
        }
        // The node starts at 500 x 500, so an expected size that differs from this was set by the
        // layout.
        BinderTest::Show(
            Concat(R"("rect": {"width": 500, "height": 500}, )", rest, R"(, "children": [)", children, "]"));
        // A step of 0 seconds lets the layouts run without any time passing.
        App::Step(0);
    }
    // Returns the lower left corner of each active child, counted from its anchor, and then the node's size.
    std::string Places() {
        std::string places;
        for (auto* child : screen->Children()) {
            if (!child->ActiveSelf()) continue;
            auto& rect = *child->Rect();
            // The anchored position is that of the pivot. For a child 10 wide with its pivot in
            // the middle and an x of 0, the corner is at 0 - 10 * 0.5 = -5.
            Vec2 corner = *rect.anchoredPosition - rect.Size() * *rect.pivot;
            places += Concat(corner.x, ',', corner.y, "  ");
        }
        return Concat(places, screen->Rect()->Size().x, 'x', screen->Rect()->Size().y);
    }
    // Returns the lower left corner of a tile, counted from that of its grid.
    Vec2 CornerOf(Node& tile) {
        // This holds for tiles whose anchor and pivot are in the middle. In a grid 330 wide, a
        // tile 100 wide with an anchored x of -110 starts at -110 + (330 - 100) / 2 = 5.
        return *tile.Rect()->anchoredPosition + (screen->Rect()->Size() - tile.Rect()->Size()) / 2;
    }
};

}

TEST_F(Arrangements, RowsColumnsAndGridsPlaceTheirChildren) {
    // Width and height differ from child to child, so that mixing up the two axes would show in
    // the results.
    std::initializer_list<Vec2> three{{10, 10}, {30, 20}, {20, 30}};
    std::initializer_list<Vec2> seven{{10, 5}, {10, 5}, {10, 5}, {10, 5}, {10, 5}, {10, 5}, {10, 5}};
    struct Case {
        const char* rest;
        std::initializer_list<Vec2> sizes;
        const char* places;
    };
    // The first case, downwards: a padding of 2 and a height of 10 put the first lower edge at
    // -12, then 5 + 20 lead to -37 and 5 + 30 to -72, and the end padding of 3 makes the height
    // 75. Inverted, the same sums count upwards: 2, 17, 42. With three to a row, 3 * 10 + 2 * 2 =
    // 34 is the width. With a size constraint of 25, the third tile still joins its row, but the
    // width is 25. Inactive children take no room: 10 + 5 + 10 + 3 = 28. A grid constraint of 0
    // moves nothing.
    const Case cases[] = {
        {R"("_layoutType": "Vertical", "_spacingVertical": 5,
                "_extraPaddingStart": 2, "_extraPaddingEnd": 3)",
            three, "-5,-12  -15,-37  -10,-72  30x75"},
        {R"("_layoutType": "Vertical", "_spacingVertical": 5,
                "_extraPaddingStart": 2, "_extraPaddingEnd": 3, "_invert": true)",
            three, "-5,2  -15,17  -10,42  30x75"},
        {R"("_layoutType": "Vertical", "_gridConstraint": 3, "_spacingHorizontal": 2)", seven,
            "-17,-5  -5,-5  7,-5  -17,-10  -5,-10  7,-10  -5,-15  34x15"},
        {R"("_layoutType": "Vertical", "_gridConstraint": 10,
                "_sizeConstraint": 25, "_spacingHorizontal": 2)",
            seven, "-17,-5  -5,-5  7,-5  -17,-10  -5,-10  7,-10  -5,-15  25x15"},
        {R"("_layoutType": "Vertical", "_gridConstraint": 5)", three, "-30,-10  -20,-20  10,-30  60x30"},
        {R"("_layoutType": "Vertical", "_spacingVertical": 5, "_extraPaddingEnd": 3)",
            {{10, 10}, {-10, 10}, {10, 10}, {-10, 10}}, "-5,-10  -5,-25  10x28"},
        {R"("_layoutType": "Horizontal", "_spacingHorizontal": 5,
                "_extraPaddingStart": 2, "_extraPaddingEnd": 3)",
            three, "2,-5  17,-10  52,-15  75x30"},
        {R"("_layoutType": "Horizontal", "_spacingHorizontal": 5, "_invert": true)", three,
            "-10,-5  -45,-10  -70,-15  70x30"},
        {R"("_layoutType": "Horizontal", "_gridConstraint": 2,
                "_spacingHorizontal": 5, "_spacingVertical": 1)",
            three, "0,-5  0,1  35,-15  55x31"},
        {R"("_layoutType": "Vertical", "_gridConstraint": 0)", three, "-5,-5  -15,-10  -10,-15  500x500"},
    };
    for (auto& [rest, sizes, places] : cases) {
        Show(Concat(R"("RectTransformLayout": {)", rest, "}"), sizes);
        EXPECT_EQ(Places(), places) << rest;
    }
}

TEST_F(Arrangements, ATileGridHasAsManyColumnsAsFit) {
    struct Case {
        float width;
        const char* grid;
        const char* places;
        int flexible;  // the child that may grow, or −1
    };
    // In a width of 330, three columns of 100 with gaps of 10 take 320, and half of the rest is
    // the 5 at the left. The fourth tile goes to the lowest column, the third: 500 - 30 - 10 - 40
    // = 420. With inTurn it goes to the first: 500 - 50 - 10 - 40 = 400. In 3081, four columns of
    // 668 would fit with 2702, but three are expected: (3081 - 2024) / 2 = 528.5. A tile that may
    // grow takes the room beside the first column, where the others stack; in a single column it
    // changes nothing.
    const Case cases[] = {
        {100, R"("spacing": 10)", "0,450  0,350  0,310  0,260  ", -1},
        {330, R"("spacing": 10)", "5,450  115,410  225,470  225,420  ", -1},
        {430, R"("spacing": 10, "tileWidth": 100)", "0,450  110,410  0,410  0,360  ", 1},
        {330, R"("spacing": 10, "inTurn": true)", "5,450  115,410  225,470  5,400  ", -1},
        {3081, R"("spacing": 10, "tileWidth": 668)", "528.5,450  1206.5,410  1884.5,470  1884.5,420  ", -1},
        {100, R"("spacing": 10, "tileWidth": 100)", "0,450  0,350  0,310  0,260  ", 1},
    };
    for (auto& [width, grid, places, flexible] : cases) {
        Show(Concat(R"("TileGrid": {)", grid, "}"), {{100, 50}, {100, 90}, {100, 30}, {100, 40}});
        if (flexible >= 0) screen->Children()[size_t(flexible)]->Add<LayoutElement>().flexibleWidth = 1;
        // Show makes the node 500 wide, so the width of the case is set afterwards and needs a
        // step of its own.
        screen->Rect()->SetSize({width, 500});
        App::Step(0);

        std::string seen;
        for (auto* child : screen->Children()) {
            // The corners are counted from the grid's own corner, not from the anchors as in
            // Places, so the numbers can be checked against the width of the case.
            seen += Concat(CornerOf(*child).x, ',', CornerOf(*child).y, "  ");
        }
        EXPECT_EQ(seen, places);
    }
}

TEST_F(Arrangements, ALargeShelfSpansTwoColumnsIfAThirdRemains) {
    BinderTest::Show(R"(
        "rect": {"width": 330, "height": 500}, "TileGrid": {"spacing": 10, "tileWidth": 100}, "children": [
            {"name": "First", "rect": {"width": 100, "height": 50}},
            {"name": "Wide", "rect": {"width": 100, "height": 90}, "children": [
                {"name": "Tiles", "TileGrid": {}, "children": [{"name": "1"}, {"name": "2"}, {"name": "3"},
                    {"name": "4"}, {"name": "5"}, {"name": "6"}]}]},
            {"name": "Last", "rect": {"width": 100, "height": 30}}])");
    // Returns the lower left corner of a tile, and its width.
    auto place = [&](const char* name) {
        // The step comes first, so that a change made just before the call is already laid out.
        App::Step(0);
        auto& tile = *screen->Find(name);
        return Concat(CornerOf(tile).x, ',', CornerOf(tile).y, ' ', tile.Rect()->Size().x);
    };

    // The inner grid with its six tiles makes Wide a large shelf. It spans two columns and the
    // gap, 2 * 100 + 10 = 210, and Last goes below First: 450 - 10 - 30 = 410.
    EXPECT_EQ(place("First"), "5,450 100");
    EXPECT_EQ(place("Wide"), "115,410 210");
    EXPECT_EQ(place("Last"), "5,410 100");

    // A width of 220 has room for two columns, (220 - 210) / 2 = 5 at the left. Spanning both
    // would leave none for the others, so Wide keeps a width of 100.
    screen->Rect()->SetSize({220, 500});
    EXPECT_EQ(place("Wide"), "115,410 100");
}

TEST_F(Arrangements, ShelvesBesideAHeadKeepTheirColumns) {
    BinderTest::Show(R"("rect": {"width": 330, "height": 500},
        "TileGrid": {"spacing": 10, "tileWidth": 100, "head": "Head"}, "children": [
            {"name": "Mine", "rect": {"width": 100, "height": 50}},
            {"name": "Offers", "rect": {"width": 100, "height": 90}, "LayoutElement": {"flexibleWidth": 1}},
            {"name": "Events", "rect": {"width": 100, "height": 30}},
            {"name": "More", "rect": {"width": 100, "height": 40}, "LayoutElement": {"flexibleWidth": 1}},
            {"name": "Head", "rect": {"width": 100, "height": 20}}])");
    // The names are part of the text because the head is the last child but is placed first, at
    // the top of its column.
    auto places = [&] {
        App::Step(0);
        std::string places;
        for (auto* child : screen->Children()) {
            places += Concat(child->name, ' ', CornerOf(*child).x, ',', CornerOf(*child).y, "  ");
        }
        return places;
    };

    // Below the head, Mine is at 480 - 10 - 50 = 420 and Events at 420 - 10 - 30 = 380. The
    // shelves that may grow stand beside it: Offers at 500 - 90 = 410 and More at 410 - 10 - 40 =
    // 360.
    EXPECT_EQ(places(), "Mine 5,420  Offers 115,410  Events 5,380  More 115,360  Head 5,480  ");

    // The first column is now much taller than the second. Events moves down within it, to 270 -
    // 10 - 30 = 230, but doesn't change to the other column, and the shelves there stay where they
    // were.
    screen->Find("Mine")->Rect()->SetSize({100, 200});
    EXPECT_EQ(places(), "Mine 5,270  Offers 115,410  Events 5,230  More 115,360  Head 5,480  ");
}

TEST_F(Arrangements, SmallHeightDifferencesDoNotReorderTiles) {
    Show(R"("TileGrid": {"spacing": 10})", {{100, 37}, {100, 30}, {100, 30}, {100, 30}});
    screen->Rect()->SetSize({330, 500});
    App::Step(0);

    // The first column is 7 higher than the other two, and the fourth tile still goes there. In
    // the grid test above, a difference of 20 is enough to send it elsewhere. All tiles have the
    // same width, so the anchored x alone tells the column.
    EXPECT_EQ(screen->Children()[3]->Rect()->anchoredPosition->x,
        screen->Children()[0]->Rect()->anchoredPosition->x);
}

TEST_F(Arrangements, OuterLayoutsFollowTheirInnerOnes) {
    BinderTest::Show(R"(
        "rect": {"width": 500, "height": 500},
        "RectTransformLayout": {"_layoutType": "Vertical"},
        "children": [
            {"name": "Inner", "rect": {"width": 10, "height": 10},
                "RectTransformLayout": {"_layoutType": "Vertical"},
                "RectLayoutIgnoreStateBinder": {"_dataSource": "@_flag", "_activeState": 1, "_target": "A"},
                "children": [
                    {"name": "A", "rect": {"width": 10, "height": 20}},
                    {"name": "B", "rect": {"width": 10, "height": 30}},
                    {"name": "C", "rect": {"width": 10, "height": 40}, "RectTransformLayoutIgnore": {}}]},
            {"name": "Last", "rect": {"width": 10, "height": 5}}])");
    // There is one step for each reading, so the inner layout and the outer one both have to
    // settle within it.
    auto height = [&] {
        App::Step(0);
        return screen->Rect()->Size().y;
    };
    // C is ignored by its layout: 20 + 30 for A and B, and 5 for Last.
    EXPECT_EQ(height(), 55);

    screen->Find("Inner/B")->Rect()->SetSize({10, 100});
    EXPECT_EQ(height(), 125);
    // Last starts below the inner 20 + 100, and its middle is another 2.5 down.
    EXPECT_EQ(screen->Find("Last")->Rect()->anchoredPosition->y, -122.5f);

    screen->Find("Inner/B")->SetActive(false);
    // Without B, 20 + 5 remain.
    EXPECT_EQ(height(), 25);

    // State 1 makes the layout ignore A too, so the inner node has no height left and 5 remain.
    vm->_flag.Set(true);
    EXPECT_EQ(height(), 5);

    // The padding adds to that: 7 + 5 = 12.
    Part<RectTransformLayout>().ExtraPaddingStart = 7;
    EXPECT_EQ(height(), 12);
}

TEST_F(Arrangements, StacksGrowInAllFourDirections) {
    std::initializer_list<Vec2> two{{30, 20}, {40, 30}};
    struct Case {
        const char* direction;
        Vec2 second;
        const char* places;
    };
    // The second child is placed at 10 + 20 + 4 = 34 downwards or upwards, and at 10 + 30 + 4 = 44
    // to the side. This is where its pivot goes, here its middle, so its lower edge is at -34 - 15
    // = -49. The whole length is 10 + 20 + 4 + 30 + 6 = 70, or 90 with the widths. The other axis
    // keeps its 500.
    const Case cases[] = {
        {"VERTICAL_GOINGDOWN", {0, -34}, "-15,-20  -20,-49  500x70"},
        {"VERTICAL_GOINGUP", {0, 34}, "-15,0  -20,19  500x70"},
        {"HORIZONTAL_GOINGRIGHT", {44, 0}, "-5,-10  24,-15  90x500"},
        {"HORIZONTAL_GOINGLEFT", {-44, 0}, "-25,-10  -64,-15  90x500"},
    };
    for (auto& [direction, second, places] : cases) {
        constexpr const char* spaces = R"("_startSpace": 10, "_itemSpace": 4, "_endSpace": 6)";
        Show(Concat(R"("RectLayoutManager": {)", spaces, R"(, "_direction": ")", direction, "\"}"), two);
        EXPECT_EQ(Places(), places) << direction;
        EXPECT_EQ(Part<RectLayoutManager>().GetPosition(screen->Child(1)), second);
        // A node that isn't in the stack has the position (0, 0).
        EXPECT_EQ(Part<RectLayoutManager>().GetPosition(*screen), Vec2());
    }
}

// ---- Sizes that follow others ----

TEST_F(Arrangements, NodesAdaptToTheSafeArea) {
    // The margins and the safe area add up to the whole screen: 40 + 692 = 732 and 44 + 1222 + 34
    // = 1300.
    struct Phone : QuietDisplay {
        Harbix::SafeArea area{.TopMargin = 44,
            .BottomMargin = 34,
            .Height = 1222,
            .LeftMargin = 40,
            .RightMargin = 0,
            .Width = 692};
        Harbix::SafeArea SafeArea() const override { return area; }
    };
    // The node starts at 1 x 1, so that a part that does nothing can't pass by chance.
    auto show = [&](const char* rest) {
        BinderTest::Show(Concat(R"("rect": {"width": 1, "height": 1}, )", rest, R"(, "children": [
            {"name": "Full", "RectTransformSafeAreaScreenResize": {"_strechType": "FULL"}},
            {"name": "Top", "RectTransformSafeAreaScreenResize": {"_strechType": "TOP"}},
            {"name": "Within", "RectTransformSafeAreaScreenResize": {"_strechType": "VERTICAL_REVERSE"}}])"));
    };
    show(R"("RectTransformScreenResize": {})");
    App::Step(0);
    // Without a display service, the size of the screen isn't known yet.
    EXPECT_EQ(screen->Rect()->Size(), (Vec2{1, 1}));

    // The service is registered after the nodes were shown, so they have to find it at a later
    // step.
    auto phone = Make<Phone>();
    CommonServiceFactory::Register<IDisplayService>(phone);
    App::Step(0);
    EXPECT_EQ(screen->Rect()->Size(), (Vec2{692, 1222}));
    // Unequal margins move the middle of the safe area: (40 - 0) / 2 = 20 to the right and (34 -
    // 44) / 2 = -5.
    EXPECT_EQ(screen->Place().position, Vec3(20, -5));
    EXPECT_EQ(screen->Find("Full")->Rect()->Size(), (Vec2{732, 1300}));
    // TOP adds the upper margin, 1222 + 44 = 1266. VERTICAL_REVERSE takes both off once more, 1222
    // - 44 - 34 = 1144.
    EXPECT_EQ(screen->Find("Top")->Rect()->Size(), (Vec2{692, 1266}));
    EXPECT_EQ(screen->Find("Within")->Rect()->Size(), (Vec2{692, 1144}));

    phone->area.TopMargin = 0;
    // There is no step after this, so the nodes have to react to the event itself.
    phone->Resized.Raise();
    EXPECT_EQ(screen->Find("Top")->Rect()->Size(), (Vec2{692, 1222}));

    show(R"("RectTransformScreenResize": {"_ignoreSafeArea": true})");
    // The upper margin is 0 by now, and the area with its margins would give a height of 1256. The
    // expected 1300 is therefore that of the display and not a sum of the area's parts.
    EXPECT_EQ(screen->Rect()->Size(), (Vec2{732, 1300}));
    EXPECT_EQ(screen->Place().position, Vec3());
}

TEST_F(Arrangements, AWideWindowMovesAndResizesNodes) {
    auto window = OpenWindow();
    BinderTest::Show(R"("rect": {"width": 732, "height": 1300}, "children": [
        {"name": "Page", "rect": {"width": 732}, "WidePlace": {"_right": -366, "_neighbour": "Chat"},
            "children": [{"name": "Chat", "rect": {"bottom": 0, "height": 340},
                "WidePlace": {"_right": 732, "_top": 40}}]},
        {"name": "Seat", "rect": {"y": 290, "width": 700, "height": 360}, "WidePlace": [
            {"_up": 200, "_growth": [-220, 0], "_scale": 1.5, "_turn": 90},
            {"_neighbour": "../Page/Chat", "_scale": 0.5, "_growth": [220, 0]}]},
        {"name": "Cards", "rect": {"width": 668, "height": 500},
            "TileGrid": {"spacing": 16, "fullRows": true}, "children": [
                {"name": "One", "rect": {"width": 326, "height": 90}},
                {"name": "Two", "rect": {"width": 326, "height": 90}}]}])");
    auto& page = *screen->Find("Page");
    auto& chat = *page.Find("Chat");
    // Returns the x of the page and that of the chat, and the height of the chat.
    auto places = [&](float width, bool hasChat) {
        // Resized isn't raised here, so the nodes have to notice the new width during the step.
        window->width = width;
        chat.SetActive(hasChat);
        App::Step(0);
        return Concat(page.Rect()->anchoredPosition->x, ' ', chat.Rect()->anchoredPosition->x, ' ',
            chat.Rect()->Size().y);
    };

    EXPECT_EQ(places(732, true), "0 0 340");
    // The page moves aside by 366 because its neighbour is active. The chat's height is 1300 less
    // the 40 kept free at the top.
    EXPECT_EQ(places(2311, true), "-366 732 1260");
    // Without its neighbour the page stays in the middle. The chat's own place depends on the
    // width alone, so it is the same while inactive.
    EXPECT_EQ(places(2311, false), "0 732 1260");
    EXPECT_EQ(places(732, true), "0 0 340");

    auto& seat = *screen->Find("Seat");
    auto& second = *screen->Find("Cards/Two");
    // Returns the y, width, scale and rotation of the seat, and the x and width of the second card.
    auto shapes = [&](float width, bool hasChat) {
        places(width, hasChat);
        // The width of the cards' node stays 668 whatever the window does, so the grid is told to
        // place its tiles again.
        Layout::Rebuild(*screen->Find("Cards"));
        return Concat(seat.Rect()->anchoredPosition->y, ' ', seat.Rect()->Size().x, ' ',
            seat.Place().scale->x, ' ', seat.Place().rotation->z, ", ", second.Rect()->anchoredPosition->x,
            ' ', second.Rect()->Size().x);
    };

    // Two cards of 326 and a gap of 16 fill the 668, and the second one's middle is (326 + 16) / 2
    // = 171 from the centre.
    EXPECT_EQ(shapes(732, false), "290 700 1 0, 171 326");
    // The first entry alone applies: 290 + 200 = 490 and 700 - 220 = 480. The cards' gap is 24
    // here, which leaves (668 - 24) / 2 = 322 for each.
    EXPECT_EQ(shapes(2311, false), "490 480 1.5 90, 173 322");
    // With the chat active both entries apply. Their growths cancel out, -220 + 220 = 0, and their
    // scales multiply, 1.5 * 0.5 = 0.75.
    EXPECT_EQ(shapes(2311, true), "490 700 0.75 90, 173 322");
    EXPECT_EQ(shapes(732, false), "290 700 1 0, 171 326");
}

TEST_F(Arrangements, NodesMovedInAWideWindowReturnToTheirPlaces) {
    auto window = OpenWindow();
    BinderTest::Show(R"("WideArrangement": {"_moves": [
            {"node": "Last", "to": "Wide"}, {"node": "First", "to": "Wide"}]},
        "children": [{"name": "First"}, {"name": "Middle"}, {"name": "Last"}, {"name": "Wide"}])");
    // Returns the children of the screen, and then those of the node Wide.
    auto order = [&](float width) {
        window->width = width;
        window->Resized.Raise();
        std::string names;
        // The children of Wide come after those of the screen, so the text shows both the parent
        // and the order. In the narrow window Wide has none.
        for (auto* parent : {screen, screen->Find("Wide")}) {
            for (auto* child : parent->Children()) names += Concat(child->name, ' ');
        }
        return names;
    };

    App::Step(0);
    // The nodes arrive in the order of the moves, Last before First, and not in that of the
    // screen.
    EXPECT_EQ(order(2311), "Middle Wide Last First ");
    // Going back must restore the original order, although Last was moved out before First.
    EXPECT_EQ(order(732), "First Middle Last Wide ");
}

TEST_F(Arrangements, ALineIsAsWideAsTheColumnsBelow) {
    auto window = OpenWindow();
    BinderTest::Show(R"("rect": {"height": 1300}, "children": [
        {"name": "Line", "rect": {"top": 0, "width": 668, "height": 80}, "ColumnsWidth": {}},
        {"name": "Cards", "rect": {"height": 500}, "TileGrid": {"spacing": 24, "fullRows": true},
            "children": [{"rect": {"width": 668, "height": 90}}, {"rect": {"width": 668, "height": 90}},
                {"rect": {"width": 668, "height": 90}}]}])");
    auto& line = *screen->Find("Line");
    auto& cards = *screen->Find("Cards");
    // Two columns need 2 * 668 + 24 = 1360 and three need 2052, so 1733 has room for two and 2311
    // for three.
    for (auto [width, columns] : {std::pair{732.f, 1}, {1733.f, 2}, {2311.f, 3}, {3034.f, 3}}) {
        screen->Rect()->SetSize({width, 1300});
        window->width = width;
        window->Resized.Raise();
        Layout::Rebuild(cards);

        // The line and the cards have different parents, so their edges are compared in world
        // coordinates.
        EXPECT_EQ(line.Rect()->WorldRect().Min().x, cards.Child(0).Rect()->WorldRect().Min().x) << width;
        EXPECT_EQ(line.Rect()->WorldRect().Max().x, cards.Child(columns - 1).Rect()->WorldRect().Max().x)
            << width;
    }
}

TEST_F(Arrangements, ANodeIsScaledToFitItsParent) {
    struct Case {
        Vec2 parent;
        const char* rest;
        Vec3 scale;  // of a node of 200 × 100
    };
    // The padding of 10 leaves 140 of 150, so the factors are 140 / 200 = 0.7 and 140 / 100 = 1.4.
    // MinimumSize takes 0.7 for both axes. MaximumSize would take 1.4 but ends at 1, whereas the
    // 1.4 stays when _scaleWhenLarger is false. Without an aspect setting each axis has its own
    // factor. A parent of 410 would allow 2 and 4 and gives the default scale, and so does a
    // parent of 5, which is smaller than the padding.
    const Case cases[] = {
        {{150, 150}, R"("_keepAspectRatio": "MinimumSize")", {0.7f, 0.7f, 1}},
        {{150, 150}, R"("_keepAspectRatio": "MaximumSize")", {1, 1, 1}},
        {{150, 150}, R"("_keepAspectRatio": "XConstraintToY", "_scaleWhenLarger": false)", {1.4f, 1.4f, 1}},
        {{150, 150}, R"("_defaultScale": 1)", {0.7f, 1.4f, 1}},
        {{410, 410}, R"("_defaultScale": 1)", {1, 1, 1}},
        {{5, 5}, R"("_defaultScale": 2)", {2, 2, 1}},
    };
    for (auto& [parent, rest, scale] : cases) {
        BinderTest::Show(Concat(R"("rect": {"width": 5, "height": 5}, "children": [
            {"name": "Child", "rect": {"width": 200, "height": 100},
                "UIModifyScaleToFitParent": {"_padding": 10, )",
            rest, "}}]"));
        screen->Rect()->SetSize(parent);
        App::Step(0);

        EXPECT_EQ(screen->Child(0).Place().scale, scale) << rest;
    }
}

TEST_F(Arrangements, ANodeCopiesTheSizeOfAnother) {
    BinderTest::Show(R"("rect": {"width": 400, "height": 600}, "children": [
        {"name": "Text", "rect": {"width": 20, "height": 30}, "RectTransMatchSize": {
            "_rectTransformToChange": "../Bubble",
            "_affectWidth": true, "_extraWidth": 10, "_clampWidth": [50, 100],
            "_affectHeight": true, "_onlyIncrease": true, "_nonNegativeSelf": true}},
        {"name": "Bubble", "rect": {"width": 5, "height": 5}},
        {"name": "Half", "FlexibleLayoutElement": {"_target": "PARENT", "_isWidth": true, "_width": 0.5}}])");
    auto& text = *screen->Find("Text")->Rect();
    auto bubble = [&](Vec2 size) {
        text.SetSize(size);
        App::Step(0);
        return screen->Find("Bubble")->Rect()->Size();
    };

    // The width is 20 + 10 = 30, raised to the lower limit of 50. The height has no extra.
    EXPECT_EQ(bubble({20, 30}), (Vec2{50, 30}));
    // 70 + 10 = 80 lies within the limits. The height stays at 30 from the call before, as it may
    // only increase, so the order of these calls matters.
    EXPECT_EQ(bubble({70, 10}), (Vec2{80, 30}));
    // 200 + 10 is cut to the upper limit of 100.
    EXPECT_EQ(bubble({200, 50}), (Vec2{100, 50}));

    // A text with a negative height is hidden by a vertical scale of 0, and the scale must return
    // once the height is positive again.
    bubble({200, -50});
    EXPECT_EQ(text.scale->y, 0);
    bubble({200, 60});
    EXPECT_EQ(text.scale->y, 1);

    // The width is half of the parent's 400, and follows when the parent becomes 500 wide.
    EXPECT_EQ(screen->Find("Half")->Rect()->Size(), (Vec2{200, 600}));
    screen->Rect()->SetSize({500, 600});
    App::Step(0);
    EXPECT_EQ(screen->Find("Half")->Rect()->Size().x, 250);
}

// ---- Other placements ----

TEST_F(Arrangements, ChildrenAreSpacedEvenlyOnACircle) {
    // The inactive child in the middle gets no place, so the four others are 90 degrees apart,
    // clockwise from the top.
    Show(R"("CircularLayout": {"_radius": 100})", {{10, 10}, {10, 10}, {-10, 10}, {10, 10}, {10, 10}});
    std::vector<Vec2> places;
    for (auto* child : screen->Children()) {
        Vec3 at = child->Place().position;
        // Sine and cosine leave tiny remainders, so the places are rounded before they are
        // compared.
        if (child->ActiveSelf()) places.push_back({std::round(at.x), std::round(at.y)});
    }
    EXPECT_EQ(places, (std::vector<Vec2>{{0, 100}, {100, 0}, {0, -100}, {-100, 0}}));
}

TEST_F(Arrangements, ANodeMovesToAHolderWhileTheStateIsOn) {
    BinderTest::Show(R"("MoveLayoutBinder": {
            "_dataSource": "@_flag", "_activeState": 1, "_group": 3, "_children": ["List/Card"]},
        "children": [
            {"name": "List", "children": [{"name": "Card"}]},
            {"name": "Slot", "active": false, "MoveLayoutHolderBinder": {"_group": 3}}])");
    App::Step(0);
    // The reference is taken before the move, because the path List/Card no longer leads to the
    // card afterwards.
    auto& card = *screen->Find("List/Card");
    auto parentName = [&] { return card.Parent()->name; };

    // The only holder of the group is inactive, so there is nowhere to go yet.
    vm->_flag.Set(true);
    EXPECT_EQ(parentName(), "List");

    // The state is already on, so the holder's appearance alone has to bring the card over,
    // without a step.
    screen->Find("Slot")->SetActive(true);
    EXPECT_EQ(parentName(), "Slot");

    vm->_flag.Set(false);
    EXPECT_EQ(parentName(), "List");
}

TEST_F(Arrangements, ASkewedNodeKeepsTheLengthOfItsSides) {
    BinderTest::Show(R"("rect": {"width": 400, "height": 400}, "children": [
        {"name": "Card", "rect": {"x": 50, "width": 100, "height": 100}, "Skewer": {}}])");
    auto& rect = *screen->Find("Card")->Rect();
    auto corner = [&] {
        App::Step(0);
        // Corner 2 is the upper right one: at first 50 + 50 = 100 to the right and 50 up.
        Vec3 at = rect.Corners()[2];
        return Vec2{std::round(at.x), std::round(at.y)};
    };

    EXPECT_EQ(corner(), (Vec2{100, 50}));

    // The field is reached by its name. The cast requires it to be a float, and the first
    // component of the node has to be the Skewer.
    Parts::TypeNamed("Skewer")->Field("_skewX")->ChangeValue(
        rect.node.Components()[0].get(), [](void* value) { *static_cast<float*>(value) = 45; });
    // The sides lean, but keep their length.
    EXPECT_EQ(corner(), (Vec2{135, 35}));

    // The skew must follow a move: the corner goes left by the same 50 as the node.
    rect.position = Vec3(0, 0);
    EXPECT_EQ(corner(), (Vec2{85, 35}));
}

TEST_F(Arrangements, ParallaxLayersFollowTheScrollView) {
    BinderTest::Show(R"("rect": {"width": 400, "height": 400},
        "ScrollRect": {"content": "Content", "movement": "Unrestricted"}, "children": [
            {"name": "Content", "rect": {"width": 4000, "height": 400}},
            {"name": "Hills", "ParallaxManager": {"_horizontal": true, "_parallaxAmount": 0.5,
                "_parallaxItems": [{"Item": "../Clouds", "ParallaxAmount": 0.1}]}},
            {"name": "Clouds"}])");
    // This step comes before the content moves, so that the layers have a starting point to shift
    // from.
    App::Step(0);

    screen->Find("Content")->Rect()->anchoredPosition = Vec2{100, 30};
    App::Step(0);

    // Hills moves by 100 * 0.5 = 50, and Clouds by its own amount, 100 * 0.1 = 10. The content's
    // 30 upwards has no effect, since only the horizontal direction is switched on.
    EXPECT_EQ(screen->Find("Hills")->Place().WorldPosition(), Vec3(50, 0));
    EXPECT_EQ(screen->Find("Clouds")->Place().WorldPosition(), Vec3(10, 0));
}

// ---- Binders ----

TEST_F(Arrangements, BoundNumbersSetPositionAndSize) {
    struct Case {
        const char* rest;
        std::optional<float> value;
        const char* read;
        float expected;
    };
    // ScaleX is given but not exposed, so the width must become 9 while the scale stays 1. That is
    // why the cases use this screen twice.
    constexpr const char* widthState = R"("MultipleRectTransformStatesBinder": {
        "_dataSource": "@_flag", "_states": [0], "exposedProperties": ["Width"],
        "_properties": [{"Width": 9, "ScaleX": 5}]})";
    // Anchors are kept between 0 and 1, so 1.3 ends at 1 and -0.2 at 0. On the circle, 0.25 is a
    // quarter turn from the top: x is 100 clockwise and -100 the other way. Half a turn would put
    // y at -100, but _staticY keeps it at 0. Equal limits make the random scale predictable.
    const Case cases[] = {
        {R"("AnchorsBinder": {"_maxX": "@_float"})", 1.3f, "anchorMaxX", 1},
        {R"("AnchorsBinder": {"_minY": "@_float"})", -0.2f, "anchorMinY", 0},
        {R"("RectTransformSizeBinder": {"_width": "@_float", "_multipyWidthBy": 2})", 50, "width", 100},
        {R"("PositionOnCircleBinder": {"_normalizedRange": "@_float", "_radius": 100, "_clockwise": true})",
            0.25f, "x", 100},
        {R"("PositionOnCircleBinder": {"_normalizedRange": "@_float", "_radius": 100})", 0.25f, "x", -100},
        {R"("PositionOnCircleBinder": {"_normalizedRange": "@_float", "_radius": 100, "_staticY": true})",
            0.5f, "y", 0},
        {R"("MultipleRectTransformValuesBinder": {"_dataSource": "@_float", "_anchoredPositionX": true})", 7,
            "x", 7},
        {R"("MultipleRectTransformValuesBinder": {"_dataSource": "@_float", "_rotationZ": true})", 7, "turn",
            7},
        {R"("TransformScaleBinder": {"_scale": "@_float"})", 3, "scale", 3},
        {R"("TransformRandomizer": {"transformType": "Scale", "min": 3, "max": 3})", {}, "scale", 3},
        {widthState, {}, "width", 9},
        {widthState, {}, "scale", 1},
        {R"("AnchorsStateBinder": {"_dataSource": "@_flag", "_maxActive": [0.5, 1]})", {}, "anchorMaxX",
            0.5f},
    };
    for (auto& [rest, value, read, expected] : cases) {
        BinderTest::Show(Concat(R"("rect": {"width": 20, "height": 20}, )", rest));
        App::Step(0);
        // The value is set after the binders have started, and no step follows, so it has to take
        // effect at once.
        if (value) vm->_float.Set(*value);
        auto& rect = *screen->Rect();
        // Every reading is collected for each case, and `at` below picks the one the case names.
        // It throws for a name that isn't in the map.
        std::map<std::string_view, float> seen{{"anchorMaxX", rect.anchorMax->x},
            {"anchorMinY", rect.anchorMin->y}, {"width", rect.sizeDelta->x}, {"x", rect.anchoredPosition->x},
            {"y", rect.anchoredPosition->y}, {"turn", rect.rotation->z}, {"scale", rect.scale->x}};

        EXPECT_NEAR(seen.at(read), expected, 1e-4) << rest;
    }
}
