/*
 * Lays out cells in grids and finds them again by layer, index or position. Arrange() creates
 * missing cells, numbers and places them, and registers the grid for its layer; when the rectangle
 * changes later, the cells are only placed again. PlaceAt() moves a cell together with its node in
 * the overlay, so that both stay aligned. TileDropManager looks grids up in the shared registry,
 * so a layer has to be arranged before it can be found.
 */
#include "match/board/view/drop_targets.h"

#include "engine/parts.h"
#include "engine/template.h"

namespace Lexaro {

namespace {

// Holds weak references, so a destroyed grid is found as null. Arranging another grid for the same
// layer replaces the entry.
std::map<TileLayer, Weak<GridLayout3D>> gridsByLayer;

TileDropEdge EdgesOf(int index, int width, int height) {
    using enum TileDropEdge;
    const int column = index % width;
    const int row = index / width;
    auto flagIf = [](bool touches, TileDropEdge edge) { return touches ? int(edge) : 0; };
    // Flags add up in corners: in a grid of 15 × 15, cell 0 gets TOP and LEFT, which is 5. In a
    // single row, each cell touches both TOP and BOTTOM.
    return TileDropEdge(flagIf(row == 0, TOP) | flagIf(row == height - 1, BOTTOM) |
        flagIf(column == 0, LEFT) | flagIf(column == width - 1, RIGHT));
}

}

// ---- Cells ----

Node& TileDropTarget::NodeAbove() {
    // Created on first use, and only after Arrange() has set _grid. PlaceAt() then gives the new
    // node the cell's present position and scale.
    if (!_above) {
        _above = &Node::New(Concat("Above ", targetIndex), &_grid->Overlay());
        _above->SetSiblingIndex(0);  // below the nodes that have been brought to the front
        PlaceAt(Rect()->anchoredPosition, Place()->scale->x);
    }
    return *_above;
}

void TileDropTarget::PlaceAt(Vec2 middle, float scale) {
    for (Node* cellNode : {node, _above.Get()}) {
        if (!cellNode) continue;
        auto& rect = *cellNode->Rect();
        rect.anchorMin = Vec2{0.5f, 0.5f};
        rect.anchorMax = Vec2{0.5f, 0.5f};
        rect.sizeDelta = Vec2{Size, Size};
        rect.anchoredPosition = middle;
        rect.scale = Vec3(scale, scale, 1);
    }
}

// ---- Grids ----

void GridLayout3D::Describe(PartFields& f) {
    f.Field("template", &GridLayout3D::_template);
}

void GridLayout3D::Arrange(int width, int height, TileLayer layer) {
    while (std::ssize(_dropTargets) < width * height) {
        Node& cell = _template ? _template->Instantiate(node) : Node::New({}, node);
        _dropTargets.push_back(&cell.GetOrAdd<TileDropTarget>());
    }
    _width = width;
    _height = height;
    _layer = layer;
    for (int index = 0; auto& target : _dropTargets) {
        const bool isUsed = index < width * height;
        target->node->name = Concat(EnumName(layer), " ", index);
        target->node->SetActive(isUsed);
        target->_grid = this;
        target->targetType = layer;
        // Surplus cells stay in the list but inactive. They skip EdgesOf(), which would divide by
        // zero for a width of 0.
        target->tileDropEdge = isUsed ? EdgesOf(index, width, height) : TileDropEdge::NONE;
        target->targetIndex = index;
        ++index;
    }
    // New cells were added behind the overlay, so it has to move to the end again to be drawn
    // above them.
    if (_overlay) _overlay->SetSiblingIndex(int(node->ChildCount()));
    PlaceCells();
    gridsByLayer[layer] = this;
}

// The squares of a board lie side by side in the middle of the area, whatever its shape. The slots of a rack
// are spread over its whole width.
void GridLayout3D::PlaceCells() {
    // The rectangle can change before the first Arrange(), when there are no columns to divide by.
    if (_width * _height == 0) return;
    const Vec2 area = Rect()->Size();
    Vec2 step{area.x / float(_width), area.y / float(_height)};
    const float side = std::min(step.x, step.y);
    if (_layer == TileLayer::BOARD) step = {side, side};
    for (auto& target : GetDropTargets()) {
        const int column = target->targetIndex % _width;
        const int row = target->targetIndex / _width;
        // Row 0 is at the top, so y falls as the row rises. A 15 × 15 board in an area of 1500 ×
        // 900 has a side of 60, so cell 0 lies at (-420, 420) with scale 0.6. A rack of 7 slots in
        // 700 × 80 keeps its step of 100 and has scale 0.8.
        target->PlaceAt(
            Vec2{float(column) - float(_width - 1) / 2, float(_height - 1) / 2 - float(row)} * step,
            side / TileDropTarget::Size);
    }
}

Node& GridLayout3D::Overlay() {
    if (!_overlay) {
        _overlay = &Node::New("Overlay", node);
        _overlay->Rect()->FillParent();
    }
    return *_overlay;
}

TileDropTarget* GridLayout3D::GetDropTarget(int index) const {
    // Surplus cells from an earlier, larger arrangement count as missing.
    return index >= 0 && index < _width * _height ? _dropTargets[size_t(index)].Get() : nullptr;
}

bool GridLayout3D::Contains(Vec2 world, float margin) const {
    const auto area = Rect()->WorldRect();
    const Vec2 around{margin, margin};
    return node->ActiveInHierarchy() &&
        Engine::Rect::Between(area.Min() - around, area.Max() + around).Contains(world);
}

int GridLayout3D::GetIndexFromPosition(Vec2 world, const std::function<bool(int)>& accepts) const {
    int nearest = -1;
    float nearestDistance = std::numeric_limits<float>::max();
    for (auto& target : GetDropTargets()) {
        const float distance = (target->Middle() - world).Length();
        // At equal distances the lower index wins. `accepts` is asked only about cells nearer than
        // the best one so far.
        if (distance >= nearestDistance || (accepts && !accepts(target->targetIndex))) continue;
        nearestDistance = distance;
        nearest = target->targetIndex;
    }
    return nearest;
}

// ---- Finding grids and cells ----

GridLayout3D* TileDropManager::GetGrid(TileLayer layer) {
    using enum TileLayer;
    if (layer == GHOST || layer == OPPONENT_BOARD) {
        layer = BOARD;
    } else if (layer == GHOST_RACK) {
        layer = RACK;
    }
    // For a layer never arranged, this adds an empty entry, which reads as null.
    return gridsByLayer[layer].Get();
}

TileDropTarget* TileDropManager::GetDropTarget(TileLayer layer, int index) {
    auto* grid = GetGrid(layer);
    return grid ? grid->GetDropTarget(index) : nullptr;
}

}
