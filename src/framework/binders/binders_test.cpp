/*
 * Tests binders from the outside: each test shows a small screen written as JSON, changes the view
 * model it is bound to, and reads back what the nodes and parts then show. A first App::Step lets
 * the binders start; later changes of the view model must mostly reach the screen without another
 * frame. Tests of clips, animators and scrolling textures run frames of a fixed length instead, so
 * that their results can be calculated. The tint and texture tests go as far as the drawn pixels.
 */
#include "base/strings.h"
#include "engine/animator.h"
#include "engine/display.h"
#include "engine/image.h"
#include "framework/binders/testing.h"

using namespace Harbix;

namespace {

using Binders = BinderTest;

// Takes the name without its folder: "coin" gives the sprite that the screens below call
// "ui/common/coin".
Ref<Sprite> LoadCommonSprite(const char* name) {
    return Assets::Load<Sprite>(Concat("ui/common/", name));
}

// One row of the table below. The change is a plain function pointer, so its lambda can't capture
// anything and must work through the view model it is given.
struct Case {
    const char* screen;
    void (*change)(AnyVM& vm);
    // In "A:Image.color", A is the node, Image its part and color the field. Without a node, as in
    // ":Image.color", the screen itself is read. Values must not contain spaces, as the text is
    // split there.
    const char* expected;  // "what=value", several with spaces between
};

}

