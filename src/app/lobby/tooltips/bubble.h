// A speech bubble, made by the template ui/common/Bubble. Its tip points to a position, and its card stays
// within the parent of its node.
#pragma once
#include "engine/component.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class Bubble final : public Component {
public:
    static void Describe(PartFields& f);

    // The side of the position on which the card lies.
    enum class Side { Below, Above, Right, Left };
    // `shift` moves the card along that side: to the right, or up.
    void PointAt(Vec2 world, Side side, float shift = 0);
    Node& Card() const { return _card->node; }
    void SetWidth(float width) { _card->sizeDelta = Vec2{width, _card->sizeDelta->y}; }

private:
    Weak<RectTransform> _card, _pointer;
};

}
