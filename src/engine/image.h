// Pictures in a rectangle.
#pragma once
#include "engine/graphic.h"
#include "engine/layout.h"

namespace Engine {

class Image : public Graphic, public ILayoutSized {
public:
    static void Describe(PartFields& f);

    enum class Type : uint8_t { Simple, Sliced, Tiled, Filled };
    enum class FillMethod : uint8_t { Horizontal, Vertical, Radial360 };

    Property<Ref<Sprite>> sprite{this};  // none: plain colour
    Property<Type> type{this, Type::Simple};
    Property<bool> preserveAspect{this, false};
    Property<float> pixelsPerUnitMultiplier{this, 1};  // larger: thinner borders of a sliced picture
    Property<bool> fillCenter{this, true};             // sliced: false leaves the frame alone
    Property<float> fillAmount{this, 1};
    Property<FillMethod> fillMethod{this, FillMethod::Horizontal};
    // horizontal: 0 left, 1 right; vertical: 0 bottom, 1 top; radial: 0 bottom, 1 right, 2 top, 3 left
    Property<int> fillOrigin{this, 0};
    Property<bool> fillClockwise{this, true};

    void SetNativeSize();
    std::optional<float> NaturalSize(int axis) override;  // of a simple picture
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