// Each case has a screen, a change of its view model, and what the screen must show then.
TEST_F(Binders, CarryValuesToTheScreen) {
    // An empty change tests what the view model's initial values show. Some cases check what must
    // stay untouched: a property missing from "exposedProperties" is not applied, so Layer 7
    // leaves the layer at 0. The inverse fill turns 0.25 into 0.75 of the way from 0.25 to 0.75,
    // which is 0.625. With the limits 0.5 and 0.4, which are in the wrong order, the fill stays at
    // the plain 0.25.
    const Case cases[] = {
        // Switching on and off
        {R"("children": [{"name": "A"}], "ActiveStateBinder": {"_dataSource": "@_flag", "_target": "A"})",
            [](AnyVM& vm) { vm._flag.Set(true); }, "A.active=False"},
        {R"("Label": {}, "EnableStateBinder": {"_dataSource": "@_flag", "_target": ":Label"})",
            [](AnyVM& vm) { vm._flag.Set(true); }, ":Label.enabled=false"},
        {R"("children": [{"name": "A"}], "ActiveGreaterOrEqualStateBinder": {
                "_dataSource": "@_number", "_activeState": 3, "_target": "A"})",
            [](AnyVM& vm) { vm._number.Set(3); }, "A.active=True"},
        {R"("children": [{"name": "A"}], "ActiveGreaterOrEqualStateBinder": {
                "_dataSource": "@_weather", "_activeState": 3, "lessThanState": true, "_target": "A"})",
            [](AnyVM& vm) { vm._weather.Set(Weather::SNOW); }, "A.active=False"},
        {R"("Label": {}, "children": [{"name": "A"}], "ActiveMultiStatesBinder": {
                "_dataSource": "@_number", "_states": [0, 1], "Objects": ["A"], "Components": [":Label"]})",
            [](AnyVM& vm) { vm._number.Set(2); }, "A.active=False :Label.enabled=false"},
        // Opacity and colour
        {R"("CanvasGroup": {}, "CanvasGroupAlphaBinder": {"_dataSource": "@_float"})",
            [](AnyVM& vm) { vm._float.Set(0.5f); }, ":CanvasGroup.alpha=0.5"},
        {R"("CanvasGroup": {}, "CanvasGroupAlphaBinder": {"_dataSource": "@_flag"})", [](AnyVM&) {},
            ":CanvasGroup.alpha=0"},
        {R"("CanvasGroup": {}, "CanvasGroupStateBinder": {
                "_dataSource": "@_flag", "_activeState": 1, "_inactiveAlpha": 0.25})",
            [](AnyVM&) {},
            ":CanvasGroup.alpha=0.25 :CanvasGroup.interactable=false :CanvasGroup.blocksRaycasts=false"},
        {R"("Image": {"color": "#ff0000"}, "ImageColorStateBinder": {
                "_dataSource": "@_flag", "_activeState": 1, "_activeColor": "#0000ff",
                "_disableInactiveColor": true})",
            [](AnyVM&) {}, ":Image.color=1,0,0,1"},
        {R"("Image": {}, "ImageColorStateBinder": {
                "_dataSource": "@_flag", "_activeState": 1, "_activeColor": "#0000ff"})",
            [](AnyVM& vm) { vm._flag.Set(true); }, ":Image.color=0,0,1,1"},
        {R"("Image": {}, "ImageColorBinder": {"color": "@_color"})",
            [](AnyVM& vm) { vm._color.Set({1, 0, 0, 1}); }, ":Image.color=1,0,0,1"},
        {R"("ColorMultiplierStateBinder": {"_dataSource": "@_flag", "_activeColor": "#ff0000"})",
            [](AnyVM&) {}, ":ColorMultiplier.color=1,0,0,1"},
        {R"("Image": {}, "children": [{"name": "A", "Image": {}}], "GradientBinder": {
                "_rangeToObserve": "@_float", "_image": "A", "_gradient": {"keys": [[0, "#ff0000"]]}})",
            [](AnyVM&) {}, "A:Image.color=1,0,0,1 :Image.color=1,1,1,1"},
        // Order
        {R"("Canvas": {}, "CanvasSortingBinder": {"_dataSource": "@_number", "_states": [1]})",
            [](AnyVM& vm) { vm._number.Set(1); }, ":Canvas.overrideSorting=true :Canvas.sortingOrder=10"},
        {R"("SpriteRenderer": {}, "LayerStateBinder": {
                "_dataSource": "@_number", "_states": [0], "exposedProperties": ["SortOrder", "SortingLayer"],
                "_properties": [{"Layer": 7, "SortOrder": 4, "SortingLayer": "Popups"}]})",
            [](AnyVM&) {}, ".layer=0 :SpriteRenderer.sortingOrder=4 :SpriteRenderer.sortingLayer=1"},
        // Pictures
        {R"("Image": {}, "ImageSpriteBinder": {"_sprite": "@_sprite", "_preserveAspect": true})",
            [](AnyVM& vm) { vm._sprite.Set(LoadCommonSprite("coin")); },
            ":Image.sprite=coin :Image.enabled=true :Image.preserveAspect=true"},
        {R"("Image": {"sprite": "ui/common/coin"}, "ImageSpriteBinder": {"_sprite": "@_sprite"})",
            [](AnyVM&) {}, ":Image.sprite=coin :Image.enabled=false"},
        {R"("Image": {}, "ImageSpriteStateBinder": {
                "_dataSource": "@_flag", "_activeSprite": "ui/common/coin"})",
            [](AnyVM&) {}, ":Image.sprite=coin"},
        {R"("Image": {}, "ImageFillBinder": {
                "_dataSource": "@_float", "_minMax": [0.25, 0.75], "_inverse": true})",
            [](AnyVM& vm) { vm._float.Set(0.25f); }, ":Image.fillAmount=0.625"},
        {R"("Image": {}, "ImageFillBinder": {"_dataSource": "@_float", "_minMax": [0.5, 0.4]})",
            [](AnyVM& vm) { vm._float.Set(0.25f); }, ":Image.fillAmount=0.25"},
        {R"("SpriteRenderer": {}, "MultipleSpriteStatesBinder": {
                "_dataSource": "@_number", "_states": [0], "exposedProperties": ["Sprite"],
                "_properties": [{"Sprite": "ui/common/coin", "Color": "#000000"}]})",
            [](AnyVM&) {}, ":SpriteRenderer.sprite=coin :SpriteRenderer.color=1,1,1,1"},
        {R"("Image": {}, "ColorMultiplier": {}, "MultipleImageStatesBinder": {
                "_dataSource": "@_number", "_states": [0], "exposedProperties": ["Color"],
                "_properties": [{"Color": "#ff0000"}]})",
            [](AnyVM&) {}, ":Image.color=1,1,1,1 :ColorMultiplier.color=1,0,0,1"},
        {R"("Particles": {}, "ParticleSystemEmissionBinder": {
                "_dataSource": "@_number", "_states": [0], "_properties": [{"RatePerSecond": 3}]})",
            [](AnyVM&) {}, ":Particles.rate=3"},
        {R"("Particles": {}, "ParticleSystemOverlayMaterialBinder": {"_foregroundSource": "@_sprite"})",
            [](AnyVM& vm) { vm._sprite.Set(LoadCommonSprite("coin")); }, ":Particles.sprite=coin"},
    };
    for (auto& [what, change, expected] : cases) {
        // Every case needs a view model with its initial values. Some rely on _flag being false
        // although an earlier case has set it to true.
        Show(what);
        // Starts the binders without letting time pass. As the change follows and no other frame
        // runs, a case passes only if its binder reacts to the change at once.
        App::Step(0);
        change(*vm);

        for (auto& check : Split(expected, " ")) {
            // Splits at the first equals sign, so each entry needs one: "A.active=True" gives the
            // field "A.active" and the value "True".
            auto equals = check.View().find('=');
            // An EXPECT lets the remaining cases run after a failure. The screen is printed
            // because the line number is the same for all cases.
            EXPECT_EQ(ReadField(check.View().substr(0, equals)), check.View().substr(equals + 1))
                << what << check;
        }
    }
}

