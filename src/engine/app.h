// The frames of the program, with or without a window. Display::Run calls Step for each and sleeps in
// between. The game's time only advances in Step, and input is only handled there, so a run can be repeated
// exactly. Tests call Step and tap nodes by name.
#pragma once
#include "engine/node.h"

namespace Engine {

class App {
public:
    // Runs one frame: posted work, input, starts, ticks, routines, late ticks, layout, drawing, and the end
    // of the frame. `waitedSeconds` tells how long the main loop has waited for this frame.
    // Time::SmoothDelta leaves out long waits.
    static void Step(double seconds, double waitedSeconds = 0);

    // To be called when something visible has changed. Otherwise the screen isn't drawn again.
    static void RequestRedraw() { _isRedrawRequested = true; }

    enum class Point { Layout, Draw };
    // Registers a function of the engine that is called at this point of each frame, in the order of
    // registration. Registering it again has no effect.
    static void CallInEachFrame(Point point, void (*call)());

    static void SetFocus(bool focused);
    static void SetPaused(bool paused);  // first reports that the focus is lost
    static bool IsPaused();  // whether the window is minimised or on another workspace
    static void Quit();  // asks the main loop to end; then the program calls ShutDown
    static bool IsQuitting();
    static void ShutDown();  // calls OnQuit of all components and destroys all scenes

private:
    friend class Display;
    static inline bool _isRedrawRequested = true;
};

// The time of the game, which advances in App::Step.
class Time {
public:
    static double Now() { return Frame::Now(); }
    static float Delta() { return Frame::Delta(); }
    static float SmoothDelta();
    static double Unscaled() { return Frame::RealNow(); }
    static float UnscaledDelta() { return Frame::RealDelta(); }
    static double SinceStart();  // real time, which also passes within a frame
    static double SinceSceneLoad();
    static void MarkSceneLoad();  // restarts SinceSceneLoad
    static int FrameCount() { return Frame::Count(); }
    static inline double scale = 1;
    static inline int targetFrameRate = 60;
};

}
