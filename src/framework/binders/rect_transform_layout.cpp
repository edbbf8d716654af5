/*
 * Arranges children in rows or columns and fits the node's size to them. Changes only mark the
 * node; the layout pass then calls LayoutAxis, which leads to ForceUpdate. That collects the
 * children that count, lets PlaceRows or PlaceColumns position them and takes the content size
 * they return. A new size is passed on to a layout on the parent node, and so on outwards until a
 * size stays the same.
 */
#include "framework/binders/rect_transform_layout.h"

#include "engine/parts.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/rect_layout_manager.h"
#include "framework/binders/register.h"

namespace Harbix {

// ---- When to arrange ----

void RectTransformLayout::OnEnabled() {
    node->ChangeArrangerCount(1);
    // While the wait lasts, LayoutAxis does nothing, but a direct call of ForceUpdate still
    // arranges the children.
    _isWaiting = _numFramesToWaitToDirtyOnEnable > 0;
    if (_isWaiting) Start(WaitFrames());
}

Routine RectTransformLayout::WaitFrames() {
    for (int i = 0; i < _numFramesToWaitToDirtyOnEnable; ++i) co_await NextFrame();
    // Must be false before the layout pass that the next line asks for, or LayoutAxis would skip
    // it.
    _isWaiting = false;
    Layout::MarkChanged(*node);
}

void RectTransformLayout::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) Layout::MarkChanged(*node);
}

void RectTransformLayout::AddToIgnoreList(Node* object) {
    // A node is added once at most, and adding it again doesn't cause another layout.
    if (!object || std::ranges::find(_ignoreList, object) != _ignoreList.end()) return;
    _ignoreList.push_back(object);
    Layout::MarkChanged(*node);
}

void RectTransformLayout::RemoveFromIgnoreList(Node* object) {
    if (object && std::erase(_ignoreList, object) > 0) Layout::MarkChanged(*node);
}

// The layouts of the children come later. If one of them changes its size, it calls ForceUpdate of this
// layout.
void RectTransformLayout::LayoutAxis(int axis) {
    // ForceUpdate sets both coordinates, so one of the two axes is enough.
    if (axis == 1 && !_isWaiting) ForceUpdate();
}

// ---- Arranging ----

void RectTransformLayout::ForceUpdate() {
    // A gridConstraint of 0 would make PlaceColumns divide by zero.
    if (!IsActiveAndEnabled() || gridConstraint < 1 || *layoutType == LayoutType::None) return;
    Children children;
    for (auto* child : node->Children()) {
        const bool isIgnored = std::ranges::find(_ignoreList, child) != _ignoreList.end();
        if (child->Rect() && child->ActiveSelf() && !isIgnored) children.push_back(child->Rect());
    }
    auto& rect = *Rect();
    Vec2 contentSize = *layoutType == LayoutType::Vertical ? PlaceRows(children) : PlaceColumns(children);
    Vec2 size = rect.sizeDelta;
    // Equal anchors mean that sizeDelta is the size itself. Otherwise it is the difference from
    // the span between the anchors, and the content must not overwrite it.
    if (rect.anchorMin->x == rect.anchorMax->x) size.x = contentSize.x;
    if (rect.anchorMin->y == rect.anchorMax->y) size.y = contentSize.y;
    // Ends the chain of calls to the outer layouts: where the size stays the same, nothing around
    // it has to move.
    if (size == *rect.sizeDelta) return;
    rect.sizeDelta = size;
    auto* outer = node->Parent() ? node->Parent()->Get<RectTransformLayout>() : nullptr;
    if (outer) outer->ForceUpdate();
}

