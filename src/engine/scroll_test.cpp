/*
 * Tests ScrollRect and CellScroller in a running app with a hidden display. The fixture builds a
 * canvas with a view of 400 by 500 units, and each test adds the scrolling component that it
 * needs. Input comes from Hand or is posted as raw events, and takes effect when frames are
 * stepped. The tests then compare positions, velocities, clicks or cells with numbers that follow
 * from the sizes chosen here.
 */
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/cell_scroller.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/register.h"
#include "engine/scene.h"

using namespace Engine;

namespace {

// `view` points into the node tree, so it must not be used after the destructor has shut the app
// down.
struct Scrolling : testing::Test {
    Scrolling() {
        RegisterEngine();
        EventSystem::dragThreshold = 10;  // in case a test of the whole game ran before
        Display::OpenHidden(732, 1300);  // each pixel is a unit
        auto& canvas = Node::New("Canvas");
        canvas.Add<Canvas>();
        view = &Node::New("View", &canvas);
        view->Rect()->SetSize({400, 500});
        view->Add<Image>();
    }
    ~Scrolling() override { App::ShutDown(); }

    // Adds content of this height, which can be scrolled up and down.
    ScrollRect& AddContent(float height) {
        // The scroller gets no viewport, so its own node, the view, serves as one.
        auto& scroll = view->Add<ScrollRect>();
        auto& content = Node::New("Content", view);
        // With the pivot and the anchors at the top, `anchoredPosition.y` is 0 at the start and
        // grows as the content moves up. A height of 1500 leaves 1000 units hidden, so y goes from
        // 0 to 1000 while NormalizedY falls from 1 to 0.
        content.Rect()->pivot = Vec2{0.5f, 1};
        content.Rect()->SetEdges({0, 1}, {1, 1}, {0, -height}, {0, 0});
        scroll.content = content.Rect();
        scroll.horizontal = false;
        App::Step(Hand::FrameSeconds);
        return scroll;
    }
    static void StepFrames(int frames) {
        for (int i = 0; i < frames; ++i) App::Step(Hand::FrameSeconds);
    }
    Node* view;
};

// Tells whether a tap got through as a click or was used up by stopping the list.
struct ClickCounter : Component, IPointerClick {
    int count = 0;
    void OnPointerClick(PointerEvent&) override { ++count; }
};

struct Rows : CellScroller::ISource {
    CellScroller& scroller;
    Ref<Template> row = Template::Parse(R"({"name": "Row"})");

    explicit Rows(CellScroller& scroller) : scroller(scroller) {}
    int CellCount() override { return 10000; }
    // Even rows take 50 units and odd ones 30, so that a mistake in adding up unequal sizes shows.
    float CellSize(int i) override { return i % 2 ? 30 : 50; }
    ScrollerCell& CellFor(int index) override {
        auto& cell = scroller.ProvideCell(*row, 0);
        // A reused cell still has the name of its former row, so the name is set on each call. The
        // test finds rows by it.
        cell.node->name = Concat("Row ", index);
        return cell;
    }
};

}

TEST_F(Scrolling, ContentFollowsDragsAndSpringsBackAtItsEnd) {
    auto& scroll = AddContent(1500);
    EXPECT_EQ(scroll.NormalizedY(), 1);

    Hand::Drag("View", {0, 20}, 2);
    EXPECT_EQ(scroll.NormalizedY(), 1) << "Such a short movement is a click, not a drag";

    // The last argument keeps the button down, so the position can be checked before the content
    // moves on by itself.
    Hand::Drag("View", {0, 200}, 10, false);
    // The first two of the ten steps only begin the drag.
    EXPECT_NEAR(scroll.content->anchoredPosition->y, 160, 1);
    // 160 of the 1000 hidden units have passed: 1 - 0.16 = 0.84.
    EXPECT_NEAR(scroll.NormalizedY(), 0.84, 0.001);

    Hand::Release();
    float released = scroll.content->anchoredPosition->y;
    StepFrames(10);
    // The content goes on moving by itself.
    EXPECT_GT(scroll.content->anchoredPosition->y, released + 20);
    StepFrames(600);
    // An exact comparison works because OnLateTick sets a speed below 1 to 0, and so does the
    // spring once it reaches its target.
    EXPECT_EQ(scroll.velocity, Vec2());

    scroll.SetNormalizedY(1);
    // For example, a pull of 250 units beyond the edge moves the content by (1 - 1 / (250 * 0.55 /
    // 500 + 1)) * 500, about 108.
    Hand::Drag("View", {0, -300}, 10, false);
    EXPECT_LT(scroll.content->anchoredPosition->y, -50);
    // The farther the content is pulled beyond its end, the more it resists.
    EXPECT_GT(scroll.content->anchoredPosition->y, -200);
    Hand::Release();
    StepFrames(120);
    EXPECT_NEAR(scroll.content->anchoredPosition->y, 0, 1e-3);

    // A wheel event carries lines in the place of a position, so the pointer must be moved over
    // the view first. Two lines down give 2 * 160 = 320 units.
    Input::Post({Input::Event::Move, Input::Mouse, Screen::Size() / 2});
    Input::Post({Input::Event::Wheel, Input::Mouse, {0, -2}});
    StepFrames(1);
    EXPECT_NEAR(scroll.content->anchoredPosition->y, 320, 1e-3);
}

