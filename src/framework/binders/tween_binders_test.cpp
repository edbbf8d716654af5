/*
 * Builds small screens from JSON text, changes the observable values that their binders watch, and
 * checks what moved, when, and how often. A test calls Show(), sets fields of `vm`, lets time pass
 * with RunFrames() and reads the nodes. The expected numbers rest on frames of 0.25 s, so a delay
 * of 0.4 s ends in the second frame. Ends that are reported to "@_done" are counted in
 * `doneCount`.
 */
#include "engine/label.h"
#include "engine/slider.h"
#include "framework/binders/more/delayed_activator.h"
#include "framework/binders/tween_testing.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/clock.h"

using namespace Harbix;

namespace {

struct TweenBinders : TweenTest {};

// Moves the node to x = 10 at once, and counts each run in `doneCount`.
const char* Jump = R"("Tweener": {"_tweenerSequences": [
    {"tweenTypeValues": [["MoveToX", 10]], "onCompleteObserver": "@_done"}]})";

}

TEST_F(TweenBinders, AStatePlaysTheSequences) {
    struct Case {
        const char* rest;
        int playCount;  // how often, after the numbers 0, 2, 3 and 2, and the event
    };
    // The number is 0 at first, then 2, 3 and 2. With "_state" 2 the sequence plays at both 2s;
    // inverted, it plays at 0 and 3. In the fourth case "Repeat" 1 makes each 2 count twice: 2 + 1
    // + 2 = 5.
    const Case cases[] = {
        {R"("TweenerStateBinder": {"_isEnabled": "@_number", "_state": 2})", 2},
        {R"("TweenerStateBinder": {"_isEnabled": "@_number", "_state": 2, "_inverse": true})", 2},
        {R"("TweenerStateBinder": {"_isEnabled": "@_event"})", 1},
        {R"("MultipleTweenSequenceBinder": {
                "_dataSource": "@_number", "_states": [2, 3], "_properties": [{"Repeat": 1}, {}]})",
            5},
        {R"("MultipleTweenStatesBinder": {"_dataSource": "@_number", "_states": [3], "_properties": [{}]})",
            1},
    };
    for (auto& [rest, playCount] : cases) {
        Show(Concat(Jump, ", ", rest));
        RunFrames(2);

        for (int number : {2, 3, 2}) {
            vm->_number.Set(number);
            RunFrames(2);
        }
        vm->_event.Raise();

        EXPECT_EQ(vm->doneCount, playCount) << rest;
    }
}

TEST_F(TweenBinders, StatesDelayATweenOrJumpToItsStartOrEnd) {
    Show(R"("Tweener": {"_tweenerSequences": [
            {"duration": 1, "equation": "Linear", "tweenTypeValues": [["MoveToX", 100]]}]},
        "MultipleTweenStatesBinder": {
            "_dataSource": "@_number", "_states": [1, 2, 3], "exposedProperties": ["Option", "Delay"],
            "_properties": [{"Delay": 0.5}, {"Option": "SAMPLE_START"}, {"Option": "SAMPLE_END"}]})");
    RunFrames(1);
    auto& tweener = Part<Tweener>();

    vm->_number.Set(1);
    RunFrames(1);
    vm->_number.Set(0);
    vm->_number.Set(1);  // the delay begins again
    // 0.5 s have passed since the first 1, but only 0.25 s since the second. A delay that had run
    // on would be over by now.
    RunFrames(1);
    EXPECT_EQ(X(tweener), 0);
    // The delay ends in the first of these frames, and the tween already advances in that frame.
    // Two frames are thus 0.5 s of 1 s, which gives 50.
    RunFrames(2);
    EXPECT_NEAR(X(tweener), 50, 0.1);

    vm->_number.Set(2);
    EXPECT_EQ(X(tweener), 0);
    vm->_number.Set(1);
    // Replaces the delay that 1 has just begun. The four frames below outlast it and show that X
    // stays at 100.
    vm->_number.Set(3);
    EXPECT_EQ(X(tweener), 100);
    RunFrames(4);
    EXPECT_EQ(X(tweener), 100);
}

