/*
 * Checks how labels turn text into lines, characters and pictures, and whether the theme's text
 * colours contrast enough with its paper colour. The label tests put labels on one canvas in a
 * hidden display, set properties, and read the characters, sizes and links back. Reading lays out
 * changed text first, so no frame has to be drawn in between. Where lines are expected to break
 * depends on the default font and its size of 32.
 */
#include <gtest/gtest.h>

#include "base/unicode.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/font.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/scene.h"
#include "engine/theme.h"

using namespace Engine;

namespace {

struct Labels : testing::Test {
    Labels() { Display::OpenHidden(732, 1300); }
    ~Labels() override { Scene::UnloadAll(); }
    // Made before the constructor's body opens the display, so the Canvas component waits until
    // AddLabel.
    Node& canvas = Node::New("Canvas");

    Label& AddLabel(Text text, Vec2 size = {400, 100}) {
        canvas.GetOrAdd<Canvas>();
        Node& node = Node::New("Label", &canvas);
        node.Rect()->SetSize(size);
        auto& label = node.Add<Label>();
        label.text = std::move(text);
        return label;
    }
    // Returns the text as it is laid out, with "|" between its lines. Letters beyond ASCII are left out.
    static std::string LaidOutText(Label& label) {
        std::string all;
        int line = 0;
        for (auto& c : label.Characters()) {
            // A loop, so an empty line between two characters still gives its own "|".
            while (line < c.line) {
                all += '|';
                ++line;
            }
            if (c.code < 0x80) all += char(c.code);
        }
        return all;
    }
};

}

TEST_F(Labels, BreakLinesWhereWordsEnd) {
    auto& label = AddLabel("a quick brown fox", {150, 100});
    EXPECT_EQ(LaidOutText(label), "a quick |brown fox");

    label.wrap = false;
    EXPECT_EQ(LaidOutText(label), "a quick brown fox");
    EXPECT_GT(label.PreferredSize().x, 150);

    // Left alignment keeps the balancing of centred lines out of the next checks. A date stays
    // whole, while "well-known" may break after its hyphen.
    label.wrap = true;
    label.alignment = Align::MiddleLeft;
    label.node->Rect()->SetSize({200, 100});
    label.text = "a fox 2027-03-10";
    EXPECT_EQ(LaidOutText(label), "a fox |2027-03-10");

    label.node->Rect()->SetSize({150, 100});
    label.text = "a well-known ox";
    EXPECT_EQ(LaidOutText(label), "a well-|known ox");

    label.text = "unbelievablylong";
    EXPECT_GT(label.LineCount(), 1);

    // A size that splits the word does not count as fitting, so the size falls below 32 instead of
    // growing towards 60.
    label.autoSize = true;
    label.maxFontSize = 60;
    EXPECT_EQ(label.LineCount(), 1);
    EXPECT_LT(label.UsedFontSize(), 32);

    // Switched off again, since a smaller size could make the long text fit and leave nothing to
    // cut off.
    label.autoSize = false;
    label.text = "one two three four five six seven eight nine ten";
    label.overflow = Label::Overflow::Ellipsis;
    EXPECT_TRUE(label.IsCutOff());
    EXPECT_EQ(label.Characters().back().code, U'…');
    EXPECT_LE(label.TextBounds().height, 100);
}

TEST_F(Labels, CentredTextLeavesNoSingleWordOnItsLastLine) {
    auto& label = AddLabel("four four four four", {1000, 100});
    // Room for three of the four words: filling each line gives 3 + 1, balancing gives 2 + 2.
    label.node->Rect()->SetSize({label.PreferredSize().x * 0.95f, 100});
    EXPECT_EQ(LaidOutText(label), "four four |four four");

    label.alignment = Align::MiddleLeft;
    EXPECT_EQ(LaidOutText(label), "four four four |four");
}

// The sign changes before a digit at the start or after a bracket, but not after a digit or
// letter, nor before a space.
TEST_F(Labels, NegativeNumbersHaveATrueMinusAndHyphensStay) {
    std::string shown;
    for (auto& c : AddLabel("-25 (-3) 12-25 2027-03-10 A-1 - 5", {1000, 100}).Characters()) {
        AppendCodePoint(shown, c.code);
    }
    EXPECT_EQ(shown, "−25 (−3) 12-25 2027-03-10 A-1 - 5");
}

