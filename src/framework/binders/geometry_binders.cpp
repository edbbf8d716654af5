// Binders that move, rotate and resize nodes.
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"
#include "framework/binders/screen_resize.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

// Drives the four anchor coordinates of the node's rectangle from separate values. Each is limited
// by its own range only; minimum and maximum anchors aren't compared with each other.
class AnchorsBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(
            f, AnchorsBinder, _minX, _clampMinX, _minY, _clampMinY, _maxX, _clampMaxX, _maxY, _clampMaxY);
    }

private:
    void OnStarted() override {
        BindAnchor(_minX, _clampMinX, Axis<&RectTransform::anchorMin, &Vec2::x>);
        BindAnchor(_minY, _clampMinY, Axis<&RectTransform::anchorMin, &Vec2::y>);
        BindAnchor(_maxX, _clampMaxX, Axis<&RectTransform::anchorMax, &Vec2::x>);
        BindAnchor(_maxY, _clampMaxY, Axis<&RectTransform::anchorMax, &Vec2::y>);
    }
    // The limits are copied when the binding is made, so later changes to the clamp fields have no
    // effect on it. With limits 0.2 and 0.8, a value of 1.5 gives 0.8. If the limits are swapped,
    // the result is always limits.y.
    void BindAnchor(Observer& source, Vec2 limits, void (*set)(RectTransform&, float)) {
        source.Bind<float>([this, limits, set](
                               float value) { set(*Rect(), std::min(std::max(value, limits.x), limits.y)); });
    }
    ObserverOf<float> _minX, _minY, _maxX, _maxY;
    // x is the smallest value that the anchor may have, y the largest.
    Vec2 _clampMinX{0, 1}, _clampMinY{0, 1}, _clampMaxX{0, 1}, _clampMaxY{0, 1};
};

}

void RegisterGeometryBinders() {
    REGISTER_PARTS(AnchorsBinder, RectTransformScreenResize);
    Follows("RotationBinder", "_dataSource", "_target",
        [](Transform& place, Vec3 degrees) { place.rotation = degrees; });
    // Accepts two types of value: a float of 2 scales all axes to 2, while a Vec3 sets each axis
    // separately.
    Follows(
        "TransformScaleBinder", "_scale", "_target",
        [](Transform& place, float scale) { place.scale = Vec3(scale, scale, scale); },
        [](Transform& place, Vec3 scale) { place.scale = scale; });
}

}
