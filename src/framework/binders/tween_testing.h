// For tests of animations: runs frames of a fixed length.
#pragma once
#include "engine/parts.h"
#include "framework/binders/testing.h"
#include "framework/binders/tweener.h"

namespace Harbix {

struct TweenTest : BinderTest {
    TweenTest() { Pace(0.25); }

    // Sets the length of the frames that follow, and runs 100 of them, so that Time::SmoothDelta adapts. The
    // frames are slightly longer, so that rounding errors can't delay the end of an animation by a frame.
    static void Pace(double seconds) {
        frame = seconds * 1.0001;
        Frames(100);
    }
    static void Frames(int count) {
        for (int i = 0; i < count; ++i) App::Step(frame);
    }
    static inline double frame;

    static float X(const Component& component) { return component.Place()->position->x; }
    float X(std::string_view path) { return screen->Find(path)->Place().position->x; }
};

}
