#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/testing.h"
#include "framework/binders/touch_manager.h"
#include "framework/mvvm/keystroke_event.h"

using namespace Harbix;

namespace {

struct Touches : BinderTest {
    Touches() { Display::OpenHidden(366, 650); }  // a pixel is two units
    ~Touches() override { EventSystem::Reset(); }

    // Shows a button of 200 × 100 units in the middle of the screen. `rest` adds parts to the button, and
    // `others` adds nodes beside it. `signals` lists the button's signals, without repetitions.
    void Show(std::string rest = "", std::string others = "") {
        BinderTest::Show(Concat(R"("Canvas": {}, "children": [{"name": "Button",
                "rect": {"width": 200, "height": 100}, "Image": {}, "TouchManager": {})",
            rest.empty() ? "" : ", ", rest, "}", others, "]"));
        App::Step(0.01);
        touch = &Part<TouchManager>("Button");
        auto record = [this](Signal<TouchManager&>& event, const char* what) {
            _subscriptions += event.Connect([this, what](auto&) {
                if (!signals.ends_with(what)) signals += Concat(signals.empty() ? "" : " ", what);
            });
        };
        _subscriptions.Clear();
        record(touch->TouchDown, "down");
        record(touch->TouchUp, "up");
        record(touch->TouchMove, "move");
        record(touch->TouchHold, "hold");
        record(touch->TouchHoldCanceled, "cancel");
        record(touch->TouchExit, "exit");
        signals.clear();
    }
    std::string ConsumeSignals() { return std::exchange(signals, ""); }
    void PressButton() { Hand::Drag("Button", {}, /*frames=*/0, /*release=*/false); }
    void Wait(double seconds) {
        for (; seconds > 0; seconds -= 0.1) App::Step(0.1);
    }

    TouchManager* touch = nullptr;
    std::string signals;

private:
    Connections _subscriptions;
};

}

TEST_F(Touches, TapsHoldsAndMovesAreDistinguished) {
    Show();
    Hand::Tap("Button");
    EXPECT_EQ(ConsumeSignals(), "down cancel up");

    PressButton();
    Wait(1);
    EXPECT_EQ(ConsumeSignals(), "down hold");
    Hand::Release();
    EXPECT_EQ(ConsumeSignals(), "up");

    Hand::Drag("Button", {30, 0}, 3);
    EXPECT_EQ(ConsumeSignals(), "down cancel move up");
    EXPECT_NEAR(touch->travelVector.x, 60, 0.1);
    Hand::Drag("Button", {120, 0}, 3);
    EXPECT_EQ(ConsumeSignals(), "down cancel move exit move");  // released outside the button

    touch->SetSensibility(70);
    Hand::Drag("Button", {30, 0}, 3);
    EXPECT_EQ(ConsumeSignals(), "down cancel up");

    // If the button is switched off during a press, the next tap works as usual.
    PressButton();
    touch->enabled = false;
    touch->enabled = true;
    Hand::Release();
    ConsumeSignals();

    Hand::Tap("Button");
    EXPECT_EQ(ConsumeSignals(), "down cancel up");
}

TEST_F(Touches, TwoQuickTapsAtOnePlaceAreADoubleTap) {
    Show();
    std::string taps;
    auto tap = [&](double pause, Vec2 way = {}) {
        Wait(pause);
        Hand::Drag("Button", way, 1);
        taps += touch->isDoubleClick ? '2' : '1';
    };

    for (double pause : {1.0, 0.3, 0.3, 0.3, 0.6}) tap(pause);
    tap(0.2, {20, 0});  // moves too far for a double tap
    tap(0.2);
    EXPECT_EQ(taps, "1212111");
}

TEST_F(Touches, TwoFingersTapOnlyOneElement) {
    Show("", R"(, {"name": "Other",
        "rect": {"y": 200, "width": 200, "height": 100}, "Image": {}, "TouchManager": {}})");
    int otherTaps = 0;
    auto subscription = Part<TouchManager>("Other").TouchUp.Connect([&](auto&) { ++otherTaps; });
    constexpr float onButton = 0, onOther = 100;  // in pixels above the middle of the screen
    auto post = [](Input::Event::Kind kind, int finger, float y) {
        Input::Post({kind, finger, Screen::Size() / 2 + Vec2{0, y}});
        App::Step(0.01);
    };

    post(Input::Event::Down, /*finger=*/0, onButton);
    post(Input::Event::Down, /*finger=*/1, onOther);
    post(Input::Event::Up, /*finger=*/0, onButton);
    EXPECT_EQ(ConsumeSignals(), "down cancel up exit");
    EXPECT_FALSE(Part<TouchManager>("Other").IsTouching());
    post(Input::Event::Up, /*finger=*/1, onOther);
    EXPECT_EQ(otherTaps, 0);
}

