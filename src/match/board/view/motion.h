// Helpers for the animations on the board.
#pragma once
#include "engine/component.h"
#include "framework/binders/tween_equation.h"

namespace Lexaro {

// Calls `step` in each frame with the progress of the movement: from 0, at once, to 1 at the end.
Routine AnimateProgress(float seconds, EquationEnum equation, Function<void(float)> step);

// While it is enabled, draws its node above everything around it, and without clipping.
class Foreground final : public Component {
public:
    static void Describe(PartFields& f);

    Foreground() { _drawsFirst = true; }

    Property<int> height{this, 1};  // is added to the sorting order of the node's canvas

protected:
    void OnDraw(Painter& painter) override;
};

}
