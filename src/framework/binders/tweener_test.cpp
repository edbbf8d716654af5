/*
 * Checks equations, single tweens and sequences by running frames of a fixed length and comparing
 * properties and call counts. A frame lasts slightly more than 0.25 s, so a linear tween of 0.5 s
 * is at its middle after one frame and at its end after two. A sequence that is started by a call
 * takes its first step before any frame runs, which shifts the expected values by one step. Where
 * a sequence must still be running after that step, the speed is halved.
 */
#include "framework/binders/tweener.h"

#include "engine/canvas.h"
#include "engine/label.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/tween_testing.h"

using namespace Harbix;

TEST(TweenEquation, GoesFromZeroToOne) {
    for (auto equation : EnumValues<EquationEnum>()) {
        EXPECT_NEAR(TweenEquation::Evaluate(equation, 0), 0, 1e-6) << EnumName(equation);
        EXPECT_NEAR(TweenEquation::Evaluate(equation, 1), 1, 1e-6) << EnumName(equation);
    }

    struct Case {
        EquationEnum equation;
        float quarter, half, threeQuarters;
    };
    // Custom has no curve here and gives the plain time. Values may leave the range from 0 to 1,
    // such as 1.087698 for BackEaseOut. CubicEaseOut can be checked by hand: 1 − 0.5³ = 0.875 at
    // half time. The last two rows are bare numbers, which must give 0.
    const Case cases[] = {
        {EquationEnum::Custom, 0.25f, 0.5f, 0.75f},
        {EquationEnum::BackEaseOut, 0.817410f, 1.087698f, 1.064137f},
        {EquationEnum::BackEaseInOut, -0.099682f, 0.5f, 1.099682f},
        {EquationEnum::StrongBackEaseOut, 1.421875f, 1.625f, 1.265625f},
        {EquationEnum::BounceEaseIn, 0.027344f, 0.234375f, 0.527344f},
        {EquationEnum::BounceEaseOut, 0.472656f, 0.765625f, 0.972656f},
        {EquationEnum::CircEaseIn, 0.031754f, 0.133975f, 0.338562f},
        {EquationEnum::CubicEaseOut, 0.578125f, 0.875f, 0.984375f},
        {EquationEnum::ElasticEaseOut, 0.911612f, 1.015625f, 1.005524f},
        {EquationEnum::ElasticEaseInOut, 0.011969f, 0.5f, 0.988031f},
        {EquationEnum::ExpoEaseInOut, 0.015625f, 0.5f, 0.984375f},
        {EquationEnum::SineEaseOut, 0.382683f, 0.707107f, 0.923880f},
        {EquationEnum(33), 0, 0, 0},
        {EquationEnum(-1), 0, 0, 0},
    };
    for (auto& [equation, quarter, half, threeQuarters] : cases) {
        EXPECT_NEAR(TweenEquation::Evaluate(equation, 0.25f), quarter, 1e-5) << EnumName(equation);
        EXPECT_NEAR(TweenEquation::Evaluate(equation, 0.5f), half, 1e-5) << EnumName(equation);
        EXPECT_NEAR(TweenEquation::Evaluate(equation, 0.75f), threeQuarters, 1e-5) << EnumName(equation);
    }
}

namespace {

struct Tweens : TweenTest {
    Tweener& NewTweener() { return Node::New("node").Add<Tweener>().SetEquation(EquationEnum::Linear); }
};

}

TEST_F(Tweens, ATweenRespectsItsTimeDelayAndSpeed) {
    auto& tweener = NewTweener();
    int stepCount = 0;
    int endCount = 0;
    tweener.Tween(0.5f, /*delay=*/0.5f).MoveToX(100);
    tweener.SetUpdateDelegate([&] { ++stepCount; }).SetCompleteDelegate([&] { ++endCount; });
    // Two frames take 0.50005 s from the delay of 0.5 s, which leaves it just below 0.
    RunFrames(2);
    EXPECT_EQ(X(tweener), 0);  // in the frame that ends the delay, nothing moves yet
    RunFrames(1);
    EXPECT_NEAR(X(tweener), 50, 0.01);
    EXPECT_EQ(stepCount, 1);

    tweener.enabled = false;
    RunFrames(1);
    tweener.enabled = true;
    // Frames of 0.6 s are too long to move anything. But the tween uses an average of the last frames, which
    // is still short enough at first.
    SetFrameLength(0.6);
    EXPECT_NEAR(X(tweener), 100, 1) << "The tween should end in the first frames";
    EXPECT_EQ(endCount, 1);

    // By now the average frame is longer than MaxFrameSeconds, so ProcessTween returns before it
    // counts any time.
    tweener.Tween(1).MoveToX(0);
    RunFrames(5);
    EXPECT_EQ(X(tweener), 100);
    SetFrameLength(0.25);
    EXPECT_EQ(X(tweener), 0);

    tweener.SpeedMultiplier = 2;
    tweener.Tween(1).MoveToX(100);
    RunFrames(1);
    EXPECT_NEAR(X(tweener), 50, 0.01);
    // Replaces the running tween at x = 50. With a duration of 0 it ends in the next frame,
    // exactly at the target.
    tweener.Tween(0).MoveToX(7);
    RunFrames(1);
    EXPECT_EQ(X(tweener), 7);
    EXPECT_FALSE(tweener.IsTweening());
}

