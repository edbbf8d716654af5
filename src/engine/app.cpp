/*
 * Runs the program frame by frame and keeps the state of its window. Step first moves the clock,
 * then takes posted work and input, and then leads components, routines and the registered hooks
 * through their stages in a fixed order. Components hear of focus and visibility only when these
 * really change. ShutDown ends a run in such a way that another can follow in the same process.
 */
#include "engine/app.h"

#include "engine/lifecycle.h"
#include "engine/pointer.h"
#include "engine/preferences.h"
#include "engine/scene.h"

namespace Engine {

namespace {

struct Hook {
    App::Point point;
    void (*call)();
};
std::vector<Hook>& Hooks() {
    static std::vector<Hook> hooks;
    return hooks;
}

float smoothDelta = 1 / 60.f;
double sceneLoadTime = 0;
bool hasFocus = true, isWindowHidden = false, isQuitting = false;

void CallHooks(App::Point point) {
    // Counts by index and asks for the size each time, since a hook may register another, which
    // can move the vector's contents.
    for (size_t i = 0; i < Hooks().size(); ++i) {
        if (Hooks()[i].point == point) Hooks()[i].call();
    }
}

}

void App::CallInEachFrame(Point point, void (*call)()) {
    for (auto& hook : Hooks()) {
        if (hook.point == point && hook.call == call) return;
    }
    Hooks().push_back({point, call});
}

void App::Step(double seconds, double waitedSeconds) {
    Frame::Advance(seconds, Time::scale);
    // A wait of up to 1/60 second is normal. After a wait of 0.1 at scale 1, about 0.083 is taken
    // off the delta, so an idle pause doesn't look like a slow frame.
    const double longWait = std::max(0.0, waitedSeconds - 1 / 60.0) * Time::scale;
    smoothDelta = Lerp(smoothDelta, Frame::Delta() - float(longWait), 0.2f);
    MainThread::RunPostedWork();
    EventSystem::Run();
    Lifecycle::RunStarts();
    Lifecycle::RunTicks();
    Routines::RunAll(FrameStage::Routines);
    Lifecycle::RunStarts();  // so that new components are started before they are drawn
    Lifecycle::RunLateTicks();
    Lifecycle::RunStarts();
    CallHooks(Point::Layout);
    CallHooks(Point::Draw);
    Routines::RunAll(FrameStage::End);
    Lifecycle::RunDestroys();
}

void App::SetFocus(bool isFocused) {
    const bool wasFocused = std::exchange(hasFocus, isFocused);
    if (wasFocused != isFocused) Lifecycle::ForEach([isFocused](Component& c) { c.OnFocus(isFocused); });
    if (!isFocused) Preferences::SaveShared();
}

void App::SetPaused(bool isPaused) {
    // The end of a pause doesn't bring the focus back; that takes SetFocus(true).
    if (isPaused) SetFocus(false);
    const bool wasPaused = std::exchange(isWindowHidden, isPaused);
    if (wasPaused != isPaused) Lifecycle::ForEach([isPaused](Component& c) { c.OnPause(isPaused); });
}

bool App::IsPaused() {
    return isWindowHidden;
}

void App::Quit() {
    isQuitting = true;
}
bool App::IsQuitting() {
    return isQuitting;
}

void App::ShutDown() {
    SetFocus(false);
    Lifecycle::ForEach([](Component& c) { c.OnQuit(); });
    Preferences::SaveShared(/*waits=*/true);
    Scene::UnloadAll();
    // Screens may change preferences when they are destroyed.
    Preferences::SaveShared(/*waits=*/true);
    EventSystem::Reset();
    MainThread::DropPostedWork();
    // Set directly, without OnFocus, as the scenes are gone by now.
    hasFocus = true;
    isWindowHidden = isQuitting = false;
}

float Time::SmoothDelta() {
    return smoothDelta;
}
double Time::SinceStart() {
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}
double Time::SinceSceneLoad() {
    return Frame::Now() - sceneLoadTime;
}
void Time::MarkSceneLoad() {
    sceneLoadTime = Frame::Now();
}

}