TEST_F(TweenBinders, NodesAreActivatedAfterADelay) {
    Show(R"("TweenActiveBinder": {"_dataSource": "@_flag", "_activeState": 1, "_target": "Lamp",
            "_activeDelay": 0.4, "_inactiveDelay": 0.4},
        "children": [{"name": "Lamp"}, {"name": "Always", "active": false, "TweenActiveBinder": {}}])");
    auto& lamp = *screen->Find("Lamp");
    RunFrames(3);
    EXPECT_FALSE(lamp.ActiveSelf());

    vm->_flag.Set(true);
    RunFrames(1);
    EXPECT_FALSE(lamp.ActiveSelf());
    // This falls into the delay of the change to active. When that change comes due, the state is
    // no longer the one it was made for, so it does nothing.
    vm->_flag.Set(false);
    RunFrames(3);
    EXPECT_FALSE(lamp.ActiveSelf());

    vm->_flag.Set(true);
    RunFrames(2);
    EXPECT_TRUE(lamp.ActiveSelf());
}

TEST_F(TweenBinders, SlidersAndTextsChangeAfterADelay) {
    Show(R"("Slider": {"value": 1}, "Label": {"text": "old"},
        "TweenSliderStateBinder": {"_dataSource": "@_flag", "_activeState": 1, "_percentEnd": "@_float",
            "_tweenDelay": 0.25, "_tweenTime": 0.5},
        "TweenTextBinder": {"_dataSource": "@_flag", "_activeState": 1, "_textSource": "@_number",
            "_delayTime": 0.4})");
    vm->_float.Set(0.8f);
    RunFrames(1);
    auto& slider = Part<Slider>();
    auto& label = Part<Label>();

    // While the flag is off, the binders replace the slider's 1 and the label's "old".
    EXPECT_EQ(slider.value, 0);
    EXPECT_EQ(*label.text, "");

    vm->_flag.Set(true);
    RunFrames(1);
    EXPECT_EQ(slider.value, 0);

    // The number changes while the text is still waiting, and the label shows the new one when its
    // 0.4 s are over. The slider has used 0.25 s for its delay and is halfway through its 0.5 s:
    // 0.8 / 2 = 0.4.
    vm->_number.Set(1500);
    RunFrames(1);
    EXPECT_NEAR(slider.value, 0.4, 0.001);
    EXPECT_EQ(*label.text, "1500");

    RunFrames(1);
    EXPECT_EQ(slider.value, 0.8f);
}

TEST_F(TweenBinders, AnExpiredDateStartsATween) {
    struct DateVM : ObservableBehaviour {
        Observable<DateTime> _date;
        void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _date); }
        static void Describe(PartFields&) {}
    };
    REGISTER_PARTS(DateVM);
    CommonServiceFactory::Register<IClock, Clock>();
    // The date goes from DateVM to TimerActivatorBinder, whose event makes TweenerStateBinder play
    // the jump. A reference such as ":DateVM" names a part of the same node.
    Show(Concat(R"("DateVM": {},
        "TimerActivatorBinder": {"_endDateTime": {"vm": ":DateVM", "field": "_date"}}, )",
        Jump, R"(, "TweenerStateBinder": {
            "_isEnabled": {"vm": ":TimerActivatorBinder", "field": "_onTimeExpired"}})"));
    RunFrames(1);

    EXPECT_EQ(vm->doneCount, 0);
    // No frame runs from here on, so the reaction must come within Set(): a date an hour ahead
    // does nothing, and one an hour ago plays the jump.
    Part<DateVM>()._date.Set(Clock::Instance()->ServerTime().AddHours(1));
    EXPECT_EQ(vm->doneCount, 0);
    Part<DateVM>()._date.Set(Clock::Instance()->ServerTime().AddHours(-1));
    EXPECT_EQ(vm->doneCount, 1);
}

// ---- Percentages ----

namespace {

struct Percentages : TweenTest {
    std::vector<int> NextPositions(int frames) {
        std::vector<int> places;
        for (int i = 0; i < frames; ++i) {
            RunFrames(1);
            places.push_back(int(std::lround(X("Follower"))));
        }
        return places;
    }
};
using Ints = std::vector<int>;

}

