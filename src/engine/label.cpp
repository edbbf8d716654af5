/*
 * Turns a text with its style into lines, then into a mesh, and finally into pixels. Each stage
 * keeps its result: ParsedText cuts the text into pieces, ArrangedText fits them into the
 * rectangle, BuildMesh makes a quad for each visible character, and DrawLetters puts pictures of
 * the letters in their place. Changes only mark stages as outdated, and the next caller who needs
 * them redoes them, so call ArrangedText or BuiltMesh before reading `_typesetting`. Pieces and
 * characters share their index, and a visible character's `firstVertex` leads to its quad.
 */
#include "engine/label.h"

#include "base/numbers.h"
#include "engine/app.h"
#include "engine/node.h"
#include "engine/painter.h"
#include "engine/scene.h"
#include "engine/text_layout.h"

namespace Engine {

// Widths and heights are sums of floats. Without some tolerance, a label made exactly as large as
// its text could find that the text doesn't fit.
static constexpr float RoundingTolerance = 0.01f;

// The text, cut into pieces and arranged in lines.
struct Label::Typesetting {
    TextSource source;
    bool isParsed = false;  // `source` is up to date with the text. If not, the rest isn't, either

    // The result of the last layout.
    bool isArranged = false;  // it is up to date with `source` and the rectangle
    std::vector<TextPiece> pieces;  // without what was cut off
    TextBlock block;
    float size = 0;
    bool isCutOff = false;
    std::vector<LabelCharacter> characters;  // one for each piece
    bool hasOwnMaterial = false;
};

// A name wins over a position: "3" finds a sprite with that name first, and otherwise the fourth
// in the list. Returns null if neither exists.
Ref<Sprite> SpriteSet::Find(std::string_view name) const {
    auto found = std::ranges::find_if(sprites, [&](auto& sprite) { return sprite && sprite->name == name; });
    if (found != sprites.end()) return *found;
    auto number = ParseNumber<size_t>(name);
    return number && *number < sprites.size() ? sprites[*number] : nullptr;
}

Label::Label() : _typesetting(std::make_unique<Typesetting>()) {}
Label::~Label() = default;

// `property` is the address of the member that changed. Sizes and alignment leave the parsed
// pieces valid, because a piece computes its size from the font size given to it.
void Label::OnPropertyChanged(const void* property) {
    auto isOneOf = [&](auto&... of) { return ((property == &of) || ...); };
    if (isOneOf(text, font, fontStyle, richText, characterSpacing, spriteSet)) {
        // Both flags must go together. ArrangedText checks only its own after parsing, and would
        // otherwise keep the pieces of the old text.
        _typesetting->isParsed = _typesetting->isArranged = false;
    }
    if (isOneOf(
            fontSize, autoSize, minFontSize, maxFontSize, alignment, wrap, overflow, lineSpacing, margin)) {
        _typesetting->isArranged = false;
    }
    Graphic::OnPropertyChanged(property);
    // A colour can't change the size of the text, so the layout is spared. `node` is null while
    // the label doesn't belong to a node.
    if (node && property != &color) Layout::MarkChanged(*node);
}

void Label::CheckFont() const {
    if (Font::mustBeInstalled) Font::Named(font);
}

std::optional<float> Label::NaturalSize(int axis) {
    // The width is measured without a limit, the height for the present width. So a layout has to
    // set the width before it asks for the height.
    return axis == 0 ? PreferredSize().x : PreferredSize(Rect()->Size().x).y;
}

void Label::OnRectChanged() {
    _typesetting->isArranged = false;
    Graphic::OnRectChanged();
}

void Label::Rebuild() {
    _typesetting->isParsed = _typesetting->isArranged = false;
    MarkDirty();
    Mesh();
}

void Label::RebuildAll() {
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            for (Label* label : root->GetInChildren<Label>(/*inactiveToo=*/true)) {
                // Reporting a changed font is enough to have everything from the parsing on done
                // again.
                label->OnPropertyChanged(&label->font);
            }
        }
    }
}

// The first call replaces the label's material with a copy, so that changes to it don't affect
// others that share the original. Later calls return the same copy.
Material& Label::OwnMaterial() {
    if (!std::exchange(_typesetting->hasOwnMaterial, true)) {
        material = *material ? (*material)->Copy() : Make<Material>();
    }
    return **material;
}

// ---- Layout ----