TEST_F(Touches, ScrollingAListDoesNotClickItsButtons) {
    BinderTest::Show(R"("Canvas": {}, "children": [
        {"name": "List", "ScrollRect": {"content": "Rows"}, "children": [
            {"name": "Rows", "rect": {"height": 3000, "width": 500}, "children": [
                {"name": "Button", "Image": {}, "TouchManager": {},
                    "TouchManagerClickBinder": {"_onClickObserver": "@_done"}}]}]}])");
    App::Step(0.01);

    Hand::Drag("List", {0, 50});
    EXPECT_EQ(vm->doneCount, 0);

    Wait(2);  // until the list stands still
    Hand::Tap("List");
    EXPECT_EQ(vm->doneCount, 1);
    EXPECT_TRUE(screen->FindDeep("Button")->Get<Tweener>()->IsTweening());
}

TEST_F(Touches, GesturesInvokeTheirActions) {
    struct Case {
        const char* rest;
        Vec2 drag;  // in pixels; {} is a tap
        int frames;  // how long the button is pressed
        int callCount;  // how often the action is invoked
    };
    const Case cases[] = {
        {R"("TouchManagerClickBinder": {"_onClickObserver": "@_done"})", {}, 1, 1},
        {R"("TouchManagerClickBinder": {"_onClickObserver": "@_done", "enabled": false})", {}, 1, 0},
        {R"("TouchManagerDoubleClickBinder": {"_onDoubleClickObserver": "@_done"})", {}, 1, 0},
        {R"("TouchManagerPressBinder": {"_onPressObserver": "@_done"})", {100, 0}, 1, 1},
        {R"("TouchManagerHoldBinder": {"_onHoldObserver": "@_done"})", {}, 60, 1},
        {R"("TouchManagerHoldBinder": {"_onHoldCancelObserver": "@_done"})", {}, 1, 1},
        {R"("TouchManagerHoldBinder": {"_onHoldCancelObserver": "@_done"})", {}, 60, 0},
        {R"("TouchManagerSwipeBinder": {"_swipeUp": "@_done"})", {0, 30}, 3, 3},
        {R"("TouchManagerSwipeBinder": {"_swipeUp": "@_done", "OnlyTriggerOnce": true})", {0, 30}, 3, 1},
        {R"("TouchManagerSwipeBinder": {"_swipeUp": "@_done", "_swipeRight": "@_done"})", {30, 30}, 3, 0},
        {R"("TouchManagerSwipeBinder": {"_swipeLeft": "@_done"})", {-30, 0}, 3, 3},
        {R"("TouchAnywhereBinder": {"_handler": "@_done"})", {}, 1, 1},
        {R"("TouchAnywhereBinder": {"_handler": "@_done", "_ignoreSelf": true})", {}, 1, 0},
    };
    for (auto& [rest, drag, frames, callCount] : cases) {
        Show(rest);
        Hand::Drag("Button", drag, frames);
        EXPECT_EQ(vm->doneCount, callCount) << rest;
        screen->DestroyNow();
    }
}

TEST_F(Touches, DragsMoveNodesAndTouchEventsCallMethods) {
    for (std::string_view event : {"OnClick", "OnTouch", "OnDrag", "OnRelease"}) {
        const std::string rest = Concat(
            R"("TouchManagerDrag": {"_constrainHorizontally": true, "_horizontalConstraint": [70, -70]},
            "TouchManagerEvents": {")",
            event, R"(": "/Mark:TransformRandomizer.Randomize"})");
        Show(rest,
            R"(, {"name": "Mark", "TransformRandomizer": {"randomizeOnEnable": false, "min": 5, "max": 5}})");
        auto& mark = screen->Find("Mark")->Place();

        Hand::Drag("Button", {50, 20}, 5);
        EXPECT_EQ(touch->Place()->position->x, 70);
        EXPECT_NEAR(touch->Place()->position->y, 40, 0.1);
        EXPECT_EQ(mark.position->x == 5, event != "OnClick") << event;

        mark.position = Vec3();
        Hand::Tap("Button");
        EXPECT_EQ(mark.position->x == 5, event == "OnClick" || event == "OnTouch") << event;
        screen->DestroyNow();
    }
}

