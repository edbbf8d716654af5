/*
 * Computes new pictures pixel by pixel and wraps each in a sprite with a texture of its own. For
 * every pixel of the lower picture, MakeLayered finds the matching point of the upper one and has
 * MixColors blend the two, while MakeRepeating copies the pixels unchanged. Both pass on border,
 * padding, pivot and pixels per unit, so that the result can stand in for its source.
 */
#include "framework/binders/picture_layers.h"

namespace Harbix {

static Color MixColors(Color below, Color over, LayerMode mode) {
    Color mixed = below;
    for (float Color::* part : {&Color::r, &Color::g, &Color::b}) {
        float a = below.*part;
        float b = over.*part;
        if (mode == LayerMode::Add) {
            mixed.*part = std::min(1.f, a + b * over.a);
        } else {
            // The upper alpha sets how far the colour moves: Multiply with 0.8 below, 0.5 above
            // and alpha 0.5 goes halfway from 0.8 to 0.4, which is 0.6.
            mixed.*part = Lerp(a, mode == LayerMode::Multiply ? a * b : b, over.a);
        }
    }
    if (mode == LayerMode::Masked) mixed.a *= over.a;
    return mixed;
}

Ref<Sprite> MakeLayered(const Sprite& below, const Sprite& over, Color tint, LayerMode mode, bool tiled,
    Vec2 shift, float scale) {
    int width = int(below.rect.width);
    int height = int(below.rect.height);
    Bitmap picture(width, height);
    auto uv = over.OuterUv();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Color base = below.texture->GetPixel(int(below.rect.x) + x, int(below.rect.y) + y);
            Vec2 texturePoint{(float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height)};
            if (tiled) {
                texturePoint = {(texturePoint.x - 0.5f) * below.rect.width / over.rect.width,
                    (texturePoint.y - 0.5f) * below.rect.height / over.rect.height};
                texturePoint = {
                    texturePoint.x - std::floor(texturePoint.x), texturePoint.y - std::floor(texturePoint.y)};
            } else {
                // Runs backwards, from the result to the source: with scale 2 and no shift, the
                // point 0.75 reads 0.625.
                texturePoint = (texturePoint - Vec2{0.5f, 0.5f} - shift) / scale + Vec2{0.5f, 0.5f};
            }
            bool isInside =
                texturePoint.x >= 0 && texturePoint.x <= 1 && texturePoint.y >= 0 && texturePoint.y <= 1;
            Color above = isInside ? over.texture->Sample(uv.Min() + texturePoint * uv.Size()) * tint
                                   : Color(0, 0, 0, 0);
            Color mixed = MixColors(base, above, mode);
            // Points count from the bottom but bitmap rows from the top, and the colour is stored
            // multiplied by its alpha.
            picture.Row(height - 1 - y)[x] =
                Color{mixed.r * mixed.a, mixed.g * mixed.a, mixed.b * mixed.a, mixed.a};
        }
    }
    auto result = Make<Sprite>(Make<Texture>(std::move(picture)), below.pixelsPerUnit);
    result->border = below.border;
    result->padding = below.padding;
    result->pivot = below.pivot;
    return result;
}

Ref<Sprite> MakeRepeating(const Sprite& picture) {
    const int left = int(picture.rect.x);
    const int bottom = int(picture.rect.y);
    Bitmap copy(int(picture.rect.width), int(picture.rect.height));
    for (int y = 0; y < copy.height; ++y) {
        // The same flip: in a texture 256 high, a picture 32 high at bottom 64 starts at row 160.
        std::copy_n(
            picture.texture->Pixels().Row(picture.texture->Height() - bottom - copy.height + y) + left,
            copy.width, copy.Row(y));
    }
    auto texture = Make<Texture>(std::move(copy));
    texture->wrap = Texture::Wrap::Repeat;
    auto result = Make<Sprite>(texture, picture.pixelsPerUnit);
    result->border = picture.border;
    result->padding = picture.padding;
    result->pivot = picture.pivot;
    return result;
}

}