TEST_F(Binders, TheStateActivatesItsTargets) {
    // The third option is skipped, so no state switches its targets off.
    Show(R"("children": [{"name": "A"}, {"name": "B"}, {"name": "C"}, {"name": "D"}],
        "MultipleActiveStatesBinder": {
            "_dataSource": "@_number", "_states": [0, 1, 2], "_skips": [false, false, true],
            "_properties": [{"Targets": ["A", "B"]}, {"Targets": ["B", "C"]}, {"Targets": ["D"]}]})");
    // Joins the names of the active children in their order, so "ABD" means that only C is off.
    auto activeNodes = [&] {
        std::string names;
        for (auto* node : screen->Children()) names += node->ActiveSelf() ? node->name.Str() : "";
        return names;
    };
    App::Step(0);

    // State 0 activates A and B and switches off C, which belongs to state 1 only. D stays on
    // because its option is skipped.
    EXPECT_EQ(activeNodes(), "ABD");
    vm->_number.Set(1);
    // B is a target of both states. It must stay on, so switching off the targets of the old state
    // must not win over switching on those of the new one.
    EXPECT_EQ(activeNodes(), "BCD");
    vm->_number.Set(0);
    EXPECT_EQ(activeNodes(), "ABD");
}

TEST_F(Binders, AnInactiveNodeIsReactivatedByItsOwnBinder) {
    Show(R"("children": [{"name": "A", "ActiveStateBinder": {"_dataSource": "@_flag", "_activeState": 1}}])");
    App::Step(0);

    EXPECT_EQ(ReadField("A.active"), "False");
    // The binder sits on the node it has switched off, so it must keep listening while inactive.
    // Otherwise nothing could bring the node back.
    vm->_flag.Set(true);
    EXPECT_EQ(ReadField("A.active"), "True");
}

TEST_F(Binders, AnActionIsInvokedWheneverItsStateBegins) {
    Show(R"("ActionStateBinder": {"_dataSource": "@_number", "_actionToInvoke": "@_done"})");
    App::Step(0);
    // The number is 0 at the start, which invokes the action once. 1 and 2 don't invoke it, and
    // the return to 0 does so again, which makes two.
    for (int number : {1, 2, 0}) vm->_number.Set(number);

    EXPECT_EQ(vm->doneCount, 2);
}

// Both errors must come from Show itself, before any frame runs: the first screen has no Image to
// fill, and the second doesn't say which part to switch.
TEST_F(Binders, AMissingTargetIsAFormatError) {
    EXPECT_THROW(Show(R"("ImageFillBinder": {"_dataSource": "@_float"})"), FormatError);
    EXPECT_THROW(Show(R"("Image": {}, "EnableStateBinder": {"_dataSource": "@_flag"})"), FormatError);
}

