/*
 * Tests how models, lists and templates of a view model become child nodes of a screen. Each test
 * loads a small screen from text, changes observables, lets frames pass and compares the names of
 * the children. This works because WordVM copies the text of its model into the name of its node,
 * so a name shows which model a view holds. The page tests at the end read the fields of the dots
 * by name instead.
 */
#include "framework/binders/prefab_loader.h"
#include "framework/assets/asset_service.h"
#include "framework/binders/testing.h"
#include "framework/mvvm/view_model.h"

using namespace Harbix;

namespace {

struct Word : ModelBase {
    Text text;
    explicit Word(Text text) : text(std::move(text)) {}
};
// A node keeps the name from its screen or template until a model is bound, then takes the text of
// the model, and becomes "none" when the model is taken away. So the names tell these three states
// apart.
struct WordVM : ViewModel<Word> {
    static void Describe(PartFields&) {}
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        node->name = Model()->text;
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        node->name = "none";
    }
};
struct WordsVM : ObservableBehaviour {
    ObservableList<Ref<Word>> _words;
    Observable<Ref<Word>> _word;
    Observable<Ref<Template>> _template;
    static void Describe(PartFields&) {}
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _words, _word, _template); }
};
struct WordLoader : ConditionalGenericPrefabLoader<WordVM, Ref<Word>> {
    Harbix::Observer _source;
    Harbix::Observer& Observer() override { return _source; }
    static void Describe(PartFields& f) {
        ConditionalGenericPrefabLoader::Describe(f);
        PART_FIELDS(f, WordLoader, _source);
    }
};

struct SmallLists : BinderTest {
    SmallLists() {
        REGISTER_PARTS(WordVM, WordsVM, WordLoader);
        CommonServiceFactory::Register<IAssetService, AssetService>();
    }
    void Show(std::string rest) {
        BinderTest::Show(Concat(
            R"("templates": {
                "Word": {"name": "new", "position": [5, 0, 0], "WordVM": {}}, "Other": {"name": "other"}},
            "WordsVM": {}, )",
            rest));
        // Show builds a new screen, so the pointer has to be fetched again each time.
        words = &Part<WordsVM>();
    }
    std::string ChildNames(const Node* parent = nullptr) {
        // The binders get a frame to act on changes before the names are read.
        App::Step(0);
        std::string names;
        for (auto* child : (parent ? parent : screen)->Children()) names += child->name + " ";
        return names;
    }
    WordsVM* words = nullptr;
};

}

TEST_F(SmallLists, ExistingViewsAreBoundToTheModels) {
    Show(R"("ListStaticBinder": {
            "_dataSource": {"vm": ":WordsVM", "field": "_words"}, "_elements": ["a", "b"]},
        "children": [{"name": "a", "WordVM": {}}, {"name": "b", "WordVM": {}}])");

    words->_words.Add(Make<Word>("one"));
    EXPECT_EQ(ChildNames(), "one b ");
    words->_words.Insert(0, Make<Word>("two"));
    EXPECT_EQ(ChildNames(), "two one ");
    // The remaining model moves up to the first view. The second view stays on the screen without
    // a model, so its name becomes "none".
    words->_words.RemoveAt(0);
    EXPECT_EQ(ChildNames(), "one none ");
}

TEST_F(SmallLists, EachNewModelGetsANewView) {
    Show(R"("ViewFactoryBinder": {"_modelSource": {"vm": ":WordsVM", "field": "_word"}, "_prefab": "Word"})");
    EXPECT_EQ(ChildNames(), "new ");
    for (auto* text : {"one", "two"}) {
        words->_word.Set(Make<Word>(text));
        EXPECT_EQ(ChildNames(), Concat(text, ' '));
        // The template has the position [5, 0, 0], so zero shows that the binder places the view
        // itself.
        EXPECT_EQ(screen->Child(0).Place().position, Vec3());
    }
    words->_word.Set(nullptr);
    // A view that had only lost its model would be called "none". The name "new" shows that null
    // gets a fresh view too.
    EXPECT_EQ(ChildNames(), "new ");
}

TEST_F(SmallLists, TheViewModelChoosesTheTemplate) {
    Show(R"("PrefabBinder": {
        "_prefab": {"vm": ":WordsVM", "field": "_template"}, "_defaultPrefab": "Other"})");
    EXPECT_EQ(ChildNames(), "other ");

    words->_template.Set(Template::Parse(R"({"name": "given"})"));
    EXPECT_EQ(ChildNames(), "given ");
    words->_template.Set(nullptr);
    EXPECT_EQ(ChildNames(), "other ");
}

