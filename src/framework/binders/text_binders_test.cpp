/*
 * Checks binders from the outside: the tests build a screen from a piece of screen file, change
 * what its binders observe and read what the nodes then show. The fixture supplies a small table
 * of translations and replaces one token. Values set before App::Step(0) are taken up when the
 * binders start, and later changes reach a plain label at once. Animated binders also need
 * RunFrames, so their tests look at values during and after a movement.
 */
#include "base/strings.h"
#include "engine/display.h"
#include "engine/label.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/localization_service.h"
#include "framework/assets/api/testing.h"
#include "framework/assets/api/tokenization_service.h"
#include "framework/binders/gradient_image.h"
#include "framework/binders/rounded_corners_image.h"
#include "framework/binders/tween_testing.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/testing.h"

using namespace Harbix;

namespace {

// Keys missing from the table go to PlainTexts, which yields the default text: "LOST" gives "Lost"
// below.
struct Texts : PlainTexts {
    std::map<Text, Text> table;
    Text GetLocalizedValue(const Text& key, const Text& defaultValue) const override {
        auto found = table.find(key);
        return found == table.end() ? PlainTexts::GetLocalizedValue(key, defaultValue) : found->second;
    }
};
struct Tokens : ITokenizationService {
    Text Tokenize(const Text& text) override { return Replace(text, "[USER_NAME]", "Ada"); }
    Text TokenizeAbout(const Text& text, const TextSubjects& /*subjects*/) override { return Tokenize(text); }
};

struct TextBinders : TweenTest {
    // Kept here as well as registered, so that a test can change the table while a screen is
    // showing.
    Ref<Texts> texts = Make<Texts>();
    TextBinders() {
        texts->table = {{"WON", "Gewonnen: {0}"}, {"HELLO", "Hallo [USER_NAME]"}};
        CommonServiceFactory::Register<ILocalizationService>(texts);
        CommonServiceFactory::Register<ITokenizationService>(Make<Tokens>());
    }
    const Text& LabelText() { return Part<Label>().text; }
};

}

TEST_F(TextBinders, ALabelFollowsItsViewModelAndTheLanguage) {
    Show(R"("Label": {}, "TextBinder": {"_text": "@_words", "_params": "@_number", "_localized": true,
        "_isBold": "@_flag", "_fontColor": "@_color"})");
    vm->_words.Set({"WON", "Won: {0}"});
    vm->_number.Set(12);
    App::Step(0);
    EXPECT_EQ(LabelText(), "Gewonnen: 12");

    // Changing the table doesn't notify the binder. The event makes it translate again, with the
    // 12 it has kept.
    texts->table["WON"] = "Gagné : {0}";
    LocalizationsUpdatedEvent::Raise();
    EXPECT_EQ(LabelText(), "Gagné : 12");

    vm->_words.Set({"LOST", "Lost"});
    EXPECT_EQ(LabelText(), "Lost");
    vm->_words.Set({});
    EXPECT_EQ(LabelText(), "Lost");

    vm->_flag.Set(true);
    vm->_color.Set({1, 0, 0, 1});
    EXPECT_EQ(Part<Label>().fontStyle, int(Label::Style::Bold));
    EXPECT_EQ(ReadField(":Label.color"), "1,0,0,1");
}

TEST_F(TextBinders, LabelsShowTextsNumbersAndTranslatedKeys) {
    struct Case {
        const char* binder;
        void (*change)(AnyVM& vm);
        const char* expected;
    };
    // A plain text isn't taken for a key, an int gets no separators, -2.9 is cut to -2, and a list
    // entry without a placeholder is ignored. "NONE" has no translation, so the label's own
    // "English {0}" is the pattern.
    const Case cases[] = {
        {R"("_text": "@_text", "_localized": true)", [](AnyVM& vm) { vm._text.Set("WON"); }, "WON"},
        {R"("_text": "@_number")", [](AnyVM& vm) { vm._number.Set(-1234); }, "-1234"},
        {R"("_text": "@_float")", [](AnyVM& vm) { vm._float.Set(2.5f); }, "2.5"},
        {R"("LocalizationKey": "HELLO", "_localized": true, "_tokenized": true)", [](AnyVM&) {}, "Hallo Ada"},
        {R"("LocalizationKey": "NONE", "_localized": true, "_params": "@_float")",
            [](AnyVM& vm) { vm._float.Set(-2.9f); }, "English -2"},
        {R"("_params": "@_texts")", [](AnyVM& vm) { vm._texts.Set({"a", "b"}); }, "English a"},
    };
    for (auto& [binder, change, expected] : cases) {
        Show(Concat(R"("Label": {"text": "English {0}"}, "TextBinder": {)", binder, "}"));
        App::Step(0);
        // Show has replaced vm, so it is read again for each case. The change comes after the step
        // and must reach a binder that has already started.
        change(*vm);
        EXPECT_EQ(LabelText(), expected) << binder;
    }
}

