// A speech bubble (the template ui/common/Bubble): its tip is at the node, and its card stays within the node's parent.
#pragma once
#include "engine/component.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class Bubble final : public Component {
public:
    static void Describe(PartFields& f);

    enum class Side { Below, Above, Right, Left };  // of what it points at
    void PointAt(Vec2 world, Side side, float shift = 0);  // shift: of the card, to the right or up
    Node& Card() const { return _card->node; }
    void SetWidth(float width) { _card->sizeDelta = Vec2{width, _card->sizeDelta->y}; }

private:
    Weak<RectTransform> _card, _pointer;
};

}
