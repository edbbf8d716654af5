// Catches pointers over its rectangle and shows nothing.
#pragma once
#include "engine/graphic.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class UIRaycast : public Graphic {
protected:
    void OnDraw(Painter& painter) override;
};

// Only within the largest circle in its middle.
class UICircularRaycast final : public UIRaycast {
public:
    bool HitTest(Vec2 screen, const Engine::Camera& camera) const override;
};

bool IsUnderMouse(const Engine::Node& node);  // and nothing lies on top of it there

}