TEST_F(TextBinders, OnlyTheBuildRefusesALabelThatIgnoresItsKey) {
    const char* const screenFile = R"("Label": {"text": "Own"}, "TextBinder": {"LocalizationKey": "WON"})";
    Show(screenFile);
    App::Step(0);
    EXPECT_EQ(LabelText(), "Own");

    // Setting isTextKey turns on the build's check. It accepts every key, so what gets refused is
    // the missing _localized.
    isTextKey = [](const Text&) { return true; };
    EXPECT_THROW(Show(screenFile), FormatError);
    EXPECT_NO_THROW(Show(R"("Label": {}, "TextBinder": {"LocalizationKey": "WON", "_localized": true})"));
    // isTextKey is shared by the whole program. Left set, it would carry the check into later
    // tests.
    isTextKey = {};
}

TEST_F(TextBinders, AFormatWithMissingParametersStaysUnchanged) {
    Testing::HeardLog log;
    Show(R"("Label": {"text": "{0} of {1}"}, "TextBinder": {"_params": "@_number"})");
    App::Step(0);
    EXPECT_EQ(LabelText(), "{0} of {1}");
    // One error, not two: the argument arrives while _content is still empty, so nothing is
    // formatted until the text follows.
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1);
}

TEST_F(TextBinders, TheStateSelectsTheTextAndItsStyle) {
    Show(R"("Label": {"text": "at first"}, "MultipleTextStatesBinder": {
        "_dataSource": "@_number", "_states": [0, 1, 2], "exposedProperties": [
            "LocalizableString", "TextFormatParams", "Text", "Color", "BottomColor", "FontSize"],
        "_properties": [
            {"LocalizableString": {"Key": "WON"}, "TextFormatParams": "@_float",
                "Color": "#ff0000", "BottomColor": "#0000ff", "FontSize": 20},
            {"Text": "@_text"},
            {}]})");
    vm->_float.Set(7);
    App::Step(0);
    EXPECT_EQ(LabelText(), "Gewonnen: 7");
    EXPECT_EQ(Part<Label>().gradient->topLeft, (Color{1, 0, 0, 1}));
    EXPECT_EQ(Part<Label>().gradient->bottomRight, (Color{0, 0, 1, 1}));
    EXPECT_EQ(Part<Label>().fontSize, 20);

    vm->_number.Set(1);
    vm->_text.Set("Ada");
    EXPECT_EQ(LabelText(), "Ada");

    // While state 0 is shown, the second option is unlinked, so "Bob" must not reach the label.
    vm->_number.Set(0);
    vm->_text.Set("Bob");
    vm->_float.Set(8.5);
    EXPECT_EQ(LabelText(), "Gewonnen: 8.5");
    // Linking the option again picks up the text that was set in the meantime.
    vm->_number.Set(1);
    EXPECT_EQ(LabelText(), "Bob");
    // The third option has no text, so the label returns to what it said before the first state,
    // not to "Bob".
    vm->_number.Set(2);
    EXPECT_EQ(LabelText(), "at first");
}

// ---- Sizes ----

