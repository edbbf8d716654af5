/*
 * Checks how views find and follow the fields of view models. The first tests build a small screen
 * from text, with a view model at the root and a ScoreText below it, whose observer binds the
 * handler that fits the field when the part is enabled. The later ones create observers directly
 * on a view model, to try states, reads, writes, lists and a destroyed target. The fixture
 * registers the part types first, since the screen text refers to them by name, and unloads all
 * scenes after each test.
 */
#include "framework/mvvm/observer.h"

#include <gtest/gtest.h>

#include "engine/parts.h"
#include "engine/scene.h"
#include "engine/template.h"

using namespace Harbix;

namespace {

// The numbers differ from the positions 0 and 1, so a mix-up of the two would make the state test
// fail.
enum class Temper { CALM = 2, PROUD = 5 };
ENUM_NAMES(Temper, CALM, PROUD)

struct ScoreVM : ObservableBehaviour {
    Observable<int> _score{3};
    Observable<Text> _name{"Ada"};
    ObservableEvent _flash;
    ObservableList<int> _moves{true};
    Observable<Action<>> _close;
    Observable<Temper> _mood{Temper::PROUD};
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _score, _name, _flash, _moves, _close, _mood);
        ObservableBehaviour::Fields(binder);
    }
};
struct BonusVM : ScoreVM {
    Observable<int> _bonus{70};
    void Fields(ObservableBinder& binder) override {
        // The name is registered before ScoreVM registers its own _score, and the first
        // registration wins: a view of "_score" shows 70 and not 3.
        binder.Field("_score", _bonus);
        ScoreVM::Fields(binder);
    }
};

struct ScoreText : Component {
    ObserverOf<Text, int, int64_t> _source;
    std::string shown;
    void OnEnabled() override {
        // At most one of these three calls binds anything, because the other two find an
        // observable of another type.
        _source.Bind<Text>([this](const Text& text) { shown = text.Str(); });
        _source.Bind<int>([this](int number) { shown = std::to_string(number); });
        // No field of these view models is an int64_t, so "never" would appear only if a handler
        // were bound to the wrong type.
        _source.Bind<int64_t>([this](int64_t) { shown = "never"; });
    }
    // Without this, a disabled view would keep changing, and the Bind calls of the next OnEnabled
    // would be ignored.
    void OnDisabled() override { _source.UnBind(); }
    static void Describe(PartFields& f) { PART_FIELDS(f, ScoreText, _source); }
};

struct Observers : testing::Test {
    Observers() { REGISTER_PARTS(ScoreVM, BonusVM, ScoreText); }
    ~Observers() override { Scene::UnloadAll(); }

    // Creates a view model, and below it a ScoreText that shows this field.
    static Node& Screen(std::string_view vm, std::string_view field) {
        // The two names are inserted between pieces of raw text. For ScoreVM and _score, the
        // source becomes {"vm": "/:ScoreVM", "field": "_score"}.
        return Template::Parse(Concat(R"({"name": "Screen", ")", vm, R"(": {}, "children": [
            {"name": "Score", "ScoreText": {"_source": {"vm": "/:)",
                                   vm, R"(", "field": ")", field, R"("}}}]})"))
            ->Instantiate();
    }
};

}

TEST_F(Observers, ScreenFilesBindViewsToFields) {
    Node& screen = Screen("ScoreVM", "_score");
    auto& vm = *screen.Get<ScoreVM>();
    auto& text = *screen.Find("Score")->Get<ScoreText>();
    // Nothing has been set yet: binding alone passes the current 3 to the handler.
    EXPECT_EQ(text.shown, "3");

    vm._score.Set(4);
    EXPECT_EQ(text.shown, "4");

    text.enabled = false;
    vm._score.Set(5);
    EXPECT_EQ(text.shown, "4");

    text.enabled = true;
    // The change to 5 was missed while the view was disabled, and binding again catches up with
    // it.
    EXPECT_EQ(text.shown, "5");

    // The copy's view follows the copy's view model.
    Node& copy = Instantiate(screen, nullptr);
    copy.Get<ScoreVM>()->_score.Set(6);
    EXPECT_EQ(copy.Find("Score")->Get<ScoreText>()->shown, "6");
    EXPECT_EQ(text.shown, "5");

    EXPECT_EQ(Screen("ScoreVM", "_name").Find("Score")->Get<ScoreText>()->shown, "Ada");
    EXPECT_EQ(Screen("BonusVM", "_score").Find("Score")->Get<ScoreText>()->shown, "70");
}

