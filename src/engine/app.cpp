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

void App::Step(double seconds, double rested) {
    Frame::Advance(seconds, Time::scale);
    const double idle = std::max(0.0, rested - 1 / 60.0) * Time::scale;
    smoothDelta = Lerp(smoothDelta, Frame::Delta() - float(idle), 0.2f);
    MainThread::RunPosted();
    EventSystem::Run();
    Lifecycle::RunStarts();
    Lifecycle::RunTicks();
    Routines::RunAll(FrameStage::Routines);
    Lifecycle::RunStarts();  // what came since is never seen before its start
    Lifecycle::RunLateTicks();
    Lifecycle::RunStarts();
    Run(Point::Layout);
    Run(Point::Draw);
    Routines::RunAll(FrameStage::End);
    Lifecycle::RunDestroys();
}

void App::SetFocus(bool now) {
    if (std::exchange(focused, now) != now) {
        Lifecycle::Each(
            now ? +[](Component& c) { c.OnFocus(true); } : +[](Component& c) { c.OnFocus(false); });
    }
    if (!now) Preferences::SaveShared();
}

void App::SetPaused(bool now) {
    if (now) SetFocus(false);
    if (std::exchange(paused, now) != now) {
        Lifecycle::Each(
            now ? +[](Component& c) { c.OnPause(true); } : +[](Component& c) { c.OnPause(false); });
    }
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
    Preferences::SaveShared(true);
    Scene::UnloadAll();
    Preferences::SaveShared(true);  // what screens note as they go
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
