// Fonts: the glyphs that a text needs, their sizes, and their pictures in the sizes that are drawn. Lengths
// are parts of the font's size unless they are said to be in pixels.
#pragma once
#include "engine/system_fonts.h"
#include "engine/texture.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace Engine {

class Font {
public:
    // Returns a font such as "Lato-Bold", from the program's content or the system's font folders. Throws
    // if it isn't installed.
    static Font& Named(const Text& name);
    static Font* Find(const Text& name);  // null if it isn't installed
    // Only the build's check sets this. Files that name a font which isn't installed can't be loaded then. In
    // the game, their texts have another font.
    static inline bool mustBeInstalled = false;
    ~Font();

    const Text name;
    float ascent = 0, descent = 0;  // above and below the baseline, both positive
    float lineHeight = 0;
    float capHeight = 0;
    float underline = 0, strike = 0;  // how far the middle of such a line lies above the baseline
    float thickness = 0;  // of both lines

    bool HasCharacter(char32_t code) const;
    Font& FontFor(char32_t code);  // this font, or another one of the system if only that has the character
    Font& Styled(bool bold, bool italic);

    struct Glyph {
        uint32_t id = 0;  // 0: the box that stands for a character which the font lacks
        bool isVisible = false;
        // The index of its character in the text. Glyphs of several characters have the first one's.
        size_t character = 0;
        float advance = 0;
        Vec2 shift;
        Rect box;  // around what is drawn, from the start of the baseline
    };
    // Chooses the glyphs of a text, in the order in which they are drawn. Mostly, each character has one.
    std::vector<Glyph> ShapeText(std::u32string_view text);

    // A glyph and how it is drawn. It is always white.
    struct GlyphLook {
        uint32_t glyph;
        float pixels;  // the font's size
        int quarters = 0;  // moves the glyph to the right, in quarters of a pixel
        float outline = 0, blur = 0;  // in pixels
    };
    struct Picture {
        Ref<Texture> page;
        int u = 0, v = 0, width = 0, height = 0;  // its place on the page; all 0 if there is nothing to draw
        // From the start of the baseline to the picture's upper left corner, in pixels. y points downwards.
        int left = 0, top = 0;
    };
    const Picture& GlyphPicture(const GlyphLook& look);  // the result is valid until the next call
    static float PictureSizeFor(float pixels);  // the nearest size for which pictures are made

private:
    Font(Text name, const FontFile& file);
    Picture PaintGlyph(const GlyphLook& look);
    int _fontIndex;
    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    std::unordered_map<uint32_t, Rect> _boxes;
};

}
