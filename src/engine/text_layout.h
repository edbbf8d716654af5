// Text with tags, cut into characters and set in lines. Knows nothing of nodes and drawing.
#pragma once
#include "engine/font.h"
#include "engine/label.h"

namespace Engine {

// One character (or picture) and how it looks. Lengths in parts of its own size.
struct TextPiece {
    char32_t code = 0;
    size_t source = 0;  // byte in the text
    Font* font = nullptr;
    float size = 1;     // of the text's size, or in units when absolute
    bool absolute = false;
    std::optional<Color> color;
    float alpha = 1;
    Ref<Sprite> sprite;
    int link = -1;
    bool underline = false, strike = false, together = false;
    float space = 0, raise = 0;
    std::optional<int> column;  // the line's own alignment: 0 left, 1 center, 2 right

    Font::Glyph glyph;
    float SizeAt(float base) const { return absolute ? size : size * base; }
};

struct TextStyle {
    Text font;
    bool bold = false, italic = false, underline = false, strike = false;
    bool tags = true;
    const SpriteSet* sprites = nullptr;
    float characterSpacing = 0;  // in parts of the size
};

struct TextSource {
    std::vector<TextPiece> pieces;
    std::vector<Label::Link> links;

    static TextSource Parse(const Text& text, const TextStyle& style);
};

struct TextLine {
    size_t first = 0, end = 0;  // pieces
    float width = 0;            // without the spaces at its end
    float ascent = 0, descent = 0;
    float left = 0, baseline = 0;  // from the upper left corner of the whole; y upwards, so negative
};

struct TextBlock {
    std::vector<TextLine> lines;
    Vec2 size;
    bool tooLong = false;  // a line is wider than allowed: a word that was not cut, or no wrapping

    // Lines no wider than that; words that are wider are cut. `lineSpacing` in parts of the size.
    static TextBlock Arrange(
        std::span<const TextPiece> pieces, float base, float maxWidth, bool wrap, float lineSpacing);
};

}
