// What the board's movements are made of.
#pragma once
#include "engine/component.h"
#include "framework/binders/tween_equation.h"

namespace Lexaro {

// Calls `step` in each frame with how much of the way is done: at once with 0, at the end with 1.
Routine Over(float seconds, EquationEnum equation, Function<void(float)> step);

// While it is enabled, its node is drawn over its surroundings, and no window cuts it off.
class Foreground final : public Component {
public:
    static void Describe(PartFields& f);

    Foreground() { _drawsFirst = true; }

    Property<int> height{this, 1};  // added to the order of the canvas in which it lies

protected:
    void OnDraw(Painter& painter) override;
};

}
