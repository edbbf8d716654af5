// Reads text with tags, divides it into characters and arranges them in lines. Label draws the result.
#pragma once
#include "engine/font.h"
#include "engine/label.h"

namespace Engine {

// A character or picture of a text, and how it looks. Lengths are in parts of its own size.
struct TextPiece {
    char32_t code = 0;
    size_t source = 0;  // where it stands in the text, in bytes
    Font* font = nullptr;
    float size = 1;  // in parts of the text's size, or in units if `absolute` is set
    bool absolute = false;
    std::optional<Color> color;
    Ref<Sprite> sprite;
    int link = -1;  // the index in TextSource::links
    bool underline = false, strike = false;
    bool keepTogether = false;      // no line ends between two neighbours that have this
    float spacing = 0;            // added behind the character

    Font::Glyph glyph;
    float SizeAt(float base) const { return absolute ? size : size * base; }
};

struct TextStyle {
    Text font;
    bool bold = false, italic = false, underline = false, strike = false;
    bool interpretsTags = true;  // false: tags are shown as text
    const SpriteSet* sprites = nullptr;
    float characterSpacing = 0;  // in parts of the size
};

struct TextSource {
    std::vector<TextPiece> pieces;
    std::vector<Label::Link> links;

    static TextSource Parse(const Text& text, const TextStyle& style);
};

struct TextLine {
    size_t first = 0, end = 0;  // the pieces from `first` to before `end`
    float width = 0;            // without the spaces at its end
    float ascent = 0, descent = 0;
    // From the upper left corner of the block. y points upwards, so `baseline` is negative.
    float left = 0, baseline = 0;
};

struct TextBlock {
    std::vector<TextLine> lines;
    Vec2 size;
    bool tooLong = false;  // true if a line is wider than allowed, or if a word had to be cut

    // Arranges pieces in lines. With `wrap`, no line is wider than `maxWidth`, and wider words are cut.
    // `base` is the text's size, and `lineSpacing` is in parts of it.
    static TextBlock Arrange(
        std::span<const TextPiece> pieces, float base, float maxWidth, bool wrap, float lineSpacing);
};

}
