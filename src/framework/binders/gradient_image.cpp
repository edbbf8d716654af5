#include "framework/binders/gradient_image.h"

#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/register.h"

namespace Harbix {

// ---- Over a mesh ----

template <class F>
static void Shade(VertexBuffer& mesh, const CornerColors& colors, F shade) {
    Vec2 min{1e9f, 1e9f}, max = -min;
    for (auto& v : mesh.vertices) {
        min = {std::min(min.x, v.position.x), std::min(min.y, v.position.y)};
        max = {std::max(max.x, v.position.x), std::max(max.y, v.position.y)};
    }
    Vec2 size{std::max(max.x - min.x, 1e-6f), std::max(max.y - min.y, 1e-6f)};
    for (auto& v : mesh.vertices) {
        float x = (v.position.x - min.x) / size.x, y = (v.position.y - min.y) / size.y;
        v.color = shade(v.color, Lerp(Lerp(colors.bottomLeft, colors.bottomRight, x), Lerp(colors.topLeft, colors.topRight, x), y));
    }
}

void GradientImage::Describe(PartFields& f) {
    Image::Describe(f);
    PART_FIELDS(f, GradientImage, _topRight, _bottomLeft, _bottomRight);
}

void GradientImage::BuildMesh(VertexBuffer& mesh) {
    Image::BuildMesh(mesh);
    Shade(mesh, {color, _topRight, _bottomLeft, _bottomRight}, [](Color32, Color here) { return here; });
}

void UIGradient::Describe(PartFields& f) { PART_FIELDS(f, UIGradient, _gradientAsset); }

void UIGradient::Modify(VertexBuffer& mesh) {
    if (!*_gradientAsset) return;
    Shade(mesh, (*_gradientAsset)->colors, [](Color32 own, Color here) { return here.WithAlpha(here.a * float(own.a) / 255); });
}

// ---- By a number ----

namespace {

// Gives its node the colour that a gradient has at a number, and tells when another colour comes.
class GradientBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, GradientBinder, _rangeToObserve, _gradient, _triggerEventOnlyOnLower);
    }

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _onColorChange); }
    void OnStarted() override {
        _rangeToObserve.Bind<float>([this](float value) {
            Color color = _gradient.Evaluate(value);
            Paint(color);
            auto before = std::exchange(_shown, std::pair(value, color));
            bool changed = before && before->second != color && (value < before->first || !_triggerEventOnlyOnLower);
            if (changed && value > 0) _onColorChange.Raise();
        });
    }
    void Paint(Color color) {
        if (auto* graphic = node->Get<Graphic>()) graphic->color = color;
        else if (auto* renderer = node->Get<SpriteRenderer>()) renderer->color = color;
        else node->GetOrAdd<ColorMultiplier>().color = color;
    }
    ObserverOf<float> _rangeToObserve;
    Gradient _gradient;
    bool _triggerEventOnlyOnLower = true;  // when the number falls
    ObservableEvent _onColorChange;
    std::optional<std::pair<float, Color>> _shown;
};

}

void RegisterGradients() {
    REGISTER_PARTS(GradientImage, UIGradient, GradientBinder);
    Selects("MultipleGradientStatesBinder", "_target",
            Sets{"Gradient", [](UIGradient& gradient, const Ref<GradientPreset>& colors) { gradient._gradientAsset = colors; }});
}

}
