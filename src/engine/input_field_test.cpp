/*
 * Drives a text field, and in the last test a slider, with simulated taps, keys and pointer
 * events, and checks the text, the focus, the selection and what the label shows. The fixture
 * builds a small scene on a hidden display for each test and shuts the app down after it, so no
 * test sees another's nodes. Tests that post raw events must run App::Step before they look at the
 * result.
 */
#include "engine/input_field.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/scene.h"
#include "engine/slider.h"

using namespace Engine;

namespace {

// The width of 300 matters: the test of long text expects its ends at 150 and -150, half the width
// to either side of the middle. The label has neither wrapping nor rich text, so that what is
// typed stays one line and shows as it is.
struct Fields : testing::Test {
    Fields() {
        Display::OpenHidden(732, 1300);
        canvas = &Node::New("Canvas");
        canvas->Add<Canvas>();
        auto& node = Node::New("Name", canvas);
        node.Rect()->SetSize({300, 60});
        node.Add<Image>();
        auto& shown = Node::New("Text", &node);
        shown.Rect()->FillParent();
        label = &shown.Add<Label>();
        label->richText = false;
        label->wrap = false;
        label->alignment = Align::MiddleLeft;
        field = &node.Add<InputField>();
        field->label = label;
        App::Step(Hand::FrameSeconds);
    }
    ~Fields() override { App::ShutDown(); }
    Node* canvas;
    Label* label;
    InputField* field;
};

}

TEST_F(Fields, PasteTheSelectionOnlyOnAMiddleClickInside) {
    Hand::Tap("Name");
    const Vec2 middle = Hand::Middle(Hand::Find("Name"));
    // The same press is sent twice: in the middle of the field, where one keystroke must come of
    // it, and 200 further along y, outside the field, where none may.
    for (auto [place, keystrokes] : {std::pair(middle, 1u), {middle + Vec2{0, 200}, 0u}}) {
        SDL_Event press;
        SDL_zero(press);
        press.type = SDL_MOUSEBUTTONDOWN;
        press.button.button = SDL_BUTTON_MIDDLE;
        press.button.x = int(place.x);
        press.button.y = int(place.y);
        Display::Events().Raise(press);
        App::Step(Hand::FrameSeconds);

        EXPECT_EQ(Input::Keystrokes().size(), keystrokes);
    }
}

TEST_F(Fields, SupportCursorSelectionAndClipboardKeys) {
    std::vector<std::string> endedEdits;
    auto ends = field->ended.Connect([&](const Text& text, InputField::EndReason reason) {
        endedEdits.push_back(Concat(text, " ", EnumName(reason)));
    });

    // Nothing has the focus yet, so the keys must have no effect.
    Hand::Type("nobody listens");
    EXPECT_EQ(*field->text, "");

    Hand::Tap("Name");
    Hand::Type("héllo wörld");
    // Backspace takes the "d" away, and the three steps to the left pass "l", "r" and "ö". The "ö"
    // has two bytes in UTF-8, so Left and Delete must go by characters.
    Hand::Press(Key::Backspace);
    Hand::Press(Key::Left);
    Hand::Press(Key::Left);
    Hand::Press(Key::Left);  // before "ö"
    Hand::Press(Key::Delete);
    EXPECT_EQ(*field->text, "héllo wrl");

    // With `true` the steps extend the selection: from behind the "w" over the "w" and the space.
    Hand::Press(Key::Left, true);
    Hand::Press(Key::Left, true);
    EXPECT_EQ(field->SelectedText(), " w");

    // The cut leaves "héllorl". Two pastes at its start put " w" there twice, which also shows
    // that the cursor moves behind what was pasted.
    Hand::Press(Key::Cut);
    Hand::Press(Key::Home);
    Hand::Press(Key::Paste);
    Hand::Press(Key::Paste);
    EXPECT_EQ(*field->text, " w whéllorl");
    EXPECT_EQ(*label->text, *field->text);

    Hand::Press(Key::Enter);
    EXPECT_FALSE(field->IsFocused());

    Hand::Tap("Name");
    Hand::Press(Key::SelectAll);
    Hand::Type("other");
    // The back key cancels the edit. "other" is dropped, so `ended` reports the text from before
    // the edit, and the field uses the key up so that nothing else reacts to it.
    Input::Post({Input::Event::Type, 0, {}, {.key = Key::Back}});
    App::Step(Hand::FrameSeconds);
    EXPECT_TRUE(field->cancelled);
    EXPECT_FALSE(Input::WasBackKeyPressed());
    EXPECT_EQ(endedEdits, (std::vector<std::string>{" w whéllorl Submitted", " w whéllorl Cancelled"}));
}

