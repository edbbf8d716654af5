/*
 * Checks how scroll views and the binders on them move their content, by building small scenes
 * from JSON and reading back where nodes come to rest. The fixture `ScrollViews` makes a row or a
 * column of equal slides. A test then drags the view, sets an observable of the view model `vm` or
 * calls a part directly, runs frames, and compares positions in units. What the binders report
 * comes back through the same `vm`: `_number` and `_flag` hold written values, and `doneCount`
 * counts calls of `_done`. Frames have a fixed length, so a test must run enough of them before it
 * reads a position that a tween leads to.
 */
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "framework/binders/auto_scroll.h"
#include "framework/binders/enhanced_scroller_binder.h"
#include "framework/binders/snapping_scrollers.h"
#include "framework/binders/tween_testing.h"

using namespace Harbix;

namespace {

// Two slides with the same id are equal even if they are different objects. The chat test makes
// new objects for each call, also for ids that the list already holds.
struct Slide : ModelBase {
    int id;
    explicit Slide(int id) : id(id) {}
    bool Equals(const Slide& other) const { return id == other.id; }
};
// The cell of the chat test, and a plain part of each slide in the other scenes. The id of its
// model serves both as the name of the node and as the height of the cell, so one number tells a
// test which cell it sees and how tall it should be.
struct SlideVM : ViewModel<Slide>, IMeasuredCell {
    static void Describe(PartFields&) {}
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        node->name = Concat(Model()->id);
    }
    // A model with the id 50 gets a cell 50 units high. The width stays 0 because the list runs
    // from top to bottom.
    Vec2 GetCellSize(const Ref<Object>& model) override { return {0, float(model.As<Slide>()->id)}; }
};

// Shows a view of 300 × 300 units in the middle of the screen. Its content is a row or a column of slides,
// which have the same size.
struct ScrollViews : TweenTest {
    ScrollViews() {
        REGISTER_PARTS(SlideVM);
        Display::OpenHidden(366, 650);  // a pixel is two units
        // `ScrollOffsetAfter` divides by the same number. If one changes, the other must change
        // too.
        SetFrameLength(0.05);
    }
    ~ScrollViews() override { EventSystem::Reset(); }

    // `scroll` is the part that scrolls, such as `Wide` or `Tall`. `viewParts` adds parts to the view, and
    // `slideParts` adds parts to each slide.
    void Show(int count, const char* scroll, std::string viewParts, std::string slideParts = "") {
        // The direction comes from the text of `scroll`, which must contain exactly this, with the
        // one space. Anything else is built as a column.
        const bool isRow = std::string_view(scroll).find("\"vertical\": false") != std::string_view::npos;
        // The pivot lies at the end where scrolling begins, left or top, so the content's position
        // is 0 at first. The fitter makes it as long as its slides: four slides give 1200 units,
        // of which 900 are hidden by the view of 300.
        const char* content = isRow ? R"("rect": {"left": 0, "width": 300, "pivot": [0, 0.5]},
                "LayoutGroup": {"direction": "Row"}, "SizeFitter": {"horizontalFit": "PreferredSize"})"
                                    : R"("rect": {"top": 0, "height": 300, "pivot": [0.5, 1]},
                "LayoutGroup": {"direction": "Column"}, "SizeFitter": {"verticalFit": "PreferredSize"})";
        std::string slides;
        for (int i = 0; i < count; ++i) {
            // `slideParts` follows the last part directly, so it has to begin with a comma.
            // `viewParts` must not, because the comma before it is added below.
            slides += Concat(i ? "," : "", R"({"name": "Slide)", i,
                R"(", "rect": {"width": 300, "height": 300}, "Image": {}, "SlideVM": {})", slideParts, "}");
        }
        BinderTest::Show(Concat(R"("Canvas": {}, "children": [
            {"name": "View", "rect": {"width": 300, "height": 300}, "RectMask": {}, )",
            scroll, viewParts.empty() ? "" : ", ", viewParts, R"(, "children": [{"name": "Content", )",
            content, R"(, "children": [)", slides, "]}]}]"));
        // The layout needs frames to give the content its size. Offsets read earlier could be
        // those of an empty content.
        RunFrames(3);
    }
    // How far the content has moved from its first position, in units.
    float ScrollOffset() {
        Vec2 at = screen->Find("View/Content")->Rect()->anchoredPosition;
        // A column moves up, to a positive y, and a row moves left, to a negative x. A row at x =
        // -600 thus gives 600. This works because the content moves along one axis and the other
        // coordinate stays 0.
        return std::round(at.y != 0 ? at.y : -at.x);
    }
    // Runs frames for so many seconds. Returns how far the content has moved since the beginning.
    float ScrollOffsetAfter(double seconds) {
        // 0.5 seconds give 10 + 2 = 12 frames. The two extra frames also make up for the cast,
        // which cuts off the fraction when a quotient such as 0.3 / 0.05 falls just short of a
        // whole number.
        RunFrames(int(seconds / 0.05) + 2);
        return ScrollOffset();
    }
    static constexpr const char* Wide = R"("ScrollRect": {"content": "Content", "vertical": false})";
    static constexpr const char* Tall = R"("ScrollRect": {"content": "Content", "horizontal": false})";
};

}

