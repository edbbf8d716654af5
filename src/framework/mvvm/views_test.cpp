/*
 * Checks the building blocks of lists: rectangle helpers, node pools, the choice of a template and
 * the reports of the viewport manager. The tests build small node trees by hand, and the fixture
 * unloads the scenes after each test. Where callbacks matter, they are noted in a string and
 * compared after each update.
 */
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/parts.h"
#include "engine/renderer.h"
#include "engine/scene.h"
#include "framework/mvvm/component_pool.h"
#include "framework/mvvm/geometry.h"
#include "framework/mvvm/view_interfaces.h"
#include "framework/mvvm/view_template.h"
#include "framework/mvvm/viewport_manager.h"

using namespace Harbix;

namespace {

struct Views : testing::Test {
    ~Views() override { Scene::UnloadAll(); }

    // `place` is the position of the rectangle's middle, relative to that of its parent.
    static RectTransform& NewRect(Node* parent, Vec2 place, Vec2 size) {
        auto& rect = *Node::New("rect", parent).Rect();
        rect.SetSize(size);
        rect.anchoredPosition = place;
        return rect;
    }
};

struct RowVM : ViewModel<> {
    // BindInternal is pure virtual in ViewModel<>, so even a row without a model has to define it.
    void BindInternal(const Ref<Object>&) override {}
};

}

// ---- Geometry ----

TEST_F(Views, HelpersAnchorAndMeasureRectangles) {
    auto& parent = NewRect(nullptr, {}, {200, 100});
    auto& rect = NewRect(&parent.node, {}, {20, 10});

    Anchor(rect, XAnchorArgs::RIGHT, YAnchorArgs::TOP);
    EXPECT_EQ(rect.anchorMin, (Vec2{1, 1}));
    EXPECT_EQ(rect.anchorMax, (Vec2{1, 1}));
    EXPECT_EQ(rect.Size(), (Vec2{20, 10}));

    // NA leaves the vertical anchors at the top. STRETCH takes the parent's width of 200, while
    // the height stays 10.
    Anchor(rect, XAnchorArgs::STRETCH, YAnchorArgs::NA);
    EXPECT_EQ(rect.anchorMin, (Vec2{0, 1}));
    EXPECT_EQ(rect.Size(), (Vec2{200, 10}));

    PivotX(rect, XPivotArgs::RIGHT);
    PivotY(rect, YPivotArgs::BOTTOM);
    EXPECT_EQ(rect.pivot, (Vec2{1, 0}));

    auto& world = NewRect(nullptr, {}, {20, 10});
    world.SetWorldPosition({100, 50});
    EXPECT_EQ(ToWorldRect(world), (Rect{90, 45, 20, 10}));
    // The extra space is a total for both sides: 10 more in width moves the left edge by 5, from
    // 90 to 85.
    EXPECT_EQ(ToWorldRect(world, {10, 10}), (Rect{85, 40, 30, 20}));
}

TEST_F(Views, BoundsCoverTheVisibleDescendants) {
    auto& root = Node::New("root", /*parent=*/nullptr, /*rect=*/false);
    root.Place().scale = {2, 2, 1};
    NewRect(&root, {10, 0}, {20, 10});
    // This one has no width and the next is inactive. If either counted, the bounds would reach to
    // 500.
    NewRect(&root, {500, 0}, {0, 10});
    NewRect(&root, {500, 0}, {20, 10}).node.SetActive(false);
    auto sprite = Make<Sprite>();
    sprite->rect = {0, 0, 40, 40};
    sprite->pixelsPerUnit = 10;
    // 40 pixels at 10 per unit make a square of 4 units. With its pivot at the lower right, it
    // covers −4 to 0 across and 0 to 4 upwards.
    sprite->pivot = {1, 0};
    auto& picture = Node::New("picture", &root, /*rect=*/false);
    picture.Add<SpriteRenderer>().sprite = sprite;

    // In the root's own space the rectangle covers 0 to 20 and the sprite −4 to 0, together 24.
    // GetWidth applies the root's scale of 2, which gives 48.
    EXPECT_EQ(GetBounds(root.Place(), root.Place()), (Rect{-4, -5, 24, 10}));
    EXPECT_EQ(GetWidth(root.Place()), 48);

    SetAxis(root.Place().scale, &Vec3::y, 3);
    EXPECT_EQ(GetHeight(root.Place()), 30);
}

// ---- Pools ----