TEST_F(Binders, PicturesAreLoadedByName) {
    Show(R"("Image": {}, "MultipleImageStatesBinder": {
        "_dataSource": "@_number", "_states": [0], "_hasDefault": true,
        "exposedProperties": ["SpriteObserver"], "_properties": [{"SpriteObserver": "@_config"}]})");
    // Set before the first step, so that the binder finds a name as soon as it starts.
    vm->_config.Set(Make<AssetConfig>("coin", "ui/common.ab"));
    App::Step(0);

    EXPECT_EQ(ReadField(":Image.sprite"), "coin");
    EXPECT_EQ(ReadField(":Image.enabled"), "true");

    vm->_config.Set(Make<AssetConfig>("nothing", "ui/common.ab"));
    // Now the name can't be loaded and the number is outside "_states". The image must be hidden
    // rather than go on showing the coin.
    vm->_number.Set(1);
    EXPECT_EQ(ReadField(":Image.enabled"), "false");
}

TEST_F(Binders, MaterialPropertiesFollowANumberWithinLimits) {
    Show(R"("Image": {}, "MaterialPropertyBinder": {
        "_dataSource": "@_number", "_propertyName": "_Hue", "_normalize": true, "_ignoreInitial": true,
        "_reachMaxAt": 100, "_minValue": 2, "_maxValue": 10})");
    App::Step(0);

    // The reference is kept for the whole test, so the binder has to go on writing to this same
    // material.
    auto& material = **Part<Image>().material;
    // "_ignoreInitial" keeps the first value, 0, from being written, so the property doesn't exist
    // yet.
    EXPECT_FALSE(material.Has("_Hue"));
    // The expected values fit a share of 100 multiplied by the span 10 - 2 and then limited to 2
    // and 10. 50 gives 4, without the minimum being added; 10 gives 0.8, which is raised to 2; 900
    // gives 72, which is cut to 10.
    for (auto [number, value] : {std::pair{50, 4.f}, {10, 2.f}, {900, 10.f}}) {
        vm->_number.Set(number);
        EXPECT_EQ(material.GetFloat("_Hue"), value);
    }
}

TEST_F(Binders, AnImageTakesTheMainColourOfAPicture) {
    Show(R"("Image": {}, "DerivateColorBinder": {"_sprite": "@_sprite"})");
    App::Step(0);
    // Makes a picture of 16 by 16 pixels whose left and right halves have one colour each, so
    // neither colour wins by its area.
    auto picture = [](Color32 left, Color32 right) {
        Bitmap pixels(16, 16, left);
        for (int y = 0; y < 16; ++y) std::fill(pixels.Row(y) + 8, pixels.Row(y) + 16, right);
        return Make<Sprite>(Make<Texture>(std::move(pixels)));
    };

    vm->_sprite.Set(picture({255, 255, 255, 255}, {200, 0, 0, 255}));
    // White covers as much as the red but isn't taken. 200 / 255 is 0.784.
    EXPECT_EQ(ReadField(":Image.color"), "0.784,0,0,1");
    vm->_sprite.Set(picture({255, 255, 255, 255}, {0, 0, 0, 0}));
    // This picture has only white and fully transparent pixels, which offer no colour, so the
    // image keeps the previous one.
    EXPECT_EQ(ReadField(":Image.color"), "0.784,0,0,1");
}

// ---- AnimationBinders ----

namespace {

// Adds a clip made in code and the means to put it into binders. The rotation is linear, so the
// angle tells how long the clip has been playing: 22.5 degrees stand for a quarter of a second.
struct AnimationBinders : BinderTest {
    AnimationBinders() {
        turn = Clip::Parse(R"({"tracks": {".rotation.z": [[0, 0], [1, 90, "Linear"]]}})");
        turn->name = "turn";
    }
    Ref<Clip> turn;  // turns a node from 0 to 90 degrees in a second

    // Sets the field Clip of a binder, or of one of its options. A screen file could only name a clip that is
    // in an archive.
    void GiveClip(const PartType& type, void* owner) {
        // The cast isn't checked: the owner must be an object of the given type, and its field
        // Clip must hold a Ref<Clip>.
        type.Field("Clip")->ChangeValue(owner, [&](void* field) { *static_cast<Ref<Clip>*>(field) = turn; });
    }
    // Compares the addresses of type descriptions. The screen's own node must have such a
    // component, as the result of the search is used without a test for the end.
    Component* FindComponent(const PartType& type) {
        auto& components = screen->Components();
        return std::ranges::find(components, &type, [](auto& each) { return Parts::TypeOf(*each); })->get();
    }
    static void RunFrames(int count, double seconds) {
        for (int i = 0; i < count; ++i) App::Step(seconds);
    }
    float Rotation() { return screen->Place().rotation->z; }
};

}

