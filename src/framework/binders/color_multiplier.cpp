/*
 * Multiplies a node's tint into the painter's state, on top of what the nodes above have set, and
 * gives binders one way to colour a graphic.
 */
#include "framework/binders/color_multiplier.h"

#include "engine/node.h"
#include "engine/painter.h"
#include "engine/parts.h"

namespace Harbix {

void ColorMultiplier::Describe(PartFields& f) {
    PART_FIELDS(f, ColorMultiplier, color, hsv);
}

void ColorMultiplier::SetColor(Graphic& graphic, Color color) {
    auto* multiplier = graphic.node->Get<ColorMultiplier>();
    // A temporary multiplier will be reset, and a colour stored there would be lost.
    if (multiplier && multiplier->isTemporary) multiplier = nullptr;
    // White leaves the multiplier's colour unchanged.
    graphic.color = multiplier ? Color() : color;
    if (multiplier) multiplier->color = color;
}

void ColorMultiplier::OnDraw(Painter& painter) {
    painter.state.tint = painter.state.tint * color;
    Vec3& outer = painter.state.hsv;
    outer = {outer.x + hsv->x, outer.y * hsv->y, outer.z * hsv->z};
}

}
