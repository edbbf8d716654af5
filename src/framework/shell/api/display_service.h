// The part of the screen that the game uses, in units of its interface.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct SafeArea {
    float TopMargin = 0, BottomMargin = 0, Height = 1300, LeftMargin = 0, RightMargin = 0, Width = 732;
};

class IDisplayService {
public:
    virtual ~IDisplayService() = default;

    virtual float Width() const { return 732; }
    virtual float Height() const { return 1300; }
    virtual Harbix::SafeArea SafeArea() const { return {}; }
    virtual float AspectRatio() const { return Width() / Height(); }
    virtual bool IsPortraitTall() const { return false; }
    virtual bool IsLargeDevice() const { return false; }

    Signal<> Resized;
};

}
