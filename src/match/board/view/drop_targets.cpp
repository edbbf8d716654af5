#include "match/board/view/drop_targets.h"

#include "engine/parts.h"
#include "engine/template.h"

namespace Lexaro {

namespace {

std::map<TileLayer, Weak<GridLayout3D>> grids;

TileDropEdge EdgesOf(int index, int width, int height) {
    using enum TileDropEdge;
    const int column = index % width;
    const int row = index / width;
    auto when = [](bool touches, TileDropEdge edge) { return touches ? int(edge) : 0; };
    return TileDropEdge(when(row == 0, TOP) | when(row == height - 1, BOTTOM) | when(column == 0, LEFT) |
        when(column == width - 1, RIGHT));
}

}

// ---- Cells ----

Node& TileDropTarget::Above() {
    if (!_above) {
        _above = &Node::New(Concat("Above ", targetIndex), &_grid->Overlay());
        _above->SetSiblingIndex(0);  // below the nodes that have been brought to the front
        Put(Rect()->anchoredPosition, Place()->scale->x);
    }
    return *_above;
}

void TileDropTarget::Put(Vec2 middle, float scale) {
    for (Node* each : {node, _above.Get()}) {
        if (!each) continue;
        auto& rect = *each->Rect();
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
        target->tileDropEdge = isUsed ? EdgesOf(index, width, height) : TileDropEdge::NONE;
        target->targetIndex = index;
        ++index;
    }
    if (_overlay) _overlay->SetSiblingIndex(int(node->ChildCount()));
    PlaceCells();
    grids[layer] = this;
}

// The squares of a board lie side by side in the middle of the area, whatever its shape. The slots of a rack
// are spread over its whole width.
void GridLayout3D::PlaceCells() {
    if (_width * _height == 0) return;
    const Vec2 area = Rect()->Size();
    Vec2 step{area.x / float(_width), area.y / float(_height)};
    const float side = std::min(step.x, step.y);
    if (_layer == TileLayer::BOARD) step = {side, side};
    for (auto& target : GetDropTargets()) {
        const int column = target->targetIndex % _width;
        const int row = target->targetIndex / _width;
        target->Put(Vec2{float(column) - float(_width - 1) / 2, float(_height - 1) / 2 - float(row)} * step,
            side / TileDropTarget::Size);
    }
}

Node& GridLayout3D::Overlay() {
    if (!_overlay) {
        _overlay = &Node::New("Overlay", node);
        _overlay->Rect()->Fill();
    }
    return *_overlay;
}

TileDropTarget* GridLayout3D::GetDropTarget(int index) const {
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
    float least = std::numeric_limits<float>::max();
    for (auto& target : GetDropTargets()) {
        const float distance = (target->Middle() - world).Length();
        if (distance >= least || (accepts && !accepts(target->targetIndex))) continue;
        least = distance;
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
    return grids[layer].Get();
}

TileDropTarget* TileDropManager::GetDropTarget(TileLayer layer, int index) {
    auto* grid = GetGrid(layer);
    return grid ? grid->GetDropTarget(index) : nullptr;
}

}