TEST_F(AnimationBinders, AStatePlaysItsClipAfterADelay) {
    Show(R"("ClipPlayer": {}, "AnimationStateBinder": {"_dataSource": "@_flag", "_activeState": 1,
        "_delay": 0.4, "_onComplete": "@_number", "_onCompleteArgument": 7})");
    const auto& type = *Parts::TypeNamed("AnimationStateBinder");
    GiveClip(type, FindComponent(type));
    // The delay uses Time::SmoothDelta, which needs many frames to adapt to 0.25 seconds.
    RunFrames(100, 0.25);

    vm->_flag.Set(true);
    RunFrames(1, 0.25);
    // 0.25 seconds have passed, less than the delay of 0.4, so the clip hasn't begun.
    EXPECT_EQ(Rotation(), 0);
    RunFrames(2, 0.25);
    // The second frame takes the time to 0.5 seconds and starts the clip. The third plays its
    // first 0.25 seconds, a quarter of 90 degrees.
    EXPECT_NEAR(Rotation(), 22.5f, 0.01f);
    RunFrames(3, 0.25);
    // Three more frames bring the clip to its full second, and its completion writes the argument
    // 7 into the view model.
    EXPECT_EQ(vm->_number, 7);

    vm->_flag.Set(false);
    vm->_flag.Set(true);
    vm->_flag.Set(false);  // before the delay is over
    // The node still has the pose from the clip's end: entering the state again must not show the
    // clip's start while the delay is running.
    EXPECT_EQ(Rotation(), 90);
}

TEST_F(AnimationBinders, AMissingClipCompletesAtOnce) {
    Show(R"("ClipPlayer": {}, "AnimationStateBinder": {"_dataSource": "@_flag", "_onComplete": "@_done"})");
    // A step of no length is enough, so whoever waits for the completion isn't left waiting for a
    // clip that doesn't exist.
    App::Step(0);
    EXPECT_EQ(vm->doneCount, 1);
}

TEST_F(AnimationBinders, ANewStateEndsThePreviousClip) {
    Show(R"("ClipPlayer": {}, "MultipleAnimationStateBinder": {
        "_dataSource": "@_number", "_states": [0, 1, 2], "exposedProperties": ["Option"],
        "_onComplete": "@_done", "_properties": [{}, {"Option": "SAMPLE_START"}, {}]})");
    App::Step(0);
    // The first step has already entered state 0, whose option has no clip yet. Whatever that
    // reported must not count below.
    vm->doneCount = 0;
    // Gives the first two options a clip.
    const auto& type = *Parts::TypeNamed("MultipleAnimationStateBinder");
    const auto& options = *type.Field("_properties");
    // Works from the outside in: the field gives the list, the list's type finds an option by its
    // index, and GiveClip changes that option in place.
    options.ChangeValue(FindComponent(type), [&](void* list) {
        for (size_t i : {0, 1}) GiveClip(options.type->element->type(), options.type->at(list, i));
    });

    // The number is 0 already. The detour through 2, which has no clip, makes state 0 begin again,
    // this time with its clip.
    vm->_number.Set(2);
    vm->_number.Set(0);
    App::Step(0.5);
    EXPECT_NEAR(Rotation(), 45, 0.01f);

    // The second option ends the clip, and shows its start.
    vm->_number.Set(1);
    RunFrames(2, 0.1);
    // If the first clip were still playing, the node would have turned beyond 45 degrees in these
    // two frames.
    EXPECT_EQ(Rotation(), 0);
    // Three states have begun since the count was reset, but only one completion may be reported.
    // A clip that is cut short must not add another.
    EXPECT_EQ(vm->doneCount, 1);
}

