/*
 * Turns a sprite's borders, the size of the rectangle and fillAmount into at most nine quads.
 * BuildMesh finds the edges of the columns and rows in the area and in the texture, and stores the
 * visible cells with their filled share in a 3 x 3 table. MirrorCells then replaces texture parts
 * in this table, and DrawCell cuts each cell to its share and adds it to the mesh. Mirroring has
 * to come before the cutting, because it works on whole cells. Sprites without borders are left to
 * Image.
 */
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
    // Properties are told apart by their address, so the signal is raised for fillAmount alone.
    if (property == &fillAmount) OnFillAmountUpdate.Raise(fillAmount);
}

// The borders to use, in pixels. Overridden borders are limited to the size of the texture. If the mirrored
// side has no border in the picture, the border of the other side is added to that size.
Edges SlicedImage::Borders() const {
    // Needs a sprite with a texture. BuildMesh checks both before it calls this.
    auto& picture = **sprite;
    if (!*_enableOverrideBorders) return picture.border;
    using enum Mirroring;
    // Gives the extra size for one axis. With LeftOnRight, a left border of 20 and no right border
    // in the picture, a texture 100 wide allows borders of up to 120 in total.
    auto mirroredBorder = [&](Mirroring a, float Edges::* from, Mirroring b, float Edges::* to) -> float {
        auto& own = picture.border;
        if (*_mirrorOption == a && own.*to == 0) return own.*from;
        if (*_mirrorOption == b && own.*from == 0) return own.*to;
        return 0;
    };
    Vec2 maxBorders = picture.texture->Size() +
        Vec2{mirroredBorder(LeftOnRight, &Edges::left, RightOnLeft, &Edges::right),
            mirroredBorder(TopOnBottom, &Edges::top, BottomOnTop, &Edges::bottom)};
    Edges border = _overrideBorders;
    border.left = std::clamp(border.left, 0.f, maxBorders.x);
    border.right = std::clamp(border.right, 0.f, maxBorders.x);
    border.bottom = std::clamp(border.bottom, 0.f, maxBorders.y);
    border.top = std::clamp(border.top, 0.f, maxBorders.y);
    // Right and bottom have priority, and left and top get what remains. With a limit of 100, a
    // left border of 70 and a right one of 50 become 50 and 50. The result can't be negative, as
    // the right border is already within the limit.
    border.left = std::min(border.left, maxBorders.x - border.right);
    border.top = std::min(border.top, maxBorders.y - border.bottom);
    return border;
}

void SlicedImage::BuildMesh(VertexBuffer& mesh) {
    auto* picture = sprite->Get();
    // The picture's own borders decide here, not the overridden ones.
    if (!picture || !picture->texture || picture->border == Edges()) return Image::BuildMesh(mesh);
    if (*fillAmount < 0.001f) return;

    Engine::Rect area = Rect()->LocalRect();
    float pixelsPerUnit = picture->pixelsPerUnit * std::max(0.01f, *pixelsPerUnitMultiplier);
    const Edges border = Borders();
    const Edges pictureBorder = picture->border;
    const Edges padding = picture->padding;
    // Pixels per unit for the borders. Borders that don't fit into the area are made smaller until they meet.
    float pixelsPerUnitX =
        std::max(1.f, (border.left + border.right) / pixelsPerUnit / std::max(1e-3f, area.width)) *
        pixelsPerUnit;
    // For borders of 30 and 30 pixels, one pixel per unit and a height of 40, the factor is 60 /
    // 40 = 1.5. Each border shrinks to 20 units and they meet in the middle. With a height of 100
    // the factor stays 1. The lower bound for the height avoids a division by zero.
    float pixelsPerUnitY =
        std::max(1.f, (border.bottom + border.top) / pixelsPerUnit / std::max(1e-3f, area.height)) *
        pixelsPerUnit;
    // The edges of the three columns and rows: in the area, and then in the texture.
    const float x[] = {padding.left / pixelsPerUnit, border.left / pixelsPerUnitX,
        area.width - border.right / pixelsPerUnitX, area.width - padding.right / pixelsPerUnit};
    const float y[] = {padding.bottom / pixelsPerUnit, border.bottom / pixelsPerUnitY,
        area.height - border.top / pixelsPerUnitY, area.height - padding.top / pixelsPerUnit};
    auto uv = picture->OuterUv();
    // Texture coordinates per pixel of the picture. If 50 pixels cover 0.25 to 0.5, a pixel is
    // 0.005 and a left border of 10 pixels ends at 0.3.
    Vec2 texel{uv.width / picture->rect.width, uv.height / picture->rect.height};
    // Uses the picture's own borders, whereas the positions above use the ones from Borders().
    // Overridden borders therefore change how large the outer cells are drawn, but not which part
    // of the texture they show.
    const float u[] = {
        uv.x, uv.x + pictureBorder.left * texel.x, uv.Max().x - pictureBorder.right * texel.x, uv.Max().x};
    const float v[] = {
        uv.y, uv.y + pictureBorder.bottom * texel.y, uv.Max().y - pictureBorder.top * texel.y, uv.Max().y};

    // A side whose border in use is 0 has no cells to show, whatever its switches say.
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
    auto& edges = isHorizontal ? x : y;
    // The length 1 stands in for an area without extent, to avoid dividing by zero.
    float length = edges[3] > edges[0] ? edges[3] - edges[0] : 1;
    Cell cells[3][3];
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            int i = isHorizontal ? column : row;
            // The cell is filled while fillAmount goes from `fillStart` to `fillEnd`.
            float fillStart = (edges[i] - edges[0]) / length;
            // For edges at 0, 20, 80 and 100, the columns fill during 0 to 0.2, 0.2 to 0.8 and 0.8
            // to 1. A fillAmount of 0.5 gives the first a share of 2.5, which DrawCell limits to
            // 1, and the second 0.5. The third is skipped.
            float fillEnd = (edges[i + 1] - edges[0]) / length;
            // Seen from the other end, the first column's 0 to 0.2 becomes 0.8 to 1, so it is
            // filled last.
            if (isReversed) {
                const float start = fillStart;
                fillStart = 1 - fillEnd;
                fillEnd = 1 - start;
            }
            // A skipped cell keeps its filledPart of 0, and DrawCell ignores it.
            if (!shown[column][row] || *fillAmount <= fillStart) continue;
            const auto place = Engine::Rect::Between(
                {area.x + x[column], area.y + y[row]}, {area.x + x[column + 1], area.y + y[row + 1]});
            const auto cellUv = Engine::Rect::Between({u[column], v[row]}, {u[column + 1], v[row + 1]});
            const float share = fillEnd > fillStart ? (fillAmount - fillStart) / (fillEnd - fillStart) : 1;
            cells[column][row] = {place, cellUv, share};
        }
    }
    MirrorCells(cells, border);
    for (auto& column : cells) {
        for (auto& cell : column) DrawCell(mesh, cell);
    }
}