// ---- Carousels ----

TEST_F(ScrollViews, ACarouselTurnsOneSlideAtATime) {
    // The drags build on each other, beginning at slide 0. 20 pixels are too few to turn a slide.
    // The second 60 and the last -60 pull against the last and the first slide, so the index
    // stays.
    const struct {
        float pixels;  // how far the player drags forward
        int index;  // the slide at which the carousel comes to rest
    } drags[] = {{60, 1}, {20, 1}, {130, 2}, {60, 2}, {-60, 1}, {-120, 0}, {-60, 0}};
    for (bool isUpright : {false, true}) {
        Show(3, isUpright ? Tall : Wide,
            R"("CarouselBinder": {"_slideIndexSource": "@_number", "_tweenTime": 0.2})");
        for (auto& [pixels, index] : drags) {
            // Forward means that the finger moves up on a column and to the left on a row, the way
            // the content goes.
            Hand::Drag("View", isUpright ? Vec2{0, pixels} : Vec2{-pixels, 0});
            EXPECT_EQ(ScrollOffsetAfter(0.5), 300 * index) << pixels;
            EXPECT_EQ(vm->_number, index) << pixels;
        }

        // The observable works both ways: the drags above have written it, and now it moves the
        // carousel, here over two slides at once.
        vm->_number.Set(2);
        EXPECT_EQ(ScrollOffsetAfter(0.5), 600);
        screen->DestroyNow();
    }
}

TEST_F(ScrollViews, ACarouselFollowsTheNumberOfItsSlides) {
    Show(4, Wide, R"("CarouselBinder": {"_slideCountSource": "@_number", "_slideIndex": 3,
        "_multiSwipe": true, "_touchState": "@_flag", "_tweenTime": 0.2})");
    // The index 3 is valid with four slides and gives 3 * 300 = 900. With two slides the last
    // index is 1, so the carousel goes back to 300.
    vm->_number.Set(4);
    EXPECT_EQ(ScrollOffsetAfter(0.5), 900);
    vm->_number.Set(2);
    EXPECT_EQ(ScrollOffsetAfter(0.5), 300);

    // With _multiSwipe, the carousel goes one slide farther than the player has dragged it.
    vm->_number.Set(4);
    // The hand stays down, so that `_touchState` can be seen as true before the release. The drag
    // starts at slide 1 and leads towards slide 2. One farther is slide 3, at 900.
    Hand::Drag("View", {-140, 0}, /*frames=*/4, /*release=*/false);
    EXPECT_TRUE(vm->_flag);
    Hand::Release();
    EXPECT_EQ(ScrollOffsetAfter(0.5), 900);
    EXPECT_FALSE(vm->_flag);
}

