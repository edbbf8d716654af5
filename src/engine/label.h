// Text on the screen or in the scene. Tags within it change style, colour and size, show pictures and make links:
//   <b> <i> <u> <s>   <color=#ff8800>   <alpha=#80>   <size=24> <size=150%>   <sprite name="coin">   <link="terms">
//   <sup> <sub>   <cspace=2>   <voffset=4>   <align=left>   <font="Lato-Black">   <br>   <noparse>   <nobr>
#pragma once
#include "engine/graphic.h"
#include "engine/layout.h"

namespace Engine {

// What <sprite> shows, by name or by number.
class SpriteSet final : public Asset {
public:
    std::vector<Ref<Sprite>> sprites;
    float scale = 1;  // 1: a little higher than capital letters

    Ref<Sprite> Find(std::string_view nameOrNumber) const;  // null when missing
    // in any text, for the characters that they are named after: "1f600"
    static inline Ref<SpriteSet> emojis;
    static inline Ref<SpriteSet> shared;  // for labels that name none
    static void Describe(PartFields& f);
};

// Colours of the four corners, over each character.
struct CornerColors {
    static void Describe(PartFields& f);
    Color topLeft, topRight, bottomLeft, bottomRight;
    friend bool operator==(const CornerColors&, const CornerColors&) = default;
};
struct GradientPreset final : Asset {
    static void Describe(PartFields& f);
    CornerColors colors;
};

struct LabelCharacter {
    char32_t code = 0;
    bool visible = false;  // spaces and tags' leftovers have no mesh
    int mesh = 0;  // 0 the letters'; pictures come after
    size_t firstVertex = 0;  // of its four: lower left, upper left, upper right, lower right
    int line = 0;
    size_t source = 0;  // the byte in the text that it came from
    Vec2 bottomLeft, topRight;  // its cell: advance and line height
    float baseline = 0;
    float size = 0;
    int link = -1;
};

class Label : public Graphic, public ILayoutSized {
public:
    static void Describe(PartFields& f);

    enum class Style : uint8_t { Normal = 0, Bold = 1, Italic = 2, Underline = 4, Strikethrough = 64 };
    enum class Overflow : uint8_t { Overflow, Ellipsis, Truncate };

    Property<Text> text{this};
    Property<Text> font{this, "Lato-Bold"};  // a file's name in the program's fonts
    Property<float> fontSize{this, 32};
    Property<bool> autoSize{this, false};  // the largest size between these two that fits
    Property<float> minFontSize{this, 12};
    Property<float> maxFontSize{this, 72};
    Property<int> fontStyle{this, 0};  // Style members, added
    Property<Align> alignment{this, Align::MiddleCenter};
    Property<bool> wrap{this, true};
    Property<Overflow> overflow{this, Overflow::Overflow};
    Property<bool> richText{this, true};
    Property<float> characterSpacing{this, 0};  // in hundredths of the size
    Property<float> lineSpacing{this, 0};  // likewise, added to the font's own
    Property<Edges> margin{this};
    Property<int> maxVisibleCharacters{this, std::numeric_limits<int>::max()};
    Property<bool> useGradient{this, false};
    Property<CornerColors> gradient{this};
    Property<Ref<GradientPreset>> gradientPreset{this};  // instead of `gradient`
    Property<Ref<SpriteSet>> spriteSet{this};  // none: the shared one

    // "_FaceColor" "_OutlineColor" "_OutlineWidth" "_UnderlayColor" "_UnderlayOffsetX" "_UnderlayOffsetY"
    // "_UnderlaySoftness": widths and offsets in hundredths of the size. `material` holds what is set; this one is made
    // this label's own first.
    Material& OwnMaterial();

    // ---- Measured; asking lays the text out first if it has changed ----
    Vec2 PreferredSize();  // in one piece, as long as it likes
    Vec2 PreferredSize(float maxWidth);  // wrapped there
    // one line's width, then the height for the width it got
    std::optional<float> NaturalSize(int axis) override;
    Vec2 RenderedSize() { return TextBounds().Size(); }
    Engine::Rect TextBounds();  // around what is visible, in the node's coordinates
    float SizeInUse();  // of the letters, after autoSize
    int LineCount();
    bool Cut();  // some of the text did not fit

    // ---- Single characters ----
    const std::vector<LabelCharacter>& Characters();
    // The corners of each character, until the text is laid out again.
    std::vector<Vertex>& Vertices();
    void Rebuild();  // lays out anew now

    struct Link {
        Text id, text;
    };
    const std::vector<Link>& Links();
    const Link* LinkAt(Vec2 screen, const Engine::Camera& camera);
    int CharacterAt(Vec2 local);  // where a cursor would go: before the character of that index

    Label();
    ~Label() override;

protected:
    void BuildMesh(VertexBuffer& mesh) override;
    void OnRectChanged() override;
    void OnPropertyChanged(const void* property) override;
    void OnDraw(Painter& painter) override;

private:
    struct Setting;
    Setting& Parsed();
    Setting& Arranged();
    void DrawLetters(Painter& painter, const Material* material, int pass);
    std::unique_ptr<Setting> _setting;
};
ENUM_NAMES(Label::Overflow, Overflow, Ellipsis, Truncate)

}
