#include "engine/app.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// Lets a band of light run across the node's image once, each time the node appears. The light is only seen
// on the image itself.
class FastUIGlint final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, FastUIGlint, _glintDuration, _glintDelay, _glintColor, _glintWidth);
    }

private:
    void OnEnabled() override { Start(Sweep()); }
    void OnDisabled() override { _progress = 1; }
    Routine Sweep() {
        _progress = 1;
        co_await Seconds(_glintDelay);
        for (float t = 0; t < _glintDuration; t += Time::Delta()) {
            _progress = t / _glintDuration;
            App::RequestRedraw();
            co_await NextFrame();
        }
        _progress = 1;
        App::RequestRedraw();
    }
    // Draws the parts of the image that the band covers once more, in the band's colour. The band leans a
    // little, and fades towards both sides.
    void OnDraw(Painter& painter) override {
        auto* image = node->Get<Image>();
        if (_progress >= 1 || painter.IsPicking() || !image || !*image->sprite) return;
        static const auto light = Make<Material>(Text(Material::Additive));
        constexpr float strips = 12, lean = 0.4f;
        auto area = Rect()->LocalRect();
        float tilt = lean * area.height;
        float bandStart = area.x - _glintWidth - tilt + (area.width + _glintWidth + tilt) * _progress;
        auto lightAt = [&](Vec2 at) {
            float positionInBand = (at.x - bandStart - lean * (at.y - area.y)) / _glintWidth;
            float strength = std::max(0.f, 1 - std::abs(2 * positionInBand - 1));
            return Color32(_glintColor.WithAlpha(_glintColor.a * strength * strength * (3 - 2 * strength)));
        };
        _mesh.Clear();
        auto& imageMesh = image->Mesh();
        for (size_t i = 0; i + 3 < imageMesh.VertexCount(); i += 4) {  // each quad of the image's mesh
            auto& low = imageMesh.vertices[i];
            auto& high = imageMesh.vertices[i + 2];
            auto place = Engine::Rect::Between(low.position.Flat(), high.position.Flat());
            auto uv = Engine::Rect::Between(low.uv0, high.uv0);
            const float step = (_glintWidth + tilt) / strips;
            for (float x = bandStart; x < bandStart + _glintWidth + tilt; x += step) {
                float left = std::max(place.x, x);
                float right = std::min(place.x + place.width, x + step);
                if (right <= left || place.width <= 0) continue;
                const Engine::Rect strip{left, place.y, right - left, place.height};
                const Engine::Rect stripUv{uv.x + uv.width * (left - place.x) / place.width, uv.y,
                    uv.width * (right - left) / place.width, uv.height};
                _mesh.AddQuad(strip, stripUv, _glintColor);
                for (auto& corner : std::span(_mesh.vertices).last(4)) {
                    corner.color = lightAt(corner.position.Flat());
                }
            }
        }
        painter.Draw(_mesh, *Place(),
            {.texture = image->MainTexture(),
                .uv = image->TextureArea(),
                .material = light.Get(),
                .layer = image->sortingLayer,
                .order = image->sortingOrder});
    }

    float _glintDuration = 1, _glintDelay = 0;  // seconds
    Color _glintColor{1, 1, 1, 0.35f};
    float _glintWidth = 120;
    float _progress = 1;  // of the band across the image; 1: no band is shown
    VertexBuffer _mesh;
};

}

void RegisterGlint() {
    REGISTER_PARTS(FastUIGlint);
}

}
