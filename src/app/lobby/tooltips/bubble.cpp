#include "app/lobby/tooltips/bubble.h"

#include "engine/parts.h"

namespace Lexaro {

void Bubble::Describe(PartFields& f) {
    PART_FIELDS(f, Bubble, _card, _pointer);
}

void Bubble::PointAt(Vec2 world, bool isBelow, float shift) {
    constexpr float margin = 12, pointerLength = 16;
    auto room = node->Parent()->Rect()->WorldRect();
    float reach = std::max(0.f, (room.width - _card->sizeDelta->x) / 2 - margin), away = isBelow ? -pointerLength : pointerLength;
    Place()->SetWorldPosition(world);
    _card->pivot = Vec2{0.5f, isBelow ? 1.f : 0.f};
    _card->anchoredPosition = Vec2{std::clamp(world.x + shift, room.Center().x - reach, room.Center().x + reach) - world.x, away};
    _pointer->anchoredPosition = Vec2{0, away * 1.25f};
}

}
