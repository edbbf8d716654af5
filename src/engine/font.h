// Typefaces: which glyphs a text needs, how wide they are, and their pictures in the sizes that are drawn.
// Lengths are in parts of the font's size.
#pragma once
#include "engine/texture.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace Engine {

class Font {
public:
    // "Lato-Bold": from the program's content or the system's font folders. Throws when it isn't installed.
    static Font& Named(const Text& name);
    static Font* Find(const Text& name);
    ~Font();

    const Text name;
    float ascent = 0, descent = 0;  // above and below the base line, both positive
    float lineHeight = 0;
    float capHeight = 0;
    float underline = 0, strike = 0, thickness = 0;  // lines' middles above the base line

    bool Has(char32_t code) const;
    Font& For(char32_t code);  // itself, or an installed one that has the character
    Font& Styled(bool bold, bool italic);

    struct Glyph {
        uint32_t id = 0;  // 0: nothing to see
        size_t character = 0;  // which one of the text it belongs to
        float advance = 0;
        Vec2 shift;
        Rect box;  // around its ink, from the base line's start
    };
    std::vector<Glyph> Shape(std::u32string_view text);

    // A glyph drawn in white for one size in pixels. Moved right by so many quarters of a pixel, drawn wider by an
    // outline, blurred.
    struct Look {
        uint32_t glyph;
        float pixels;
        int quarters = 0;
        float outline = 0, blur = 0;  // in pixels
    };
    struct Picture {
        Ref<Texture> page;
        int u = 0, v = 0, width = 0, height = 0;  // there; 0: nothing to see
        // from the base line's start to its upper left corner, y downwards
        int left = 0, top = 0;
    };
    const Picture& Draw(const Look& look);
    static float DrawnSize(float pixels);  // the nearest size that pictures are made for

private:
    Font(Text name, const std::filesystem::path& file);
    Picture Paint(const Look& look);
    int _number;
    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    std::unordered_map<uint32_t, Rect> _boxes;
};

}