TEST_F(Views, PoolsReuseTheOldestNodeAndLimitIdleOnes) {
    REGISTER_PARTS(RowVM);
    auto& root = Node::New("root");
    ComponentPool<RowVM> pool(&root, Template::Parse(R"({"name": "Row", "RowVM": {}})"), 2);
    RowVM* rows[] = {pool.Rent(), pool.Rent(), pool.Rent(), pool.Rent()};
    NodePool::PendingRemoval.push_back(rows[3]->node);
    // The pool keeps at most two idle nodes, and destroys those that are in PendingRemoval.
    for (auto* row : {rows[3], rows[0], rows[1], rows[2]}) pool.Return(row);
    // Lets the destroyed nodes leave the tree before the children are counted.
    App::Step(0);
    EXPECT_EQ(root.ChildCount(), 2);
    EXPECT_FALSE(rows[0]->node->ActiveSelf());

    // Row 0 would be the next to be rented. As its node is gone, the pool must pass over it and
    // give row 1.
    rows[0]->node->DestroyNow();
    bool isNew = true;
    EXPECT_EQ(pool.Rent(&isNew), rows[1]);
    EXPECT_FALSE(isNew);
    EXPECT_EQ(pool.Rent(&isNew)->node->name, "Row");
    EXPECT_TRUE(isNew);

    // Without a template, the pool makes plain nodes called "ViewHolder" and adds the component to
    // them.
    ComponentPool<RowVM> plain(&root, 1);
    plain.Create();
    EXPECT_EQ(plain.Count(), 1);
    EXPECT_EQ(plain.Rent()->node->name, "ViewHolder");
    root.DestroyNow();
    // With its root destroyed, the pool has no place for a new node and returns null.
    EXPECT_EQ(plain.Rent(), nullptr);
}

TEST_F(Views, ATemplateInsideTheScreenIsHidden) {
    REGISTER_PARTS(RowVM);
    auto& root = Node::New("root");
    auto& pattern = Node::New("pattern", &root);
    pattern.Add<RowVM>();
    // The pattern is itself a node of the screen, so the pool deactivates it and hands out copies.
    ComponentPool<RowVM> pool(&root, Template::Of(pattern), 2);
    EXPECT_FALSE(pattern.ActiveSelf());
    EXPECT_NE(pool.Rent()->node, &pattern);
}

TEST_F(Views, AModelChoosesItsTemplate) {
    struct Row : ModelBase, IViewTemplateModel {
        int value = 2;
        int ViewTemplateValue() const override { return value; }
    };
    struct Controller : IController {};
    std::vector<ViewTemplate> templates(3);
    for (int i = 0; i < 3; ++i) templates[size_t(i)].viewOption = i;
    auto row = Make<Row>();

    EXPECT_EQ(ViewTemplateHelper::GetTemplate(templates, row), &templates[2]);
    EXPECT_EQ(
        ViewTemplateHelper::GetTemplate(templates, PairOf(row, Make<Controller>().Get())), &templates[2]);

    // No template has option 5, so the first one is used.
    row->value = 5;
    EXPECT_EQ(ViewTemplateHelper::GetTemplate(templates, row), &templates[0]);
    EXPECT_EQ(ViewTemplateHelper::GetTemplate({}, row), nullptr);
}

// ---- Scrolling ----

TEST_F(Views, TheViewportReportsChildrenThatEnterOrLeave) {
    auto& viewport = NewRect(nullptr, {}, {100, 100});
    auto& near = NewRect(nullptr, {}, {10, 10});
    // Covers the whole viewport, so it stays visible throughout. After its first report, all
    // further calls come from the small rectangle.
    auto& large = NewRect(nullptr, {}, {500, 500});
    std::string calls;
    ViewportManager manager(
        &viewport, [&](auto&) { calls += "enter "; }, [&](auto&) { calls += "exit "; },
        [&](auto&) { calls += "shown "; }, {40, 40});
    // Moves the small rectangle, and returns the calls that this causes.
    auto update = [&](float x) {
        near.SetWorldPosition({x, 0});
        manager.Update();
        return std::exchange(calls, "");
    };
    viewport.SetWorldPosition({});
    large.SetWorldPosition({});
    manager.Add(near);
    manager.Add(large);

    EXPECT_EQ(update(0), "");  // the first update does nothing
    // Children are reported in the order in which they were added, with "shown" before "enter" for
    // each.
    EXPECT_EQ(update(0), "shown enter shown enter ");
    // The small rectangle covers 55 to 65. The viewport ends at 50, but the extra 40 add 20 on
    // each side, up to 70. Leaving the viewport itself has no callback.
    EXPECT_EQ(update(60), "");  // outside the viewport, but in the extra space
    EXPECT_EQ(update(0), "shown ");
    EXPECT_EQ(update(100), "exit ");

    manager.Remove(near);
    EXPECT_EQ(update(0), "");
    // A child that is added again starts as unseen, so it is reported anew.
    manager.Add(near);
    EXPECT_EQ(update(0), "shown enter ");

    // Destroyed without a Remove: the manager has to drop the child by itself, without an "exit".
    near.node.DestroyNow();
    manager.Update();
    EXPECT_EQ(calls, "");
}
