/*
 * Runs animations frame by frame, and lifts a node's drawing out of the order and clipping of its
 * surroundings.
 */
#include "match/board/view/motion.h"

#include "engine/canvas.h"
#include "engine/painter.h"
#include "engine/parts.h"

namespace Lexaro {

Routine AnimateProgress(float seconds, EquationEnum equation, Function<void(float)> step) {
    for (float passedSeconds = 0; passedSeconds < seconds; passedSeconds += Frame::Delta()) {
        step(TweenEquation::Evaluate(equation, passedSeconds / seconds));
        co_await NextFrame();
    }
    // The loop stops before it reaches 1, so this sets the exact end. With 0 seconds it is the
    // only step, and nothing is divided by zero.
    step(1);
}

void Foreground::Describe(PartFields& f) {
    PART_FIELDS(f, Foreground, height);
}

void Foreground::OnDraw(Painter& painter) {
    auto* canvas = node->GetInParents<Canvas>();
    if (!canvas) return;
    // A nested canvas that doesn't override the sorting has no order of its own, so the search
    // goes on upwards.
    while (!canvas->IsRoot() && !*canvas->overrideSorting) {
        canvas = canvas->node->Parent()->GetInParents<Canvas>();
    }
    painter.OpenGroup(canvas->sortingLayer, canvas->sortingOrder + height, *Place());
    Vec2 screen = painter.camera.ScreenSize();
    painter.state.clip = {0, 0, int(screen.x), int(screen.y)};
    painter.state.mask = nullptr;
}

}
