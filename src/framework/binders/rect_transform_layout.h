// Arranges what is in a node: in a column or row, or in several side by side. The node takes the size of what it holds,
// unless it spans its parent. Happens before the frame is drawn, after any change.
//
//   "RectTransformLayout": {"_layoutType": "Vertical", "_gridConstraint": 3, "_spacingVertical": 8, "_spacingHorizontal": 8}
#pragma once
#include "engine/layout.h"
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class RectTransformLayout final : public Component, public ILayoutController {
public:
    enum class LayoutType : int32_t { None = 0, Vertical = 1, Horizontal = 2 };

    Property<LayoutType> layoutType{this, LayoutType::None};
    // so many in each row of a vertical one, in each column of a horizontal one
    Property<int> gridConstraint{this, 1};
    Property<float> sizeConstraint{this, 0};  // the widest row of a vertical one; 0: any
    Property<float> SpacingVertical{this, 0}, SpacingHorizontal{this, 0};
    Property<float> ExtraPaddingStart{this, 0}, ExtraPaddingEnd{this, 0};
    Property<bool> invert{this, false};  // upwards, or to the left

    void AddToIgnoreList(Node* object);  // it keeps its place and takes none
    void RemoveFromIgnoreList(Node* object);
    void ForceUpdate();  // now, and then the layouts around it

    static void Describe(PartFields& f);
    void LayoutAxis(int axis) override;
    void OnPropertyChanged(const void* property) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override { node->SetArranges(-1); }
    void OnChildrenChanged() override { Layout::Changed(*node); }

private:
    using Children = std::vector<RectTransform*>;
    Routine WaitFrames();
    Vec2 PlaceRows(const Children& children) const;
    Vec2 PlaceColumns(const Children& children) const;

    std::vector<Weak<Node>> _ignoreList;
    int _numFramesToWaitToDirtyOnEnable = 0;
    bool _waiting = false;
};
ENUM_NAMES(RectTransformLayout::LayoutType, None, Vertical, Horizontal)

}