Label::Typesetting& Label::ParsedText() {
    auto& s = *_typesetting;
    if (std::exchange(s.isParsed, true)) return s;
    int flags = fontStyle;
    // The label's own sprites take precedence over the shared ones. The character spacing is given
    // in hundredths.
    TextStyle style{.font = font,
        .bold = (flags & int(Style::Bold)) != 0,
        .italic = (flags & int(Style::Italic)) != 0,
        .underline = (flags & int(Style::Underline)) != 0,
        .strike = (flags & int(Style::Strikethrough)) != 0,
        .interpretsTags = richText,
        .sprites = (*spriteSet ? *spriteSet : SpriteSet::shared).Get(),
        .characterSpacing = characterSpacing / 100};
    s.source = TextSource::Parse(text, style);
    return s;
}

// The largest size, in steps of half a unit, at which everything fits into the area.
static float FittingSize(
    std::span<const TextPiece> pieces, Vec2 area, float min, float max, bool wrap, float spacing) {
    auto fits = [&](float size) {
        auto block = TextBlock::Arrange(pieces, size, area.x, wrap, spacing);
        return !block.tooLong && block.size.y <= area.y + RoundingTolerance;
    };
    // The search below never tries its upper end, so the maximum has to be tested first.
    if (fits(max)) return max;
    int below = int(min * 2);
    int above = int(max * 2);
    // Searches by halves, in half units. With 10 to 20 it starts at 20 and 40 and tries 30, which
    // is size 15. If that fits it goes on with 35, which is 17.5, until the two ends are
    // neighbours.
    while (above - below > 1) {
        const int middle = (below + above) / 2;
        if (fits(float(middle) / 2)) {
            below = middle;
        } else {
            above = middle;
        }
    }
    // The minimum is returned even if the text doesn't fit at that size. It also wins over
    // `below`, which was rounded down: a minimum of 10.3 would otherwise become 10.
    return std::max(min, float(below) / 2);
}

// Whether a text is a number, a time or something like "Level 12". Such a text is made smaller rather than
// cut off.
static bool IsNumber(std::span<const TextPiece> pieces) {
    // The limit of 12 pieces keeps out sentences that merely contain a digit.
    return pieces.size() <= 12 &&
        std::ranges::any_of(pieces, [](auto& piece) { return piece.code >= '0' && piece.code <= '9'; });
}

// Removes what doesn't fit into the area, and ends the last line that fits with dots if wanted. Returns
// whether there was something to remove.
static bool RemoveOverflow(
    std::vector<TextPiece>& pieces, const TextBlock& block, Vec2 area, float fontSize, bool addsDots) {
    if (pieces.empty()) return false;
    auto fits = [&](const TextLine& line) {
        // Baselines count upwards from the top of the block, so they are negative further down.
        // With a baseline of -30 and a descent of 8 the line ends 38 below the top, and fits into
        // a height of 40.
        return -(line.baseline - line.descent) <= area.y + RoundingTolerance;
    };
    size_t lines = 0;
    while (lines < block.lines.size() && fits(block.lines[lines])) ++lines;
    // One line stays even if the area is too low for it, so that the label doesn't turn out empty.
    lines = std::max<size_t>(lines, 1);
    const bool isTooWide = std::ranges::any_of(std::span(block.lines).first(lines),
        [&](auto& line) { return line.width > area.x + RoundingTolerance; });
    if (lines == block.lines.size() && !isTooWide) return false;
    auto& last = block.lines[lines - 1];
    size_t end = last.end;
    // The dots start as a copy of the last piece in the line, and so take over its style. A line
    // without pieces borrows the first piece of the text.
    TextPiece ending = pieces[last.first < last.end ? last.end - 1 : 0];
    constexpr char32_t ellipsis = U'…';
    ending.code = ellipsis;
    ending.sprite = nullptr;
    // The letter's font may lack the ellipsis. The font must be settled before the glyph is
    // shaped, as glyphs belong to a font.
    ending.font = &ending.font->FontFor(ellipsis);
    ending.glyph = ending.font->ShapeText(U"…")[0];
    // The dots' width is counted from the start, so the loop stops at the first letter that leaves
    // no room for them. In a width of 100, with dots of 10 and letters of 20, four letters make 90
    // and the fifth is cut.
    float width = addsDots ? ending.glyph.advance * ending.SizeAt(fontSize) : 0;
    for (size_t i = last.first; i < last.end; ++i) {
        width += pieces[i].glyph.advance * pieces[i].SizeAt(fontSize);
        if (width > area.x + RoundingTolerance) {
            end = i;
            break;
        }
    }
    while (end > last.first && (pieces[end - 1].code == ' ' || pieces[end - 1].code == '\n')) --end;
    // This drops the later lines, too. Spaces and line breaks before the cut are already gone, so
    // the dots follow a letter directly.
    pieces.resize(end);
    if (addsDots) pieces.push_back(ending);
    return true;
}

