// The size of the game's window, in units of the interface, and the size of the device.
#pragma once
#include "base/signal.h"
#include "engine/math.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct SafeArea {
    float TopMargin = 0, BottomMargin = 0, Height = 1300, LeftMargin = 0, RightMargin = 0, Width = 732;
};

enum class ScreenForm : int32_t { SHORT = 1, MEDIUM = 2, TALL = 3, EXTRA_TALL = 4 };

class IDisplayService {
public:
    virtual ~IDisplayService() = default;

    virtual float Width() const = 0;
    virtual float Height() const = 0;
    virtual Harbix::SafeArea SafeArea() const = 0;
    virtual float AspectRatio() const = 0;
    virtual bool IsPortraitTall() const = 0;
    bool IsLandscape() const { return AspectRatio() > 1; }
    bool SafeAreaActive() const;  // whether the safe area is smaller than the window
    ScreenForm ScreenType() const;

    // ---- The device, by its shorter side ----
    virtual Vec2 Inches() const = 0;
    bool IsLargeDevice() const { return std::min(Inches().x, Inches().y) > 4.3f; }
    bool IsSmallDevice() const { return !IsLargeDevice() && std::min(Inches().x, Inches().y) <= 3.2f; }
    bool IsMediumDevice() const { return !IsLargeDevice() && !IsSmallDevice(); }
    const char* DeviceSize() const {
        if (IsLargeDevice()) return "large";
        return IsSmallDevice() ? "small" : "medium";
    }
    float MinScale() const;  // below 1 if the window is narrower than usual for the device's size

    virtual Vec2 GetTouchPosition() const = 0;  // measured from the middle of the window
    virtual void EnableHighFPS(float timeInSeconds) = 0;  // the high frame rate, for at least this time
    std::string ToString() const;

    Signal<> Resized;
};

}
