#include "framework/binders/picture_layers.h"

namespace Harbix {

static Color Mixed(Color below, Color over, LayerMode mode) {
    Color mixed = below;
    for (float Color::* part : {&Color::r, &Color::g, &Color::b}) {
        float a = below.*part;
        float b = over.*part;
        if (mode == LayerMode::Add) {
            mixed.*part = std::min(1.f, a + b * over.a);
        } else {
            mixed.*part = Lerp(a, mode == LayerMode::Multiply ? a * b : b, over.a);
        }
    }
    if (mode == LayerMode::Masked) mixed.a *= over.a;
    return mixed;
}

Ref<Sprite> Layered(const Sprite& below, const Sprite& over, Color tint, LayerMode mode, bool tiled,
    Vec2 shift, float scale) {
    int width = int(below.rect.width);
    int height = int(below.rect.height);
    Bitmap picture(width, height);
    auto uv = over.OuterUv();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Color base = below.texture->GetPixel(int(below.rect.x) + x, int(below.rect.y) + y);
            Vec2 at{(float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height)};
            if (tiled) {
                at = {(at.x - 0.5f) * below.rect.width / over.rect.width,
                    (at.y - 0.5f) * below.rect.height / over.rect.height};
                at = {at.x - std::floor(at.x), at.y - std::floor(at.y)};
            } else {
                at = (at - Vec2{0.5f, 0.5f} - shift) / scale + Vec2{0.5f, 0.5f};
            }
            bool within = at.x >= 0 && at.x <= 1 && at.y >= 0 && at.y <= 1;
            Color above = within ? over.texture->Sample(uv.Min() + at * uv.Size()) * tint : Color(0, 0, 0, 0);
            Color mixed = Mixed(base, above, mode);
            picture.Row(height - 1 - y)[x] =
                Color{mixed.r * mixed.a, mixed.g * mixed.a, mixed.b * mixed.a, mixed.a};
        }
    }
    auto made = Make<Sprite>(Make<Texture>(std::move(picture)), below.pixelsPerUnit);
    made->border = below.border;
    made->padding = below.padding;
    made->pivot = below.pivot;
    return made;
}

Ref<Sprite> Repeating(const Sprite& picture) {
    const int left = int(picture.rect.x);
    const int bottom = int(picture.rect.y);
    Bitmap own(int(picture.rect.width), int(picture.rect.height));
    for (int y = 0; y < own.height; ++y) {
        std::copy_n(picture.texture->Pixels().Row(picture.texture->Height() - bottom - own.height + y) + left,
            own.width, own.Row(y));
    }
    auto texture = Make<Texture>(std::move(own));
    texture->wrap = Texture::Wrap::Repeat;
    auto made = Make<Sprite>(texture, picture.pixelsPerUnit);
    made->border = picture.border;
    made->padding = picture.padding;
    made->pivot = picture.pivot;
    return made;
}

}