TEST_F(Percentages, ATimerDrivesATween) {
    // "..:TimeTweenPercent" names a part of the parent node. With "_invert" the follower stands at
    // 100 * (1 − percentage), so it rests at 100 while the percentage is 0.
    Show(R"("TimeTweenPercent": {"_trigger": "@_flag", "_state": 1, "_duration": 1, "_delay": 0.25,
            "_repeat": 1, "_onCompleteObserver": "@_done"},
        "children": [{"name": "Follower", "TweenPercentBinder": {
            "_percent": {"vm": "..:TimeTweenPercent", "field": "_percent"}, "_invert": true,
            "_tweenTypeValues": [["MoveToX", 100]]}}])");
    RunFrames(2);
    EXPECT_EQ(X("Follower"), 100);

    vm->_flag.Set(true);
    // The first 100 is the delay of one frame; four frames then cover the duration of 1 s.
    // "_repeat" 1 adds a second run with a delay of its own, and both runs are counted.
    EXPECT_EQ(NextPositions(12), Ints({100, 75, 50, 25, 0, 100, 75, 50, 25, 0, 0, 0}));
    EXPECT_EQ(vm->doneCount, 2);

    vm->_flag.Set(false);
    EXPECT_EQ(X("Follower"), 100);
}

TEST_F(Percentages, ATimerDrivesATweenThereAndBack) {
    Show(R"("TimeTweenPercentInOut": {"_trigger": "@_number", "_stateIn": 1, "_stateOut": 2,
            "_durationIn": 0.5, "_durationOut": 1, "_onCompleteOutObserver": "@_done"},
        "children": [{"name": "Follower", "TweenPercentBinder": {
            "_percent": {"vm": "..:TimeTweenPercentInOut", "field": "_percent"},
            "_tweenTypeValues": [["MoveToX", 100]]}}])");
    RunFrames(2);

    vm->_number.Set(1);
    // The way in takes 0.5 s or two frames, the way out 1 s or four. Only the end of the way out
    // is observed, hence the count of 1.
    EXPECT_EQ(NextPositions(3), Ints({50, 100, 100}));

    vm->_number.Set(2);
    EXPECT_EQ(NextPositions(5), Ints({75, 50, 25, 0, 0}));
    EXPECT_EQ(vm->doneCount, 1);
}

TEST_F(Percentages, AChangedEndValueAppliesAtTheNextStep) {
    Show(R"("TweenPercentBinder": {"_percent": "@_float", "_tweenTypeValues": [{"type": "MoveToX",
            "useObserver": true, "numberObserver": {"vm": "Ends:AnyVM", "field": "_float"}}]},
        "children": [{"name": "Ends", "AnyVM": {}}])");
    auto& ends = Part<AnyVM>("Ends")._float;
    ends.Set(100);
    RunFrames(1);
    vm->_float.Set(0.5f);
    EXPECT_EQ(X(*vm), 50);

    ends.Set(200);
    EXPECT_EQ(X(*vm), 50);
    // The new end applies from this step on, and the way begins anew at the present position: 50 +
    // (200 − 50) * 0.6 = 140, not 200 * 0.6 = 120.
    vm->_float.Set(0.6f);
    EXPECT_NEAR(X(*vm), 140, 0.01);
}

TEST_F(Percentages, AMaterialPropertyFollowsThePercentage) {
    Show(R"("Image": {}, "MaterialPropertyPercentBinder": {"_percent": "@_float", "_propertyName": "_Glow",
        "_propertyStartValue": 2, "_propertyEndValue": 4})");
    auto& image = Part<Graphic>();
    image.material = Make<Material>("Shine");
    // Kept to show that the binder writes to a copy: the image's material gets 2 + (4 − 2) * 0.5 =
    // 3, while this one never receives "_Glow".
    auto shared = *image.material;

    vm->_float.Set(0.5f);
    RunFrames(1);
    EXPECT_EQ((*image.material)->GetFloat("_Glow"), 3);
    EXPECT_EQ((*image.material)->shader, "Shine");
    EXPECT_FALSE(shared->Has("_Glow"));
}

// ---- Entrances ----

namespace {

struct Entrances : TweenTest {
    Entrances() { CommonServiceFactory::Register<IDisplayService, QuietDisplay>(); }