// Breaks a centred text into lines of similar length, but not into more lines, so that no single word is
// left for the last one.
static TextBlock BalanceLines(
    std::span<const TextPiece> pieces, TextBlock block, float size, float width, float spacing) {
    // Looks for the narrowest width that still gives the same number of lines. With a width of 400
    // it tries 200, then 100 if that fits or 300 if not, and halves the step until it is a quarter
    // of the letter size or less. If no attempt fits, the block stays as it was.
    float narrow = width / 2;
    for (float step = width / 4; step > size / 4; step /= 2) {
        auto narrower = TextBlock::Arrange(pieces, size, narrow, true, spacing);
        const bool fits = !narrower.tooLong && narrower.lines.size() == block.lines.size();
        if (fits) block = std::move(narrower);
        narrow += fits ? -step : step;
    }
    return block;
}

Label::Typesetting& Label::ArrangedText() {
    auto& s = ParsedText();
    if (std::exchange(s.isArranged, true)) return s;
    Engine::Rect area = Rect()->LocalRect();
    area = Engine::Rect::Between(
        area.Min() + Vec2{margin->left, margin->bottom}, area.Max() - Vec2{margin->right, margin->top});
    float spacing = lineSpacing / 100;
    // A copy, because cutting off removes pieces, and the next layout may have room for them
    // again.
    s.pieces = s.source.pieces;
    const bool mayShrinkFurther = *overflow == Overflow::Ellipsis && IsNumber(s.pieces);
    // With a minimum of 18, a number may go down to 12 before it is cut off. A minimum below 12
    // stays. This matters only with `autoSize`.
    const float smallest = mayShrinkFurther ? std::min(*minFontSize, 12.f) : *minFontSize;
    s.size = *autoSize ? FittingSize(s.pieces, area.Size(), smallest, maxFontSize, wrap, spacing) : *fontSize;
    s.block = TextBlock::Arrange(s.pieces, s.size, area.width, wrap, spacing);
    s.isCutOff = *overflow != Overflow::Overflow &&
        RemoveOverflow(s.pieces, s.block, area.Size(), s.size, *overflow == Overflow::Ellipsis);
    if (s.isCutOff) {
        // The lines refer to pieces by index, so they must be arranged again once pieces have been
        // removed.
        s.block = TextBlock::Arrange(s.pieces, s.size, area.width, wrap, spacing);
    } else if (*wrap && Column(alignment) == 1 && s.block.lines.size() > 1 && !s.block.tooLong) {
        s.block = BalanceLines(s.pieces, std::move(s.block), s.size, area.width, spacing);
    }

    // Row 0 is the top, 1 the middle and 2 the bottom. A block 40 high in an area of 100 starts 0,
    // 30 or 60 below the area's top. The columns work in the same way for each line.
    float top = area.Max().y - (area.height - s.block.size.y) * float(Row(alignment)) / 2;
    s.characters.assign(s.pieces.size(), {});
    for (size_t n = 0; n < s.block.lines.size(); ++n) {
        auto& line = s.block.lines[n];
        line.left = (area.width - line.width) * float(Column(alignment)) / 2;
        float x = area.x + line.left;
        for (size_t i = line.first; i < line.end; ++i) {
            auto& piece = s.pieces[i];
            auto& c = s.characters[i];
            const float size = piece.SizeAt(s.size);
            // A character's box is as wide as its advance, not as its visible shape. So neighbours
            // touch, and a line under them or a click between them finds no gap.
            const float next = x + piece.glyph.advance * size;
            c = {.code = piece.code,
                .visible = piece.glyph.isVisible || piece.sprite,
                .mesh = piece.sprite ? 1 : 0,
                .line = int(n),
                .source = piece.source,
                .bottomLeft = {x, top + line.baseline - line.descent},
                .topRight = {next, top + line.baseline + line.ascent},
                .baseline = top + line.baseline,
                .size = size,
                .link = piece.link};
            x = next;
        }
    }
    return s;
}

