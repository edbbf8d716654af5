#include "engine/sprite.h"

namespace Engine {

Sprite::Sprite(Ref<Texture> from, float pixelsPerUnit)
    : texture(std::move(from)), rect{0, 0, texture->Size().x, texture->Size().y}, pixelsPerUnit(pixelsPerUnit) {
    name = texture->name;
}

Rect Sprite::OuterUv() const {
    Vec2 size = texture->Size();
    return {rect.x / size.x, rect.y / size.y, rect.width / size.x, rect.height / size.y};
}

}