// Mirrors a part of the texture: `isHorizontal` swaps left and right, otherwise top and bottom are swapped.
static Engine::Rect Flipped(Engine::Rect uv, bool isHorizontal) {
    // A negative size makes the texture run backwards: x 0 with width 0.2 becomes x 0.2 with width
    // -0.2. The cutting in DrawCell works with such sizes too.
    return isHorizontal ? Engine::Rect{uv.x + uv.width, uv.y, -uv.width, uv.height}
                        : Engine::Rect{uv.x, uv.y + uv.height, uv.width, -uv.height};
}

// Replaces only the pictures of the cells. Where the cells lie and how far they are filled stays the same.
void SlicedImage::MirrorCells(Cell (&cells)[3][3], const Edges& border) const {
    using enum Mirroring;
    bool isHorizontal = *_mirrorOption == LeftOnRight || *_mirrorOption == RightOnLeft;
    bool hasBorders =
        isHorizontal ? border.left > 0 && border.right > 0 : border.top > 0 && border.bottom > 0;
    if (*_mirrorOption == None || !hasBorders) return;
    // Index 0 is the left column or the bottom row, and 2 is the right or top one. 2 - sourceIndex
    // is thus the opposite side, and the middle is never replaced.
    int sourceIndex = *_mirrorOption == LeftOnRight || *_mirrorOption == BottomOnTop ? 0 : 2;
    for (int i = 0; i < 3; ++i) {
        auto& source = isHorizontal ? cells[sourceIndex][i] : cells[i][sourceIndex];
        auto& target = isHorizontal ? cells[2 - sourceIndex][i] : cells[i][2 - sourceIndex];
        target.uv = Flipped(source.uv, isHorizontal);
    }
}

void SlicedImage::DrawCell(VertexBuffer& mesh, Cell cell) const {
    if (cell.filledPart <= 0) return;
    float part = std::min(cell.filledPart, 1.f);
    // Right and Up keep the start of the cell, while Left and Down keep its end. For a cell from
    // 10 to 50 and a part of 0.25, Right leaves 10 to 20 and Left leaves 40 to 50. The start must
    // be moved first, while the length is still the full one.
    auto cutOff = [part](Engine::Rect& r, FillDirection direction) {
        if (direction == FillDirection::Left) r.x += r.width * (1 - part);
        if (direction == FillDirection::Down) r.y += r.height * (1 - part);
        auto& length =
            direction == FillDirection::Right || direction == FillDirection::Left ? r.width : r.height;
        length *= part;
    };
    cutOff(cell.place, _fillDirection);
    // The texture is cut by the same part as the place, so the picture is cropped and not
    // squeezed.
    cutOff(cell.uv, _fillDirection);
    mesh.AddQuad(cell.place, cell.uv, *color);
}

void RegisterSlicedImage() {
    REGISTER_PARTS(SlicedImage);
}

}