    // Shows elements that are invisible until their entrance. The entrance takes no time.
    void Show(const char* container, std::initializer_list<const char*> elements) {
        std::string children;
        for (int i = 0; auto* element : elements) {
            children += Concat(i++ ? "," : "", R"({"name": "Element", "DelayedActivator": {)", element,
                R"(}, "Tweener": {"_tweenerSequences": [
                {"tweenTypeValues": [["ScaleTo", 0]]}, {"tweenTypeValues": [["ScaleTo", 1]]}]}})");
        }
        // The Show() of this fixture hides the inherited one, which therefore needs its full name.
        TweenTest::Show(
            Concat(R"("DelayedActivatorContainer": {"_onCompleteAllActivatorsObserver": "@_done", )",
                container, R"(}, "children": [)", children, "]"));
    }
    std::string ShownElements() {
        std::string shown;
        for (auto* child : screen->Children()) shown += child->Place().scale->x == 1 ? 'x' : '.';
        return shown;
    }
};

}

TEST_F(Entrances, PlayInOrderWithADelayBetweenThem) {
    Show(R"("_playOnEnable": true, "_playOnce": true, "_childDelay": 0.5)",
        {R"("_baseOrder": 2)", R"("_baseOrder": 1, "_orderFromHierarchy": true)",
            R"("_baseOrder": 1, "_orderFromHierarchy": true)"});
    EXPECT_EQ(ShownElements(), "...");

    std::string all;
    for (int i = 0; i < 7; ++i) {
        RunFrames(1);
        all += ShownElements() + ' ';
    }
    // The second and third elements share order 1 and follow the hierarchy; the first has order 2
    // and comes last. The delay of 0.5 s is two frames, so a new element appears in every second
    // frame.
    EXPECT_EQ(all, "... .x. .x. .xx .xx xxx xxx ");
    EXPECT_EQ(vm->doneCount, 1);

    // An element that is added after the last entrance appears at once.
    auto& late = Instantiate(screen->Child(0), screen);
    RunFrames(2);
    EXPECT_EQ(late.Place().scale->x, 1);
}

TEST_F(Entrances, ElementsOutOfSightDoNotDelayOthers) {
    Show(R"("_dataSource": "@_flag", "_childDelay": 0.5)", {"", "", ""});
    for (int i : {0, 1}) screen->Child(size_t(i)).Place().position = Vec3(5000, 0);
    RunFrames(2);
    EXPECT_EQ(ShownElements(), "...");

    vm->_flag.Set(true);
    // Two frames are 0.5 s. If the two distant elements took a turn each, the third would have to
    // wait for 2 * 0.5 s.
    RunFrames(2);
    EXPECT_EQ(ShownElements(), "xxx");
}

TEST_F(Entrances, ElementsWithoutAContainerFollowTheirOrder) {
    // The numbers are the places in the queue. The x values 10, 0, 20, 30 give 1, 0, 2, 3, and the
    // y values 9, 1, 2, 3 in descending order give 0, 3, 2, 1.
    const std::pair<const char*, Ints> cases[] = {
        {"SiblingIndexAscending", {0, 1, 2, 3}},
        {"SiblingIndexDescending", {4, 3, 2, 1}},
        {"XPositionAscending", {1, 0, 2, 3}},
        {"YPositionDescending", {0, 3, 2, 1}},
    };
    for (auto& [order, expected] : cases) {
        std::string children;
        for (auto* position : {"[10, 9, 0]", "[0, 1, 0]", "[20, 2, 0]", "[30, 3, 0]"}) {
            children += Concat(children.empty() ? "" : ",", R"({"name": "Element", "position": )", position,
                R"(, "DelayedActivatorSimple": {"_activationDelay": 0.5, "_activationOrder": ")", order,
                R"("}, "Tweener": {"_tweenerSequences": [{"tweenTypeValues": [["ScaleTo", 0]]}]},
                "TweenerStateBinder": {
                    "_isEnabled": {"vm": ":DelayedActivatorSimple", "field": "_onPlay"}}})");
        }
        TweenTest::Show(Concat(R"("children": [)", children, "]"));

        Ints places(4, -1);  // when each element appears, as a multiple of the delay; −1: not yet
        for (int frame = 1; frame <= 8; ++frame) {
            RunFrames(1);
            for (size_t i = 0; i < 4; ++i) {
                // Playing shrinks an element to 0 here, so scale 0 marks its turn. A delay is two
                // frames: frame 1 gives 0, frames 2 and 3 give 1, and frame 8 gives 4, the highest
                // place expected.
                if (places[i] < 0 && screen->Child(i).Place().scale->x == 0) places[i] = frame / 2;
            }
        }
        EXPECT_EQ(places, expected) << order;
    }
}
