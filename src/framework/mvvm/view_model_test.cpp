/*
 * Checks in which order view models call their hooks, what they listen to and which models they
 * refuse, and also pair lists, animated intros and outros, and the screen size. A recording view
 * model writes each hook call into a string, which the tests compare and empty step by step.
 * Published values are read by name through an Observer, as a view would read them.
 */
#include "framework/mvvm/view_model.h"

#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/mvvm/animated_view_model.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/screen_size_vm.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/testing.h"

using namespace Harbix;

namespace {

struct Score : ModelBase {
    int id;
    Observable<int> points;
    explicit Score(int id, int points = 0) : id(id), points(points) {}
    // Scores with the same ID count as the same model, whatever their points. This decides whether
    // a Bind calls only OnModelUpdate.
    bool Equals(const Score& other) const { return id == other.id; }
};
struct Controller : IController {
    Ref<ModelControllerPair<Score, Controller>> Pair(Ref<Score> model) { return PairOf(model, this); }
};

// A view model that notes the calls of its hooks.
template <class Base>
struct Recording : Base {
    std::string calls;
    Observable<int> _points;

    std::string ConsumeCalls() { return std::exchange(calls, ""); }
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _points);
        Base::Fields(binder);
    }
    void OnModelBind() override {
        Base::OnModelBind();
        // Ties the view model's points to those of the model. RaiseModelUnbind undoes this, which
        // is why no override here does so.
        ObservableTAdapter::Bind(_points, this->Model()->points);
        AddCall("bind");
    }
    void OnModelUnBind() override {
        Base::OnModelUnBind();
        AddCall("unbind");
    }
    void OnModelUpdate() override {
        Base::OnModelUpdate();
        AddCall("update");
    }
    // Adds the hook's name and the model's ID. A plus means that the view model has data.
    void AddCall(const char* what) {
        // The ID is that of Model(), which is still the old model during an unbind.
        calls += Concat(what, this->Model() ? this->Model()->id : 0, this->HasData() ? "+ " : "- ");
    }
    bool IsDataPublished() { return Observer(this, "_hasData").template GetValue<bool>(); }
};
using RecordingVM = Recording<ViewModel<Score>>;
using PairVM = Recording<ViewModel<Score, Controller>>;

struct ViewModels : testing::Test {
    // Destroys the nodes that a test has left in the scenes, so that the next test starts without
    // them.
    ~ViewModels() override { Scene::UnloadAll(); }
};

}

TEST_F(ViewModels, CallTheirHooksWhenTheModelChanges) {
    auto& vm = Node::New("vm").Add<RecordingVM>();
    auto a = Make<Score>(1, 10);
    auto again = Make<Score>(1);
    auto b = Make<Score>(2, 20);
    // Without a model there is nothing to unbind, so no hook runs.
    vm.Unbind();
    EXPECT_EQ(vm.ConsumeCalls(), "");

    vm.Bind(a);
    EXPECT_EQ(vm.ConsumeCalls(), "bind1+ update1+ ");
    EXPECT_TRUE(vm.IsDataPublished());

    // An equal model is only an update, but Model() returns the new object from then on.
    vm.Bind(again);
    EXPECT_EQ(vm.ConsumeCalls(), "update1+ ");
    EXPECT_EQ(vm.Model(), again);

    // The plus in "unbind1+" comes from the order in Bind: the new object is already stored, and
    // the typed model is still the old one. Unbind below stores null first, hence "unbind2-".
    vm.Bind(b);
    EXPECT_EQ(vm.ConsumeCalls(), "unbind1+ bind2+ update2+ ");

    vm.Unbind();
    EXPECT_EQ(vm.ConsumeCalls(), "unbind2- ");
    EXPECT_FALSE(vm.IsDataPublished());
}

