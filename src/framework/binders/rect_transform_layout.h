// Arranges the children of its node in rows or columns. The node's size follows from them, except along an
// axis on which the node spans its parent. After any change, the children are arranged before the next frame
// is drawn.
//
//   "RectTransformLayout": {
//       "_layoutType": "Vertical", "_gridConstraint": 3, "_spacingVertical": 8, "_spacingHorizontal": 8}
#pragma once
#include "engine/layout.h"
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class RectTransformLayout final : public Component, public ILayoutController {
public:
    enum class LayoutType : int32_t { None = 0, Vertical = 1, Horizontal = 2 };

    Property<LayoutType> layoutType{this, LayoutType::None};
    // Vertical: the number of children in a row. Horizontal: the number in a column.
    Property<int> gridConstraint{this, 1};
    Property<float> sizeConstraint{this, 0};  // Vertical: the largest width of a row; 0: no limit
    Property<float> SpacingVertical{this, 0}, SpacingHorizontal{this, 0};
    Property<float> ExtraPaddingStart{this, 0}, ExtraPaddingEnd{this, 0};
    Property<bool> invert{this, false};  // Vertical: from the bottom up. Horizontal: from right to left

    void AddToIgnoreList(Node* object);  // the layout neither moves this child nor leaves room for it
    void RemoveFromIgnoreList(Node* object);
    void ForceUpdate();  // arranges the children now; if that changes the size, the layout around it follows

    static void Describe(PartFields& f);
    void LayoutAxis(int axis) override;
    void OnPropertyChanged(const void* property) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override { node->ChangeArrangerCount(-1); }
    void OnChildrenChanged() override { Layout::MarkChanged(*node); }

private:
    using Children = std::vector<RectTransform*>;
    Routine WaitFrames();
    Vec2 PlaceRows(const Children& children) const;
    Vec2 PlaceColumns(const Children& children) const;

    std::vector<Weak<Node>> _ignoreList;
    int _numFramesToWaitToDirtyOnEnable = 0;
    bool _isWaiting = false;
};
ENUM_NAMES(RectTransformLayout::LayoutType, None, Vertical, Horizontal)

}
