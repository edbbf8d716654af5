// Tints what its node and all nodes below show.
#pragma once
#include "engine/graphic.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ColorMultiplier : public Component {
public:
    Property<Color> color{this};
    // x: degrees added to the hue; y and z: factors of the saturation and the value. Only graphics whose
    // material supports this change.
    Property<Vec3> hsv{this, {0, 1, 1}};

    // true: TouchManager has added this component to darken a pressed element, and will reset the colour.
    bool isTemporary = false;

    // Shows the graphic in this colour. If its node has a ColorMultiplier, the colour is set there, so that
    // the two don't mix.
    static void SetColor(Graphic& graphic, Color color);

    ColorMultiplier() { _drawsFirst = true; }
    static void Describe(PartFields& f);

protected:
    void OnDraw(Painter& painter) override;
};

}