// A colour set within the text replaces the label's, but still fades with it: an alpha of 0.5 in a
// label of 0.8 gives 0.4.
static Color ColorOf(const TextPiece& piece, const Color& labelColor) {
    Color own = piece.color.value_or(labelColor);
    if (piece.color) own.a *= labelColor.a;
    return own;
}

// Adds the lines under the text, or those through it. Neighbouring characters share one.
static void AddLines(VertexBuffer& mesh, std::span<const TextPiece> pieces,
    std::span<const LabelCharacter> characters, const Color& labelColor, bool through) {
    auto hasLine = [&](const TextPiece& piece) {
        return (through ? piece.strike : piece.underline) && piece.code != '\n';
    };
    // Each round takes the longest run of characters that have the line and share a row. An
    // underlined text that wraps once therefore gets two quads. The first character decides the
    // colour, the thickness and the height for its whole run.
    for (size_t i = 0, end; i < pieces.size(); i = end) {
        end = i;
        while (end < pieces.size() && hasLine(pieces[end]) && characters[end].line == characters[i].line) {
            ++end;
        }
        if (end == i) {
            ++end;
            continue;
        }
        auto& first = characters[i];
        auto& last = characters[end - 1];
        auto& font = *pieces[i].font;
        const float height = font.thickness * first.size;
        const float middle = first.baseline + (through ? font.strike : font.underline) * first.size;
        mesh.AddQuad({first.bottomLeft.x, middle - height / 2, last.topRight.x - first.bottomLeft.x, height},
            {0, 0, 1, 1}, ColorOf(pieces[i], labelColor));
    }
}

void Label::BuildMesh(VertexBuffer& mesh) {
    auto& s = ArrangedText();
    // A preset wins over the label's own gradient, and needs no `useGradient`.
    CornerColors corners = *gradientPreset ? (*gradientPreset)->colors : *gradient;
    bool hasGradient = *useGradient || *gradientPreset;
    int shown = 0;
    for (size_t i = 0; i < s.pieces.size(); ++i) {
        auto& piece = s.pieces[i];
        auto& c = s.characters[i];
        c.visible = (piece.glyph.isVisible || piece.sprite) && shown < *maxVisibleCharacters;
        // Spaces count as shown, line breaks don't. With a maximum of 3, "a bc" shows "a" and "b".
        // The layout covers the whole text in any case, so letters don't move as more of them
        // appear.
        if (piece.code != '\n') ++shown;
        if (!c.visible) continue;
        c.firstVertex = mesh.VertexCount();
        auto& box = piece.glyph.box;
        Vec2 from{c.bottomLeft.x + piece.glyph.shift.x * c.size, c.baseline + piece.glyph.shift.y * c.size};
        // Sprites keep their own colours and take only the alpha from the label.
        Color own = piece.sprite ? Color().WithAlpha(color->a) : ColorOf(piece, *color);
        mesh.AddQuad(
            {from.x + box.x * c.size, from.y + box.y * c.size, box.width * c.size, box.height * c.size},
            {0, 0, 1, 1}, own);
        if (!hasGradient || piece.sprite) continue;
        // The same order as the corners of a quad in the mesh: from the bottom left up and around
        // to the bottom right.
        const Color* at[] = {&corners.bottomLeft, &corners.topLeft, &corners.topRight, &corners.bottomRight};
        for (int n = 0; n < 4; ++n) mesh.vertices[c.firstVertex + size_t(n)].color = own * *at[n];
    }
    // These must come after the letters. DrawLetters takes the vertices behind the last visible
    // character for lines.
    AddLines(mesh, s.pieces, s.characters, *color, /*through=*/false);
    AddLines(mesh, s.pieces, s.characters, *color, /*through=*/true);
}

// ---- Drawing ----

namespace {

// Collects quads, and draws those in a row together if their pictures are on the same texture.
struct Batch {
    Painter& painter;
    const Transform& place;
    Painter::Surface surface;
    std::vector<Raster::Corner> corners;

