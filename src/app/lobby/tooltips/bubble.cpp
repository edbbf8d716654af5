#include "app/lobby/tooltips/bubble.h"

#include "engine/parts.h"

namespace Lexaro {

void Bubble::Describe(PartFields& f) {
    PART_FIELDS(f, Bubble, _card, _pointer);
}

void Bubble::PointAt(Vec2 world, Side side, float shift) {
    constexpr float margin = 12, pointerLength = 16;
    constexpr Vec2 ways[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};  // indexed by Side
    const Vec2 way = ways[int(side)];
    const auto room = node->Parent()->Rect()->WorldRect();
    // How far the card is moved from `place`: by `shift`, or less if the card would leave the parent.
    auto within = [&](float place, float middle, float roomSize, float cardSize) {
        const float reach = std::max(0.f, (roomSize - cardSize) / 2 - margin);
        return std::clamp(place + shift, middle - reach, middle + reach) - place;
    };
    const Vec2 aside = way.x == 0
        ? Vec2{within(world.x, room.Center().x, room.width, _card->sizeDelta->x), 0}
        : Vec2{0, within(world.y, room.Center().y, room.height, _card->sizeDelta->y)};
    Place()->SetWorldPosition(world);
    _card->pivot = (Vec2{1, 1} - way) / 2;
    _card->anchoredPosition = way * pointerLength + aside;
    _pointer->anchoredPosition = way * (pointerLength * 1.25f);
}

}