TEST_F(ViewModels, ListenOnlyToTheirCurrentModel) {
    auto& vm = Node::New("vm").Add<RecordingVM>();
    auto a = Make<Score>(1, 10);
    auto b = Make<Score>(2, 20);
    vm.Bind(a);
    vm.Bind(b);
    vm.ConsumeCalls();

    a->RaiseChange();
    // Neither call may get through: the change connection was replaced, and the adapter was
    // detached before _points was tied to the points of b.
    a->points.Set(11);
    EXPECT_EQ(vm.ConsumeCalls(), "");
    EXPECT_EQ(vm._points, 20);

    b->RaiseChange();
    // Reaches _points through the adapter alone. The single "update2+" comes from RaiseChange.
    b->points.Set(21);
    EXPECT_EQ(vm.ConsumeCalls(), "update2+ ");
    EXPECT_EQ(vm._points, 21);

    // A destroyed view model no longer listens.
    vm.node->DestroyNow();
    // There is nothing to compare here: a connection that remained would call into the destroyed
    // view model.
    b->RaiseChange();
    b->points.Set(22);
}

TEST_F(ViewModels, RefuseModelsOfAnotherType) {
    Kindrel::Testing::HeardLog log;
    auto& vm = Node::New("vm").Add<RecordingVM>();
    vm.Bind(Make<Score>(1));
    vm.ConsumeCalls();

    // The old model is unbound before the new one is found to have the wrong type, so the view
    // model ends up empty.
    vm.Bind(Make<Boxed<int>>(3));
    EXPECT_EQ(vm.ConsumeCalls(), "unbind1+ ");
    EXPECT_EQ(vm.Model(), nullptr);
    EXPECT_FALSE(vm.IsDataPublished());

    // A view model of pairs refuses a plain model, and keeps its pair.
    auto& pairs = Node::New("pairs").Add<PairVM>();
    auto controller = Make<Controller>();
    pairs.Bind(controller->Pair(Make<Score>(1)));
    EXPECT_EQ(pairs.Controller(), controller);
    // RejectPair returns before the typed model is touched. So no hook runs, and the next pair is
    // still compared with Score 1.
    pairs.Bind(Make<Score>(2));
    EXPECT_EQ(pairs.ConsumeCalls(), "bind1+ update1+ ");
    // Only the controller differs. The models are equal, so this is an update and not a new bind.
    pairs.Bind(Make<Controller>()->Pair(Make<Score>(1)));
    EXPECT_EQ(pairs.ConsumeCalls(), "update1+ ");
    EXPECT_EQ(log.Messages(LogLevel::Warn), std::vector<std::string>{"Model type is invalid"});
    EXPECT_EQ(log.Messages(LogLevel::Error),
        std::vector<std::string>{"Bind has failed because pair model is not a valid type"});
}

TEST_F(ViewModels, ListsHoldOnePairForEachModel) {
    ObservableList<Score, Controller> list;
    auto controller = Make<Controller>();
    list.AddRange({
        controller->Pair(Make<Score>(2)),
        controller->Pair(Make<Score>(1)),
        Make<Controller>()->Pair(Make<Score>(2)),
    });

    // The first and third pairs count as one, because their models are equal. Their different
    // controllers don't matter.
    ASSERT_EQ(list.Count(), 2);
    EXPECT_EQ(list[0]->Model->id, 1);
}

// ---- Intros and outros ----

namespace {

// Plays the part of the screen's animation: it reads the state and reports the end of an animation
// by the names that a view would use.
struct Sheet : AnimatedViewModel<> {
    IntroStates State() { return Observer(this, "IntroState").GetValue<IntroStates>(); }
    void EndAnimation() { Observer(this, "IntroStateComplete").InvokeAction(); }
};

// Creates a popup whose intro and outro last until EndAnimation is called.
Sheet& NewPopup() {
    // The template below refers to Sheet by name, so the part is registered first.
    REGISTER_PARTS(Sheet);
    const auto popupTemplate =
        Template::Parse(R"({"Sheet": {"_tweenIntroDelay": 0.25, "_tweenIntro": true, "_tweenOutro": true}})");
    return *popupTemplate->Instantiate().Get<Sheet>();
}

}