TEST_F(Tweens, EveryPropertyMovesFromItsCurrentValue) {
    struct Case {
        TweenType type;
        float value;
        Function<void(Node&)> prepare;
        Function<float(Node&)> readValue;
        float half, end;
    };
    // `half` is the middle of the way, and so shows where a tween began. RotateToZ goes from 350
    // to 10 the short way, through 0 and not through 180. For ScaleTo, 1.5 shows that y begins at
    // 1 and not at its own 3. ParentWidth leads from 100 to 300 − 20 = 280, with 190 in the
    // middle. Alpha and brightness prepare no component, so the tween must add the one that is
    // read. CanvasGroupInteractive is switched at once, so it is 0 already at half time.
    Case cases[] = {
        {TweenType::MoveToX, 10, nullptr, [](Node& n) { return n.Place().position->x; }, 5, 10},
        {TweenType::MoveFromX, 10, nullptr, [](Node& n) { return n.Place().position->x; }, 5, 0},
        // The parent is at y = 20.
        {TweenType::MoveToWorldY, 10, nullptr, [](Node& n) { return n.Place().WorldPosition().y; }, 15, 10},
        {TweenType::RotateToZ, 10, [](Node& n) { n.Place().rotation = Vec3(0, 0, 350); },
            [](Node& n) { return n.Place().rotation->z; }, 0, 10},
        {TweenType::ScaleTo, 2, [](Node& n) { n.Place().scale = Vec3(1, 3, 1); },
            [](Node& n) { return n.Place().scale->y; }, 1.5f, 2},
        {TweenType::ScaleFrom, 0, nullptr, [](Node& n) { return n.Place().scale->y; }, 0.5f, 1},
        {TweenType::MoveTopEdge, 70, nullptr, [](Node& n) { return n.Rect()->offsetMax->y; }, 60, 70},
        // The parent is 300 units wide.
        {TweenType::ParentWidth, -20, nullptr, [](Node& n) { return n.Rect()->Size().x; }, 190, 280},
        {TweenType::PivotY, 1, nullptr, [](Node& n) { return n.Rect()->pivot->y; }, 0.75f, 1},
        {TweenType::CanvasGroupAlpha, 0, nullptr, [](Node& n) { return *n.Get<CanvasGroup>()->alpha; }, 0.5f,
            0},
        {TweenType::BrightnessTo, 3, nullptr, [](Node& n) { return n.Get<ColorMultiplier>()->hsv->z; }, 2, 3},
        {TweenType::CanvasGroupInteractive, 0, [](Node& n) { n.Add<CanvasGroup>(); },
            [](Node& n) { return float(*n.Get<CanvasGroup>()->interactable); }, 0, 0},
    };
    auto& parent = Node::New("parent");
    parent.Place().position = Vec3(0, 20);
    parent.Rect()->SetSize({300, 300});
    for (auto& [type, value, prepare, readValue, half, end] : cases) {
        auto& node = Node::New("node", &parent);
        if (prepare) prepare(node);
        auto& tweener = node.Add<Tweener>();
        TweenerSequence sequence;
        sequence.equation = EquationEnum::Linear;
        sequence.duration = 0.5f;
        auto& entry = sequence.tweenTypeValues.emplace_back();
        entry.type = type;
        entry.value = value;

        tweener.StartTweeningSequence({sequence});  // takes the first step at once
        EXPECT_NEAR(readValue(node), half, 0.01) << EnumName(type);
        RunFrames(1);
        EXPECT_EQ(readValue(node), end) << EnumName(type);
    }
}

TEST_F(Tweens, ALabelCountsToTheNewNumber) {
    auto& tweener = NewTweener();
    auto& label = tweener.node->Add<Label>();
    label.text = "1,251";
    tweener.Tween(0.5f).To(TweenType::NumberToText, -1000);
    RunFrames(1);
    // The middle between 1251 and −1000 is 125.5. The frame is slightly longer than half of the
    // tween, so the number is about 125.39 and is shown as 125.
    EXPECT_EQ(*label.text, "125");
    RunFrames(1);
    EXPECT_EQ(*label.text, "-1,000");
}

