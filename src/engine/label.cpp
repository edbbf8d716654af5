#include "engine/label.h"

#include "base/numbers.h"
#include "engine/app.h"
#include "engine/node.h"
#include "engine/painter.h"
#include "engine/text_layout.h"

namespace Engine {

struct Label::Setting {
    TextSource source;
    bool parsed = false, arranged = false;

    // As set in the rectangle.
    std::vector<TextPiece> pieces;  // without what was cut off
    TextBlock block;
    float size = 0;
    bool cut = false;
    std::vector<LabelCharacter> characters;  // one for each piece
    bool material = false;                   // the label's own
};

Ref<Sprite> SpriteSet::Find(std::string_view name) const {
    auto found = std::ranges::find_if(sprites, [&](auto& sprite) { return sprite && sprite->name == name; });
    if (found != sprites.end()) return *found;
    auto number = ParseNumber<size_t>(name);
    return number && *number < sprites.size() ? sprites[*number] : nullptr;
}

Label::Label() : _setting(std::make_unique<Setting>()) {}
Label::~Label() = default;

void Label::OnPropertyChanged(const void* property) {
    auto one = [&](auto&... of) { return ((property == &of) || ...); };
    if (one(text, font, fontStyle, richText, characterSpacing, spriteSet)) {
        _setting->parsed = _setting->arranged = false;
    }
    if (one(fontSize, autoSize, minFontSize, maxFontSize, alignment, wrap, overflow, lineSpacing, margin)) {
        _setting->arranged = false;
    }
    Graphic::OnPropertyChanged(property);
    if (node && property != &color) Layout::Changed(*node);
}

std::optional<float> Label::NaturalSize(int axis) {
    return axis == 0 ? PreferredSize().x : PreferredSize(Rect()->Size().x).y;
}

void Label::OnRectChanged() {
    _setting->arranged = false;
    Graphic::OnRectChanged();
}

void Label::Rebuild() {
    _setting->parsed = _setting->arranged = false;
    MarkDirty();
    Mesh();
}

Material& Label::OwnMaterial() {
    if (!std::exchange(_setting->material, true)) {
        material = *material ? (*material)->Copy() : Make<Material>();
    }
    return **material;
}

// ---- Setting the text in the rectangle ----

Label::Setting& Label::Parsed() {
    auto& s = *_setting;
    if (std::exchange(s.parsed, true)) return s;
    int flags = fontStyle;
    TextStyle style{font, (flags & int(Style::Bold)) != 0, (flags & int(Style::Italic)) != 0,
        (flags & int(Style::Underline)) != 0, (flags & int(Style::Strikethrough)) != 0, richText,
        (*spriteSet ? *spriteSet : SpriteSet::shared).Get(), characterSpacing / 100};
    s.source = TextSource::Parse(text, style);
    return s;
}

// The largest size in steps of half a unit with which everything fits.
static float FittingSize(
    std::span<const TextPiece> pieces, Vec2 area, float min, float max, bool wrap, float spacing) {
    auto fits = [&](float size) {
        auto block = TextBlock::Arrange(pieces, size, area.x, wrap, spacing);
        return !block.tooLong && block.size.y <= area.y + 0.01f;
    };
    if (fits(max)) return max;
    int below = int(min * 2), above = int(max * 2);
    while (above - below > 1) {
        int middle = (below + above) / 2;
        (fits(float(middle) / 2) ? below : above) = middle;
    }
    return std::max(min, float(below) / 2);
}

// A number, a time, "Level 12": what is never shortened, but shrinks as far as it must.
static bool IsNumber(std::span<const TextPiece> pieces) {
    return pieces.size() <= 12 &&
        std::ranges::any_of(pieces, [](auto& piece) { return piece.code >= '0' && piece.code <= '9'; });
}

// Ends the text with the last line that fits, with dots when they are wanted.
static bool CutOff(std::vector<TextPiece>& pieces, const TextBlock& block, Vec2 area, float base, bool dots) {
    size_t lines = 0;
    while (lines < block.lines.size() &&
        -(block.lines[lines].baseline - block.lines[lines].descent) <= area.y + 0.01f) {
        ++lines;
    }
    lines = std::max<size_t>(lines, 1);
    bool wide = std::ranges::any_of(
        std::span(block.lines).first(lines), [&](auto& line) { return line.width > area.x + 0.01f; });
    if (lines == block.lines.size() && !wide) return false;
    auto& last = block.lines[lines - 1];
    size_t end = last.end;
    TextPiece ending = pieces[last.first < last.end ? last.end - 1 : 0];
    ending.code = 0x2026, ending.sprite = nullptr, ending.font = &ending.font->For(0x2026);
    ending.glyph = ending.font->Shape(U"…")[0];
    float width = dots ? ending.glyph.advance * ending.SizeAt(base) : 0;
    for (size_t i = last.first; i < last.end; ++i) {
        width += pieces[i].glyph.advance * pieces[i].SizeAt(base);
        if (width > area.x + 0.01f) {
            end = i;
            break;
        }
    }
    while (end > last.first && (pieces[end - 1].code == ' ' || pieces[end - 1].code == '\n')) --end;
    pieces.resize(end);
    if (dots) pieces.push_back(ending);
    return true;
}

// As many lines, but of like length: in the middle of a card no last word stands alone.
static TextBlock Balanced(
    std::span<const TextPiece> pieces, TextBlock block, float size, float width, float spacing) {
    for (float narrow = width / 2, step = width / 4; step > size / 4; step /= 2) {
        auto narrower = TextBlock::Arrange(pieces, size, narrow, true, spacing);
        const bool fits = !narrower.tooLong && narrower.lines.size() == block.lines.size();
        if (fits) block = std::move(narrower);
        narrow += fits ? -step : step;
    }
    return block;
}

Label::Setting& Label::Arranged() {
    auto& s = Parsed();
    if (std::exchange(s.arranged, true)) return s;
    Engine::Rect area = Rect()->LocalRect();
    area = Engine::Rect::Between(
        area.Min() + Vec2{margin->left, margin->bottom}, area.Max() - Vec2{margin->right, margin->top});
    float spacing = lineSpacing / 100;
    s.pieces = s.source.pieces;
    const float smallest =
        *overflow == Overflow::Ellipsis && IsNumber(s.pieces) ? std::min(*minFontSize, 12.f) : *minFontSize;
    s.size = *autoSize ? FittingSize(s.pieces, area.Size(), smallest, maxFontSize, wrap, spacing) : *fontSize;
    s.block = TextBlock::Arrange(s.pieces, s.size, area.width, wrap, spacing);
    s.cut = *overflow != Overflow::Overflow &&
        CutOff(s.pieces, s.block, area.Size(), s.size, *overflow == Overflow::Ellipsis);
    if (s.cut) {
        s.block = TextBlock::Arrange(s.pieces, s.size, area.width, wrap, spacing);
    } else if (*wrap && Column(alignment) == 1 && s.block.lines.size() > 1 && !s.block.tooLong) {
        s.block = Balanced(s.pieces, std::move(s.block), s.size, area.width, spacing);
    }

    float top = area.Max().y - (area.height - s.block.size.y) * float(Row(alignment)) / 2;
    s.characters.assign(s.pieces.size(), {});
    for (size_t n = 0; n < s.block.lines.size(); ++n) {
        auto& line = s.block.lines[n];
        int column = line.first < line.end ? s.pieces[line.first].column.value_or(Column(alignment))
                                           : Column(alignment);
        line.left = (area.width - line.width) * float(column) / 2;
        float x = area.x + line.left;
        for (size_t i = line.first; i < line.end; ++i) {
            auto& piece = s.pieces[i];
            auto& c = s.characters[i];
            float size = piece.SizeAt(s.size), next = x + piece.glyph.advance * size;
            c = {.code = piece.code,
                .visible = piece.glyph.id != 0 || piece.sprite,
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

void Label::BuildMesh(VertexBuffer& mesh) {
    auto& s = Arranged();
    CornerColors corners = *gradientPreset ? (*gradientPreset)->colors : *gradient;
    bool graded = *useGradient || *gradientPreset;
    int shown = 0;
    auto colorOf = [&](const TextPiece& piece) {
        Color own = piece.color.value_or(*color);
        if (piece.color) own.a *= color->a;
        return own.WithAlpha(own.a * piece.alpha);
    };
    for (size_t i = 0; i < s.pieces.size(); ++i) {
        auto& piece = s.pieces[i];
        auto& c = s.characters[i];
        c.visible = (piece.glyph.id != 0 || piece.sprite) && shown < *maxVisibleCharacters;
        if (piece.code != '\n') ++shown;
        if (!c.visible) continue;
        c.firstVertex = mesh.Count();
        auto& box = piece.glyph.box;
        Vec2 from{c.bottomLeft.x + piece.glyph.shift.x * c.size,
            c.baseline + (piece.glyph.shift.y + piece.raise) * c.size};
        Color own = piece.sprite ? Color().WithAlpha(color->a * piece.alpha) : colorOf(piece);
        mesh.AddQuad(
            {from.x + box.x * c.size, from.y + box.y * c.size, box.width * c.size, box.height * c.size},
            {0, 0, 1, 1}, own);
        if (!graded || piece.sprite) continue;
        const Color* at[] = {&corners.bottomLeft, &corners.topLeft, &corners.topRight, &corners.bottomRight};
        for (int n = 0; n < 4; ++n) mesh.vertices[c.firstVertex + size_t(n)].color = own * *at[n];
    }
    // Lines under and through: one for all characters in a row.
    for (bool through : {false, true}) {
        auto marked = [&](size_t i) {
            return (through ? s.pieces[i].strike : s.pieces[i].underline) && s.pieces[i].code != '\n';
        };
        for (size_t i = 0, end; i < s.pieces.size(); i = end) {
            for (end = i;
                end < s.pieces.size() && marked(end) && s.characters[end].line == s.characters[i].line;
                ++end) {}
            if (end == i) {
                ++end;
                continue;
            }
            auto &first = s.characters[i], &last = s.characters[end - 1];
            auto& font = *s.pieces[i].font;
            float height = font.thickness * first.size,
                  middle = first.baseline + (through ? font.strike : font.underline) * first.size;
            mesh.AddQuad(
                {first.bottomLeft.x, middle - height / 2, last.topRight.x - first.bottomLeft.x, height},
                {0, 0, 1, 1}, colorOf(s.pieces[i]));
        }
    }
}

// ---- Drawing ----

namespace {

// Letters in a row that lie on one page are drawn together.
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
        Vec2 uv[] = {{from.x, to.y}, from, {to.x, from.y}, to};
        for (size_t i = 0; i < 4; ++i) corners.push_back({at[i].x, at[i].y, uv[i].x, uv[i].y, colors[i]});
    }
    void Flush() {
        painter.DrawPixels(corners, place, surface);
        corners.clear();
    }
};

}

enum Pass { Shadow, Outline, Face };

// The picture of a letter whose corners lie at these pixels; then its own do. Null when there is nothing to see. The outline's width
// and how soft it is are parts of the letter's size.
static const Font::Picture* PictureOf(
    const TextPiece& piece, std::array<Vec2, 4>& at, Vec2 offset, float width, float softness) {
    // From the letter's own measures to pixels, as its corners have it now.
    auto& box = piece.glyph.box;
    Vec2 right = (at[3] - at[0]) / box.width, up = (at[1] - at[0]) / box.height;
    Vec2 start = at[0] - right * (box.x - offset.x) - up * (box.y - offset.y);
    float pixels = up.Length(), drawn = Font::DrawnSize(pixels);
    if (!(pixels > 0.5f)) return nullptr;
    bool upright = std::abs(right.y) + std::abs(up.x) < pixels * 1e-3f && right.x > 0 && up.y < 0 &&
        std::abs(right.x / pixels - 1) < 0.02f;
    int quarters = upright ? int(std::floor(start.x * 4 + 0.5f)) & 3 : 0;
    auto& picture = piece.font->Draw({piece.glyph.id, drawn, quarters, width * drawn, softness * drawn});
    if (picture.width == 0) return nullptr;
    if (upright) {
        float left = std::floor(start.x + 0.125f) + float(picture.left),
              top = std::round(start.y) + float(picture.top);
        float far = left + float(picture.width), low = top + float(picture.height);
        at = {Vec2{left, low}, {left, top}, {far, top}, {far, low}};
    } else {
        Vec2 x = right / drawn, y = -up / drawn;
        Vec2 corner = start + x * float(picture.left) + y * float(picture.top);
        x = x * float(picture.width), y = y * float(picture.height);
        at = {corner + y, corner, corner + x, corner + x + y};
    }
    return &picture;
}

void Label::DrawLetters(Painter& painter, const Material* look, int pass) {
    auto& s = *_setting;
    auto& vertices = BuiltMesh().vertices;
    auto project = painter.Project(*Place());
    Batch batch{painter, *Place(), {{}, {0, 0, 1, 1}, nullptr, sortingLayer, sortingOrder}, {}};
    auto number = [&](const char* name) { return look ? look->GetFloat(name) / 100 : 0; };
    float width = pass == Face ? 0 : number("_OutlineWidth"),
          softness = pass == Shadow ? number("_UnderlaySoftness") : 0;
    Vec2 offset = pass == Shadow ? Vec2{number("_UnderlayOffsetX"), number("_UnderlayOffsetY")} : Vec2();
    Color tint = !look ? Color()
                       : look->GetColor(pass == Face ? "_FaceColor"
                                 : pass == Outline   ? "_OutlineColor"
                                                     : "_UnderlayColor");
    Color32 last{0, 0, 0, 0}, lastShade = last;
    auto shade = [&](Color32 color) {
        if (color == last) return lastShade;
        last = color;
        Color own = pass == Face ? Color{color.r / 255.f, color.g / 255.f, color.b / 255.f, 1} : Color();
        return lastShade = painter.Shade((own * tint).WithAlpha(tint.a * color.a / 255.f), look);
    };

    size_t decorations = 0;
    for (size_t i = 0; i < s.pieces.size(); ++i) {
        auto& c = s.characters[i];
        auto& piece = s.pieces[i];
        if (!c.visible) continue;
        decorations = c.firstVertex + 4;
        if (decorations > vertices.size()) return;  // a modifier took them away
        const Vertex* v = &vertices[c.firstVertex];
        std::array<Vec2, 4> at;
        std::array<Color32, 4> colors;
        for (size_t n = 0; n < 4; ++n) at[n] = project(v[n].position), colors[n] = shade(v[n].color);
        if (piece.sprite) {
            if (pass != Face) continue;
            auto& picture = *piece.sprite;
            Vec2 size = picture.texture->Size(), from{picture.rect.x, size.y - picture.rect.Max().y};
            batch.Add(picture.texture, at, from, from + picture.rect.Size(), colors);
            continue;
        }
        if (auto* picture = PictureOf(piece, at, offset, width, softness)) {
            Vec2 from{float(picture->u), float(picture->v)};
            batch.Add(
                picture->page, at, from, from + Vec2{float(picture->width), float(picture->height)}, colors);
        }
    }
    for (size_t i = decorations; pass == Face && i + 4 <= vertices.size(); i += 4) {
        std::array<Vec2, 4> at;
        std::array<Color32, 4> colors;
        for (size_t n = 0; n < 4; ++n) {
            at[n] = project(vertices[i + n].position), colors[n] = shade(vertices[i + n].color);
        }
        if (std::abs(at[0].y - at[3].y) < 0.01f) {  // whole rows of pixels
            float height = std::max(1.f, std::round(at[0].y - at[1].y)), top = std::round(at[1].y);
            at[1].y = at[2].y = top, at[0].y = at[3].y = top + height;
        }
        batch.Add(nullptr, at, {}, {}, colors);
    }
    batch.Flush();
}

// Their outlines and shadows reach less far than they are high.
static bool MayBeSeen(
    const Painter& painter, std::span<const Vertex> letters, const Transform& place, float size) {
    const auto project = painter.Project(place);
    Vec2 min{1e9f, 1e9f}, max = -min;
    for (auto& corner : letters) {
        const Vec2 at = project(corner.position);
        min = {std::min(min.x, at.x), std::min(min.y, at.y)},
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    const float around = size * std::max(project.up.Length(), project.right.Length());
    auto& clip = painter.state.clip;
    return max.x + around > float(clip.left) && min.x - around < float(clip.right) &&
        max.y + around > float(clip.top) && min.y - around < float(clip.bottom);
}

void Label::OnDraw(Painter& painter) {
    if (painter.Picking()) return Graphic::OnDraw(painter);
    if (!painter.state.seen || painter.state.tint.a <= 0 ||
        !MayBeSeen(painter, BuiltMesh().vertices, *Place(), SizeInUse())) {
        return;
    }
    auto* look = material->Get();
    if (look && look->Has("_UnderlayColor")) DrawLetters(painter, look, Shadow);
    if (look && look->GetFloat("_OutlineWidth") > 0) DrawLetters(painter, look, Outline);
    DrawLetters(painter, look, Face);
}

// ---- Measures and single characters ----

Vec2 Label::PreferredSize() {
    return PreferredSize(1e9f);
}
Vec2 Label::PreferredSize(float maxWidth) {
    auto& s = Parsed();
    Vec2 edges{margin->left + margin->right, margin->bottom + margin->top};
    float size = *autoSize ? *maxFontSize : *fontSize;
    return TextBlock::Arrange(s.source.pieces, size, maxWidth - edges.x, *wrap, lineSpacing / 100).size +
        edges;
}

Rect Label::TextBounds() {
    BuiltMesh();
    Vec2 min{1e9f, 1e9f}, max = -min;
    for (auto& c : _setting->characters) {
        if (!c.visible) continue;
        min = {std::min(min.x, c.bottomLeft.x), std::min(min.y, c.bottomLeft.y)};
        max = {std::max(max.x, c.topRight.x), std::max(max.y, c.topRight.y)};
    }
    return min.x > max.x ? Engine::Rect{} : Engine::Rect::Between(min, max);
}

float Label::SizeInUse() {
    return Arranged().size;
}
int Label::LineCount() {
    return int(Arranged().block.lines.size());
}
bool Label::Cut() {
    return Arranged().cut || Arranged().block.tooLong;
}

const std::vector<LabelCharacter>& Label::Characters() {
    BuiltMesh();
    return _setting->characters;
}
std::vector<Vertex>& Label::Vertices() {
    return BuiltMesh().vertices;
}

const std::vector<Label::Link>& Label::Links() {
    return Parsed().source.links;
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

int Label::CharacterAt(Vec2 local) {
    auto& all = Characters();
    int line = 0;
    for (auto& c : all) {
        if (local.y < c.bottomLeft.y) line = c.line + 1;
    }
    int index = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i].line > line) break;
        index = int(i);
        if (all[i].line == line &&
            (all[i].code == '\n' || local.x < (all[i].bottomLeft.x + all[i].topRight.x) / 2)) {
            return index;
        }
        ++index;
    }
    return index;
}

}