TEST_F(Scrolling, ATapOnAMovingListOnlyStopsIt) {
    auto& list = AddContent(5000);
    auto& card = Node::New("Card", &list.content->node);
    card.Rect()->FillParent();
    card.Add<Image>();
    auto& clicks = card.Add<ClickCounter>();
    auto& row = card.Add<ScrollRect>();  // moves the card sideways within the list
    row.content = Node::New("Cards", &card).Rect();
    row.content->FillParent();
    row.vertical = false;

    // In the second round the card's own ScrollRect lies between the pointer and the list. It
    // scrolls sideways, so it has to leave vertical drags to the list, and a press must still stop
    // the list.
    for (bool isInRow : {false, true}) {
        row.enabled = isInRow;
        clicks.count = 0;
        Hand::Drag("View", {0, 200});
        const float released = list.content->anchoredPosition->y;
        Hand::Drag("View", {0, 200});
        EXPECT_GT(list.content->anchoredPosition->y, released + 100) << "A moving list can be dragged on";

        // The list is still faster than 100 units per second, so OnDragPossible marks the press as
        // a drag and no click follows. The next tap finds the list at rest and counts.
        Hand::Tap("View");
        EXPECT_EQ(list.velocity, Vec2());
        EXPECT_EQ(clicks.count, 0);
        Hand::Tap("View");
        EXPECT_EQ(clicks.count, 1);
    }
}

// The second press looks like that of a double tap, and the first flick has put another button there.
TEST_F(Scrolling, TwoQuickFlicksBothMoveTheList) {
    auto& list = AddContent(5000);
    for (int i = 0; i < 50; ++i) {
        auto& button = Node::New("Button", &list.content->node);
        // Button i reaches from 100 * i to 100 * (i + 1) units below the top, so the fifty buttons
        // fill the content without gaps.
        button.Rect()->SetEdges({0, 1}, {1, 1}, {0, -100.f * float(i + 1)}, {0, -100.f * float(i)});
        button.Add<Image>();
        button.Add<ClickCounter>();
    }
    const Vec2 middle = Screen::Size() / 2;
    for (bool isSecond : {false, true}) {
        const float before = list.content->anchoredPosition->y;
        Input::Post({.kind = Input::Event::Down, .pointer = 0, .position = middle, .isSecond = isSecond});
        // The first move begins the drag, and the second one pulls the content 200 units further.
        // The press and the first move arrive in the same frame.
        for (float y : {20.f, 220.f}) {
            Input::Post({Input::Event::Move, 0, middle + Vec2{0, y}});
            StepFrames(1);
        }
        Input::Post({Input::Event::Up, 0, middle + Vec2{0, 220}});
        StepFrames(1);
        EXPECT_GT(list.content->anchoredPosition->y, before + 150);
    }
}