TEST_F(TextBinders, RectanglesAdaptToTheSizeOfTheText) {
    Display::OpenHidden(366, 650);
    Show(R"("Canvas": {}, "children": [
        {"name": "Text", "rect": {"width": 400, "height": 50}, "Label": {"text": "wide", "wrap": false}},
        {"name": "Back", "rect": {"width": 10, "height": 50}, "TextBackgroundBinder": {
            "_text": "../Text:Label", "_extraWidth": 20, "_minWidth": 50}},
        {"name": "Icon", "rect": {"width": 10, "height": 10, "pivot": [0, 0.5]}, "PositionNextToText": {
            "_text": "../Text:Label", "_margin": 5}},
        {"name": "Own", "rect": {"width": 10, "height": 10}, "Label": {"text": "one two three four"},
            "TextAffectRectTransformSize": {
                "_affectWidth": true, "_maxWidth": 120, "_affectHeight": true}}])");
    App::Step(0);

    // The width depends on the font, so the expected sizes are worked out from the measured one.
    float text = Part<Label>("Text").RenderedSize().x;
    // Above 50, the minimum width of "Back" plays no part in the next check.
    EXPECT_GT(text, 50);
    EXPECT_FLOAT_EQ(screen->Find("Back")->Rect()->Size().x, text + 20);
    // The text is centred, so its right edge lies at half its width, and the margin of 5 follows.
    // With the pivot at x = 0, the icon's position is its left edge.
    EXPECT_NEAR(screen->Find("Icon")->Place().position->x, text / 2 + 5, 2);
    EXPECT_EQ(screen->Find("Own")->Rect()->Size().x, 120);
    EXPECT_GT(Part<Label>("Own").LineCount(), 1);
    EXPECT_NEAR(screen->Find("Own")->Rect()->Size().y, Part<Label>("Own").RenderedSize().y, 0.1f);

    // An empty text would give 0 + 20, which is less than the minimum of 50, so the minimum
    // applies.
    Part<Label>("Text").text = "";
    App::Step(0);
    EXPECT_EQ(screen->Find("Back")->Rect()->Size().x, 50);
}

TEST_F(TextBinders, LettersAppearOneAfterAnother) {
    Show(R"("Label": {"text": "ab c"}, "TMPTextScaler": {
        "_animationDurationPerChar": 0.25, "_interval": 0.25, "_reset": "@_event"})");
    // The two vertices are opposite corners of a letter, so their distance in x is its width,
    // which is 0 while the letter is hidden.
    auto width = [&](size_t letter) {
        auto& label = Part<Label>();
        auto first = label.Characters()[letter].firstVertex;
        return label.Vertices()[first + 2].position.x - label.Vertices()[first].position.x;
    };

    EXPECT_EQ(width(0), 0);
    RunFrames(1);
    float fullWidth = width(0);
    EXPECT_GT(fullWidth, 0);
    // Letter 3 is the "c", since the space counts too. After one frame its turn hasn't come.
    EXPECT_EQ(width(3), 0);
    RunFrames(3);
    EXPECT_GT(width(3), 0);

    vm->_event.Raise();
    EXPECT_EQ(width(0), 0);
    RunFrames(2);
    Part<Label>().text = "abcd";
    EXPECT_EQ(width(0), 0) << "Another text begins anew";
    RunFrames(8);
    EXPECT_FLOAT_EQ(width(0), fullWidth);
}

// ---- Pictures ----

TEST_F(TextBinders, AGradientImageHasAColourForEachCorner) {
    Show(R"("rect": {"width": 10, "height": 10},
        "GradientImage": {"color": "#ff0000", "_bottomRight": "#0000ff80"})");
    auto& vertices = Part<GradientImage>().Mesh().vertices;
    for (auto& v : vertices) {
        const bool isLeft = v.position.x < 0;
        const bool isTop = v.position.y > 0;
        // The top right and bottom left corners are expected to have Color32's default value. The
        // final 80 of #0000ff80 is hexadecimal and gives the alpha 128.
        Color32 expected;
        if (isLeft && isTop) expected = {255, 0, 0, 255};
        if (!isLeft && !isTop) expected = {0, 0, 255, 128};
        EXPECT_EQ(v.color, expected);
    }
    // The loop alone would also pass on a mesh without vertices.
    EXPECT_EQ(vertices.size(), 4);
}