TEST_F(AnimationBinders, AnimatorsReportWhenTheyHaveFinished) {
    Show(R"("AnimatorBoolStateBinder": {"_dataSource": "@_flag", "_boolName": "lit", "_activeState": 1},
        "Animator": {}, "AnimatorBinder": {"_dataSource": "@_number", "_callback": "@_done"},
        "AnimatorStateBinder": {"_dataSource": "@_weather", "_activeState": 3,
            "_parameterStateName": "weather", "_stateToChange": 3, "_callback": "@_event"})");
    // Built in code and given to the animator before the first step, so that the binders find the
    // parameters they set.
    auto graph = Make<AnimatorGraph>();
    using enum AnimatorGraph::Type;
    graph->parameters = {{"state", Int, 0}, {"lit", Bool, 0}, {"weather", Int, 0}};
    // "Still" leads to "Turning" when `state` is 2, and to "COMPLETE" and back while `weather` is 3.
    graph->layers = {
        {{{"Still", nullptr, 1,
              {{"Turning", {{"state", AnimatorGraph::Compare::Is, 2}}},
                  {"COMPLETE", {{"weather", AnimatorGraph::Compare::Is, 3}}}}},
             {"Turning", turn, 1, {}},
             {"COMPLETE", nullptr, 1, {{"Still", {{"weather", AnimatorGraph::Compare::Is, 0}}}}}},
            {}}};
    // The reference is used until the end of the test, also after the node has been switched off
    // and on.
    auto& animator = Part<Animator>();
    animator.graph = graph;

    vm->_flag.Set(true);
    App::Step(0.1);
    EXPECT_EQ(animator.Get("lit"), 1);

    // An inactive animator loses its parameters, so the binder sets them again.
    screen->SetActive(false);
    screen->SetActive(true);
    EXPECT_EQ(animator.Get("lit"), 1);

    int eventCount = 0;
    // Holds the connection, so it must live as long as events are to be counted.
    auto subscription = vm->_event.AddListener([&] { ++eventCount; });
    vm->_weather.Set(Weather::RAIN);
    RunFrames(3, 0.1);
    // Three frames are enough to enter "COMPLETE", and the event must come once, not in every
    // frame spent there.
    EXPECT_EQ(eventCount, 1);
    // The parameter is back at 0 although the view model still says RAIN. The graph needs this 0
    // to leave "COMPLETE".
    EXPECT_EQ(animator.Get("weather"), 0);

    // Gives the animator time to return to "Still", the only state with a way to "Turning".
    RunFrames(5, 0.1);
    vm->doneCount = 0;
    vm->_number.Set(1);
    vm->_number.Set(2);
    RunFrames(11, 0.1);

    // The clip takes ten of these frames. After 11 the callback must not have come yet, and after
    // 15 it must have come exactly once, although the number was set twice.
    EXPECT_EQ(vm->doneCount, 0);
    RunFrames(4, 0.1);
    EXPECT_EQ(vm->doneCount, 1);
}

// ---- Logic ----

TEST_F(Binders, GatesCombineFlags) {
    // Node A binds to the gate's output as if the gate were a view model. A change of the flag
    // thus passes through two binders, and must do so without a frame in between.
    Show(R"("AndGateBinder": {"_inputs": [{"Input": "@_flag"}, {"Input": "@_flag", "InverseState": false}]},
        "children": [{"name": "A", "ActiveStateBinder": {
            "_dataSource": {"vm": "..:AndGateBinder", "field": "_output"}, "_activeState": 1}}])");
    App::Step(0);

    EXPECT_EQ(ReadField("A.active"), "False");

    vm->_flag.Set(true);
    EXPECT_EQ(ReadField("A.active"), "True");
}

