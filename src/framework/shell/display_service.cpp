#include "framework/shell/display_service.h"

#include "engine/canvas.h"
#include "engine/display.h"
#include "platform/foundation/clock.h"

namespace Harbix {

DisplayService::DisplayService() {
    CheckIfScreenResized();
    _ticks = Clock::Instance()->UpdateTicker.Connect([this](float) { CheckIfScreenResized(); });
}

void DisplayService::CheckIfScreenResized() {
    Vec2 pixels = Screen::Size();
    if (pixels == _pixels) return;
    _pixels = pixels;
    float unit = std::min(pixels.x / Canvas::Reference.x, pixels.y / Canvas::Reference.y);  // as canvases fit themselves
    _size = pixels / unit;
    Rect safe = Screen::SafeArea();
    _safeArea = {.TopMargin = (pixels.y - safe.y - safe.height) / unit, .BottomMargin = safe.y / unit, .Height = safe.height / unit,
                 .LeftMargin = safe.x / unit, .RightMargin = (pixels.x - safe.x - safe.width) / unit, .Width = safe.width / unit};
    Resized.Raise();
}

}
