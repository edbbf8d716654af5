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

// The same for the graphic beside it, of any kind; its own colour only fades it.
class UIGradient : public MeshModifier {
public:
    Property<Ref<GradientPreset>> _gradientAsset{this};
    static void Describe(PartFields& f);

protected:
    void Modify(VertexBuffer& mesh) override;
};

}
