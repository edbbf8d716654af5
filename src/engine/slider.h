// Lets the player choose a number by dragging a handle along the node's rectangle.
#pragma once
#include "engine/parts.h"
#include "engine/pointer.h"

namespace Engine {

class Slider : public Component, public IPointerDown, public IDrag {
public:
    Property<float> value{this, 0};
    Property<float> minValue{this, 0};
    Property<float> maxValue{this, 1};
    Property<bool> wholeNumbers{this, false};
    Weak<RectTransform> fill;    // reaches from the left to the value
    Weak<RectTransform> handle;  // its middle lies at the value
    ScreenEvent<float> changed;

    static void Describe(PartFields& f);
    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override { OnPointerDown(event); }
    void OnDrag(PointerEvent& event) override { OnPointerDown(event); }
    void OnPropertyChanged(const void* property) override;

protected:
    void OnLoaded() override { ShowValue(); }

private:
    void ShowValue();
};

}