TEST_F(Tweens, ANodeMovesAlongAnArc) {
    auto& tweener = NewTweener();
    tweener.Tween(1).ParabolaMove(
        {.FinalTransform = nullptr, .FinalPosition = {100, 0, 0}, .Rotation = {0, 0, 30}});
    RunFrames(2);
    // Half of the straight way is x = 50. The axis has a length of 30, so the middle of the arc
    // lies 30 units away from the line.
    auto place = tweener.Place()->WorldPosition();
    EXPECT_NEAR(place.x, 50, 0.01);
    EXPECT_NEAR(place.y, 30, 0.01);

    RunFrames(2);
    EXPECT_EQ(tweener.Place()->WorldPosition(), Vec3(100, 0, 0));
}

TEST_F(Tweens, ANewTweenMayBeginInAnyHandler) {
    auto& tweener = NewTweener();
    int endCount = 0;
    tweener.Tween(0.25f).MoveToX(10).SetUpdateDelegate([&] {
        // True in the step that ends the first tween. The new tween resets the elapsed time, so
        // ProcessTween sees no end, and the complete handler stays for the second tween.
        if (X(tweener) == 10) tweener.Tween(0.5f).MoveToX(20);
    });
    tweener.SetCompleteDelegate([&] {
        ++endCount;
        tweener.Tween(0.25f).MoveToX(0);
    });

    RunFrames(1);
    EXPECT_TRUE(tweener.IsTweening());
    EXPECT_EQ(endCount, 0);

    // x is about 15 after the first of these frames and 20 after the second. Then the complete
    // handler starts the third tween, which doesn't move yet.
    RunFrames(2);
    EXPECT_EQ(X(tweener), 20);
    EXPECT_EQ(endCount, 1);

    RunFrames(1);
    EXPECT_EQ(X(tweener), 0);
    EXPECT_FALSE(tweener.IsTweening());
}

TEST_F(Tweens, ACallbackRunsOnceAndNotOnDestroyedObjects) {
    struct Listener : Component {
        void OnComplete() { ++callCount; }
        int callCount = 0;
    };
    auto& tweener = NewTweener();
    auto& dead = Node::New("dead").Add<Listener>();
    auto& listener = tweener.node->Add<Listener>();
    // Set twice, and before Tween, which keeps the handlers. An equal pair of object and method
    // replaces the earlier one, so one handler is left for each object.
    for (int i = 0; i < 2; ++i) {
        tweener.SetCompleteDelegate({&listener, &Listener::OnComplete})
            .SetCompleteDelegate({&dead, &Listener::OnComplete});
    }

    dead.node->DestroyNow();
    tweener.Tween(0);
    RunFrames(1);
    EXPECT_EQ(listener.callCount, 1);
}

// ---- Sequences ----

namespace {

struct TweenSequences : Tweens {
    // Shows a node with two sequences of one frame each. The first moves the node to x = 10, the second to
    // x = 20. `doneCount` counts the sequences that have ended, and `runCount` counts the runs.
    void Show(std::string rest) {
        BinderTest::Show(Concat(R"("Tweener": {"_tweenerSequences": [
            {"name": "a", "duration": 0.25, "equation": "Linear", "tweenTypeValues": [["MoveToX", 10]],
                "onCompleteObserver": "@_done"},
            {"name": "b", "duration": 0.25, "equation": "Linear", "tweenTypeValues": [["MoveToX", 20]],
                "onCompleteObserver": "@_done"}]
            )",
            rest, "}"));
        tweener = &Part<Tweener>();
        tweener->SetCompleteAllSequencesDelegate([this] { ++runCount; });
        runCount = 0;
    }
    Tweener* tweener = nullptr;
    int runCount = 0;
};

}

TEST_F(TweenSequences, RunInOrderAndRepeatAsRequested) {
    Show("");
    // Two repetitions make three passes of two sequences, so six sequences end. The first ends
    // within this call, and each frame ends one more: five after four frames.
    tweener->StartTweeningSequence(/*sequenceIndex=*/-1, /*length=*/0, /*repeat=*/2);
    EXPECT_EQ(X(*tweener), 10);  // the first step is taken at once
    RunFrames(1);
    EXPECT_EQ(X(*tweener), 20);
    RunFrames(3);
    EXPECT_EQ(vm->doneCount, 5);
    EXPECT_EQ(runCount, 0);
    RunFrames(3);
    EXPECT_EQ(vm->doneCount, 6);
    EXPECT_EQ(runCount, 1);

    // An empty run moves nothing, but is reported as complete at once. An index past the last
    // sequence, as in the next call, does nothing at all.
    tweener->StartTweeningSequence(0, /*length=*/0);
    EXPECT_EQ(runCount, 2);
    tweener->StartTweeningSequence(5);
    EXPECT_EQ(runCount, 2);
    tweener->StartTweeningSequenceByName("a");
    EXPECT_EQ(X(*tweener), 10);
    EXPECT_EQ(runCount, 3);
}

