/*
 * Turns presses and drags into a value and shows it. OnPointerDown sets the value;
 * OnPropertyChanged then clamps it to the limits, rounds it if asked, moves fill and handle, and
 * raises the event.
 */
#include "engine/slider.h"

#include "engine/camera.h"
#include "engine/canvas.h"

namespace Engine {

void Slider::OnPointerDown(PointerEvent& event) {
    if (!CanvasGroup::IsInteractable(*node)) return;
    auto& rect = Rect()->LocalRect();
    Vec2 at = Camera::Of(*node).ScreenToLocal(event.position, *Place());
    // A rect from -100 to 100 gives 0.75 for a press at 50. The least width of 1 avoids a division
    // by zero.
    value = Lerp(minValue, maxValue, std::clamp((at.x - rect.x) / std::max(rect.width, 1.f), 0.f, 1.f));
}

void Slider::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (property == &enabled) return;
    float allowed = std::clamp<float>(value, minValue, std::max<float>(minValue, maxValue));
    if (*wholeNumbers) allowed = std::round(allowed);
    bool wasAllowed = allowed == *value;
    value.SetSilently(allowed);
    if (!node) return;
    ShowValue();
    // A changed limit raises the event only if it moved the value: lowering maxValue to 5 turns 8
    // into 5.
    if (property == &value || !wasAllowed) changed.Raise(allowed);
}

void Slider::ShowValue() {
    float part = *maxValue > *minValue ? (value - minValue) / (maxValue - minValue) : 0;
    if (fill) fill->anchorMax = Vec2{part, fill->anchorMax->y};
    if (!handle) return;
    handle->anchorMin = Vec2{part, handle->anchorMin->y};
    handle->anchorMax = Vec2{part, handle->anchorMax->y};
}

void Slider::Describe(PartFields& f) {
    PART_FIELDS(f, Slider, minValue, maxValue, wholeNumbers, value, fill, handle, changed);
}

}