TEST_F(ScrollViews, TheMiddleSlideIsTheLargest) {
    Show(3, Wide, R"("ScalableCarouselBinder": {"_slideIndex": 1, "_centerSlide": true})",
        R"(, "ScalableCarouselElement": {})");
    // The scene gives no scale, so 0.9 for the neighbours of the middle slide is a default of the
    // parts.
    for (auto [slide, scale] : {std::pair(0, 0.9f), {1, 1.f}, {2, 0.9f}}) {
        EXPECT_NEAR(screen->FindDeep(Concat("Slide", slide))->Place().scale->x, scale, 0.001);
    }
}

// ---- Rows that snap ----

TEST_F(ScrollViews, ARowSnapsToItsItems) {
    // Both kinds of scroller take these fields. The text is completed below with `"vertical":
    // false`, by which `Show` recognizes a row.
    const char* rest =
        R"("content": "Content", "_goIndex": "@_number", "_animationTime": 0.2, "_onIndexReached": "@_done")";
    for (bool isEndless : {false, true}) {
        const char* beginning = isEndless ? R"("InfiniteScroller": {"_itemSize": 300, "_space": 0, )"
                                          : R"("CenteringScroller": {)";
        const std::string scroll = Concat(beginning, rest, R"(, "vertical": false})");
        Show(4, scroll.c_str(), "");
        auto& scroller = Part<CenteringScroller>("View");
        // Waits until the row is at rest, and returns the name of the item in the middle.
        auto middle = [&] {
            // The wait is longer than the animation of 0.2 seconds. The view is in the middle of
            // the screen, so the item at rest in its middle has a world x of about 0. "none" means
            // that the row stopped between two items.
            ScrollOffsetAfter(0.6);
            for (auto* item : screen->Find("View/Content")->Children()) {
                if (std::abs(item->Place().WorldPosition().x) < 1) return item->name.Str();
            }
            return std::string("none");
        };
        EXPECT_EQ(middle(), "Slide0");

        vm->_number.Set(2);
        EXPECT_EQ(middle(), "Slide2");
        EXPECT_GT(vm->doneCount, 0);

        Hand::Drag("View", {-100, 0}, 10);
        EXPECT_EQ(middle(), "Slide3");
        EXPECT_EQ(vm->_number, 3);

        // Slide 3 is the last one. The endless row goes on to slide 0, and the other one stays
        // where it is.
        scroller.GoToNextIndex();
        EXPECT_EQ(middle(), isEndless ? "Slide0" : "Slide3");
        // Without a tween the row is at slide 0 at once, so the step back starts from there and
        // not from an item on the way.
        scroller.GoToIndex(0, /*tween=*/false);
        scroller.GoToPreviousIndex();
        EXPECT_EQ(middle(), isEndless ? "Slide3" : "Slide0");
        screen->DestroyNow();
    }
}

// ---- To an item ----

TEST_F(ScrollViews, AutoScrollAlignsAnItemWithTheView) {
    using enum AutoScrollAnchorPoint;
    // The view is 400 long and the content 1200, so the offset lies between 0 and 800. Slide 1
    // covers 300 to 600: START gives 300, MIDDLE 450 - 200 = 250, END 600 - 400 = 200. Slide 0 at
    // END would give -100 and slide 3 at START 900, and both are limited to the range.
    const struct {
        int item;
        AutoScrollAnchorPoint anchor;
        float scrolled;
    } cases[] = {{1, START, 300}, {1, MIDDLE, 250}, {1, END, 200}, {0, END, 0}, {3, START, 800}};
    for (bool isUpright : {false, true}) {
        Show(4, isUpright ? Tall : Wide, "");
        // In a view as long as a slide, all three anchors would give the same offset.
        screen->Find("View")->Rect()->SetSize({400, 400});
        RunFrames(2);

        for (auto& [item, anchor, scrolled] : cases) {
            auto& scroll = Part<ScrollRect>("View");
            const AutoScrollHelper helper{&scroll, screen->FindDeep(Concat("Slide", item))->Rect(), anchor};
            // With a duration of 0 the view has to arrive during this call, since no frame runs
            // before the check.
            scroll.Start(helper.AutoScroll(0));
            EXPECT_EQ(ScrollOffset(), scrolled) << isUpright << item;
        }
        screen->DestroyNow();
    }
}