TEST_F(Observers, AnUnknownFieldIsAFormatError) {
    try {
        Screen("ScoreVM", "_scor");
        FAIL();
    } catch (const FormatError& e) {
        // The message starts with the way to the mistake: the nodes, the part and its member.
        EXPECT_NE(e.Message().find("Screen/Score: ScoreText: _source: "), std::string::npos) << e.Message();
        EXPECT_NE(e.Message().find("has no field \"_scor\" but _score _name _flash _moves _close _mood"),
            std::string::npos)
            << e.Message();
    }
}

TEST_F(Observers, AFieldOfTheWrongTypeIsAFormatError) {
    try {
        // The field exists, so the lookup succeeds, but a list is none of the types that ScoreText
        // accepts.
        Screen("ScoreVM", "_moves");
        FAIL();
    } catch (const FormatError& e) {
        EXPECT_NE(e.Message().find("ScoreVM's _moves is "), std::string::npos) << e.Message();
    }
}

TEST_F(Observers, StatesAreNumbersFlagsOrNames) {
    auto& vm = Node::New("vm").Add<ScoreVM>();
    Observer mood(&vm, "_mood");
    Observer score(&vm, "_score");
    // The true becomes 1 although no member of Temper has that number, because only names are
    // looked up.
    EXPECT_EQ(mood.StatesOf({5, "CALM", true, "PROUD"}), (std::vector{5, 2, 1, 5}));
    EXPECT_THROW(mood.StateOf("GLAD"), FormatError);
    // The score is an int, which has no member names to search.
    EXPECT_THROW(score.StateOf("CALM"), FormatError);
}

TEST_F(Observers, ReadAndWriteOnlyMatchingTypes) {
    auto& vm = Node::New("vm").Add<ScoreVM>();
    Observer score(&vm, "_score");
    Observer flash(&vm, "_flash");
    Observer close(&vm, "_close");
    Observer moves(&vm, "_moves");
    Observer missing(&vm, "_none");
    EXPECT_EQ(score.GetValue<int>(), 3);
    // The type must match exactly. An int isn't widened to int64_t, so the result is the empty
    // value 0.
    EXPECT_EQ(score.GetValue<int64_t>(), 0);
    score.Set(8);
    // A Text doesn't fit an int observable, so this write is dropped and the 8 stays.
    score.Set(Text("x"));
    EXPECT_EQ(vm._score, 8);

    EXPECT_FALSE(missing.HasObservable());
    missing.Post(1);

    int calls = 0;
    vm._close.Set([&] { ++calls; });
    flash.Bind([&] { calls += 10; });
    flash.Bind([&] { calls += 100; });  // ignored, because the observer has a handler already
    close.InvokeAction();
    flash.InvokeAction();
    // The action added 1 and the event 10.
    EXPECT_EQ(calls, 11);

    std::string changes;
    vm._moves.AddRange({7, 5});
    moves.BindList([&](IObservableList& list) { changes += Concat("list of ", list.Count()); },
        [&](auto& args) { changes += Concat(", ", Boxing<int>::Unbox(args.item), '@', args.index); },
        [](const Ref<Object>&) { return nullptr; }, true);
    // The first function sees the whole list once, and then autoAdd reports the two present
    // elements as if they had just been inserted, with their positions.
    EXPECT_EQ(changes, "list of 2, 7@0, 5@1");

    EXPECT_TRUE(vm._moves.ViewFinder);
    // Ending the binding takes back the finder as well as the updates, so the 6 added below leaves
    // no trace in changes.
    moves.UnBind();
    EXPECT_FALSE(vm._moves.ViewFinder);
    vm._moves.Add(6);
    EXPECT_EQ(changes, "list of 2, 7@0, 5@1");

    // When the view model is gone, its observers do nothing.
    vm.node->DestroyNow();
    // The lookup fails although this observer had found its observable before, because neither the
    // target nor the cached observable is kept alive by it.
    EXPECT_FALSE(score.HasObservable());
    score.Set(1);
}

TEST_F(Observers, AProxyViewModelFollowsItsSource) {
    auto& source = Node::New("source").Add<ScoreVM>();
    auto& proxy = Node::New("proxy").Add<ScoreVM>();
    source._moves.Add(1);
    auto binding = ObservableBehaviourAdapter::Bind(proxy, source);

    source._score.Set(9);
    EXPECT_EQ(proxy._score, 9);
    // The element was added before the binding, so binding also takes over what the source already
    // holds.
    EXPECT_EQ(proxy._moves.Count(), 1);

    // After the end of the binding the proxy keeps its last score, 9, but its list is emptied.
    binding = {};
    source._score.Set(10);
    EXPECT_EQ(proxy._score, 9);
    EXPECT_EQ(proxy._moves.Count(), 0);
}