TEST_F(TweenSequences, StoppingEndsAllRepetitions) {
    for (bool callOnComplete : {false, true}) {
        // At half speed the first step covers only half of a sequence, so there is still a tween
        // to stop.
        Show(R"(, "_speedMultiplier": 0.5)");
        tweener->StartTweeningSequence(/*sequenceIndex=*/-1, /*length=*/0, /*repeat=*/-1);

        tweener->StopTween(callOnComplete);
        EXPECT_EQ(vm->doneCount, int(callOnComplete));
        EXPECT_EQ(runCount, int(callOnComplete));

        tweener->Tween(0).MoveToX(3);
        RunFrames(3);
        EXPECT_EQ(X(*tweener), 3);
        EXPECT_EQ(runCount, int(callOnComplete));
    }
}

TEST_F(TweenSequences, CompletingJumpsToTheEnd) {
    for (int repeat : {1, -1}) {
        Show(R"(, "_speedMultiplier": 0.5)");
        tweener->StartTweeningSequence(/*sequenceIndex=*/-1, /*length=*/0, repeat);
        tweener->CompleteTween();

        EXPECT_EQ(X(*tweener), 20);
        // One repetition is played to its end, which gives 2 × 2 = 4 sequences. An endless run
        // ends with its current pass.
        EXPECT_EQ(vm->doneCount, repeat < 0 ? 2 : 4);
        EXPECT_EQ(runCount, 1);
        EXPECT_FALSE(tweener->IsTweening());
    }

    Show("");
    tweener->CompleteTweeningSequence();
    EXPECT_EQ(X(*tweener), 20);
    EXPECT_EQ(vm->doneCount, 2);
    EXPECT_FALSE(tweener->IsTweening());

    Show("");
    tweener->SetSequenceImmediately(0);
    EXPECT_EQ(X(*tweener), 10);
    EXPECT_EQ(vm->doneCount, 0);
}

TEST_F(TweenSequences, ASkipStartsTheNextSequence) {
    Show(R"(, "_speedMultiplier": 0.5)");
    tweener->StartTweeningSequence(/*sequenceIndex=*/-1, /*length=*/0, /*repeat=*/0);
    EXPECT_NEAR(X(*tweener), 5, 0.01);

    // The first sequence is cut off at x = 5, but still calls its observer. The second leads from
    // 5 to 20, and its first step covers half of that: 12.5.
    tweener->NextTweenStep();
    EXPECT_NEAR(X(*tweener), 12.5, 0.01);
    EXPECT_EQ(vm->doneCount, 1);

    tweener->NextTweenStep();  // there is no next sequence, so this one goes on
    RunFrames(1);
    EXPECT_EQ(X(*tweener), 20);
    EXPECT_EQ(vm->doneCount, 2);
}

TEST_F(TweenSequences, StartAndStopWithAState) {
    struct Case {
        const char* rest;
        // The node's x at first, a frame after the flag was set, and a frame after it was reset.
        float before, on, off;
    };
    // At half speed an undisturbed run shows x = 5 at its start, and then 10, 15 and 20 in the
    // next frames. In the first case the reset stops the run at 10; in the second it goes on to
    // 15. With _inverseState the run starts with the screen, and is stopped at 5 when the flag is
    // set. The reset starts it anew from there: 7.5 at once, and 10 a frame later.
    const Case cases[] = {
        {R"(, "_useStateBinder": true, "_dataSource": "@_flag", "_state": 1)", 0, 10, 10},
        {R"(, "_useStateBinder": true, "_dataSource": "@_flag", "_state": 1,
                "_continueWhenStateChanges": true)",
            0, 10, 15},
        {R"(, "_useStateBinder": true, "_dataSource": "@_flag", "_state": 1, "_inverseState": true)", 5, 5,
            10},
        {R"(, "_startSequenceOnEnable": true)", 5, 10, 15},
    };
    for (auto& [rest, before, on, off] : cases) {
        Show(Concat(rest, R"(, "_speedMultiplier": 0.5)"));
        EXPECT_NEAR(X(*tweener), before, 0.01) << rest;

        vm->_flag.Set(true);
        RunFrames(1);
        EXPECT_NEAR(X(*tweener), on, 0.01) << rest;

        vm->_flag.Set(false);
        RunFrames(1);
        EXPECT_NEAR(X(*tweener), off, 0.01) << rest;
    }
}
