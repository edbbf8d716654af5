/*
 * Checks in which order hooks run, that a component outlives a failing tick, and how places and
 * rectangles follow their parents. Part and the reporter of the failing-tick test write to the
 * global hookCalls. ConsumeLog empties it, so each expectation sees just the calls since the one
 * before.
 */
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/lifecycle.h"
#include "engine/scene.h"

using namespace Engine;

namespace {

std::vector<std::string> hookCalls;

struct Part : Component {
    void OnLoaded() override { LogEvent("loaded"); }
    void OnCreated() override { LogEvent("created"); }
    void OnEnabled() override { LogEvent("enabled"); }
    void OnStarted() override { LogEvent("started"); }
    void OnDisabled() override { LogEvent("disabled"); }
    void OnDestroyed() override { LogEvent("destroyed"); }
    void LogEvent(const char* event) { hookCalls.push_back(Concat(node->name, " ", event)); }
};
struct Ticker : Component {
    int ticks = 0;

protected:
    // Being protected, it can't be named in Node, and Node::Overrides takes that as an override.
    void OnTick() override {
        ++ticks;
        throw InvalidOperation("a tick that fails");
    }
};

struct SizeWatcher : Component {
    int changeCount = 0;

protected:
    void OnRectChanged() override { ++changeCount; }
};

struct Life : testing::Test {
    ~Life() override { Scene::UnloadAll(); }
    std::vector<std::string> ConsumeLog() { return std::exchange(hookCalls, {}); }
    using Lines = std::vector<std::string>;
};

}

TEST_F(Life, HooksComeInOrderAndOnlyOnce) {
    auto& parent = Node::New("a");
    {
        Lifecycle::Building building(parent);
        parent.Add<Part>();
        Node::New("b", &parent).Add<Part>();
        Node& off = Node::New("off", &parent);
        off.SetActive(false);
        off.Add<Part>();
        EXPECT_EQ(ConsumeLog(), Lines{});
    }
    // Hooks wait until `building` is gone. Then all three nodes are loaded before the first is
    // created, and "off", which is inactive, gets no more than that.
    EXPECT_EQ(ConsumeLog(),
        (Lines{"a loaded", "b loaded", "off loaded", "a created", "a enabled", "b created", "b enabled"}));

    App::Step(0.1);
    EXPECT_EQ(ConsumeLog(), (Lines{"a started", "b started"}));

    parent.SetActive(false);
    parent.SetActive(true);
    App::Step(0.1);
    // OnStarted doesn't come a second time.
    EXPECT_EQ(ConsumeLog(), (Lines{"a disabled", "b disabled", "a enabled", "b enabled"}));

    Weak<Node> gone(&parent);
    parent.Destroy();
    // Destroy waits for the end of the frame, so the node is still there until Step.
    EXPECT_TRUE(gone);
    App::Step(0.1);
    EXPECT_FALSE(gone);
    EXPECT_EQ(ConsumeLog(), (Lines{"a disabled", "b disabled", "b destroyed", "a destroyed"}));
}

TEST_F(Life, AFailingTickIsReportedAndTheComponentLivesOn) {
    MainThread::SetReporter(
        [](std::string_view where, const std::exception_ptr&) { hookCalls.push_back(std::string(where)); });
    auto& ticker = Node::New("n").Add<Ticker>();

    EXPECT_EQ(Node::TicksOf<Part>(), 0);
    App::Step(0.1);
    App::Step(0.1);

    MainThread::SetReporter(nullptr);
    EXPECT_EQ(ticker.ticks, 2);
    EXPECT_EQ(ConsumeLog(), (Lines{"n: OnTick", "n: OnTick"}));
}

TEST_F(Life, RectanglesFollowTheirParents) {
    auto& parent = Node::New("parent");
    parent.Rect()->SetRootSize({400, 200});
    auto& child = Node::New("child", &parent);
    auto& rect = *child.Rect();
    rect.anchorMin = Vec2{0, 0};
    rect.anchorMax = Vec2{1, 0.5f};
    rect.offsetMin = Vec2{10, 20};
    rect.offsetMax = Vec2{-10, 0};
    // Left is 0 + 10 and right 400 − 10, so the width is 380. Bottom is 0 + 20 and top 0.5 · 200 +
    // 0, so the height is 80.
    EXPECT_EQ(rect.Size(), (Vec2{380, 80}));
    EXPECT_EQ(*rect.sizeDelta, (Vec2{-20, -20}));
    // Measured between the centres: the child's is at (200, 60) and the parent's at (200, 100).
    EXPECT_EQ(*rect.position, Vec3(0, -40));

    parent.Rect()->SetRootSize({800, 200});
    EXPECT_EQ(rect.Size(), (Vec2{780, 80}));
    EXPECT_EQ(rect.WorldRect(), (Rect{-390, -80, 780, 80}));

    rect.position = Vec3(5, 0);
    // The middle of the anchors is at a quarter of the height, 50 below the parent's centre, so y
    // = 0 gives 50.
    EXPECT_EQ(*rect.anchoredPosition, (Vec2{5, 50}));
}

TEST_F(Life, MovingARectangleDoesNotReportANewSize) {
    auto& node = Node::New("card", &Node::New("page"));
    node.Parent()->Rect()->SetRootSize({1360, 200});
    auto& sized = node.Add<SizeWatcher>();

    // With these left edges, the distance between the edges is never exactly 668.1, because of rounding.
    for (float left : {0.f, 692.07f, 33.3f, 0.f}) node.Rect()->SetSpan(0, left, 668.1f);
    // Only the first span changes the size. The later ones move the node, and their rounding
    // errors mustn't count.
    EXPECT_EQ(sized.changeCount, 1);

    node.Rect()->SetSpan(0, 0, 668);
    EXPECT_EQ(sized.changeCount, 2);
}

TEST_F(Life, ChangingTheParentKeepsTheWorldPosition) {
    auto& parent = Node::New("parent");
    parent.Place().position = Vec3(10, 20);
    parent.Place().rotation = Vec3(0, 0, 90);
    parent.Place().scale = Vec3(2, 2, 1);
    auto& child = Node::New("child", nullptr, false);
    child.Place().position = Vec3(1, 2);

    child.SetParent(&parent);

    auto world = child.Place().WorldPosition();
    EXPECT_NEAR(world.x, 1, 1e-4);
    EXPECT_NEAR(world.y, 2, 1e-4);
    EXPECT_NEAR(child.Place().WorldRotation().z, 0, 1e-3);
    // The child makes up for its parent: −90 against the turn of 90, and 0.5 against the scale of
    // 2.
    EXPECT_NEAR(child.Place().rotation->z, -90, 1e-3);
    EXPECT_NEAR(child.Place().scale->x, 0.5, 1e-4);

    // The child is below `parent` by now, so this would close a ring in the tree.
    EXPECT_THROW(parent.SetParent(&child), InvalidArgument);
}
