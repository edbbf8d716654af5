// Gives its node the size and the place of the safe area, or the size of the whole window.
#pragma once
#include "engine/parts.h"
#include "framework/binders/screen_follower.h"

namespace Harbix {

class RectTransformScreenResize final : public ScreenFollower {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, RectTransformScreenResize, _ignoreSafeArea); }

private:
    void OnResize(const IDisplayService& display) override {
        auto safe = display.SafeArea();
        if (!_ignoreSafeArea) {
            Rect()->position =
                Vec3((safe.LeftMargin - safe.RightMargin) / 2, (safe.BottomMargin - safe.TopMargin) / 2);
        }
        Rect()->sizeDelta =
            _ignoreSafeArea ? Vec2{display.Width(), display.Height()} : Vec2{safe.Width, safe.Height};
    }
    bool _ignoreSafeArea = false;
};

}
