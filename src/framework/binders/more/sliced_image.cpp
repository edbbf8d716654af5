#include "framework/binders/more/sliced_image.h"

#include "engine/parts.h"
#include "framework/binders/register.h"

namespace Harbix {

void SlicedImage::Describe(PartFields& f) {
    Image::Describe(f);
    PART_FIELDS(f, SlicedImage, _fillDirection, _mirrorOption, _topLeftEnabled, _topCenterEnabled,
        _topRightEnabled, _midLeftEnabled, _midCenterEnabled, _midRightEnabled, _bottomLeftEnabled,
        _bottomCenterEnabled, _bottomRightEnabled, _enableOverrideBorders, _overrideBorders);
}

void SlicedImage::OnPropertyChanged(const void* property) {
    Image::OnPropertyChanged(property);
    if (property == &fillAmount) OnFillAmountUpdate.Raise(fillAmount);
}

// The borders to use, in pixels. Overridden borders are limited to the size of the texture. If the mirrored
// side has no border in the picture, the border of the other side is added to that size.
Edges SlicedImage::Borders() const {
    auto& picture = **sprite;
    if (!*_enableOverrideBorders) return picture.border;
    using enum Mirroring;
    auto mirrored = [&](Mirroring a, float Edges::* from, Mirroring b, float Edges::* to) -> float {
        auto& own = picture.border;
        if (*_mirrorOption == a && own.*to == 0) return own.*from;
        if (*_mirrorOption == b && own.*from == 0) return own.*to;
        return 0;
    };
    Vec2 most = picture.texture->Size() +
        Vec2{mirrored(LeftOnRight, &Edges::left, RightOnLeft, &Edges::right),
            mirrored(TopOnBottom, &Edges::top, BottomOnTop, &Edges::bottom)};
    Edges border = _overrideBorders;
    border.left = std::clamp(border.left, 0.f, most.x);
    border.right = std::clamp(border.right, 0.f, most.x);
    border.bottom = std::clamp(border.bottom, 0.f, most.y);
    border.top = std::clamp(border.top, 0.f, most.y);
    border.left = std::min(border.left, most.x - border.right);
    border.top = std::min(border.top, most.y - border.bottom);
    return border;
}

void SlicedImage::BuildMesh(VertexBuffer& mesh) {
    auto* picture = sprite->Get();
    if (!picture || !picture->texture || picture->border == Edges()) return Image::BuildMesh(mesh);
    if (*fillAmount < 0.001f) return;

    Engine::Rect area = Rect()->LocalRect();
    float pixels = picture->pixelsPerUnit * std::max(0.01f, *pixelsPerUnitMultiplier);
    const Edges border = Borders();
    const Edges own = picture->border;
    const Edges empty = picture->padding;
    // Pixels per unit for the borders. Borders that don't fit into the area are made smaller until they meet.
    float wide = std::max(1.f, (border.left + border.right) / pixels / std::max(1e-3f, area.width)) * pixels;
    float high = std::max(1.f, (border.bottom + border.top) / pixels / std::max(1e-3f, area.height)) * pixels;
    // The edges of the three columns and rows: in the area, and then in the texture.
    const float x[] = {empty.left / pixels, border.left / wide, area.width - border.right / wide,
        area.width - empty.right / pixels};
    const float y[] = {empty.bottom / pixels, border.bottom / high, area.height - border.top / high,
        area.height - empty.top / pixels};
    auto uv = picture->OuterUv();
    Vec2 texel{uv.width / picture->rect.width, uv.height / picture->rect.height};
    const float u[] = {uv.x, uv.x + own.left * texel.x, uv.Max().x - own.right * texel.x, uv.Max().x};
    const float v[] = {uv.y, uv.y + own.bottom * texel.y, uv.Max().y - own.top * texel.y, uv.Max().y};

    const bool left = border.left > 0;
    const bool right = border.right > 0;
    const bool bottom = border.bottom > 0;
    const bool top = border.top > 0;
    // [column][row], starting in the lower left corner.
    const bool shown[3][3] = {
        {_bottomLeftEnabled && bottom && left, _midLeftEnabled && left, _topLeftEnabled && top && left},
        {_bottomCenterEnabled && bottom, _midCenterEnabled, _topCenterEnabled && top},
        {_bottomRightEnabled && bottom && right, _midRightEnabled && right,
            _topRightEnabled && top && right}};

    using enum FillDirection;
    const bool isHorizontal = *_fillDirection == Right || *_fillDirection == Left;
    const bool isReversed = *_fillDirection == Left || *_fillDirection == Down;
    auto& cuts = isHorizontal ? x : y;
    float length = cuts[3] > cuts[0] ? cuts[3] - cuts[0] : 1;
    Cell cells[3][3];
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            int i = isHorizontal ? column : row;
            // The cell is filled while fillAmount goes from `from` to `to`.
            float from = (cuts[i] - cuts[0]) / length;
            float to = (cuts[i + 1] - cuts[0]) / length;
            if (isReversed) {
                const float start = from;
                from = 1 - to;
                to = 1 - start;
            }
            if (!shown[column][row] || *fillAmount <= from) continue;
            const auto place = Engine::Rect::Between(
                {area.x + x[column], area.y + y[row]}, {area.x + x[column + 1], area.y + y[row + 1]});
            const auto cellUv = Engine::Rect::Between({u[column], v[row]}, {u[column + 1], v[row + 1]});
            const float share = to > from ? (fillAmount - from) / (to - from) : 1;
            cells[column][row] = {place, cellUv, share};
        }
    }
    Mirror(cells, border);
    for (auto& column : cells) {
        for (auto& cell : column) DrawCell(mesh, cell);
    }
}

// Mirrors a part of the texture: `aside` swaps left and right, otherwise top and bottom are swapped.
static Engine::Rect Turned(Engine::Rect uv, bool aside) {
    return aside ? Engine::Rect{uv.x + uv.width, uv.y, -uv.width, uv.height}
                 : Engine::Rect{uv.x, uv.y + uv.height, uv.width, -uv.height};
}

// Replaces only the pictures of the cells. Where the cells lie and how far they are filled stays the same.
void SlicedImage::Mirror(Cell (&cells)[3][3], const Edges& border) const {
    using enum Mirroring;
    bool aside = *_mirrorOption == LeftOnRight || *_mirrorOption == RightOnLeft;
    bool possible = aside ? border.left > 0 && border.right > 0 : border.top > 0 && border.bottom > 0;
    if (*_mirrorOption == None || !possible) return;
    int from = *_mirrorOption == LeftOnRight || *_mirrorOption == BottomOnTop ? 0 : 2;
    for (int i = 0; i < 3; ++i) {
        auto& source = aside ? cells[from][i] : cells[i][from];
        auto& target = aside ? cells[2 - from][i] : cells[i][2 - from];
        target.uv = Turned(source.uv, aside);
    }
}

void SlicedImage::DrawCell(VertexBuffer& mesh, Cell cell) const {
    if (cell.share <= 0) return;
    float part = std::min(cell.share, 1.f);
    auto cut = [part](Engine::Rect& r, FillDirection way) {
        if (way == FillDirection::Left) r.x += r.width * (1 - part);
        if (way == FillDirection::Down) r.y += r.height * (1 - part);
        auto& length = way == FillDirection::Right || way == FillDirection::Left ? r.width : r.height;
        length *= part;
    };
    cut(cell.place, _fillDirection);
    cut(cell.uv, _fillDirection);
    mesh.AddQuad(cell.place, cell.uv, *color);
}

void RegisterSlicedImage() {
    REGISTER_PARTS(SlicedImage);
}

}
