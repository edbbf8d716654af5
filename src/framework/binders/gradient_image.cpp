/*
 * Colours mesh vertices from four corner colours spread over the mesh's bounding box.
 * ApplyGradient computes the gradient's colour at each vertex and leaves the mixing to a blend
 * function: GradientImage replaces the old colour, while UIGradient combines both according to its
 * mode. UIGradientBinder only writes bound values into a UIGradient on the same node, and Modify
 * reads them when it next runs.
 */
#include "framework/binders/gradient_image.h"

#include "engine/renderer.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// ---- Colouring a mesh ----

// Gives each vertex a new colour, which is made from its old one and the gradient's colour there.
template <class F>
static void ApplyGradient(VertexBuffer& mesh, const CornerColors& colors, F blend) {
    // The bounds start inside out, so the first vertex sets both. An empty mesh passes through
    // both loops untouched.
    Vec2 min{1e9f, 1e9f};
    Vec2 max = -min;
    for (auto& v : mesh.vertices) {
        min = {std::min(min.x, v.position.x), std::min(min.y, v.position.y)};
        max = {std::max(max.x, v.position.x), std::max(max.y, v.position.y)};
    }
    // The lower limit prevents a division by zero for a mesh without width or height; such a mesh
    // gets the left or bottom colours.
    Vec2 size{std::max(max.x - min.x, 1e-6f), std::max(max.y - min.y, 1e-6f)};
    for (auto& v : mesh.vertices) {
        // Gives 0 at the left edge and 1 at the right: between 100 and 300, a vertex at 250 gets
        // 0.75. In the same way, y is 0 at the bottom.
        float x = (v.position.x - min.x) / size.x;
        float y = (v.position.y - min.y) / size.y;
        const Color bottom = Lerp(colors.bottomLeft, colors.bottomRight, x);
        const Color top = Lerp(colors.topLeft, colors.topRight, x);
        v.color = blend(v.color, Lerp(bottom, top, y));
    }
}

void GradientImage::Describe(PartFields& f) {
    Image::Describe(f);
    PART_FIELDS(f, GradientImage, _topRight, _bottomLeft, _bottomRight);
}

void GradientImage::BuildMesh(VertexBuffer& mesh) {
    Image::BuildMesh(mesh);
    // The image's own colour serves as the top left corner. The blend ignores the vertex's old
    // colour, alpha included.
    ApplyGradient(mesh, {color, _topRight, _bottomLeft, _bottomRight},
        [](Color32, Color gradientColor) { return gradientColor; });
}

void GradientAsset::Describe(PartFields& f) {
    PART_FIELDS(f, GradientAsset, colors, blendMode);
}

void UIGradient::Describe(PartFields& f) {
    PART_FIELDS(f, UIGradient, _gradientAsset, _topLeftColor, _topRightColor, _bottomLeftColor,
        _bottomRightColor, _rotation, blendMode);
}

// Rotates the colours clockwise by a multiple of 90 degrees.
static CornerColors Rotated(const CornerColors& colors, int degrees) {
    // Only these three angles rotate. Others, such as -90 or 450, return the colours unchanged.
    switch (degrees) {
        case 90: return {colors.bottomLeft, colors.topLeft, colors.bottomRight, colors.topRight};
        case 180: return {colors.bottomRight, colors.bottomLeft, colors.topRight, colors.topLeft};
        case 270: return {colors.topRight, colors.bottomRight, colors.topLeft, colors.bottomLeft};
        default: return colors;
    }
}

void UIGradient::Modify(VertexBuffer& mesh) {
    CornerColors colors{_topLeftColor, _topRightColor, _bottomLeftColor, _bottomRightColor};
    // An asset overrides all four colours and the blend mode of the component. The rotation
    // applies only to the asset's colours.
    if (*_gradientAsset) colors = Rotated((*_gradientAsset)->colors, _rotation);
    const GradientBlend mode = *_gradientAsset ? (*_gradientAsset)->blendMode : *blendMode;
    ApplyGradient(mesh, colors, [mode](Color32 vertexColor, Color gradientColor) {
        // Brings the byte channels to the range 0 to 1 that the gradient's colours are blended in.
        Color ownColor{float(vertexColor.r) / 255, float(vertexColor.g) / 255, float(vertexColor.b) / 255,
            float(vertexColor.a) / 255};
        if (mode == GradientBlend::Multiply) return ownColor * gradientColor;
        if (mode == GradientBlend::Additive) {
            gradientColor = {ownColor.r + gradientColor.r, ownColor.g + gradientColor.g,
                ownColor.b + gradientColor.b, gradientColor.a};
        }
        // Reached by every mode except Multiply. The vertex's alpha still counts, so a faded image
        // stays faded: 0.5 on both sides gives 0.25.
        return gradientColor.WithAlpha(gradientColor.a * ownColor.a);
    });
}

namespace {

// ---- The binder ----

class UIGradientBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, UIGradientBinder, _gradientAsset, _topLeft, _topRight, _bottomLeft, _bottomRight);
    }

private:
    void OnStarted() override {
        // The callbacks below hold this component by reference, so it has to exist for as long as
        // they can be called.
        auto& gradient = node->GetOrAdd<UIGradient>();
        _gradientAsset.Bind<Ref<GradientAsset>>(
            [&gradient](const Ref<GradientAsset>& asset) { gradient._gradientAsset = asset; });
        // The same source may supply a config instead of a finished asset; the asset is then set
        // once it has loaded.
        _gradientAsset.Bind<Ref<AssetConfig>>([this, &gradient](const Ref<AssetConfig>& config) {
            // Lets go of the previous load before another starts, so that a late result can't
            // replace a newer one. A null config leaves the current asset in place.
            _load = {};
            if (config) {
                _load = _assets->LoadAsset<GradientAsset>(
                    *config, [&gradient](auto& asset) { gradient._gradientAsset = asset; },
                    AssetContext::GetParentContext(*this));
            }
        });
        // Pairs each source with the field it fills, so one loop can bind all four corners.
        for (auto& [source, corner] : {std::pair{&_topLeft, &UIGradient::_topLeftColor},
                 {&_topRight, &UIGradient::_topRightColor}, {&_bottomLeft, &UIGradient::_bottomLeftColor},
                 {&_bottomRight, &UIGradient::_bottomRightColor}}) {
            source->Bind<Color>([&gradient, corner](Color color) { gradient.*corner = color; });
        }
    }
    ObserverOf<Ref<GradientAsset>, Ref<AssetConfig>> _gradientAsset;
    ObserverOf<Color> _topLeft, _topRight, _bottomLeft, _bottomRight;
    Service<IAssetService> _assets;
    Connection _load;
};

}

void RegisterGradients() {
    Assets::RegisterData<GradientAsset>("GradientAsset");
    REGISTER_PARTS(GradientImage, UIGradient, UIGradientBinder);
}

}
