// Text on the screen or in the scene. Tags in the text change its style, colour and size, show pictures and
// make links:
//   <b> <i> <u> <s>   <color=#ff8800>   <size=24> <size=150%>   <font="Lato-Black">   <sprite name="coin">
//   <link="terms">   <br>   <noparse>   <nobr>
#pragma once
#include "engine/graphic.h"
#include "engine/layout.h"

namespace Engine {

// The pictures that <sprite> tags show, by name or by number.
class SpriteSet final : public Asset {
public:
    std::vector<Ref<Sprite>> sprites;
    float scale = 1;  // 1: a little higher than capital letters

    Ref<Sprite> Find(std::string_view nameOrNumber) const;  // null when missing
    // The game's own pictures of emojis, for all texts. Each is named after its character's code, such as
    // "1f600". Other emojis come from a font of the system (emoji_font.h).
    static inline Ref<SpriteSet> emojis;
    static inline Ref<SpriteSet> shared;  // for labels without a spriteSet
    static void Describe(PartFields& f);
};

// The colours at the four corners of each character.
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
    bool visible = false;  // false if it has no mesh, like a space
    int mesh = 0;  // 0 for letters, 1 for pictures
    size_t firstVertex = 0;  // the first of four: lower left, upper left, upper right, lower right
    int line = 0;
    size_t source = 0;  // the byte in the text where it stands
    Vec2 bottomLeft, topRight;  // of a cell as wide as its advance and as high as its line
    float baseline = 0;
    float size = 0;
    int link = -1;  // the index in Links()
};

class Label : public Graphic, public ILayoutSized {
public:
    static void Describe(PartFields& f);

    enum class Style : uint8_t { Normal = 0, Bold = 1, Italic = 2, Underline = 4, Strikethrough = 64 };
    enum class Overflow : uint8_t { Overflow, Ellipsis, Truncate };

    Property<Text> text{this};
    Property<Text> font{this, "Lato-Bold"};  // as Font::Named knows it
    Property<float> fontSize{this, 32};
    Property<bool> autoSize{this, false};  // uses the largest size from minFontSize to maxFontSize that fits
    Property<float> minFontSize{this, 12};
    Property<float> maxFontSize{this, 72};
    Property<int> fontStyle{this, 0};  // a sum of Style members
    Property<Align> alignment{this, Align::MiddleCenter};
    Property<bool> wrap{this, true};
    Property<Overflow> overflow{this, Overflow::Overflow};
    Property<bool> richText{this, true};
    Property<float> characterSpacing{this, 0};  // in hundredths of the font size
    Property<float> lineSpacing{this, 0};  // likewise, in addition to the font's own
    Property<Edges> margin{this};
    Property<int> maxVisibleCharacters{this, std::numeric_limits<int>::max()};
    Property<bool> useGradient{this, false};
    Property<CornerColors> gradient{this};
    Property<Ref<GradientPreset>> gradientPreset{this};  // replaces `gradient` if it is set
    Property<Ref<SpriteSet>> spriteSet{this};  // if none, SpriteSet::shared

    // A material of this label alone, made from `material` at the first call. Its values are "_FaceColor"
    // "_OutlineColor" "_OutlineWidth" "_UnderlayColor" "_UnderlayOffsetX" "_UnderlayOffsetY"
    // "_UnderlaySoftness". Widths and offsets are in hundredths of the font size.
    Material& OwnMaterial();

    // ---- Measures. If the text has changed, these calls lay it out first ----
    Vec2 PreferredSize();  // without a limit for the width
    Vec2 PreferredSize(float maxWidth);  // wrapped at this width
    // The width of the text in one line, or the height that it needs at the node's present width.
    std::optional<float> NaturalSize(int axis) override;
    Vec2 RenderedSize() { return TextBounds().Size(); }
    Engine::Rect TextBounds();  // around what is visible, in the node's coordinates
    float UsedFontSize();  // the font size, which autoSize may have chosen
    int LineCount();
    bool IsCutOff();  // true if some of the text doesn't fit

    // ---- Single characters ----
    const std::vector<LabelCharacter>& Characters();
    // The vertices of all characters. Changes to them last until the text is laid out again.
    std::vector<Vertex>& Vertices();
    void Rebuild();  // lays the text out again at once
    static void RebuildAll();  // has all texts laid out again before they are next drawn

    struct Link {
        Text id, text;
    };
    const std::vector<Link>& Links();
    const Link* LinkAt(Vec2 screen, const Engine::Camera& camera);
    int CursorIndexAt(Vec2 local);  // the index of the character before which a cursor would stand

    Label();
    ~Label() override;

protected:
    void BuildMesh(VertexBuffer& mesh) override;
    void OnRectChanged() override;
    void OnPropertyChanged(const void* property) override;
    void OnDraw(Painter& painter) override;

private:
    void CheckFont() const;
    struct Typesetting;
    Typesetting& ParsedText();
    Typesetting& ArrangedText();
    void DrawLetters(Painter& painter, const Material* material, int pass);
    std::unique_ptr<Typesetting> _typesetting;
};
ENUM_NAMES(Label::Overflow, Overflow, Ellipsis, Truncate)

}
