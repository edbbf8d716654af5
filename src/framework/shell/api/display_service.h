// The part of the screen that the game uses, in units of its interface, and the device that it belongs to.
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
    bool SafeAreaActive() const;  // it is less than the whole
    ScreenForm ScreenType() const;

    // ---- The device, by its shorter side ----
    virtual Vec2 Inches() const = 0;
    bool IsLargeDevice() const { return std::min(Inches().x, Inches().y) > 4.3f; }
    bool IsSmallDevice() const { return !IsLargeDevice() && std::min(Inches().x, Inches().y) <= 3.2f; }
    bool IsMediumDevice() const { return !IsLargeDevice() && !IsSmallDevice(); }
    const char* DeviceSize() const {
        return IsLargeDevice() ? "large" : IsSmallDevice() ? "small" : "medium";
    }
    float MinScale() const;  // below 1 where the screen is narrower than those of its class

    virtual Vec2 GetTouchPosition() const = 0;  // from the middle
    virtual void EnableHighFPS(float timeInSeconds) = 0;  // all frames, for at least so long
    std::string ToString() const;

    Signal<> Resized;
};

}
