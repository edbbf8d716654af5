// For tests of what moves: frames of a steady length.
#pragma once
#include "engine/parts.h"
#include "framework/binders/testing.h"
#include "framework/binders/tweener.h"

namespace Harbix {

struct TweenTest : BinderTest {
    TweenTest() { Pace(0.25); }

    // Frames of this length from now on, and a hair longer.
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