TEST_F(ScrollViews, AViewModelCanScrollToAnItem) {
    // The item begins at 700, and START puts it at the upper edge of the view. It is the last
    // child, so the offset of -10 applies as well, which makes 690.
    BinderTest::Show(R"("children": [{"name": "View", "rect": {"width": 300, "height": 300},
        "ScrollRect": {"content": "Content", "horizontal": false}, "children": [
            {"name": "Content", "rect": {"top": 0, "height": 1200, "pivot": [0.5, 1]}, "children": [
                {"name": "Item", "rect": {"top": 700, "height": 100}, "ScrollToBinder": {
                    "_centerHandler": "@_number", "_centerHandlerExpectedInt": 7, "_anchorPoint": "START",
                    "_conditionalScrollOffset": [0, -10], "_scrollOffsetCondition": "IF_LAST",
                    "_tweenTime": 1, "_inputDisabledWhileSrolling": true, "_onComplete": "@_done"}}]}]}])");
    auto& scroll = Part<ScrollRect>("View");

    vm->_number.Set(7);
    // This is about halfway through the tween of one second: the view is moving, input is off, and
    // `_onComplete` hasn't been called.
    ScrollOffsetAfter(0.4);
    EXPECT_FALSE(*scroll.enabled);
    EXPECT_GT(ScrollOffset(), 100);
    EXPECT_EQ(vm->doneCount, 0);

    // When the view model cancels its call, the view jumps to the item at once.
    vm->_number.Set(0);
    EXPECT_TRUE(*scroll.enabled);
    EXPECT_EQ(ScrollOffset(), 690);
    EXPECT_EQ(vm->doneCount, 1);

    // While the item is inactive, the view waits.
    auto& item = *screen->Find("View/Content/Item");
    scroll.SetNormalizedY(1);
    item.SetActive(false);
    vm->_number.Set(7);
    // 1.2 seconds would be enough for the whole tween, so an offset of 0 shows that it hasn't
    // begun.
    EXPECT_EQ(ScrollOffsetAfter(1.2), 0);
    item.SetActive(true);
    EXPECT_EQ(ScrollOffsetAfter(1.2), 690);
    EXPECT_EQ(vm->doneCount, 2);
}

// ---- Binders ----

TEST_F(ScrollViews, AViewModelCanScrollToAPercentage) {
    for (auto* binder : {R"("ScrollRectBinder": {"_delegate": "@_float", "_tweenTime": 0.1})",
             R"("ScrollPercentBinder": {"_percentSource": "@_float"})"}) {
        for (bool isUpright : {false, true}) {
            Show(4, isUpright ? Tall : Wide, binder);
            // The value is a fraction of the content's length, not of the way it can scroll. 0.5
            // is the point 600 of 1200, a progress of 600 / 900. 1 would be 1200, but the view
            // ends at 900.
            for (auto [part, place] : {std::pair(0.5f, 600.f), {1.f, 900.f}, {0.f, 0.f}}) {
                vm->_float.Set(part);
                EXPECT_EQ(ScrollOffsetAfter(0.3), place) << binder;
            }
            screen->DestroyNow();
        }
    }
}

