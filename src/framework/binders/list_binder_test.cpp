/*
 * Checks the binders that turn models into views: each test builds a small screen from text,
 * changes the models and compares the names of the active views. Show has to come before the other
 * helpers, since it sets the pointers that they use, and these lead into the screen that it has
 * just built. Some changes reach the views in a later frame, so frames are run before the names
 * are read. Two global counters, reset for each test, tell how often views were bound and which
 * last item came into sight.
 */
#include "framework/binders/list_binder.h"

#include "engine/layout.h"
#include "framework/binders/pooling_list_binder.h"
#include "framework/binders/recycle_list_binder.h"
#include "framework/binders/testing.h"
#include "framework/binders/tweener.h"

using namespace Harbix;

namespace {

// Equality and hash use only the id, so a new card with the same id counts as the same model even
// if its kind differs. The tests use this to replace a model and to look up its view.
struct Card : ModelBase, IViewTemplateModel, IPersistent {
    int id;
    int kind = 0;
    bool isPersistent = false;
    explicit Card(int id) : id(id) {}
    int ViewTemplateValue() const override { return kind; }
    bool IsPersistent() const override { return isPersistent; }
    bool Equals(const Card& other) const { return id == other.id; }
    size_t Hash() const { return size_t(id); }
};

int bindCount;     // how often views have been bound to models
int lastSeenId;  // the id of the list's last model, once it has come into sight

struct CardVM : ViewModel<Card>, IPaginableOnLastItem {
    static void Describe(PartFields&) {}
    void OnModelBind() override {
        ViewModel::OnModelBind();
        ++bindCount;
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // Keeps the template's letter and swaps the id, so a reused view goes from "a3" to "a7"
        // and not to "a37".
        node->name = Concat(node->name.View().substr(0, 1), Model()->id);
    }
    void OnEnterViewportAsLastItem() override { lastSeenId = Model()->id; }
};

struct CardsVM : ObservableBehaviour {
    ObservableList<Ref<Card>> _cards;
    Observable<Ref<Card>> _card;
    static void Describe(PartFields&) {}
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _cards, _card); }
};

