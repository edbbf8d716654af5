// Tints what its node shows, and everything below it.
#pragma once
#include "engine/graphic.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ColorMultiplier : public Component {
public:
    Property<Color> color{this};
    // degrees added to the hue, factors of saturation and value: for materials that have these
    Property<Vec3> hsv{this, {0, 1, 1}};

    bool isPassing = false;  // it is a touch's, and goes back to white by itself

    // So that the graphic shows this colour itself, also when it has a multiplier.
    static void Show(Graphic& graphic, Color color);

    ColorMultiplier() { _drawsFirst = true; }
    static void Describe(PartFields& f);

protected:
    void OnDraw(Painter& painter) override;
};

}
