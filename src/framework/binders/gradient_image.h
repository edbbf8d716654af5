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

// The same for the graphic beside it, of any kind. Its own colour only fades it, is multiplied, or shines through.
class UIGradient : public MeshModifier {
public:
    enum class BlendMode : int32_t { None = 0, Multiply = 1, Additive = 2 };

    Property<Ref<GradientPreset>> _gradientAsset{this};  // none: the four colours below
    Property<Color> _topLeftColor{this}, _topRightColor{this}, _bottomLeftColor{this}, _bottomRightColor{this};
    Property<int> _rotation{this, 0};  // of the asset: 90, 180 or 270 degrees clockwise
    Property<BlendMode> blendMode{this, BlendMode::None};
    static void Describe(PartFields& f);

protected:
    void Modify(VertexBuffer& mesh) override;
};
ENUM_NAMES(UIGradient::BlendMode, None, Multiply, Additive)

}