// The views are named after their template and the model's id, such as "a3".
struct Lists : BinderTest {
    Lists() {
        Parts::Register<CardVM>("ListedCardVM");
        REGISTER_PARTS(CardsVM);
        bindCount = lastSeenId = 0;
    }
    static constexpr const char* Templates = R"("templates": {
        "a": {"name": "a", "rect": {"top": 0, "width": 100, "height": 100, "pivot": [0.5, 1]},
            "ListedCardVM": {}},
        "b": {"name": "b", "rect": {"top": 0, "width": 100, "height": 50, "pivot": [0.5, 1]},
            "ListedCardVM": {}},
        "Skeleton": {"name": "skeleton", "ViewSkeleton": {
            "_tweenIntroDelayAll": 0.1, "_tweenIntroDelay": 0.05}}}, )";
    // For Show: the list places its views one below the other.
    static constexpr const char* Column =
        R"("LayoutGroup": {}, "SizeFitter": {"verticalFit": "PreferredSize"})";

    // Shows a list in a scroll view of 300 × 300. `binderFields` adds fields to the binder, and `listParts`
    // adds components to the list's node.
    void Show(const char* binder, std::string binderFields = "", std::string listParts = "",
        const char* field = "_cards", int poolSize = 0) {
        // The comma is added only to text that isn't empty, because the pieces are pasted into the
        // middle of a JSON object.
        if (!binderFields.empty()) binderFields = ", " + binderFields;
        if (!listParts.empty()) listParts = ", " + listParts;
        BinderTest::Show(Concat(Templates,
            R"("CardsVM": {}, "rect": {"width": 300, "height": 300},
            "ScrollRect": {"content": "List", "horizontal": false}, "children": [
            {"name": "List", "rect": {"top": 0, "width": 100, "height": 0, "pivot": [0.5, 1]}, ")",
            binder, R"(": {"_dataSource": {"vm": "/:CardsVM", "field": ")", field,
            R"("}, "_templates": [{"viewObject": "a", "poolSize": )", poolSize,
            R"(}, {"viewObject": "b", "viewOption": 1}])", binderFields, "}", listParts, "}]"));
        list = screen->Find("List");
        cards = &Part<CardsVM>()._cards;
        App::Step(0.01);
    }
    Ref<Card> Add(int id, int kind = 0) {
        auto card = Make<Card>(id);
        card->kind = kind;
        cards->Add(card);
        return card;
    }
    // Returns the names of the views that are active in this node, or in the list.
    std::string VisibleViews(const Node* parent = nullptr) {
        std::string names;
        // A child without a CardVM, such as a skeleton, is searched for views inside it. Inactive
        // children are skipped with all that they hold.
        for (auto* child : (parent ? parent : list)->Children()) {
            if (!child->ActiveSelf()) continue;
            if (child->Get<CardVM>()) {
                names += Concat(child->name, ' ');
            } else {
                names += VisibleViews(child);
            }
        }
        return names;
    }
    // Returns what is seen after so many frames.
    std::string ViewsAfter(int frames) {
        for (int i = 0; i < frames; ++i) App::Step(0.01);
        return VisibleViews();
    }
    // Returns the names of the active views from top to bottom.
    std::string FromTop() {
        std::vector<std::pair<float, std::string>> views;
        for (auto* child : list->Children()) {
            // y grows upwards, so the sign is turned to sort from the top: views at 0, −100 and
            // −200 become 0, 100 and 200.
            if (child->ActiveSelf()) views.push_back({-child->Place().position->y, child->name.Str()});
        }
        std::ranges::sort(views);
        std::string names;
        for (auto& [y, name] : views) names += name + ' ';
        return names;
    }

    Node* list = nullptr;
    ObservableList<Ref<Card>>* cards = nullptr;
};

}

TEST_F(Lists, ViewsFollowEveryChangeOfTheModels) {
    for (auto* binder : {"ListBinder", "PoolingListBinder", "RecycleListBinder"}) {
        const bool isPooling = binder == std::string_view("PoolingListBinder");
        const bool isRecycling = binder == std::string_view("RecycleListBinder");
        Show(binder, isPooling ? R"("_itemLayout": "VERTICAL_DYNAMIC")" : "", isRecycling ? Column : "");
        // Up to four cards of 100 are shown, more than fit into the usual 300. At 1000 they all
        // stay in sight, so binders that drop views out of sight keep them too.
        screen->Rect()->SetSize({300, 1000});
        for (int id : {1, 2, 3}) Add(id);
        auto order = [&] {
            const std::string views = ViewsAfter(3);
            // A PoolingListBinder places its views itself, so their order among the children doesn't count.
            return isPooling ? FromTop() : views;
        };

        EXPECT_EQ(order(), "a1 a2 a3 ") << binder;
        cards->Insert(1, Make<Card>(4));
        EXPECT_EQ(order(), "a1 a4 a2 a3 ") << binder;

        cards->RemoveAt(0);
        EXPECT_EQ(order(), "a4 a2 a3 ") << binder;

        // A new model replaces the one that it equals.
        auto other = Make<Card>(2);
        // Kind 1 asks for template "b". The equal card leaves its old place and the new one goes
        // to the end: 4 2 3 becomes 4 3 2.
        other->kind = 1;
        cards->Add(other);
        EXPECT_EQ(order(), "a4 a3 b2 ") << binder;

        // Card 4 equals the first one, so it moves from the front to the end of the batch: 4 3 2
        // becomes 3 2 5 4.
        cards->AddRangeInBatch({Make<Card>(5), Make<Card>(4)});
        EXPECT_EQ(order(), "a3 b2 a5 a4 ") << binder;

        cards->CleanAndAddRange({Make<Card>(7), Make<Card>(8)});
        EXPECT_NE(ViewsAfter(1), "") << binder << " is empty for a moment";
        EXPECT_EQ(order(), "a7 a8 ") << binder;
        EXPECT_EQ(cards->GetView<CardVM>(Make<Card>(8))->Model()->id, 8);

        cards->Clear();
        EXPECT_EQ(order(), "") << binder;
        screen->DestroyNow();
    }
}

TEST_F(Lists, LeaveOutModelsWithoutATemplate) {
    Show("ListBinder", R"("_templateNotFoundBehaviour": "DoNotDrawModel")");
    Add(1);
    Add(2, 5);
    Add(3);
    // Index 2 counts all the models, also card 2, which has no view. The models are then 1 2 4 3,
    // so the new view belongs at place 1 among the views.
    cards->Insert(2, Make<Card>(4));

    EXPECT_EQ(ViewsAfter(1), "a1 a4 a3 ");
}

TEST_F(Lists, ShowASingleModel) {
    Show("ListBinder", /*binderFields=*/"", /*listParts=*/"", /*field=*/"_card");
    auto& card = Part<CardsVM>()._card;
    EXPECT_EQ(VisibleViews(), "");
    for (int id : {1, 2}) {
        card.Set(Make<Card>(id));
        EXPECT_EQ(ViewsAfter(1), Concat('a', id, ' '));
    }
    // Null doesn't clear the list: the view of the last model stays.
    card.Set(nullptr);
    EXPECT_EQ(ViewsAfter(1), "a2 ");
}

TEST_F(Lists, ViewsArePooledInAdvanceAFewPerFrame) {
    Show("ListBinder", R"("_poolReady": "@_done")", /*listParts=*/"", /*field=*/"_cards", /*poolSize=*/60);
    for (int i = 0; i < 3; ++i) Add(i);

    // Show has already run a frame, so the first count is 25. The next two frames add 25 and the
    // last 10 of the 60, and no model is shown until the pool is full.
    std::vector<size_t> childCounts{list->ChildCount()};
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(ViewsAfter(1), "");
        childCounts.push_back(list->ChildCount());
    }
    EXPECT_EQ(childCounts, (std::vector<size_t>{25, 50, 60}));

    EXPECT_EQ(vm->doneCount, 0);
    EXPECT_EQ(ViewsAfter(1), "a0 a1 a2 ");
    EXPECT_EQ(vm->doneCount, 1);
    EXPECT_EQ(list->ChildCount(), 60);
}

TEST_F(Lists, OnlyVisibleAndPersistentModelsHaveViews) {
    // The heights follow from 1000 places of 100: 10 and 20 at the ends make 100030, and so does
    // an offset of 30. The persistent card comes first among the children of a PoolingListBinder,
    // while a RecycleListBinder keeps the order of the list.
    const struct {
        const char *binder, *binderFields, *listParts;
        const char* seenAtFirst;
        float height;
    } cases[] = {
        {"PoolingListBinder", R"("_itemSpace": 100, "_startSpace": 10, "_endSpace": 20)", "",
            "a500 a0 a1 a2 ", 100030},
        {"PoolingListBinder", R"("_itemLayout": "VERTICAL_DYNAMIC", "_itemOffset": 30)", "", "a500 a0 a1 a2 ",
            100030},
        {"RecycleListBinder", R"("_extraSpace": [0, 0])", Column, "a0 a1 a2 a500 ", 100000},
    };
    for (auto& [binder, binderFields, listParts, seenAtFirst, height] : cases) {
        bindCount = 0;
        Show(binder, binderFields, listParts);
        std::vector<Ref<Card>> many;
        for (int i = 0; i < 1000; ++i) many.push_back(Make<Card>(i));
        many[500]->isPersistent = true;  // so it has a view even while it is out of sight
        cards->AddRange(many);

        EXPECT_EQ(ViewsAfter(3), seenAtFirst);
        // Three cards of 100 reach into the 300 of the view, and card 500 is the fourth. The other
        // 996 must not be bound.
        EXPECT_EQ(bindCount, 4) << binder;
        EXPECT_EQ(list->Rect()->Size().y, height);

        Part<ScrollRect>().SetNormalizedY(0);
        EXPECT_EQ(ViewsAfter(3), "a500 a997 a998 a999 ");
        EXPECT_LE(bindCount, 10) << binder;
        if (binder == std::string_view("RecycleListBinder")) EXPECT_EQ(lastSeenId, 999);
        screen->DestroyNow();
    }
}

TEST_F(Lists, ScrollOnlyIfLargerThanTheView) {
    Show("ListBinder", R"("_autoLockScroll": true, "_centerWhenLocked": true)", Column);
    auto& scroll = Part<ScrollRect>();

    Add(1);
    ViewsAfter(3);
    EXPECT_EQ(scroll.movement, ScrollRect::Movement::Clamped);
    EXPECT_EQ(list->Place().position->y, 0);

    // One card of 100 fitted into the view of 300, but four need 400, so the lock ends. Pivot and
    // anchor must be back at the top edge, where Show had put them.
    for (int id : {2, 3, 4}) Add(id);
    ViewsAfter(3);
    EXPECT_EQ(scroll.movement, ScrollRect::Movement::Elastic);
    EXPECT_EQ(list->Rect()->pivot->y, 1);
    EXPECT_EQ(list->Rect()->anchorMax->y, 1);
}

// ---- Skeletons ----

TEST_F(Lists, IntrosAreStaggeredAndRemovedItemsPlayOutros) {
    Show("ListBinder", R"("_viewSkeleton": "Skeleton")");
    for (int id : {1, 2, 3}) Add(id);
    std::vector<float> delays;
    // Read before another frame runs, so the skeletons must have their delays as soon as the
    // models are added. Delay i is 0.1 + i × 0.05.
    for (auto* child : list->Children()) {
        Observer delay(child->Get<ViewSkeleton>(), "_introDelay");
        delays.push_back(delay.GetValue<float>());
    }
    EXPECT_EQ(delays, (std::vector<float>{0.1f, 0.15f, 0.2f}));

    // Stands in for the animation, which reports its end through this action, for intros and
    // outros alike. The index is that of the child at the time of the call.
    auto endAnimation = [&](size_t i) {
        Observer(list->Child(i).Get<ViewSkeleton>(), "_introStateComplete").InvokeAction();
    };
    for (size_t i : {0u, 1u, 2u}) endAnimation(i);

    // A removed item stays until its outro has ended.
    cards->RemoveAt(1);
    EXPECT_EQ(ViewsAfter(5), "a1 a2 a3 ");
    endAnimation(1);
    EXPECT_EQ(ViewsAfter(1), "a1 a3 ");

    // If the model comes back during the outro, it gets a new view, and the old one goes at once.
    cards->RemoveAt(0);
    // This card equals the one that is leaving. Just one "a1" may be seen, so the outro of the
    // first is cut short.
    cards->Insert(0, Make<Card>(1));
    EXPECT_EQ(ViewsAfter(1), "a1 a3 ");

    // If nobody reports the end of the outro, a time limit ends it.
    cards->RemoveAt(0);
    EXPECT_EQ(ViewsAfter(1), "a1 a3 ");
    // 25 steps of 0.1 make 2.5 seconds, and the time limit must lie within them.
    for (int i = 0; i < 25; ++i) App::Step(0.1);
    EXPECT_EQ(VisibleViews(), "a3 ");

    // An inactive screen plays no outros: removed items go at once.
    Add(4);
    endAnimation(1);
    cards->RemoveAt(0);
    // Card 3 is in its outro when the screen goes off, and card 4 is removed while it is off. Both
    // must be gone when the screen comes back.
    screen->SetActive(false);
    App::Step(0.1);
    cards->RemoveAt(0);
    screen->SetActive(true);
    EXPECT_EQ(ViewsAfter(1), "");
}

TEST_F(Lists, SkeletonsAreToldWhereTheirItemsMove) {
    Show("ListBinder", R"("_viewSkeleton": "Skeleton")",
        R"("RectLayoutManager": {"_setChildPosition": false, "_itemSpace": 10})");
    for (int id : {1, 2}) Add(id);
    ViewsAfter(1);
    auto& second = list->Child(1);
    EXPECT_EQ(second.Rect()->anchoredPosition->y, -110);
    Observer(second.Get<ViewSkeleton>(), "_introStateComplete").InvokeAction();

    int moveCount = 0;
    Observer positionEvent(second.Get<ViewSkeleton>(), "_positionEvent");
    positionEvent.Bind([&] { ++moveCount; });

    cards->Insert(0, Make<Card>(3));
    ViewsAfter(1);
    EXPECT_EQ(moveCount, 1);
    EXPECT_EQ(Observer(second.Get<ViewSkeleton>(), "_positionY").GetValue<float>(), -220);
    // The skeleton's template moves the view, so nothing has happened yet.
    EXPECT_EQ(second.Rect()->anchoredPosition->y, -110);
}