TEST_F(ScrollViews, AStateTurnsScrollingOnAndOff) {
    Show(2, Wide, R"("ScrollRectStateBinder": {"_dataSource": "@_flag", "_activeState": 1})");
    auto& scroll = Part<ScrollRect>("View");
    for (bool on : {true, false, true}) {
        vm->_flag.Set(on);
        EXPECT_EQ(*scroll.enabled, on);
        EXPECT_EQ(*scroll.horizontal, on);
        // The row has its vertical axis off from the start. Turning the state on must not turn
        // that axis on.
        EXPECT_FALSE(*scroll.vertical);
    }
}

TEST_F(ScrollViews, ReachingAndLeavingTheEndsRaisesEvents) {
    Show(4, Wide, R"("ScrollEdgesTriggerBinder": {"_maximumOffset": 100, "_minimumOffset": 100,
        "_maximumReached": "@_done", "_minimumLeft": "@_done"})");
    auto& scroll = Part<ScrollRect>("View");
    std::string callCounts;  // how many calls each step has caused
    // The position is the part times 1200, and an end is near within 100 units. 0.05 gives 60,
    // still near the left end. 600 leaves it: one call. 1140 reaches the right end: one call. 1188
    // is still near it. 1080 leaves it, but `_maximumLeft` isn't bound. 1200 reaches it again: one
    // call.
    for (float part : {0.05f, 0.5f, 0.95f, 0.99f, 0.9f, 1.f}) {
        scroll.SetNormalizedX(part);
        RunFrames(1);
        callCounts += Concat(std::exchange(vm->doneCount, 0));
    }
    EXPECT_EQ(callCounts, "011001");
}

TEST_F(ScrollViews, APictureGrowsWhileTheListIsPulled) {
    for (auto [adaptation, size] : {std::pair("SIZE", 390.f), {"SCALE", 390.f}}) {
        Show(4, Tall, "",
            Concat(R"(, "AdaptWithScrollEdge": {"_edge": "TOP", "_adaptation": ")", adaptation, "\"}"));
        auto& scroll = Part<ScrollRect>("View");
        // Otherwise the view could pull the content back into its bounds before the picture is
        // measured.
        scroll.movement = ScrollRect::Movement::Unrestricted;
        auto& picture = *screen->FindDeep("Slide0")->Rect();
        // SIZE changes the first factor and SCALE the second, so the product fits both cases.
        auto height = [&] { return std::round(picture.Size().y * picture.scale->y); };

        // The hidden length is 900, so 1.1 pulls the list 90 units past its top, and 300 + 90 =
        // 390. At 0.9 the list is scrolled the other way, and the picture has its own height.
        scroll.SetNormalizedY(1.1f);
        App::Step(0);
        EXPECT_EQ(height(), size) << adaptation;

        scroll.SetNormalizedY(0.9f);
        App::Step(0);
        EXPECT_EQ(height(), 300) << adaptation;
        screen->DestroyNow();
    }
}

// ---- Sections ----

TEST_F(ScrollViews, OpeningASectionClosesTheOthers) {
    std::string sections;
    for (int i : {0, 1, 2}) {
        const char* source = i == 2 ? "\"@_flag\"" : "{}";
        sections += Concat(i ? "," : "", R"({"name": ")", i,
            R"(", "AccordionBinder": {"_tweenTime": 0.3, "_enableCollapse": true, "_expandSource": )", source,
            "}}");
    }
    BinderTest::Show(Concat(R"("AccordionManager": {}, "children": [)", sections, "]"));
    auto section = [&](int i) { return screen->Child(size_t(i)).Get<ObservableBehaviour>(); };
    // An "x" for each open section, and a dot for each closed one.
    auto states = [&] {
        std::string all;
        for (int i : {0, 1, 2}) {
            Observer state(section(i), "_expandState");
            // The callback has to run during this call with the present value, because `all` is
            // returned right after the loop.
            state.BindEnum([&](int value) { all += value ? 'x' : '.'; });
        }
        return all;
    };
    EXPECT_EQ(states(), "x..");

    Observer(section(1), "_expandAction").InvokeAction();
    EXPECT_EQ(states(), ".x.");
    EXPECT_EQ(Observer(section(1), "_expandTime").GetValue<float>(), 0.3f);
    // The section that closes has a delay of half the tween time of 0.3.
    EXPECT_EQ(Observer(section(0), "_delayTime").GetValue<float>(), 0.15f);

    vm->_flag.Set(true);
    EXPECT_EQ(states(), "..x");

    // Opening section 0 closes section 2, which writes false back into the observable that opened
    // it.
    Observer(section(0), "_expandAction").InvokeAction();
    EXPECT_FALSE(vm->_flag);

    // The section is already open. With `_enableCollapse` the same action closes it, and no other
    // section opens instead.
    Observer(section(0), "_expandAction").InvokeAction();
    EXPECT_EQ(states(), "...");
}