TEST_F(Scrolling, AVerticalWheelSkipsHorizontalLists) {
    auto& list = AddContent(1500);
    auto& row = Node::New("Row", &list.content->node);
    row.Rect()->pivot = Vec2{0.5f, 1};
    row.Rect()->SetSize({400, 500});
    row.Rect()->anchorMin = row.Rect()->anchorMax = Vec2{0.5f, 1};
    row.Add<Image>();
    auto& cards = Node::New("Cards", &row);
    cards.Rect()->SetSize({2000, 500});
    auto& carousel = row.Add<ScrollRect>();
    carousel.content = cards.Rect();
    carousel.vertical = false;
    auto turnWheel = [&](Vec2 lines) {
        Input::Post({Input::Event::Move, Input::Mouse, Screen::Size() / 2});
        Input::Post({Input::Event::Wheel, Input::Mouse, lines});
        StepFrames(1);
    };
    App::Step(Hand::FrameSeconds);
    float before = carousel.content->anchoredPosition->x;

    // WantsWheel of the carousel refuses a vertical turn, so the list takes it and moves by 160.
    // The row then still covers the upper 340 units of the view, so the pointer at 250 stays over
    // it for the next turn.
    turnWheel({0, -1});
    EXPECT_NEAR(list.content->anchoredPosition->y, 160, 1e-3);
    EXPECT_EQ(carousel.content->anchoredPosition->x, before);

    turnWheel({2, 0});
    EXPECT_NE(carousel.content->anchoredPosition->x, before);
    EXPECT_NEAR(list.content->anchoredPosition->y, 160, 1e-3);
}

TEST_F(Scrolling, AStrokeOnATouchpadTurnsOnePage) {
    auto& pages = AddContent(1000);
    int turned = 0;
    pages.showNeighbor = [&](int by) { turned += by; };
    auto strokeTouchpad = [&] {
        // The events go straight to OnWheel. Each one renews the time of the last, so a stroke may
        // take longer than 0.2 seconds and still counts once.
        PointerEvent event;
        for (int i = 0; i < 20; ++i) {
            event.wheel = {0, -0.3f};
            pages.OnWheel(event);
            App::Step(Hand::FrameSeconds);
        }
    };

    strokeTouchpad();
    EXPECT_EQ(turned, 1);

    // The pause must last at least 0.2 seconds, or the next stroke would count as part of the
    // first.
    StepFrames(20);
    strokeTouchpad();
    EXPECT_EQ(turned, 2);
}

TEST_F(Scrolling, ALongListCreatesOnlyItsVisibleCells) {
    auto& list = view->Add<CellScroller>();
    Rows rows(list);
    int createdCount = 0;
    auto counting = list.cellCreated.Connect([&](ScrollerCell&) { ++createdCount; });
    list.SetSource(&rows);
    list.spacing = 10;
    list.padding = Edges{0, 5, 0, 5};
    list.Reload();

    EXPECT_EQ(list.FirstVisible(), 0);
    // Two neighbouring rows and their spacing take 100 units, so ten rows fill the view.
    EXPECT_EQ(list.LastVisible(), 9);
    // The sum is 499500: both paddings and 5000 pairs of rows, without the spacing after the last
    // row and without the view's own height.
    EXPECT_EQ(list.ScrollSize(), 5 + 5000 * 100 - 10 + 5 - 500);

    // 37 and 100 have no common divisor, so the view's edges meet the pairs of rows at every whole
    // offset.
    for (float at = 0; at < 5000; at += 37) {
        list.SetPosition(at);
        StepFrames(1);
        auto visible = list.VisibleCells();
        ASSERT_FALSE(visible.empty());
        auto first = visible.front()->node->Rect()->WorldRect();
        auto last = visible.back()->node->Rect()->WorldRect();
        auto area = view->Rect()->WorldRect();
        // A spacing of 10 may lie at the edge of the view, and half a unit is left for rounding.
        EXPECT_GE(first.Max().y, area.Max().y - 10.5f);
        EXPECT_LE(last.y, area.y + 10.5f);
        EXPECT_EQ(visible.front()->node->name, Concat("Row ", list.FirstVisible()));
    }
    // At most 11 rows can touch the view at once, so this leaves one cell to spare.
    EXPECT_LE(createdCount, 12);

    // No frame runs before the check, so the jump must place its cells at once. Row 5000 begins at
    // 250005 and has its middle at 250030.
    list.JumpToIndex(5000, 0.5f, 0.5f, /*useSpacing=*/false);
    EXPECT_NEAR(
        Hand::Find("Row 5000").Rect()->WorldRect().Center().y, view->Rect()->WorldRect().Center().y, 0.1);

    int ended = 0;
    list.JumpToIndex(9999, 0, 0, /*useSpacing=*/false, CellScroller::Ease::EaseOut, 0.2f, [&] { ++ended; });
    // An eased jump must report its end later, and once. The 15 frames have to cover its 0.2
    // seconds.
    EXPECT_EQ(ended, 0);
    StepFrames(15);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(list.LastVisible(), 9999);
    EXPECT_LE(createdCount, 12);
}
