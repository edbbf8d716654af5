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

// The borders in force, in pixels. A picture with one side only may describe the mirrored one, too.
Edges SlicedImage::Borders() const {
    auto& picture = **sprite;
    if (!*_enableOverrideBorders) return picture.border;
    using enum Mirroring;
    auto beyond = [&](Mirroring a, float Edges::* from, Mirroring b, float Edges::* to) {
        auto& own = picture.border;
        return *_mirrorOption == a && own.*to == 0  ? own.*from
            : *_mirrorOption == b && own.*from == 0 ? own.*to
                                                    : 0;
    };
    Vec2 most = picture.texture->Size() +
        Vec2{beyond(LeftOnRight, &Edges::left, RightOnLeft, &Edges::right),
            beyond(TopOnBottom, &Edges::top, BottomOnTop, &Edges::bottom)};
    Edges border = _overrideBorders;
    border.left = std::clamp(border.left, 0.f, most.x), border.right = std::clamp(border.right, 0.f, most.x);
    border.bottom = std::clamp(border.bottom, 0.f, most.y), border.top = std::clamp(border.top, 0.f, most.y);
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
    Edges border = Borders(), own = picture->border, empty = picture->padding;
    // Borders wider than the space meet in it.
    float wide = std::max(1.f, (border.left + border.right) / pixels / std::max(1e-3f, area.width)) * pixels;
    float high = std::max(1.f, (border.bottom + border.top) / pixels / std::max(1e-3f, area.height)) * pixels;
    const float x[] = {empty.left / pixels, border.left / wide, area.width - border.right / wide,
        area.width - empty.right / pixels};
    const float y[] = {empty.bottom / pixels, border.bottom / high, area.height - border.top / high,
        area.height - empty.top / pixels};
    auto uv = picture->OuterUv();
    Vec2 texel{uv.width / picture->rect.width, uv.height / picture->rect.height};
    const float u[] = {uv.x, uv.x + own.left * texel.x, uv.Max().x - own.right * texel.x, uv.Max().x};
    const float v[] = {uv.y, uv.y + own.bottom * texel.y, uv.Max().y - own.top * texel.y, uv.Max().y};

    const bool left = border.left > 0, right = border.right > 0, bottom = border.bottom > 0,
               top = border.top > 0;
    const bool shown[3][3] = {  // by column, from the left; by row, from below
        {_bottomLeftEnabled && bottom && left, _midLeftEnabled && left, _topLeftEnabled && top && left},
        {_bottomCenterEnabled && bottom, _midCenterEnabled, _topCenterEnabled && top},
        {_bottomRightEnabled && bottom && right, _midRightEnabled && right,
            _topRightEnabled && top && right}};

    using enum FillDirection;
    bool along = *_fillDirection == Right || *_fillDirection == Left,
         back = *_fillDirection == Left || *_fillDirection == Down;
    auto& cuts = along ? x : y;
    float length = cuts[3] > cuts[0] ? cuts[3] - cuts[0] : 1;
    Cell cells[3][3];
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            int i = along ? column : row;
            float from = (cuts[i] - cuts[0]) / length, to = (cuts[i + 1] - cuts[0]) / length;
            if (back) from = std::exchange(to, 1 - from), from = 1 - from;
            if (!shown[column][row] || *fillAmount <= from) continue;
            cells[column][row] = {Engine::Rect::Between({area.x + x[column], area.y + y[row]},
                                      {area.x + x[column + 1], area.y + y[row + 1]}),
                Engine::Rect::Between({u[column], v[row]}, {u[column + 1], v[row + 1]}),
                to > from ? (fillAmount - from) / (to - from) : 1};
        }
    }
    Mirror(cells, border);
    for (auto& column : cells) {
        for (auto& cell : column) DrawCell(mesh, cell);
    }
}

static Engine::Rect Turned(Engine::Rect uv, bool aside) {
    return aside ? Engine::Rect{uv.x + uv.width, uv.y, -uv.width, uv.height}
                 : Engine::Rect{uv.x, uv.y + uv.height, uv.width, -uv.height};
}

// Only the pictures: the cells keep their place and what is filled of them.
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
        (way == FillDirection::Right || way == FillDirection::Left ? r.width : r.height) *= part;
    };
    cut(cell.place, _fillDirection);
    cut(cell.uv, _fillDirection);
    mesh.AddQuad(cell.place, cell.uv, *color);
}

void RegisterSlicedImage() {
    REGISTER_PARTS(SlicedImage);
}

}