TEST_F(TextBinders, AFallingNumberReportsANewGradientColour) {
    Show(R"("Image": {}, "GradientBinder": {
        "_rangeToObserve": "@_float", "_gradient": {"keys": [[0, "#000000"], [1, "#ffffff"]]}})");
    // The binder stands last in the screen file, so it is the last component. Its own field is
    // then observed by name, like one of a view model.
    auto& binder = *dynamic_cast<ObservableBehaviour*>(screen->Components().back().get());
    int changeCount = 0;
    Observer colorChange(&binder, "_onColorChange");
    colorChange.Bind([&] { ++changeCount; });

    vm->_float.Set(0.8f);
    App::Step(0);
    for (float value : {0.5f, 0.7f, 0.f}) vm->_float.Set(value);

    EXPECT_EQ(changeCount, 1);
    EXPECT_EQ(ReadField(":Image.color"), "0,0,0,1");
}

TEST_F(TextBinders, OnlyRoundedCornersAreCutOff) {
    Display::OpenHidden(732, 1300);
    Show(R"("Canvas": {}, "children": [{"name": "A", "rect": {"width": 200, "height": 100},
        "RoundedCornersImage": {"AngleSize": 40, "topRight": false}}])");
    App::Step(0);
    // The brightness of a point. (0, 0) is the middle of the screen.
    auto at = [](int x, int y) { return Display::Picture().Row(650 - y)[366 + x].r; };

    EXPECT_EQ(at(0, 0), 255);
    // This point is 3 from the left edge and 4 from the top, so the rounding cuts it off. Its
    // mirror image on the right stays filled, as topRight is false.
    EXPECT_EQ(at(-97, 46), 0);
    EXPECT_EQ(at(97, 46), 255);
    EXPECT_EQ(at(-97, 0), 255);
    // At 15 from both edges the point is inside the curve. A corner cut off as a whole square
    // would fail here.
    EXPECT_EQ(at(-85, 35), 255);
}

// ---- Numbers on their way ----

TEST_F(TextBinders, ALabelCountsUpToAHigherNumber) {
    Show(R"("Label": {}, "TextMeshUGUIRackUpBinder": {"_text": "@_number", "_toCommaFormat": true,
        "_tweenTimeForScale": 0.25, "_tweenEquation": "Linear", "_onComplete": "@_done"})");
    // Components follow the order of the screen file: AnyVM is 0, the Label 1 and the binder 2.
    auto& binder = *dynamic_cast<ObservableBehaviour*>(screen->Components()[2].get());
    std::string triggers;
    Observer start(&binder, "_startSoundTrigger");
    Observer finish(&binder, "_finishSoundTrigger");
    Observer progress(&binder, "_rackUpInProgress");
    Observer complete(&binder, "_complete");
    start.Bind([&] { triggers += "start "; });
    finish.Bind([&] { triggers += "finish "; });
    RunFrames(1);
    EXPECT_EQ(LabelText(), "0");

    vm->_number.Set(1000);
    EXPECT_TRUE(progress.GetValue<bool>());
    RunFrames(3);  // one for the flash, two for half of the counting
    EXPECT_EQ(LabelText(), "500");
    RunFrames(2);
    EXPECT_EQ(LabelText(), "1,000");
    EXPECT_EQ(triggers, "start finish ");
    EXPECT_EQ(vm->doneCount, 1);
    EXPECT_FALSE(progress.GetValue<bool>());

    vm->_number.Set(2000);
    RunFrames(2);
    complete.InvokeAction();
    EXPECT_EQ(LabelText(), "2,000");

    vm->_number.Set(5);  // a lower number is shown at once
    EXPECT_EQ(LabelText(), "5");
    // The drop to 5 adds no trigger. The second pair belongs to the count to 2,000.
    EXPECT_EQ(triggers, "start finish start finish ");

    vm->_number.Set(2005);
    RunFrames(3);
    vm->_number.Set(5);  // The old number returns before the new one is reached.
    EXPECT_EQ(LabelText(), "5");
}

TEST_F(TextBinders, EachDigitHasItsOwnLabel) {
    // _controlled starts with the lowest digit, so "C", the rightmost label, comes first.
    Show(R"("children": [{"name": "A", "Label": {"text": "0"}}, {"name": "B", "Label": {"text": "0"}},
            {"name": "C", "Label": {"text": "0"}}],
        "TextMeshUGUIMultiDigitRackUpBinder": {
            "_totalInt": "@_number", "_controlled": ["C:Label", "B:Label", "A:Label"]})");
    auto digits = [&] {
        return Concat(*Part<Label>("A").text, *Part<Label>("B").text, *Part<Label>("C").text);
    };

    vm->_number.Set(120);
    RunFrames(10);
    EXPECT_EQ(digits(), "120");

    // The number now has fewer digits, so the first label must go to 0 instead of keeping the 1 of
    // 120.
    vm->_number.Set(45);
    EXPECT_EQ(digits(), "045");
}

