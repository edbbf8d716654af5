// For tests of animations: runs frames of a fixed length.
#pragma once
#include "engine/parts.h"
#include "framework/binders/testing.h"
#include "framework/binders/tweener.h"

namespace Harbix {

struct TweenTest : BinderTest {
    TweenTest() { SetFrameLength(0.25); }

    // Sets the length of the frames that follow, and runs 100 of them, so that Time::SmoothDelta adapts. The
    // frames are slightly longer, so that rounding errors can't delay the end of an animation by a frame.
    static void SetFrameLength(double seconds) {
        frameLength = seconds * 1.0001;
        RunFrames(100);
    }
    static void RunFrames(int count) {
        for (int i = 0; i < count; ++i) App::Step(frameLength);
    }
    static inline double frameLength;

    static float X(const Component& component) { return component.Place()->position->x; }
    float X(std::string_view path) { return screen->Find(path)->Place().position->x; }
};

}
