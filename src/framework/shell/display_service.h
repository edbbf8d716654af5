// The size of the game's window, and the frame rate.
#pragma once
#include "framework/shell/adaptive_frame_rate.h"
#include "framework/shell/api/display_service.h"

namespace Harbix {

// Measures the window again whenever its size has changed.
class DisplayService : public IDisplayService {
public:
    DisplayService();

    float Width() const override { return _size.x; }
    float Height() const override { return _size.y; }
    Harbix::SafeArea SafeArea() const override { return _safeArea; }
    float AspectRatio() const override { return _size.x / _size.y; }
    bool IsPortraitTall() const override { return _safeArea.Width / _safeArea.Height <= 0.515f; }
    Vec2 Inches() const override;
    Vec2 GetTouchPosition() const override;
    void EnableHighFPS(float timeInSeconds) override { _frameRate.EnableHighFPS(timeInSeconds); }

private:
    void CheckIfScreenResized();

    Vec2 _pixels;
    Vec2 _size;  // in units of the interface
    Harbix::SafeArea _safeArea;
    AdaptiveFrameRateService _frameRate;
    Connection _ticks;
};

}
