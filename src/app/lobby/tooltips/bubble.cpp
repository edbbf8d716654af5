#include "app/lobby/tooltips/bubble.h"

#include "engine/parts.h"

namespace Lexaro {

void Bubble::Describe(PartFields& f) {
    PART_FIELDS(f, Bubble, _card, _pointer);
}

void Bubble::PointAt(Vec2 world, Side side, float shift) {
    constexpr float margin = 12;  // between the card and the edges of the parent
    constexpr float cardDistance = 16, pointerDistance = 20;  // from the position
    constexpr Vec2 directions[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};  // indexed by Side
    const Vec2 direction = directions[int(side)];
    const auto parent = node->Parent()->Rect()->WorldRect();
    // Returns `shift`, or less if the card would leave the parent.
    auto limitedShift = [&](float position, float parentMiddle, float parentSize, float cardSize) {
        const float reach = std::max(0.f, (parentSize - cardSize) / 2 - margin);
        return std::clamp(position + shift, parentMiddle - reach, parentMiddle + reach) - position;
    };
    const Vec2 cardShift = direction.x == 0
        ? Vec2{limitedShift(world.x, parent.Center().x, parent.width, _card->sizeDelta->x), 0}
        : Vec2{0, limitedShift(world.y, parent.Center().y, parent.height, _card->sizeDelta->y)};
    Place()->SetWorldPosition(world);
    _card->pivot = (Vec2{1, 1} - direction) / 2;
    _card->anchoredPosition = direction * cardDistance + cardShift;
    _pointer->anchoredPosition = direction * pointerDistance;
}

}
