#include "app/startup/game_main.h"

#include "app/lobby/deep_links.h"
#include "app/popups/api/app_state_popups.h"
#include "app/startup/game_server.h"
#include "app/startup/service_registration.h"
#include "app/startup/tab_frame.h"
#include "engine/canvas.h"
#include "engine/dialog.h"
#include "engine/display.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/mvvm/client_clock.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/measured_step.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/network/network_service.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

GameMain& GameMain::Begin(Ref<GameServer> server) {
    RegisterMain();
    CommonServiceFactory::Register<IClock>(Make<ClientClock>(Make<EngineClock>()));
    CommonServiceFactory::Register<GameServer>(std::move(server));
    ShowLoadingScreen();
    return Node::New("Main", /*parent=*/nullptr, /*rect=*/false).Add<GameMain>();
}

void GameMain::ShowLoadingScreen() {
    constexpr const char* screen = "app/loading/Loading";
    std::optional<MeasuredStep> step("GameLoaderService.LoadGameLoader");
    // Scene::Load uses this template, too. It is loaded here only to measure the two steps separately.
    const auto file = Assets::Load<Template>(screen);
    step.reset();
    step.emplace("GameLoaderService.CreateGameLoader");
    Scene& loading = Scene::Load(screen);
    step.reset();
    Scene::SetActive(loading);
    std::vector<Scene*> others;
    for (auto& scene : Scene::All()) {
        if (scene.get() != &loading && scene.get() != &Scene::Lasting()) others.push_back(scene.get());
    }
    for (auto* scene : others) Scene::Unload(*scene);
}

void GameMain::PrepareToQuit() {
    auto startup = CommonServiceFactory::GetServiceIfExists<IStartupService>();
    // During the start there is nothing to save, and removing a question would make the start fail.
    if (!startup || !startup->IsComplete()) return;
    Service<IPopupsService>()->OnTearDown();
    if (auto live = CommonServiceFactory::GetServiceIfExists<ILivePVPService>()) live->Quit();
    Routines routines;
    double last = Time::SinceStart();
    const auto telling = routines.Start(SendPendingRequests());
    while (telling.IsRunning()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        const double now = Time::SinceStart();
        const double elapsed = now - last;
        last = now;
        App::Step(elapsed);
    }
}

Routine GameMain::SendPendingRequests() {
    constexpr double maxSeconds = 1;
    Service<NetworkService> network;
    co_await NextFrame();  // some popups send a request when they are destroyed
    network->Flush();
    co_await Until([network] { return network->IsIdle(); }, maxSeconds);
}

// The boot clock goes on while the machine sleeps, the monotonic clock doesn't.
static double SecondsAslept() {
    timespec withSleep{}, without{};
    clock_gettime(CLOCK_BOOTTIME, &withSleep);
    clock_gettime(CLOCK_MONOTONIC, &without);
    return double(withSleep.tv_sec - without.tv_sec) + double(withSleep.tv_nsec - without.tv_nsec) * 1e-9;
}

// Popups can be covered by an advert, a dialog or the loading cover.
static bool ArePopupsCovered() {
    const auto hits = EventSystem::RaycastAll(Screen::Size() / 2);
    return !hits.empty() &&
        hits[0].component->node->GetInParents<Canvas>()->Root().sortingLayer > SortingLayer::Popups;
}

// Asks in a dialog, which is in front of everything. Returns true if the dialog is open already and the
// player has closed the window again, but not if that was only a double click.
static bool ConfirmInDialog(const LocalizableString& message) {
    constexpr double doubleClickSeconds = 0.5;
    static std::optional<double> askedAt;  // set while the dialog is open
    if (askedAt) return Time::Unscaled() - *askedAt > doubleClickSeconds;
    askedAt = Time::Unscaled();
    const std::vector<Text> buttons = {
        "MENU_KEEP_PLAYING"_text.Localize(), "QUIT_APP_ACCEPT"_text.Localize()};
    Dialog::Show(
        "QUIT_APP_TITLE"_text.Localize(), message.Localize(), buttons, [](std::optional<size_t> chosen) {
            askedAt = {};
            if (chosen == 1) App::Quit();
        });
    return false;
}

// Called when the player closes the window. Returns whether the program may end. If the player would lose
// something, a question opens first. Closing the window again while the question is open confirms it, unless
// this is the second click of a double click.
static bool ConfirmClose() {
    static bool isOpening = false;
    static Weak<PopupContent> openQuestion;
    auto popups = CommonServiceFactory::GetServiceIfExists<IPopupsService>();
    if (!popups || !Service<IStartupService>()->IsComplete()) return true;
    const bool losesByLeaving = IsLeavingCostly();
    if (!losesByLeaving && !MayRunOutOfTime()) return true;
    auto question = Make<QuitAppPopupContent::Config>();
    if (popups->CurrentPopupName() == question->assetName) {
        return !openQuestion || !openQuestion->PopupSkeleton->IsAnimating();
    }
    if (losesByLeaving) question->Message = CostOfLeaving();
    if (ArePopupsCovered()) return ConfirmInDialog(question->Message);
    if (std::exchange(isOpening, true)) return false;
    popups->OpenPopup(
        question, /*forceNew=*/true,
        [](PopupContent* opened) {
            isOpening = false;
            openQuestion = opened;
            if (!opened) App::Quit();
        },
        /*ignorePause=*/true);
    return false;
}

void GameMain::OnCreated() {
    Main::OnCreated();
    Display::AskBeforeClosing(&ConfirmClose);
    _secondsAslept = SecondsAslept();
    int order = 0;
    for (auto [place, name] : {std::pair{&popupsCanvas, "Popups"}, {&tooltipCanvas, "Tooltips"},
             {&ftueCanvas, "Ftue"}, {&toastCanvas, "Toasts"}}) {
        *place = &Node::New(Concat(name, "Canvas"), node);
        auto& canvas = (*place)->Add<Canvas>();
        canvas.sortingLayer = SortingLayer::Popups;
        canvas.sortingOrder = 1000 * order;
        ++order;
    }
    node->Add<TabFrame>();
}

void GameMain::OnStarted() {
    Service<IAnalyticsEventApi>()->TrackAppOpen(nullptr);
    Service<IStartupService>()->Initialize();
}

void GameMain::OnTick() {
    Clock::Instance()->Update();
    const double before = std::exchange(_secondsAslept, SecondsAslept());
    const double lastSleep = _secondsAslept - before;
    if (lastSleep > 1) {
        Clock::Instance()->Sync();
        _pauses.HandleSleep(TimeSpan::FromSeconds(lastSleep));
    }
    Main::OnTick();
}

void GameMain::OnPause(bool paused) {
    Clock::Instance()->Sync();
    Clock::Instance()->Update();
    _pauses.PauseEvent(paused);
}

void GameMain::OnQuit() {
    ApplicationQuitEvent::Raise();
}

}
