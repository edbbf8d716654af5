// The program around the screens: one frame after another, with a window or without. All time and input enter here, so
// that a run can be replayed: tests call Step and tap nodes by name.
#pragma once
#include "engine/node.h"

namespace Engine {

class App {
public:
    // Runs one frame: posted work → input → starts → ticks → routines → late ticks → layout → drawing → end of frame.
    // `rested` is the part of a frame's time in which there was nothing to do: it makes no movement jump.
    static void Step(double seconds, double rested = 0);

    // Something that is seen has changed: draw again. An idle screen is not redrawn.
    static void PictureChanged() { _pictureChanged = true; }

    // Called in each frame at the given point, in the order of registration; for the engine's own parts.
    enum class Point { Layout, Draw };
    static void At(Point point, void (*call)());

    static void SetFocus(bool focused);
    static void SetPaused(bool paused);  // a loss of focus is reported before
    static bool Paused();  // minimised, or on another workspace: nobody sees it
    // asks the main loop to end; focus loss and OnQuit are reported by End
    static void Quit();
    static bool Quitting();
    static void End();  // tells everybody, destroys all scenes

private:
    friend class Display;
    static inline bool _pictureChanged = true;
};

// Time as the game sees it; tests set it through App::Step.
class Time {
public:
    static double Now() { return Frame::Now(); }
    static float Delta() { return Frame::Delta(); }
    static float SmoothDelta();
    static double Unscaled() { return Frame::RealNow(); }
    static float UnscaledDelta() { return Frame::RealDelta(); }
    static double SinceStart();  // real, also within a frame
    static double SinceSceneLoad();
    static void SceneLoaded();  // now
    static int FrameCount() { return Frame::Count(); }
    static inline double scale = 1;
    static inline int targetFrameRate = 60;
};

}