TEST_F(Fields, TabMovesTheFocusFromOneToTheNext) {
    auto& second = Node::New("Password", canvas).Add<InputField>();
    second.label = label;

    Hand::Tap("Name");
    Hand::Press(Key::Tab);
    EXPECT_TRUE(second.IsFocused() && !field->IsFocused());
    // The second field is the last one, so Tab goes round to the first.
    Hand::Press(Key::Tab);
    EXPECT_TRUE(field->IsFocused() && !second.IsFocused());

    field->Blur();
    Hand::Press(Key::Tab);
    EXPECT_FALSE(field->IsFocused() || second.IsFocused());
}

TEST_F(Fields, RejectExtraCharactersAndEmojis) {
    field->characterLimit = 5;
    field->emojis = false;
    field->Focus();
    // The emoji is dropped and the line break becomes a space, which leaves four units of the five
    // allowed.
    Hand::Type("ab😀c\n");
    EXPECT_EQ(*field->text, "abc ");

    Hand::Press(Key::Home);
    // There is room for one more unit, so "1" goes in and "2" and "3" are refused.
    Hand::Type("123");
    EXPECT_EQ(*field->text, "1abc ");  // the older letters stay
}

TEST_F(Fields, SecretTextShowsAsDotsAndCannotBeCopied) {
    field->secret = true;
    field->Focus();
    Hand::Type("pässword");
    EXPECT_EQ(*label->text, "••••••••");

    Hand::Press(Key::SelectAll);
    // A known text on the clipboard makes it visible if Copy were to change it.
    System::CopyText("before");
    Hand::Press(Key::Copy);
    EXPECT_EQ(System::Clipboard(), "before");

    // A click before the third dot puts the cursor there.
    auto& letters = label->Characters();
    // One unit right of the dot's left edge is still in its left half, so the cursor goes in front
    // of it. That is after two dots but three bytes of the text, since "ä" has two.
    Vec3 third = label->Place()->ToWorld({letters[2].bottomLeft.x + 1, 0});
    const Vec2 at = Camera::Of(*label->node).WorldToScreen(third).Flat();
    Input::Post({Input::Event::Down, Input::Mouse, at});
    Input::Post({Input::Event::Up, Input::Mouse, at});
    App::Step(Hand::FrameSeconds);
    Hand::Type("X");
    EXPECT_EQ(*field->text, "päXssword");
}

TEST_F(Fields, TheMouseSelectsTextAndLongTextScrolls) {
    field->text = "one two three";
    auto& letters = label->Characters();
    // Just left of the middle of the space after "one", so the selection starts in front of that
    // space.
    Vec3 middle = label->Place()->ToWorld({(letters[3].bottomLeft.x + letters[3].topRight.x) / 2 - 1, 0});
    Vec2 at = Camera::Of(*label->node).WorldToScreen(middle).Flat();
    Input::Post({Input::Event::Down, Input::Mouse, at});
    Input::Post({Input::Event::Move, Input::Mouse, at + Vec2{500, 0}});
    App::Step(Hand::FrameSeconds);
    EXPECT_EQ(field->SelectedText(), " two three");

    // This replaces the selection, which leaves "one" and 60 letters, far more than fits. The
    // label must shift until its right end, where the cursor is, meets the field's edge.
    Hand::Type(std::string(60, 'w'));
    auto bounds = label->TextBounds();
    float right = label->Place()->position->x + bounds.Max().x;
    EXPECT_GT(bounds.width, 300);
    EXPECT_NEAR(right, 150, 5);

    Hand::Press(Key::Home);
    EXPECT_NEAR(label->Place()->position->x + label->TextBounds().x, -150, 5);
}

TEST_F(Fields, SlidersFollowThePointerInTheirSteps) {
    auto& node = Node::New("Volume", canvas);
    node.Rect()->SetSize({200, 40});
    node.Rect()->anchoredPosition = Vec2{0, 200};
    node.Add<Image>();
    auto& slider = node.Add<Slider>();
    slider.maxValue = 4;
    slider.wholeNumbers = true;
    std::vector<float> changedValues;
    auto changes = slider.changed.Connect([&](float value) { changedValues.push_back(value); });

    // The tap in the middle gives 2, half of 4. The drag goes 300 to the right, past the end of a
    // slider 200 wide, and stops at 4. Two entries also mean that `changed` isn't raised again for
    // an equal value.
    Hand::Tap("Volume");
    Hand::Drag("Volume", {300, 0}, 3);

    EXPECT_EQ(changedValues, (std::vector<float>{2, 4}));
}
