// Components that show a picture in their node's rectangle.
#pragma once
#include "engine/graphic.h"
#include "engine/layout.h"

namespace Engine {

class Image : public Graphic, public ILayoutSized {
public:
    static void Describe(PartFields& f);

    enum class Type : uint8_t { Simple, Sliced, Tiled, Filled };
    enum class FillMethod : uint8_t { Horizontal, Vertical, Radial360 };

    Property<Ref<Sprite>> sprite{this};  // if none, the rectangle is filled with the colour
    Property<Type> type{this, Type::Simple};
    Property<bool> preserveAspect{this, false};
    // A larger value makes the borders of a sliced picture thinner.
    Property<float> pixelsPerUnitMultiplier{this, 1};
    Property<bool> fillCenter{this, true};  // false: only the borders of a sliced picture are shown
    Property<float> fillAmount{this, 1};
    Property<FillMethod> fillMethod{this, FillMethod::Horizontal};
    // Where the filled part begins. Horizontal: 0 left, 1 right. Vertical: 0 bottom, 1 top. Radial360: 0
    // bottom, 1 right, 2 top, 3 left.
    Property<int> fillOrigin{this, 0};
    Property<bool> fillClockwise{this, true};

    void SetNativeSize();
    std::optional<float> NaturalSize(int axis) override;  // only simple pictures have one
    Ref<Texture> MainTexture() const override;
    Engine::Rect TextureArea() const override;

protected:
    void BuildMesh(VertexBuffer& mesh) override;
};
ENUM_NAMES(Image::Type, Simple, Sliced, Tiled, Filled)
ENUM_NAMES(Image::FillMethod, Horizontal, Vertical, Radial360)

class RawImage : public Graphic {
public:
    static void Describe(PartFields& f);

    Property<Ref<Texture>> texture{this};
    Property<Engine::Rect> uvRect{this, {0, 0, 1, 1}};
    Property<bool> preserveAspect{this, false};
    Ref<Texture> MainTexture() const override { return texture; }

protected:
    void BuildMesh(VertexBuffer& mesh) override;
};

}
