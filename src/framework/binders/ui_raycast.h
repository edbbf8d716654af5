// An invisible graphic that catches pointers over its rectangle.
#pragma once
#include "engine/graphic.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class UIRaycast : public Graphic {
protected:
    void OnDraw(Painter& painter) override;
};

// Catches pointers only within the largest circle that fits into the middle of the rectangle.
class UICircularRaycast final : public UIRaycast {
public:
    bool HitTest(Vec2 screen, const Engine::Camera& camera) const override;
};

// Whether the pointer is over the node and nothing covers the node there.
bool IsUnderMouse(const Engine::Node& node);

}
