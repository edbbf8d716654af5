#include "match/board/view/drop_targets.h"

#include "engine/parts.h"
#include "engine/template.h"

namespace Lexaro {

namespace {

std::map<TileLayer, Weak<GridLayout3D>> grids;

TileDropEdge EdgesOf(int index, int width, int height) {
    using enum TileDropEdge;
    int column = index % width, row = index / width;
    auto when = [](bool touches, TileDropEdge edge) { return touches ? int(edge) : 0; };
    return TileDropEdge(when(row == 0, TOP) | when(row == height - 1, BOTTOM) | when(column == 0, LEFT) |
        when(column == width - 1, RIGHT));
}

}

// ---- Cells ----

Node& TileDropTarget::Above() {
    if (!_above) {
        _above = &Node::New(Concat("Above ", targetIndex), &_grid->Overlay());
        _above->SetSiblingIndex(0);  // what was brought to the front stays there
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
    _width = width, _height = height, _layer = layer;
    for (int index = 0; auto& target : _dropTargets) {
        bool isUsed = index < width * height;
        target->node->name = Concat(EnumName(layer), " ", index);
        target->node->SetActive(isUsed);
        target->_grid = this;
        target->targetType = layer;
        target->tileDropEdge = isUsed ? EdgesOf(index, width, height) : TileDropEdge::NONE;
        target->targetIndex = index++;
    }
    if (_overlay) _overlay->SetSiblingIndex(int(node->ChildCount()));
    PlaceCells();
    grids[layer] = this;
}

// The squares of a board lie side by side in its middle, whatever its shape; slots spread over their rack.
void GridLayout3D::PlaceCells() {
    if (_width * _height == 0) return;
    Vec2 area = Rect()->Size(), step{area.x / float(_width), area.y / float(_height)};
    float side = std::min(step.x, step.y);
    if (_layer == TileLayer::BOARD) step = {side, side};
    for (auto& target : GetDropTargets()) {
        int column = target->targetIndex % _width, row = target->targetIndex / _width;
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
    auto area = Rect()->WorldRect();
    Vec2 around{margin, margin};
    return node->ActiveInHierarchy() &&
        Engine::Rect::Between(area.Min() - around, area.Max() + around).Contains(world);
}

int GridLayout3D::GetIndexFromPosition(Vec2 world, const std::function<bool(int)>& accepts) const {
    int nearest = -1;
    float least = std::numeric_limits<float>::max();
    for (auto& target : GetDropTargets()) {
        float distance = (target->Middle() - world).Length();
        if (distance >= least || (accepts && !accepts(target->targetIndex))) continue;
        least = distance, nearest = target->targetIndex;
    }
    return nearest;
}

// ---- Finding them ----

GridLayout3D* TileDropManager::GetGrid(TileLayer layer) {
    using enum TileLayer;
    return grids[layer == GHOST || layer == OPPONENT_BOARD ? BOARD
            : layer == GHOST_RACK                          ? RACK
                                                           : layer]
        .Get();
}

TileDropTarget* TileDropManager::GetDropTarget(TileLayer layer, int index) {
    auto* grid = GetGrid(layer);
    return grid ? grid->GetDropTarget(index) : nullptr;
}

}
