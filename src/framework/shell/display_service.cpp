/*
 * Derives the interface's measurements from the window's size in pixels and classifies the window
 * by its aspect ratio, width divided by height. The constructor measures once, so the values are
 * there before the first tick; after that each tick compares the pixels again and raises Resized
 * on a change.
 */
#include "framework/shell/display_service.h"

#include "engine/canvas_size.h"
#include "engine/display.h"
#include "engine/input.h"
#include "platform/foundation/clock.h"

namespace Harbix {

bool IDisplayService::SafeAreaActive() const {
    auto safe = SafeArea();
    return safe.TopMargin + safe.BottomMargin + safe.LeftMargin + safe.RightMargin > 0.01f;
}

ScreenForm IDisplayService::ScreenType() const {
    // Rounded to whole ten-thousandths, so that float noise cannot push a ratio over a limit. 9:16
    // becomes 5625, which is MEDIUM; 1:2 becomes 5000, which is TALL.
    long aspect = std::lrint(double(AspectRatio()) * 10000);
    if (aspect <= 4900) return ScreenForm::EXTRA_TALL;
    if (aspect < 5600) return ScreenForm::TALL;
    if (aspect < 5900) return ScreenForm::MEDIUM;
    return ScreenForm::SHORT;
}

float IDisplayService::MinScale() const {
    float referenceAspect = 1.33333f;
    if (IsLargeDevice()) {
        referenceAspect = 1.89f;
    } else if (IsSmallDevice()) {
        referenceAspect = 1.68f;
    }
    // On a small device in portrait, a ratio of 0.5 gives 0.5 * 1.68 = 0.84. The scale never
    // exceeds 1.
    return std::min(AspectRatio() / (IsLandscape() ? referenceAspect : 1 / referenceAspect), 1.f);
}

std::string IDisplayService::ToString() const {
    auto safe = SafeArea();
    return Concat("Width: ", Width(), ", Height: ", Height(), ", WidthPixels: ", Screen::Size().x,
        ", HeightPixels: ", Screen::Size().y, ", WidthInches: ", Inches().x, ", HeightInches: ", Inches().y,
        ", AspectRatio: ", AspectRatio(), ", DeviceSize: ", DeviceSize(),
        ", SafeArea: TopMargin: ", safe.TopMargin, ", BottomMargin: ", safe.BottomMargin,
        ", Height: ", safe.Height, ", RightMargin: ", safe.RightMargin, ", LeftMargin: ", safe.LeftMargin,
        ", Width: ", safe.Width, ", ScreenDPI: ", Screen::Dpi());
}

DisplayService::DisplayService() {
    CheckIfScreenResized();
    _ticks = Clock::Instance()->UpdateTicker.Connect([this](float) {
        CheckIfScreenResized();
        _frameRate.OnUpdate();
    });
}

Vec2 DisplayService::Inches() const {
    return _pixels / Screen::Dpi();
}
Vec2 DisplayService::GetTouchPosition() const {
    // Converts pixels to interface units and moves the origin to the middle of the window.
    return Input::MousePosition() * (_size.y / _pixels.y) - _size / 2;
}

void DisplayService::CheckIfScreenResized() {
    Vec2 pixels = Screen::Size();
    if (pixels == _pixels) return;
    _pixels = pixels;
    _size = CanvasSize(pixels);
    // In a wide window, the safe area is a column in the middle.
    const float column = _size.x > _size.y ? _size.y * _size.y / _size.x : _size.x;
    // 1600 by 900 units give a column of 900 * 900 / 1600 = 506.25 and margins of 546.875. A
    // portrait window has no margins.
    const float margin = (_size.x - column) / 2;
    _safeArea = {.Height = _size.y, .LeftMargin = margin, .RightMargin = margin, .Width = column};
    Resized.Raise();
}

}