TEST_F(Touches, APanelOpensAndClosesByTapOrSwipe) {
    Show(R"("SwipePull": {"finalPosition": 200, "_tweenDuration": 0.05})");
    auto y = [&] {
        Wait(0.3);
        return Part<TouchManager>("Button").Rect()->anchoredPosition->y;
    };

    Hand::Tap("Button");
    EXPECT_EQ(y(), 200);
    Hand::Tap("Button");
    EXPECT_EQ(y(), 0);

    Hand::Drag("Button", {0, 30}, 10);
    EXPECT_EQ(y(), 200);

    Hand::Drag("Button", {0, -30}, /*frames=*/10, /*release=*/false);
    EXPECT_NEAR(y(), 140, 0.1);
    Hand::Release();
    EXPECT_EQ(y(), 0);

    Hand::Drag("Button", {0, -30}, /*frames=*/10, /*release=*/false);
    EXPECT_EQ(y(), 0);
    Hand::Release();
}

// ---- Controls ----

TEST_F(Touches, TheSelectedTabIsColouredAndDisabled) {
    std::string tabs;
    for (int i : {0, 1, 2}) {
        tabs += Concat(i ? "," : "", R"({"name": "Tab)", i,
            R"(", "Image": {}, "TouchManager": {}, "TabBinder": {"_isEnabled": "@_number", "_state": )", i,
            R"(, "_image": ".", "_activeImageColor": "gold", "_inactiveImageColor": "stone"}})");
    }
    BinderTest::Show(Concat(R"("Canvas": {}, "children": [)", tabs, "]"));

    vm->_number.Set(1);
    for (int i : {0, 1, 2}) {
        EXPECT_EQ(Part<TouchManager>(Concat("Tab", i)).enabled, i != 1);
        EXPECT_EQ(Part<Image>(Concat("Tab", i)).color == Part<Image>("Tab0").color, i != 1);
    }
}

TEST_F(Touches, TextFieldsPassTypedTextToTheViewModel) {
    // An advanced field also calls its action when the player cancels, and ignores changes of the view model.
    for (const char* binder : {"InputFieldBinder", "AdvancedInputFieldBinder"}) {
        BinderTest::Show(Concat(R"("Canvas": {}, "children": [{"name": "Field",
                "rect": {"width": 300, "height": 60}, "Image": {}, "InputField": {"label": "Text"},
                "children": [{"name": "Text", "Label": {"richText": false, "wrap": false}}], ")",
            binder, R"(": {"_text": "@_text", "_submitAction": "@_done"}}])"));
        vm->_text.Set(nullptr);
        App::Step(0.01);

        Hand::Tap("Field");
        Hand::Type("Ada");
        EXPECT_EQ(vm->_text.Value(), "Ada") << binder;
        Hand::Press(Key::Enter);
        EXPECT_EQ(vm->doneCount, 1) << binder;

        Hand::Tap("Field");
        Hand::Type("m");
        Hand::Press(Key::Back);
        EXPECT_EQ(vm->_text.Value(), "Ada") << binder;
        const bool isAdvanced = binder == std::string_view("AdvancedInputFieldBinder");
        EXPECT_EQ(vm->doneCount, isAdvanced ? 2 : 1) << binder;

        vm->_text.Set("Eve");
        EXPECT_EQ(Part<InputField>("Field").text->Str(), isAdvanced ? "Ada" : "Eve");
        screen->DestroyNow();
    }
}

TEST_F(Touches, ANewButtonIgnoresKeysWhileThePlayerTypes) {
    BinderTest::Show(R"("Canvas": {}, "children": [{"name": "Button",
        "rect": {"width": 200, "height": 100}, "Image": {}, "TouchManager": {},
        "KeyBinder": {"_quietSeconds": 1}}])");
    App::Step(0.01);
    int pressCount = 0;
    auto subscription = Part<TouchManager>("Button").TouchDown.Connect([&](auto&) { ++pressCount; });
    for (auto [seconds, key, count] :
        {std::tuple{0.5, Key::Other, 0}, {0.5, Key::Enter, 0}, {1.1, Key::Enter, 1}}) {
        Wait(seconds);
        KeystrokeEvent stroke(Keystroke{key});
        PriorityEvents<KeystrokeEvent>::Raise(stroke);
        Wait(0.05);
        EXPECT_EQ(pressCount, count) << seconds;
    }
}

