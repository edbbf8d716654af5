// Places the children of its node one behind the other in one direction. Lists whose items move to their
// places by themselves only ask for the position of a child.
#pragma once
#include "engine/layout.h"
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class RectLayoutManager final : public Component, public ILayoutController {
public:
    enum class LayoutDirections : int32_t {
        VERTICAL_GOINGDOWN = 0,
        VERTICAL_GOINGUP = 1,
        HORIZONTAL_GOINGRIGHT = 2,
        HORIZONTAL_GOINGLEFT = 3,
        HORIZONTAL_CENTERING = 4,  // to the right, and centred in the parent if there is room
    };

    Vec2 GetPosition(const Node& target) const;  // anchored; (0, 0) if the node isn't a child
    void ArrangeChildren();

    static void Describe(PartFields& f);
    void LayoutAxis(int axis) override {
        if (axis == 1) ArrangeChildren();
    }

protected:
    void OnEnabled() override { node->ChangeArrangerCount(1); }
    void OnDisabled() override { node->ChangeArrangerCount(-1); }
    void OnChildrenChanged() override { Layout::MarkChanged(*node); }

private:
    bool IsVertical() const { return _direction <= LayoutDirections::VERTICAL_GOINGUP; }
    Vec2 PositionAt(float distance) const;
    // Calls `visit` with each child and its position. Returns the length of the whole.
    template <class F>
    float VisitPositions(F visit) const;

    bool _setContainerSize = true, _setChildPosition = true;
    float _startSpace = 0, _endSpace = 0, _itemSpace = 0;
    std::vector<Weak<Node>> _ignored;
    LayoutDirections _direction = LayoutDirections::VERTICAL_GOINGDOWN;
};
ENUM_NAMES(RectLayoutManager::LayoutDirections, VERTICAL_GOINGDOWN, VERTICAL_GOINGUP, HORIZONTAL_GOINGRIGHT,
    HORIZONTAL_GOINGLEFT, HORIZONTAL_CENTERING)

}
