// Gradients over pictures and texts, with a colour for each corner.
#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// An image with a gradient. Its upper left corner has the image's own colour.
class GradientImage : public Image {
public:
    Property<Color> _topRight{this}, _bottomLeft{this}, _bottomRight{this};
    static void Describe(PartFields& f);

protected:
    void BuildMesh(VertexBuffer& mesh) override;
};

// How a gradient and the graphic's own colour are combined. None: the gradient replaces the colour, and only
// the transparency of both counts.
enum class GradientBlend : int32_t { None = 0, Multiply = 1, Additive = 2 };
ENUM_NAMES(GradientBlend, None, Multiply, Additive)

struct GradientAsset final : Asset {
    static void Describe(PartFields& f);
    CornerColors colors;
    GradientBlend blendMode{};
};

// Adds a gradient to the graphic on the same node, which may be of any type.
class UIGradient : public MeshModifier {
public:
    // Gives the four colours and the blend mode. Without an asset, the fields below count.
    Property<Ref<GradientAsset>> _gradientAsset{this};
    Property<Color> _topLeftColor{this}, _topRightColor{this}, _bottomLeftColor{this},
        _bottomRightColor{this};
    Property<int> _rotation{this, 0};  // turns the asset's colours clockwise by 90, 180 or 270 degrees
    Property<GradientBlend> blendMode{this, GradientBlend::None};
    static void Describe(PartFields& f);

protected:
    void Modify(VertexBuffer& mesh) override;
};

}