TEST_F(Binders, NumbersAreMappedToAnotherRange) {
    // Without a range, 150 is cut to 100. 0.0005 counts as the minimum but is passed on unrounded,
    // so the test for the minimum has a tolerance. Limits in falling order turn the direction
    // round: 10 gives 1 and 0 gives 2. Two equal limits leave no span to divide by, and 4, which
    // lies below them, gives the minimum.
    const std::tuple<const char*, float, const char*> cases[] = {
        {"", 150.f, "100 max"},
        {"", 0.0005f, "0.0005 min"},
        {R"("_minValueAt": 10, "_maxValueAt": 0, "_minValue": 1, "_maxValue": 2)", 10.f, "1 min"},
        {R"("_minValueAt": 10, "_maxValueAt": 0, "_minValue": 1, "_maxValue": 2)", 0.f, "2 max"},
        {R"("_minValueAt": 5, "_maxValueAt": 5, "_minValue": 1, "_maxValue": 2)", 4.f, "1 min"},
    };
    for (auto& [range, value, seen] : cases) {
        // The comma is added only before a range, since JSON allows none before the closing brace.
        Show(Concat(R"("NormalizeBinder": {"_input": "@_float")", *range ? ", " : "", range, "}"));
        vm->_float.Set(value);
        App::Step(0);
        // The binder is expected to be the last component of the screen's node.
        auto& binder = *dynamic_cast<ObservableBehaviour*>(screen->Components().back().get());
        // Reads the outputs by name through an Observer, the way another binder would get them.
        auto is = [&](const char* name) { return Observer(&binder, name).GetValue<bool>(); };
        EXPECT_EQ(Concat(Observer(&binder, "_output").GetValue<float>(), is("_isAtMin") ? " min" : "",
                      is("_isAtMax") ? " max" : ""),
            seen)
            << range;
    }
}

TEST_F(Binders, ANodeMovesToAnotherParentAndBack) {
    Show(R"("children": [
        {"name": "A", "children": [
            {"name": "Coin", "SwitchParentBinder": {"_dataSource": "@_flag", "_activeState": 1,
                "_otherParent": "/B", "_setOtherSiblingIndex": true, "_otherSiblingIndex": 99}},
            {"name": "Last"}]},
        {"name": "B", "children": [{"name": "First"}]}])");
    App::Step(0);

    vm->_flag.Set(true);
    // Index 99 is beyond the end, so the coin becomes the last child, after "First".
    EXPECT_EQ(screen->Find("B")->Child(1).name, "Coin");
    vm->_flag.Set(false);
    // The coin must return to its old place before "Last", not just to its old parent.
    EXPECT_EQ(screen->Find("A")->Child(0).name, "Coin");
}

TEST_F(Binders, ATintColoursAllDescendants) {
    Display::OpenHidden(366, 650);
    Show(R"("Canvas": {}, "ColorMultiplier": {"color": "#ff8080"}, "children": [
        {"name": "A", "ColorMultiplier": {"color": "#ff80ff"}, "Image": {"color": "#00ff80"}}])");
    App::Step(0);

    // Both tints and the image's own colour are multiplied. Green is 1 * 0.5 * 0.5 and blue 0.5 *
    // 1 * 0.5, about 64 of 255 each; red is 0 because the image has none.
    auto pixel = Display::Picture().Row(300)[100];
    EXPECT_EQ(pixel.r, 0);
    EXPECT_NEAR(pixel.g, 64, 1);
    EXPECT_NEAR(pixel.b, 64, 1);
}

TEST_F(Binders, AScrollingTextureWrapsWithinItsSprite) {
    Display::OpenHidden(366, 650);
    Show(R"("Canvas": {}, "Image": {}, "UIAnimateUV": {"_animationEnabled": true, "_moveSpeed": [0.5, 0]})");
    // Only the left half of this texture is the picture. The blue half beside it must never be seen.
    Bitmap atlas(64, 32, {0, 0, 255, 255});
    for (int y = 0; y < 32; ++y) {
        for (int x = 0; x < 32; ++x) {
            atlas.Row(y)[x] = x < 16 ? Color32{255, 0, 0, 255} : Color32{0, 255, 0, 255};
        }
    }
    auto picture = Make<Sprite>(Make<Texture>(std::move(atlas)));
    // Limits the sprite to the red and green columns. One full turn of the animation must be these
    // 32 pixels, not the 64 of the texture.
    picture->rect.width = 32;
    Part<Image>().sprite = picture;

    std::string seen;
    for (int second = 0; second < 5; ++second) {
        auto pixel = Display::Picture().Row(300)[100];
        // Stays '?' for blue or a blend, so a wrong part of the texture shows up in the result.
        char color = '?';
        if (pixel.g > 200) color = 'g';
        if (pixel.r > 200) color = 'r';
        seen += color;
        // 20 steps of 0.05 make one second, which moves the picture by half its width and swaps
        // red and green. After two seconds it has wrapped and the colours repeat.
        for (int i = 0; i < 20; ++i) App::Step(0.05);
    }
    EXPECT_EQ(seen, "rgrgr");
}