TEST_F(ViewModels, IntrosStartedTogetherAreStaggered) {
    Sheet* popups[] = {&NewPopup(), &NewPopup(), &NewPopup()};
    auto playing = [&] { return std::ranges::count(popups, IntroStates::INTRO, &Sheet::State); };

    // With a delay of 0.25, the three intros begin at 0, 0.25 and 0.5 seconds. The steps below are
    // binary fractions, so their sums meet these times exactly.
    for (auto* popup : popups) popup->PlayIntro(/*tween=*/true, /*done=*/nullptr);
    EXPECT_EQ(playing(), 1);

    App::Step(0.125);
    EXPECT_EQ(playing(), 1);

    App::Step(0.125);
    EXPECT_EQ(playing(), 2);

    App::Step(0.25);
    EXPECT_EQ(playing(), 3);

    auto& late = NewPopup();
    // All earlier intros have begun, so this one has none to wait for and starts at once.
    late.PlayIntro(/*tween=*/true, /*done=*/nullptr);
    EXPECT_EQ(late.State(), IntroStates::INTRO);
}

TEST_F(ViewModels, EveryIntroAndOutroCallsItsCallback) {
    auto& popup = NewPopup();
    std::string calls;
    // The text pointer is captured by value, because the parameter is gone when the callback runs.
    auto record = [&](const char* what) { return Answer<>([&calls, what] { calls += what; }); };

    // With no animation under way, a reported end changes nothing.
    popup.EndAnimation();
    EXPECT_EQ(popup.State(), IntroStates::DEFAULT);

    popup.PlayIntro(true, record("a "));
    EXPECT_EQ(calls, "");

    // The second call takes over the running intro. The first callback is called now, so that its
    // caller doesn't wait forever.
    popup.PlayIntro(true, record("b "));
    EXPECT_EQ(calls, "a ");

    popup.EndAnimation();
    EXPECT_EQ(popup.State(), IntroStates::INTRO_COMPLETE);

    // The intro is already complete, so the callback comes at once, without another EndAnimation.
    popup.PlayIntro(true, record("c "));
    EXPECT_EQ(calls, "a b c ");

    // A view without an outro animation ends the outro at once.
    Observer state(&popup, "IntroState");
    // EndAnimation runs inside the change to OUTRO, while PlayOutro is still at work. The callback
    // "d" must not get lost even then.
    state.Bind<IntroStates>([&](IntroStates s) {
        if (s == IntroStates::OUTRO) popup.EndAnimation();
    });
    popup.PlayOutro(true, record("d "));
    EXPECT_EQ(popup.State(), IntroStates::OUTRO_COMPLETE);

    // Without a tween, the intro is complete when PlayIntro returns.
    popup.PlayIntro(/*tween=*/false, record("e "));
    EXPECT_EQ(popup.State(), IntroStates::INTRO_COMPLETE);
    EXPECT_EQ(calls, "a b c d e ");
}

TEST_F(ViewModels, FollowTheSizeOfTheScreen) {
    struct Display : QuietDisplay {
        float width = 600;
        float Width() const override { return width; }
    };
    auto display = Make<Display>();
    // Registered before the view model is added, which must show the width of 600 without waiting
    // for a Resized.
    CommonServiceFactory::Register<IDisplayService>(display);
    auto& vm = Node::New("screen").Add<ScreenSizeVM>();
    Observer width(&vm, "_width");
    Observer ratio(&vm, "_aspectRatio");
    EXPECT_EQ(width.GetValue<float>(), 600);

    // The new width alone tells nobody. The view model reads it when Resized is raised.
    display->width = 650;
    display->Resized.Raise();
    EXPECT_EQ(width.GetValue<float>(), 650);
    EXPECT_EQ(ratio.GetValue<float>(), 0.5f);

    vm.node->DestroyNow();
    display->Resized.Raise();
}