TEST_F(SmallLists, LoadersAddTheirTemplatesAtTheStart) {
    Show(R"("children": [
        {"name": "Plain", "PrefabLoader": {"_prefab": "Word", "_center": true}},
        {"name": "Asset", "AssetPrefabLoader": {"_config": ["Tile", "ui/common.ab"]}},
        {"name": "Off", "WordLoader": {"_prefab": "Word", "_instantiateOnStart": "@_flag",
            "_source": {"vm": "/:WordsVM", "field": "_word"}}},
        {"name": "On", "AnyVM": {}, "WordLoader": {"_prefab": "Word",
            "_instantiateOnStart": {"vm": ":AnyVM", "field": "_flag"},
            "_source": {"vm": "/:WordsVM", "field": "_word"}}}])");

    // The loaders read their flags in the first frame. "On" has its flag set before that frame,
    // but the flag for "Off" is set after it, so "Off" stays empty. The word also comes after the
    // first frame, yet the view in "On" shows it, because _source is still followed.
    screen->Find("On")->Get<AnyVM>()->_flag.Set(true);
    App::Step(0);
    words->_word.Set(Make<Word>("bound"));
    vm->_flag.Set(true);

    const std::pair<const char*, const char*> expected[] = {
        {"Plain", "new "}, {"Asset", "Tile "}, {"Off", ""}, {"On", "bound "}};
    for (auto& [name, children] : expected) {
        EXPECT_EQ(ChildNames(screen->Find(name)), children) << name;
    }
    EXPECT_EQ(screen->Find("Plain/new")->Place().position, Vec3());

    auto& loader = Part<PrefabLoader>("Plain");
    // The view is already there, so this call must not add a second one. After Reset the node is
    // empty, and ForceInit fills it again.
    loader.ForceInit();
    EXPECT_EQ(ChildNames(screen->Find("Plain")), "new ");
    loader.Reset();
    EXPECT_EQ(ChildNames(screen->Find("Plain")), "");
    loader.ForceInit();
    EXPECT_EQ(ChildNames(screen->Find("Plain")), "new ");
}

// ---- Among others ----

TEST_F(SmallLists, AFixedNodeKeepsItsPlaceInTheList) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("_relativePosition": "Last")", "2 1 0 fixed "},
        {R"("_relativePosition": "Custom", "_customPosition": 1)", "2 fixed 1 0 "},
    };
    for (auto& [position, expected] : cases) {
        Show(Concat(R"("ListBinder": {
                "_dataSource": {"vm": ":WordsVM", "field": "_words"}, "_templates": [{"viewObject": "Word"}]},
            "children": [{"name": "fixed", "FixedPositionInListBinder": {
                "_list": {"vm": "..:WordsVM", "field": "_words"}, )",
            position, "}}]"));
        App::Step(0);
        for (int i : {0, 1, 2}) {
            // Each model goes in front of the others, so the list ends as 2, 1, 0. The fixed node
            // has to keep its place while the list grows from no items to three.
            words->_words.Insert(0, Make<Word>(Concat(i)));
            App::Step(0);
        }
        EXPECT_EQ(ChildNames(), expected);
    }
}

// ---- Pages ----

namespace {

// This Show hides the one of SmallLists and calls BinderTest::Show directly, so words stays null
// in these tests.
struct Pages : SmallLists {
    // The numbers of all pages, with the selected one in brackets: "1 [2] 3 ".
    std::string Dots() {
        for (int i = 0; i < 3; ++i) App::Step(0);
        std::string dots;
        for (auto* child : screen->Find("Dots")->Children()) {
            if (!child->ActiveSelf()) continue;
            auto* dot = child->Get<ObservableBehaviour>();
            auto page = Observer(dot, "_page").GetValue<Text>();
            const bool isSelected = Observer(dot, "_isSelected").GetValue<bool>();
            dots += isSelected ? Concat('[', page, "] ") : Concat(page, ' ');
        }
        return dots;
    }
    // Calls an action of the page list, as a button would.
    void InvokeAction(const char* action) {
        Observer(screen->Find("Dots")->Get<ObservableBehaviour>(), action).InvokeAction();
    }
    void Show(const char* sources) {
        BinderTest::Show(Concat(R"("templates": {
                "Dot": {"name": "dot", "rect": {"width": 20, "height": 20}, "PageItemVM": {}}},
            "children": [{"name": "Dots", "rect": {"width": 200, "height": 20}, "PageListVM": {)",
            sources, R"(}, "LayoutGroup": {"direction": "Row"}, "ListBinder": {
                "_dataSource": {"vm": ":PageListVM", "field": "_pages"},
                "_templates": [{"viewObject": "Dot"}]}}])"));
    }
};

}

TEST_F(Pages, ShowAndChangeTheCurrentIndex) {
    Show(R"("PageCount": 3, "_indexSource": "@_number")");
    vm->_number.Set(1);
    EXPECT_EQ(Dots(), "1 [2] 3 ");
    Observer position(screen->Find("Dots")->Get<ObservableBehaviour>(), "_selectedPageItemPosition");
    // The dots are 20 wide in a row of 200. The second one reaches from 20 to 40, so its centre is
    // at 30, which is 70 to the left of the middle at 100.
    EXPECT_EQ(position.GetValue<float>(), -70);

    const std::pair<const char*, int> calls[] = {
        {"_pageNext", 2}, {"_pageNext", 0}, {"_pageBack", 2}, {"_pageFirst", 0}, {"_pageLast", 2}};
    // The index starts at 1 and goes round at both ends: next leads from 2 to 0, and back from 0
    // to 2. No frame passes before the check, so an action has to change the source at once.
    for (auto& [command, page] : calls) {
        InvokeAction(command);
        EXPECT_EQ(vm->_number, page) << command;
    }
    EXPECT_EQ(Dots(), "1 2 [3] ");

    Observer(screen->Find("Dots")->Child(0).Get<ObservableBehaviour>(), "_select").InvokeAction();
    EXPECT_EQ(Dots(), "[1] 2 3 ");
}

TEST_F(Pages, FollowTheNumberOfSlides) {
    Show(R"("PageIndex": 1, "_slideSource": "@_number")");
    EXPECT_EQ(Dots(), "");
    for (auto& [count, dots] : {std::pair{5, "1 [2] 3 4 5 "}, {3, "1 [2] 3 "}}) {
        vm->_number.Set(count);
        EXPECT_EQ(Dots(), dots);
    }
}
