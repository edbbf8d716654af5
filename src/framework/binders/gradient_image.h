// Colours that change over a picture or a text, from corner to corner.
#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// The upper left corner has the image's own colour.
class GradientImage : public Image {
public:
    Property<Color> _topRight{this}, _bottomLeft{this}, _bottomRight{this};
    static void Describe(PartFields& f);

protected:
    void BuildMesh(VertexBuffer& mesh) override;
};

// What becomes of the graphic's own colour under a gradient: it only fades it, is multiplied, or shines through.
enum class GradientBlend : int32_t { None = 0, Multiply = 1, Additive = 2 };
ENUM_NAMES(GradientBlend, None, Multiply, Additive)

struct GradientAsset final : Asset {
    static void Describe(PartFields& f);
    CornerColors colors;
    GradientBlend blendMode{};
};

// The same for the graphic beside it, of any kind.
class UIGradient : public MeshModifier {
public:
    // with its blend mode; none: the four colours and the mode below
    Property<Ref<GradientAsset>> _gradientAsset{this};
    Property<Color> _topLeftColor{this}, _topRightColor{this}, _bottomLeftColor{this},
        _bottomRightColor{this};
    Property<int> _rotation{this, 0};  // of the asset: 90, 180 or 270 degrees clockwise
    Property<GradientBlend> blendMode{this, GradientBlend::None};
    static void Describe(PartFields& f);

protected:
    void Modify(VertexBuffer& mesh) override;
};

}