TEST_F(ScrollViews, HeadersStickToTheTopOfTheView) {
    Show(4, Tall, R"("StickyHeaderManager": {})", R"(, "children": [
        {"name": "Head", "rect": {"top": 0, "height": 40}, "StickyHeader": {"_headerContent": "Text"},
            "children": [{"name": "Text", "rect": {"top": 0, "height": 40}}]}])");
    std::vector<Node*> texts;
    for (int i = 0; i < 4; ++i) texts.push_back(screen->FindDeep(Concat("Slide", i))->FindDeep("Text"));
    // Scrolls the content. Returns how far the upper edge of each visible header lies below that of the view.
    auto headersAt = [&](float scrolled) {
        screen->Find("View/Content")->Rect()->anchoredPosition = Vec2{0, scrolled};
        App::Step(0);
        std::string all;
        for (auto* text : texts) {
            // The view's upper edge is at the world y 150. A header is 40 high, so down to -40 a
            // part of it is still in view.
            float below = std::round(150 - text->Rect()->WorldRect().Max().y);
            if (below > -40 && below < 300) all += Concat(below, ' ');
        }
        return all;
    };
    EXPECT_EQ(headersAt(0), "0 ");
    EXPECT_EQ(headersAt(100), "0 200 ");
    // The second slide's header is at 300 - 280 = 20. The first one has to end there, so it begins
    // at 20 - 40 = -20.
    EXPECT_EQ(headersAt(280), "-20 20 ");  // the next header pushes the first one out
    EXPECT_EQ(headersAt(320), "0 280 ");
    EXPECT_EQ(headersAt(0), "0 ");
}

TEST_F(ScrollViews, AFooterOutOfViewSticksToTheNearestEdge) {
    BinderTest::Show(R"("children": [{"name": "View", "rect": {"width": 300, "height": 300},
        "ScrollRect": {"content": "Content", "horizontal": false}, "children": [
            {"name": "Content", "rect": {"top": 0, "height": 1200, "pivot": [0.5, 1]}, "children": [
                {"name": "Place", "rect": {"top": 430, "height": 40}, "StickyFooter": {
                    "_content": "Text", "_isSticky": "@_flag", "_pixelFix": 0},
                    "children": [{"name": "Text"}]}]}]}])");
    auto& text = *screen->FindDeep("Text");
    // The footer's own place is 430 below the top of the content. Without scrolling that is below
    // the view, so it sticks at 300 - 40 = 260. At 200 it lies freely at 230. At 500 it would be
    // at -70 and sticks at 0. The last case checks that it comes loose again.
    const struct {
        float scrolled;
        float below;  // how far the footer's upper edge lies below that of the view
        bool isStuck;
    } cases[] = {{0, 260, true}, {200, 230, false}, {500, 0, true}, {200, 230, false}};
    for (auto& [scrolled, below, isStuck] : cases) {
        screen->Find("View/Content")->Rect()->anchoredPosition = Vec2{0, scrolled};
        App::Step(0);
        EXPECT_EQ(150 - text.Rect()->WorldRect().Max().y, below) << scrolled;
        EXPECT_EQ(text.Rect()->Size(), (Vec2{300, 40}));
        EXPECT_EQ(vm->_flag, isStuck);
    }
}