    void Add(const Ref<Texture>& page, const std::array<Vec2, 4>& at, Vec2 from, Vec2 to,
        const std::array<Color32, 4>& colors) {
        if (page != surface.texture) {
            Flush();
            surface.texture = page;
        }
        // The corners arrive from the bottom left around to the bottom right, but rows of a
        // texture count downwards. So the first corner gets the larger y.
        Vec2 uv[] = {{from.x, to.y}, from, {to.x, from.y}, to};
        for (size_t i = 0; i < 4; ++i) corners.push_back({at[i].x, at[i].y, uv[i].x, uv[i].y, colors[i]});
    }
    // Has to be called after the last Add, or the quads collected since the last change of texture
    // are lost.
    void Flush() {
        painter.DrawPixels(corners, place, surface);
        corners.clear();
    }
};

}

enum Pass { Shadow, Outline, Face };

// Returns the picture of a letter, or null if there is nothing to draw. `corners` holds the pixels of the
// letter's corners, and then those of the picture's corners. The outline's width and the softness are parts
// of the letter's size.
static const Font::Picture* PictureOf(
    const TextPiece& piece, std::array<Vec2, 4>& corners, Vec2 offset, float width, float softness) {
    auto& box = piece.glyph.box;
    // The letter's own axes, in pixels. They come from its corners, because it may have been moved or turned.
    const Vec2 right = (corners[3] - corners[0]) / box.width;
    const Vec2 up = (corners[1] - corners[0]) / box.height;
    // Goes back from the corner of the letter's box to its origin on the baseline, in pixels, and
    // adds the offset of a shadow. `right` and `up` are each as long as the letter's size on the
    // screen.
    Vec2 start = corners[0] - right * (box.x - offset.x) - up * (box.y - offset.y);
    const float pixels = up.Length();
    const float drawn = Font::PictureSizeFor(pixels);
    // Put as a negation so that it also catches NaN, which a box without height leads to.
    if (!(pixels > 0.5f)) return nullptr;
    // On the screen y grows downwards, so `up` of an upright letter is negative. A letter
    // stretched or squeezed by less than 2% still counts as upright.
    const bool isUpright = std::abs(right.y) + std::abs(up.x) < pixels * 1e-3f && right.x > 0 && up.y < 0 &&
        std::abs(right.x / pixels - 1) < 0.02f;
    // Letters come in four versions, each shifted by a quarter of a pixel. At x = 10.3 this gives
    // 1, and the picture starts from pixel 10. At 10.9 it gives 0, and the 0.125 added below moves
    // the start to pixel 11, so both roundings agree.
    const int quarters = isUpright ? int(std::floor(start.x * 4 + 0.5f)) & 3 : 0;
    auto& picture =
        piece.font->GlyphPicture({piece.glyph.id, drawn, quarters, width * drawn, softness * drawn});
    if (picture.width == 0) return nullptr;
    if (isUpright) {
        // The picture lies on whole pixels, which keeps it sharp.
        const float left = std::floor(start.x + 0.125f) + float(picture.left);
        const float top = std::round(start.y) + float(picture.top);
        const float far = left + float(picture.width);
        const float low = top + float(picture.height);
        corners = {Vec2{left, low}, {left, top}, {far, top}, {far, low}};
    } else {
        // For turned or stretched letters, one pixel of the picture becomes a step along the
        // letter's own axes. This also makes up for a picture drawn at another size than needed.
        // `y` is turned round because the picture's rows go down.
        const Vec2 x = right / drawn;
        const Vec2 y = -up / drawn;
        const Vec2 corner = start + x * float(picture.left) + y * float(picture.top);
        const Vec2 across = x * float(picture.width);
        const Vec2 down = y * float(picture.height);
        corners = {corner + down, corner, corner + across, corner + across + down};
    }
    return &picture;
}