// The player is writing a message when a popup opens. The next Enter is meant for the message, and must not
// press the popup's button.
TEST_F(Touches, EnterInATextFieldDoesNotPressAPopupButton) {
    BinderTest::Show(R"("Canvas": {}, "children": [
        {"name": "Chat", "rect": {"bottom": 0, "width": 300, "height": 60}, "Image": {},
            "InputField": {"label": "Text"}, "children": [{"name": "Text", "Label": {}}]},
        {"name": "Popup", "active": false, "Popup": {}, "children": [{"name": "Button",
            "rect": {"width": 200, "height": 100}, "Image": {}, "TouchManager": {}, "KeyBinder": {}}]}])");
    App::Step(0.01);
    int pressCount = 0;
    auto subscription = Part<TouchManager>("Popup/Button").TouchDown.Connect([&](auto&) { ++pressCount; });
    for (bool isWriting : {true, false}) {
        EventSystem::Reset();  // takes the focus from the chat
        if (isWriting) Hand::Tap("Chat");
        screen->Find("Popup")->SetActive(true);

        KeystrokeEvent enter(Keystroke{Key::Enter});
        PriorityEvents<KeystrokeEvent>::Raise(enter);
        Wait(0.2);
        EXPECT_EQ(pressCount, !isWriting);

        screen->Find("Popup")->SetActive(false);
    }
}

TEST_F(Touches, SlidersFollowNumbers) {
    BinderTest::Show(R"("Slider": {"maxValue": 10}, "SliderBinder": {"_percent": "@_float"})");
    App::Step(0);
    for (auto [value, shown] : {std::pair(7.f, 7.f), {12.f, 10.f}}) {
        vm->_float.Set(value);
        EXPECT_EQ(Part<Slider>().value, shown);
    }
}

TEST_F(Touches, AClickBrieflyLocksTheOtherButtons) {
    Show("", R"(,
        {"name": "One", "rect": {"top": 0, "height": 100}, "Image": {},
         "GameExclusiveButtonTimeLockBinder": {"_onClickObserver": "@_number", "_argument": 1}},
        {"name": "Two", "rect": {"bottom": 0, "height": 100}, "Image": {},
         "GameExclusiveButtonTimeLockBinder": {"_onClickObserver": "@_number", "_argument": 2},
         "EnableGameButtonStateBinder": {"_dataSource": "@_flag"}})");
    Hand::Tap("One");
    Wait(0.25);
    Hand::Tap("Two");
    EXPECT_EQ(vm->_number, 1);

    Wait(0.25);
    Hand::Tap("Two");
    EXPECT_EQ(vm->_number, 2);

    Wait(0.6);
    vm->_number.Set(0);
    Hand::Drag("Two", {}, /*frames=*/0, /*release=*/false);
    vm->_flag.Set(true);  // disables the button while the player presses it
    Hand::Release();
    EXPECT_EQ(vm->_number, 0);
    EXPECT_FALSE(Part<TouchManager>("Two").IsTouching());
    EXPECT_EQ(ReadField("Two:CanvasGroup.alpha"), "0.5");
}

TEST_F(Touches, ASlowDragStillCountsAsAClick) {
    Show(
        "", R"(, {"name": "Handle", "rect": {"top": 0, "height": 100}, "Image": {}, "DraggableButtonBinder": {
        "_onClickObserver": "@_number", "_onClickArgument": 1, "_onDragObserver": "@_done",
        "_onReleaseObserver": "@_number", "_onReleaseArgument": 2}})");
    Hand::Drag("Handle", {25, 0}, 2);
    EXPECT_EQ(std::pair(vm->_number.Value(), vm->doneCount), std::pair(2, 2));

    Hand::Drag("Handle", {15, 0}, 2);
    EXPECT_EQ(std::pair(vm->_number.Value(), vm->doneCount), std::pair(1, 2));
}

TEST_F(Touches, AStateColourTintsTheButtonButNotItsChildren) {
    Show();
    Hand::Tap("Button");
    Wait(1);
    auto& face = Part<Image>("Button");

    // Another state of the button gives it another colour.
    ColorMultiplier::SetColor(face, {0, 0.5f, 0, 1});
    EXPECT_EQ(*face.color, (Color{0, 0.5f, 0, 1}));
    EXPECT_EQ(*Part<ColorMultiplier>("Button").color, Color());
}