TEST_F(Labels, AccentsStandAboveTheirLetters) {
    const float width = AddLabel("x").PreferredSize().x;
    EXPECT_EQ(AddLabel("x\u0302").PreferredSize().x, width) << "x̂, which no font has as one glyph";

    auto& label = AddLabel("\u0E81\u0EB3x");
    // Two code points before the x give three visible characters: letter, circle and sign. The x
    // is the fourth.
    const auto visible = std::ranges::count(label.Characters(), true, &LabelCharacter::visible);
    EXPECT_EQ(visible, 4) << "The Lao vowel consists of a circle above its letter and a sign behind it";
}

// The package fonts-noto-color-emoji has the emojis, and fonts-dejavu-core has the symbol.
TEST_F(Labels, CharactersThatLatoLacksAreVisible) {
    // Several code points must merge into one character: the shrug alone has four, including a
    // joiner.
    for (auto* emoji : {"🍕", "👍🏽", "🤷‍♀️", "🇩🇪", "1️⃣"}) {
        auto& letters = AddLabel(emoji).Characters();
        ASSERT_EQ(letters.size(), 1) << emoji;
        EXPECT_EQ(letters[0].mesh, 1) << emoji << " is a picture";
    }
    auto& pizzaBaker = AddLabel("👨‍🍕").Characters();
    EXPECT_EQ(std::ranges::count(pizzaBaker, 1, &LabelCharacter::mesh), 2) << "No font has this one";
    EXPECT_TRUE(Font::Named("Lato-Bold").FontFor(U'⍎').HasCharacter(U'⍎'));
    EXPECT_TRUE(AddLabel("\uE000").Characters()[0].visible) << "No font has it, so a box stands for it";
}

TEST_F(Labels, ATextHasAnotherFontIfItsOwnIsNotInstalled) {
    auto& label = AddLabel("a");
    label.font = "Comic Sans";
    EXPECT_TRUE(label.Characters().at(0).visible);
}

TEST_F(Labels, TagsChangeTheStyleAndAreNotShown) {
    auto& label =
        AddLabel("a<b>b</b><color=#ff0000>c</color><size=200%>d</size> <link=\"terms\">e</link> 1 < 2 <x>");
    EXPECT_EQ(LaidOutText(label), "abcd e 1 < 2 <x>");
    // Tags take no index: a, b, c, d, the space and e are 0 to 5.
    auto& letters = label.Characters();
    EXPECT_EQ(label.Vertices()[letters[2].firstVertex].color, (Color32{255, 0, 0, 255}));
    // 200% of the default 32.
    EXPECT_EQ(letters[3].size, 64);

    auto& link = letters[5];
    Vec3 middle = label.Place()->ToWorld(Lerp(link.bottomLeft, link.topRight, 0.5f));
    auto& camera = Camera::Interface();
    ASSERT_TRUE(label.LinkAt(camera.WorldToScreen(middle).Flat(), camera));
    EXPECT_EQ(label.Links()[0].id, "terms");
    EXPECT_EQ(label.Links()[0].text, "e");
    EXPECT_EQ(label.LinkAt({0, 0}, camera), nullptr);

    // The last three sizes are never closed, and c must still be there.
    EXPECT_EQ(LaidOutText(AddLabel("a<size=nan%>b</size><size=1e38><size=1e38%><size=0%>c")), "abc")
        << "Impossible sizes do no harm";
}

// The accessibility guidelines demand this contrast for small texts. White is brighter than paper, so white
// texts on buttons of these colours can be read, too.
TEST(Theme, ColouredTextHasEnoughContrastOnCards) {
    // The added 0.05 makes a plain quotient the contrast ratio: white on black gives 1.05 / 0.05 =
    // 21.
    const auto brightness = [](std::string_view name) {
        const auto linear = [](float c) {
            return c <= 0.04f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
        };
        const Color color = ParseColor(name).value();
        return 0.05f + 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
    };
    for (auto* name : {"inkSoft", "pineLight", "leaf", "sunInk", "coral", "sky", "plum"}) {
        EXPECT_GE(brightness("paper") / brightness(name), 4.5f) << name;
    }
}
