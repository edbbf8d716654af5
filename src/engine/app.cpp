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
double sceneLoaded = 0;
bool focused = true, paused = false, quitting = false;

void Run(App::Point point) {
    for (size_t i = 0; i < Hooks().size(); ++i) {
        if (Hooks()[i].point == point) Hooks()[i].call();
    }
}

}

void App::At(Point point, void (*call)()) {
    for (auto& hook : Hooks()) {
        if (hook.point == point && hook.call == call) return;
    }
    Hooks().push_back({point, call});
}

void App::Step(double seconds, double waitedSeconds) {
    Frame::Advance(seconds, Time::scale);
    const double longWait = std::max(0.0, waitedSeconds - 1 / 60.0) * Time::scale;
    smoothDelta = Lerp(smoothDelta, Frame::Delta() - float(longWait), 0.2f);
    MainThread::RunPosted();
    EventSystem::Run();
    Lifecycle::RunStarts();
    Lifecycle::RunTicks();
    Routines::RunAll(FrameStage::Routines);
    Lifecycle::RunStarts();  // so that new components are started before they are drawn
    Lifecycle::RunLateTicks();
    Lifecycle::RunStarts();
    Run(Point::Layout);
    Run(Point::Draw);
    Routines::RunAll(FrameStage::End);
    Lifecycle::RunDestroys();
}

void App::SetFocus(bool isFocused) {
    const bool wasFocused = std::exchange(focused, isFocused);
    if (wasFocused != isFocused) Lifecycle::Each([isFocused](Component& c) { c.OnFocus(isFocused); });
    if (!isFocused) Preferences::SaveShared();
}

void App::SetPaused(bool isPaused) {
    if (isPaused) SetFocus(false);
    const bool wasPaused = std::exchange(paused, isPaused);
    if (wasPaused != isPaused) Lifecycle::Each([isPaused](Component& c) { c.OnPause(isPaused); });
}

bool App::Paused() {
    return paused;
}

void App::Quit() {
    quitting = true;
}
bool App::Quitting() {
    return quitting;
}

void App::End() {
    SetFocus(false);
    Lifecycle::Each([](Component& c) { c.OnQuit(); });
    Preferences::SaveShared(/*waits=*/true);
    Scene::UnloadAll();
    // Screens may change preferences when they are destroyed.
    Preferences::SaveShared(/*waits=*/true);
    EventSystem::Reset();
    MainThread::DropPosted();
    focused = true;
    paused = quitting = false;
}

float Time::SmoothDelta() {
    return smoothDelta;
}
double Time::SinceStart() {
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}
double Time::SinceSceneLoad() {
    return Frame::Now() - sceneLoaded;
}
void Time::SceneLoaded() {
    sceneLoaded = Frame::Now();
}

}