void Label::DrawLetters(Painter& painter, const Material* look, int pass) {
    auto& s = *_typesetting;
    // This also brings `s` up to date, as building the mesh arranges the text. It has to come
    // before the loops.
    auto& vertices = BuiltMesh().vertices;
    auto project = painter.Project(*Place());
    Batch batch{
        painter, *Place(), {.texture = {}, .layer = sortingLayer, .order = sortingOrder}, /*corners=*/{}};
    auto hundredths = [&](const char* name) { return look ? look->GetFloat(name) / 100 : 0; };
    // The shadow is widened like the outline, so that it matches the outlined letter.
    const float width = pass == Face ? 0 : hundredths("_OutlineWidth");
    const float softness = pass == Shadow ? hundredths("_UnderlaySoftness") : 0;
    const Vec2 offset =
        pass == Shadow ? Vec2{hundredths("_UnderlayOffsetX"), hundredths("_UnderlayOffsetY")} : Vec2();
    const char* colorName = "_UnderlayColor";
    if (pass == Outline) colorName = "_OutlineColor";
    if (pass == Face) colorName = "_FaceColor";
    const Color tint = look ? look->GetColor(colorName) : Color();
    // Neighbouring letters mostly have the same colour, so the last result is kept.
    Color32 lastColor{0, 0, 0, 0};
    Color32 lastShade = lastColor;
    auto shade = [&](Color32 color) {
        if (color == lastColor) return lastShade;
        lastColor = color;
        // Shadow and outline ignore the letter's colour and take only its alpha, so they fade
        // together with it.
        Color own = pass == Face ? Color{color.r / 255.f, color.g / 255.f, color.b / 255.f, 1} : Color();
        lastShade = painter.Shade((own * tint).WithAlpha(tint.a * color.a / 255.f), look);
        return lastShade;
    };

    size_t decorations = 0;  // the first vertex after the letters: lines under and through the text follow
    for (size_t i = 0; i < s.pieces.size(); ++i) {
        auto& c = s.characters[i];
        auto& piece = s.pieces[i];
        if (!c.visible) continue;
        decorations = c.firstVertex + 4;
        if (decorations > vertices.size()) return;  // a MeshModifier has removed vertices
        const Vertex* v = &vertices[c.firstVertex];
        std::array<Vec2, 4> at;
        std::array<Color32, 4> colors;
        for (size_t n = 0; n < 4; ++n) {
            // The places come from the mesh and not from `characters`, so letters that a
            // MeshModifier has moved are drawn where it put them.
            at[n] = project(v[n].position);
            colors[n] = shade(v[n].color);
        }
        if (piece.sprite) {
            if (pass != Face) continue;
            auto& picture = *piece.sprite;
            const Vec2 size = picture.texture->Size();
            // A sprite's rectangle counts from the bottom of the texture, but pictures are read
            // from the top. In a texture 64 high, a sprite from 0 to 16 starts at row 48.
            const Vec2 from{picture.rect.x, size.y - picture.rect.Max().y};
            batch.Add(picture.texture, at, from, from + picture.rect.Size(), colors);
            continue;
        }
        if (auto* picture = PictureOf(piece, at, offset, width, softness)) {
            Vec2 from{float(picture->u), float(picture->v)};
            batch.Add(
                picture->page, at, from, from + Vec2{float(picture->width), float(picture->height)}, colors);
        }
    }
    // If no letter is visible, this starts at the first vertex. Lines are drawn with the face
    // alone, and so have neither outline nor shadow.
    for (size_t i = decorations; pass == Face && i + 4 <= vertices.size(); i += 4) {
        std::array<Vec2, 4> at;
        std::array<Color32, 4> colors;
        for (size_t n = 0; n < 4; ++n) {
            at[n] = project(vertices[i + n].position);
            colors[n] = shade(vertices[i + n].color);
        }
        if (std::abs(at[0].y - at[3].y) < 0.01f) {  // a horizontal line, which covers whole rows of pixels
            // A line from 20.4 to 21.1 becomes the row from 20 to 21. It is at least one pixel
            // high, so thin lines don't vanish in small text.
            const float height = std::max(1.f, std::round(at[0].y - at[1].y));
            const float top = std::round(at[1].y);
            at[1].y = at[2].y = top;
            at[0].y = at[3].y = top + height;
        }
        batch.Add(nullptr, at, {}, {}, colors);
    }
    batch.Flush();
}