TEST_F(TextBinders, ATimerCountsDown) {
    struct StoppedClock : Clock {
        DateTime now = DateTime(2024, 3, 1);
        DateTime ServerTime() override { return now; }
    };
    auto clock = Make<StoppedClock>();
    CommonServiceFactory::Register<IClock>(clock);
    // TimerBinder serves as the view model of the label below it: the TextBinder there observes
    // its field _timeLabel.
    Show(R"("TimerBinder": {"_endDateTime": "@_date", "_onEnd": "@_done"}, "children": [{"name": "Left",
        "Label": {}, "TextBinder": {"_text": {"vm": "/:TimerBinder", "field": "_timeLabel"}}}])");

    vm->_date.Set(clock->now.AddSeconds(61));
    RunFrames(1);
    EXPECT_EQ(*Part<Label>("Left").text, "1m 1s");

    // Of the 61 seconds, 1 is left. The clock stands still between such assignments, and the tick
    // makes the binder look at it again.
    clock->now = clock->now.AddSeconds(60);
    clock->SecondTicker.Raise();
    EXPECT_EQ(*Part<Label>("Left").text, "1s");
    EXPECT_EQ(vm->doneCount, 0);

    // The clock is now 59 seconds past the end, and _onEnd must still run once.
    clock->now = clock->now.AddSeconds(60);
    clock->SecondTicker.Raise();
    EXPECT_EQ(vm->doneCount, 1);

    vm->_date.Set({});
    EXPECT_EQ(*Part<Label>("Left").text, "");
}

// ---- Progress ----

TEST_F(TextBinders, ProgressBarsGrowSmoothlyAndShrinkAtOnce) {
    Show(R"("children": [
        {"name": "Bar", "ProgressBarTweenBinder": {
            "_progress": "@_float", "_maxProgress": "@_number", "_tweenEquation": "Linear"}},
        {"name": "Fill", "Image": {}, "ProgressFillImageBinder": {
            "_progress": "@_float", "_maxProgress": "@_number", "_tweenEquation": "Linear",
            "_onFillComplete": "@_done"}}])");
    vm->_number.Set(200);
    vm->_float.Set(50);
    RunFrames(1);
    auto bar = [&] { return screen->Find("Bar")->Rect()->anchorMax->x; };
    EXPECT_EQ(bar(), 0.25f);

    // The new target is 150 / 200 = 0.75. Two frames cover half the way from 0.25, which is 0.5,
    // and two more reach the end.
    vm->_float.Set(150);
    RunFrames(2);
    EXPECT_NEAR(bar(), 0.5f, 0.001f);
    RunFrames(2);
    EXPECT_EQ(bar(), 0.75f);

    vm->_float.Set(100);
    EXPECT_EQ(bar(), 0.5f);
    EXPECT_EQ(ReadField("Fill:Image.fillAmount"), "0.5");
    EXPECT_EQ(vm->doneCount, 0);

    // 200 / 200 fills the picture, and only that counts as complete: the growth to 0.75 left
    // doneCount at 0.
    vm->_float.Set(200);
    RunFrames(5);
    EXPECT_EQ(vm->doneCount, 1);
}

TEST_F(TextBinders, ProgressIsShownAsANumberOrPercentage) {
    // As a number, 1234.6 is rounded to 1,235. As a percentage, 1234.6 / 5000 is 24.69, which is
    // cut to 24 and not rounded to 25.
    for (auto [style, expected] : {std::pair{"NUMBER", "1,235/5,000"}, {"PERCENT", "24%"}}) {
        Show(Concat(R"("Label": {}, "ProgressFillTextBinder": {
            "_progress": "@_float", "_maximumProgress": "@_number", "_displayStyle": ")",
            style, "\"}"));
        vm->_float.Set(1234.6f);
        vm->_number.Set(5000);
        RunFrames(1);
        EXPECT_EQ(LabelText(), expected);
    }
}