// ---- Long lists ----

TEST_F(ScrollViews, AFullChatStaysInPlaceWhenCellsAreAdded) {
    BinderTest::Show(R"("templates": {"Cell": {"name": "cell", "SlideVM": {}}}, "Canvas": {}, "children": [
        {"name": "Chat", "rect": {"width": 300, "height": 300}, "Image": {},
            "InverseDirectionEnhancedScrollerBinder": {"_templates": [{"viewObject": "Cell"}]}}])");
    RunFrames(3);
    auto& chat = Part<InverseDirectionEnhancedScrollerBinder>("Chat");
    auto models = [](std::initializer_list<int> ids) {
        std::vector<Ref<Slide>> all;
        for (int id : ids) all.push_back(Make<Slide>(id));
        return all;
    };
    // Each visible cell as its size, and how far its lower edge lies above that of the view: "50@60 ".
    auto visibleCells = [&] {
        RunFrames(2);
        std::string all;
        for (auto* cell : chat.VisibleCells()) {
            auto rect = cell->node->Rect()->WorldRect();
            // Only cells that have a height and show a slide count.
            if (rect.height > 0 && cell->node->Get<SlideVM>()) {
                // The lower edge of the view is at the world y -150.
                all += Concat(cell->node->name, '@', std::round(rect.y + 150), ' ');
            }
        }
        return all;
    };

    chat.OnData(models({50, 60}), ObservableActionType::CLEAR_AND_ADD_RANGE);
    EXPECT_EQ(visibleCells(), "50@60 60@0 ");
    chat.OnData(models({70}), ObservableActionType::ADD_RANGE);
    EXPECT_EQ(visibleCells(), "50@130 60@70 70@0 ");
    // INSERT_RANGE gets the whole list, with the older models in front. 201 begins at 130 + 50 =
    // 180 and reaches beyond the upper edge at 300, so 200 is out of view.
    chat.OnData(models({200, 201, 50, 60, 70}), ObservableActionType::INSERT_RANGE);
    EXPECT_EQ(visibleCells(), "201@180 50@130 60@70 70@0 ");
    // Once the cells fill the view, a new one at the end doesn't move the others.
    chat.OnData(models({80}), ObservableActionType::ADD_RANGE);
    EXPECT_EQ(visibleCells(), "201@180 50@130 60@70 70@0 ");
    // The first model is the newest one, at the lower end of the list. It is below the view here,
    // not above it.
    EXPECT_EQ(chat.FirstModel().As<Slide>()->id, 80);
    EXPECT_FALSE(chat.IsAboveView(chat.FirstModel()));
    chat.ScrollToEndImmediately();
    EXPECT_EQ(visibleCells(), "201@260 50@210 60@150 70@80 80@0 ");

    // Older models arrive while the player is dragging. The drag goes on from the same cells.
    Hand::Drag("Chat", {0, -70}, /*frames=*/7, /*release=*/false);
    EXPECT_EQ(visibleCells(), "201@180 50@130 60@70 70@0 ");
    chat.OnData(models({202, 203, 204, 200, 201, 50, 60, 70, 80}), ObservableActionType::INSERT_RANGE);
    // The hand goes 5 pixels farther down than before, which is 10 units: 201 moves from 180 to
    // 170, although three models were added in front of it.
    Input::Post({Input::Event::Move, Input::Mouse, Hand::Middle(*chat.node) - Vec2{0, 75}});
    EXPECT_EQ(visibleCells(), "201@170 50@120 60@60 70@-10 ");
    Hand::Release();

    chat.OnData(models({}), ObservableActionType::CLEAR);
    EXPECT_EQ(visibleCells(), "");
    EXPECT_EQ(chat.FirstModel(), nullptr);
}