// From the top down. Each row is centred.
Vec2 RectTransformLayout::PlaceRows(const Children& children) const {
    float width = 0;
    float y = children.empty() ? 0 : *ExtraPaddingStart;
    for (size_t i = 0, next; i < children.size(); i = next) {
        // The row consists of the children from i up to, but not including, `next`.
        float rowWidth = 0, rowHeight = 0;
        bool isFull = false;
        for (next = i; next < children.size() && !isFull; ++next) {
            Vec2 size = children[next]->Size();
            rowWidth += size.x + (next > i ? *SpacingHorizontal : 0);
            rowHeight = std::max(rowHeight, size.y);
            // The limit is checked after the child has been added, so that each row gets at least
            // one child and the outer loop moves on, even if a child is wider than the limit. With
            // a limit of 100, a spacing of 10 and children 40 wide, the second makes the row 90
            // wide; 90 + 10 reaches 100, and the third starts a new row.
            isFull = int(next - i) + 1 == gridConstraint ||
                (sizeConstraint > 0 && rowWidth + SpacingHorizontal >= sizeConstraint);
        }
        if (i > 0) y += SpacingVertical;
        // Counts from the middle of the row. Two children 40 wide with a spacing of 10 make 90, so
        // x starts at -45; with pivots of 0.5 they are placed at -25 and 25.
        float x = -rowWidth / 2;
        for (; i < next; ++i) {
            auto& child = *children[i];
            Vec2 size = child.Size();
            Vec2 pivot = child.pivot;
            if (child.anchorMin->x == child.anchorMax->x) {
                // The positions below count from the middle of the top edge, or of the bottom edge
                // if inverted. A child that spans a width keeps its anchors.
                child.anchorMin = child.anchorMax = Vec2{0.5f, *invert ? 0.f : 1.f};
            }
            const float placeX = gridConstraint > 1 ? x + size.x * pivot.x : 0;
            // The anchored position is that of the pivot, not of an edge. At y = 20, a child 10
            // high with a pivot of 0.5 gets -25, or 25 if inverted.
            const float placeY = *invert ? y + size.y * pivot.y : -y - size.y * (1 - pivot.y);
            child.anchoredPosition = Vec2{placeX, placeY};
            x += size.x + SpacingHorizontal;
        }
        y += rowHeight;
        width = std::max(width, rowWidth);
    }
    if (sizeConstraint > 0) width = std::min(width, *sizeConstraint);
    return {width, node->ChildCount() > 0 ? y + ExtraPaddingEnd : 0};
}

// From left to right, or inverted. Each column grows upwards.
Vec2 RectTransformLayout::PlaceColumns(const Children& children) const {
    float height = 0, y = 0, columnWidth = 0;
    float x = children.empty() ? 0 : *ExtraPaddingStart;
    for (size_t i = 0; i < children.size(); ++i) {
        // With a gridConstraint of 3, children 0 to 2 form the first column and child 3 starts the
        // second, to the side of the widest child so far in the first.
        if (i > 0 && int(i) % gridConstraint == 0) {
            x += columnWidth + SpacingHorizontal;
            y = columnWidth = 0;
        }
        auto& child = *children[i];
        Vec2 size = child.Size();
        Vec2 pivot = child.pivot;
        // Inverting mirrors the column: at x = 50, a child 40 wide with a pivot of 0.5 gets 70, or
        // -70 if inverted. Unlike PlaceRows, this leaves the anchors alone.
        child.anchoredPosition = Vec2{*invert ? -x - size.x * (1 - pivot.x) : x + size.x * pivot.x, y};
        height = std::max(height, y + size.y);
        columnWidth = std::max(columnWidth, size.x);
        y += size.y + SpacingVertical;
    }
    // x is still the near edge of the last column, so its width is added here.
    return {node->ChildCount() > 0 ? x + columnWidth + ExtraPaddingEnd : 0, height};
}

void RectTransformLayout::Describe(PartFields& f) {
    // These members are named differently from their keys in the screen files, so each key is
    // spelled out. The names in PART_FIELDS serve as keys themselves.
    f.Field("_layoutType", &RectTransformLayout::layoutType);
    f.Field("_gridConstraint", &RectTransformLayout::gridConstraint);
    f.Field("_sizeConstraint", &RectTransformLayout::sizeConstraint);
    f.Field("_spacingVertical", &RectTransformLayout::SpacingVertical);
    f.Field("_spacingHorizontal", &RectTransformLayout::SpacingHorizontal);
    f.Field("_extraPaddingStart", &RectTransformLayout::ExtraPaddingStart);
    f.Field("_extraPaddingEnd", &RectTransformLayout::ExtraPaddingEnd);
    f.Field("_invert", &RectTransformLayout::invert);
    PART_FIELDS(f, RectTransformLayout, _ignoreList, _numFramesToWaitToDirtyOnEnable);
}

void RegisterLayouts() {
    REGISTER_PARTS(RectTransformLayout, RectLayoutManager);
}

}