// Whether some letters may be within the visible area. Their outlines and shadows reach less far than the
// letters are high.
static bool MayBeSeen(
    const Painter& painter, std::span<const Vertex> letters, const Transform& place, float size) {
    const auto project = painter.Project(place);
    // The limits start inside out. Without any vertices they stay so, the test at the end fails,
    // and an empty label isn't drawn.
    Vec2 min{1e9f, 1e9f};
    Vec2 max = -min;
    for (auto& corner : letters) {
        const Vec2 at = project(corner.position);
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    // Turns the letter size into pixels, by the longer of the two axes.
    const float around = size * std::max(project.up.Length(), project.right.Length());
    auto& clip = painter.state.clip;
    return max.x + around > float(clip.left) && min.x - around < float(clip.right) &&
        max.y + around > float(clip.top) && min.y - around < float(clip.bottom);
}

void Label::OnDraw(Painter& painter) {
    if (painter.IsPicking()) return Graphic::OnDraw(painter);
    if (!painter.state.isSeen || painter.state.tint.a <= 0) return;
    // Checked before the passes, because each of them goes through the whole text.
    if (!MayBeSeen(painter, BuiltMesh().vertices, *Place(), UsedFontSize())) return;
    auto* look = material->Get();
    // From back to front: the shadow must lie under the outline, and the outline under the face.
    if (look && look->Has("_UnderlayColor")) DrawLetters(painter, look, Shadow);
    if (look && look->GetFloat("_OutlineWidth") > 0) DrawLetters(painter, look, Outline);
    DrawLetters(painter, look, Face);
}

// ---- Measures and single characters ----

Vec2 Label::PreferredSize() {
    return PreferredSize(1e9f);
}
Vec2 Label::PreferredSize(float maxWidth) {
    // Uses the parsed pieces and not the arranged ones, so the result doesn't depend on what the
    // present rectangle has cut off.
    auto& s = ParsedText();
    Vec2 edges{margin->left + margin->right, margin->bottom + margin->top};
    // With `autoSize` the largest size is measured. The size in use depends on the rectangle,
    // which may in turn depend on this result.
    const float letterSize = *autoSize ? *maxFontSize : *fontSize;
    const auto block =
        TextBlock::Arrange(s.source.pieces, letterSize, maxWidth - edges.x, *wrap, lineSpacing / 100);
    return block.size + edges;
}

Rect Label::TextBounds() {
    BuiltMesh();
    Vec2 min{1e9f, 1e9f};
    Vec2 max = -min;
    for (auto& c : _typesetting->characters) {
        if (!c.visible) continue;
        min = {std::min(min.x, c.bottomLeft.x), std::min(min.y, c.bottomLeft.y)};
        max = {std::max(max.x, c.topRight.x), std::max(max.y, c.topRight.y)};
    }
    // If no character is visible, the limits are still inside out, and the result is an empty
    // rectangle.
    return min.x > max.x ? Engine::Rect{} : Engine::Rect::Between(min, max);
}

float Label::UsedFontSize() {
    return ArrangedText().size;
}
int Label::LineCount() {
    return int(ArrangedText().block.lines.size());
}
bool Label::IsCutOff() {
    return ArrangedText().isCutOff || ArrangedText().block.tooLong;
}

const std::vector<LabelCharacter>& Label::Characters() {
    // Arranging alone isn't enough here, since BuildMesh applies `maxVisibleCharacters` and sets
    // `firstVertex`.
    BuiltMesh();
    return _typesetting->characters;
}
std::vector<Vertex>& Label::Vertices() {
    return BuiltMesh().vertices;
}

const std::vector<Label::Link>& Label::Links() {
    return ParsedText().source.links;
}

const Label::Link* Label::LinkAt(Vec2 screen, const Engine::Camera& camera) {
    Vec2 at = camera.ScreenToLocal(screen, *Place());
    for (auto& c : Characters()) {
        if (c.link >= 0 && Engine::Rect::Between(c.bottomLeft, c.topRight).Contains(at)) {
            return &Links()[size_t(c.link)];
        }
    }
    return nullptr;
}

// Returns the index of the character that the cursor goes in front of, or the number of characters
// for the end of the text. An empty text gives 0.
int Label::CursorIndexAt(Vec2 local) {
    auto& characters = Characters();
    int line = 0;
    for (auto& c : characters) {
        if (local.y < c.bottomLeft.y) line = c.line + 1;
    }
    int index = 0;
    for (size_t i = 0; i < characters.size(); ++i) {
        if (characters[i].line > line) break;
        index = int(i);
        // The left half of a character means in front of it, the right half behind it. A click
        // beyond the end of a line stops in front of its line break, as behind it the cursor would
        // be in the next line.
        if (characters[i].line == line &&
            (characters[i].code == '\n' ||
                local.x < (characters[i].bottomLeft.x + characters[i].topRight.x) / 2)) {
            return index;
        }
        ++index;
    }
    return index;
}

}
