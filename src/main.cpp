// The client. Without arguments it opens a window; with --screenshot it runs unseen, and saves what a player would see.
#include <iostream>

#include "app/startup/game_main.h"
#include "app/startup/game_server.h"
#include "app/startup/service_registration.h"
#include "base/numbers.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/one_window.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "platform/foundation/log_output.h"
#include "platform/games/api/deep_link_route.h"
#include "rooms.h"
#include "sdk/ads/remote_ads.h"
#include "sdk/analytics/analytics.h"
#include "sdk/care/error_reports.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/config/remote_config.h"
#include "sdk/core/background_work.h"
#include "sdk/core/consent.h"
#include "sdk/core/core_api.h"
#include "sdk/core/corvane_platform.h"
#include "sdk/core/package_registry.h"
#include "sdk/core/service_factory.h"
#include "devtools/harness/results.h"

using namespace Lexaro;

namespace {

struct Arguments {
    std::string profile = "player";
    std::string scene;  // none: the game
    std::string link;  // "lexaroqz://…": the place to open
    std::string screenshot;
    std::string test;  // one that developers have recorded (devtools/harness/harness.h)
    std::vector<std::string> commands;
    int width = 0, height = 0;  // 0: as OpenUnseen has it
    int frames = 120;
    bool console = false;
    bool guest = false;

    bool IsUnseen() const { return !screenshot.empty() || !test.empty(); }
};

// `./play --help` reads it here.
constexpr std::string_view usage = R"(
lexaro [lexaroqz://PLACE] [--profile NAME] [--console on] [--scene gallery|ARCHIVE/NAME] [--test NAME [--size WIDTHxHEIGHT]]
       [--screenshot FILE.png [--size WIDTHxHEIGHT] [--frames N] [--guest on] [--run COMMAND]...]
  --profile  plays as somebody else, with an account and settings of his own; several can play at once
  --console  for developers: the key ` shows the log and takes commands
  --scene    shows a file of content/archives without the game: what the code fills in stays empty
  --test     plays a recorded test, unseen, and ends; what has failed is the program's result
  --frames   for the screenshot: so many after the start is over
  --guest    for the screenshot: a new player agrees to the terms and goes on to his first match
  --run      for the screenshot: a command of the console, once the game has started
)";

std::optional<Arguments> Read(std::span<char*> said) {
    Arguments arguments;
    for (size_t i = 1; i < said.size(); i += 2) {
        if (std::string_view(said[i]).starts_with("lexaroqz:")) {
            arguments.link = said[i--];
            continue;
        }
        std::string_view name = said[i], value = i + 1 < said.size() ? said[i + 1] : "";
        bool good = !value.empty();
        auto number = [&](std::string_view text, int& to) {
            auto parsed = ParseNumber<int>(text);
            good = good && parsed && *parsed > 0 && *parsed <= 8192;
            if (good) to = *parsed;
        };
        if (name == "--profile") {
            arguments.profile = value;
        } else if (name == "--console") {
            arguments.console = value == "on";
        } else if (name == "--test") {
            arguments.test = value;
        } else if (name == "--guest") {
            arguments.guest = value == "on";
        } else if (name == "--run") {
            arguments.commands.emplace_back(value);
        } else if (name == "--screenshot") {
            arguments.screenshot = value;
        } else if (name == "--tracking_payload") {  // the analytics read it
        } else if (name == "--scene") {
            arguments.scene = value == "gallery" ? "gallery/Gallery" : value;
        } else if (name == "--frames") {
            number(value, arguments.frames);
        } else if (size_t x = value.find('x'); name == "--size" && x != value.npos) {
            number(value.substr(0, x), arguments.width);
            number(value.substr(x + 1), arguments.height);
        } else {
            good = false;
        }
        if (!good) return std::nullopt;
    }
    return arguments;
}

void StartPackages() {
    using namespace Corvane;
    using Sdk = CorvaneServiceFactory;
    using Packages = PackageRegistry;
    Packages::RegisterPackage({1, "core", CoreVersion, [] {
                                   ServiceBehaviourRegister::Add(Sdk::GetService<BackgroundWork>());
                                   ServiceBehaviourRegister::Add(Sdk::GetService<CoreApi>());
                                   ServiceBehaviourRegister::Add(Sdk::GetService<PlayerConsents>());
                               }});
    Packages::RegisterPackage({20, "analytics", "2.4.3", &Analytics::Init});
    Packages::RegisterPackage(
        {60, "remoteconfig", "3.0.2", [] { ServiceBehaviourRegister::Add(Sdk::GetService<RemoteConfig>()); },
            [] { SdkService<DynamicRemoteConfig>()->Fetch(); }});
    Packages::RegisterPackage({140, "ads", RemoteAds::Version, &RemoteAds::Register});
    Packages::RegisterPackage({91, "bugsnag", "6.3.4-1.0.1", &ErrorReports::Init});
    Packages::RegisterSilentPackages();
    Packages::Initialize();
    CorvanePlatform::Instance();
}

// A recorded test has the room in which it was recorded: what it drags goes so many pixels.
void OpenUnseen(const Arguments& arguments) {
    const auto test = arguments.test.empty() ? nullptr : Harness::Load(arguments.test);
    if (arguments.width) {
        Display::OpenHidden(arguments.width, arguments.height);
    } else if (test && test->Width) {
        Display::OpenHidden(test->Width, test->Height);
    } else {
        Display::OpenHidden(366, 650);
    }
}

// The server of this machine lets developers do more, if it is one of them who starts it.
void BeginGame(bool isDeveloper) {
    auto allProfiles = Device::DataFolder().parent_path();
    const auto options = isDeveloper ? std::vector<std::string>{"--developers"} : std::vector<std::string>();
    // no profile has a dot in its name
    GameMain::Begin(Make<GameServer>(allProfiles / "server.data", options));
}

void ShowScene(const std::string& address) {
    Scene& scene = Scene::Load(address);
    Scene::SetActive(scene);
    Node& root = *scene.Roots().front();
    if (root.GetFirstInChildren<Canvas>(true)) return;
    Node& canvas = Template::Parse(R"({"name": "Canvas", "Canvas": {}, "Image": {"color": "paper"}})")
                       ->Instantiate();  // a popup comes without
    root.SetParent(&canvas, false);
}

// In real time: the server has to answer, and clocks run.
void StepOnce() {
    App::Step(1 / 60.0);
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
}

// As soon as the server answers it goes on. A new player is welcomed first, and the start waits for his answer: as a guest he is
// led on.
bool AwaitStart(bool isGuest) {
    Service<IStartupService> startup;
    auto isWelcomed = [] { return Service<IPopupsService>()->CurrentPopupName() == "ToSAgreementPopUp"; };
    double last = Time::SinceStart();
    for (const double end = last + 20;
        last < end && !startup->IsComplete() && startup->State() != StartupState::ERROR;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        const double now = Time::SinceStart();
        App::Step(std::min(now - std::exchange(last, now), 0.25));
        if (!isWelcomed()) continue;
        if (!isGuest) return true;
        if (Hand::TryFind("Accept") && Hand::Obstacle("Accept").empty()) Hand::Tap("Accept");
    }
    return startup->IsComplete();
}

void Play(const std::string& name) {
    const auto test = Harness::Load(name);
    if (!test) throw InvalidArgument(Concat("There is no test ", Harness::FileOf(name).string()));
    for (auto* tool : {"ConsoleCanvas", "HarnessCanvas/Feedback"}) {  // its pictures show the game alone
        Scene::Lasting().Find(tool)->GetOrAdd<CanvasGroup>().alpha = 0;
    }
    const Harness::Results results;
    const auto outcome = std::make_shared<Harness::Outcome>();
    Routines routines;
    for (auto run = routines.Start(Harness::Run(test, outcome)); run.Running();) StepOnce();
    std::cout << results.Summary();
    if (!outcome->failure.empty()) throw InvalidOperation(outcome->failure);
}

// It may be one of the server's, whose list comes after the start; and it may start the game anew.
void Obey(const std::string& command, bool isGuest) {
    for (int i = 0; i < 60; ++i) StepOnce();
    if (!ConsoleService::Obey(command)) {
        throw InvalidArgument(Concat("The console can't do \"", command, "\". The log says why"));
    }
    AwaitStart(isGuest);
}

void Run(const Arguments& arguments, OneWindow& window) {
    const bool hidden = arguments.IsUnseen();
    const bool isPlace =
        arguments.link.empty() || DeepLinkRoute(arguments.link).TopLevelRoute != TopLevelRoute::UNKNOWN;
    if (hidden && !isPlace) throw InvalidArgument(Concat("There is no place called ", arguments.link));
    if (hidden) {
        OpenUnseen(arguments);
    } else {
        Display::OpenWindow("Lexaro Live");
    }
    RegisterRooms();
    const bool isDeveloper = arguments.console || !arguments.commands.empty() || !arguments.test.empty();
    if (isDeveloper) ConsoleService::Begin();
    StartPackages();
    if (!arguments.link.empty()) Corvane::SdkService<Corvane::CoreApi>()->OpenLink(arguments.link);
    if (arguments.scene.empty()) {
        BeginGame(isDeveloper);
    } else {
        RegisterMain();
        CommonServiceFactory::Register<IClock, Clock>();  // goes on without a game
        ShowScene(arguments.scene);
    }
    if (!hidden) {
        Display::Run();
        window.Close();
        return GameMain::TakeLeave();
    }
    bool started = !arguments.scene.empty() || AwaitStart(arguments.guest);
    if (started && !arguments.test.empty()) return Play(arguments.test);
    for (auto& command : arguments.commands) Obey(command, arguments.guest);
    for (int i = 0; i < arguments.frames; ++i) StepOnce();
    if (!arguments.screenshot.empty()) Display::SaveScreenshot(arguments.screenshot);
    if (!started) {
        throw InvalidOperation(Concat("The start has not come to its end",
            arguments.screenshot.empty() ? "" : "; the picture shows why"));
    }
}

// The window goes at once. What the services have still to write when they hear of the end is written before the worker goes.
void End() {
    Display::Close();
    App::End();
    // the last reports
    if (auto analytics = Corvane::CorvaneServiceFactory::GetServiceIfExists<Corvane::Analytics>()) {
        analytics->OnApplicationQuit();
    }
    Corvane::SdkService<Corvane::BackgroundWork>()->GracefulShutdown();
    Main::ShutDown();
    LogOutput::Close();
}

}

int main(int count, char** said) {
    System::SetArguments(count, said);
    auto arguments = Read({said, size_t(count)});
    if (!arguments) {
        std::cerr << usage.substr(1);
        return 2;
    }
    Device::SetProfile(arguments->profile);
    if (arguments->IsUnseen()) setenv("SDL_AUDIODRIVER", "dummy", 1);  // nor heard
    auto fail = [&](const std::exception& failure) {
        std::cerr << "lexaro: " << failure.what() << "\n";
        if (!arguments->IsUnseen()) Display::ShowFailure("Lexaro Live can't start", failure.what());
        return 1;
    };
    try {
        OneWindow window(Device::DataFolder(), arguments->link);
        const bool hidden = arguments->IsUnseen();
        if (!window.IsFirst() && hidden) {
            throw InvalidOperation("This player is in a window already: take a picture of another --profile");
        }
        if (!window.IsFirst()) {
            if (arguments->link.empty()) {
                std::cerr << "Lexaro Live is open already. To play what is new, close it and start again.\n";
            }
            return 0;
        }
        if (hidden) window.Close();
        window.OnStartedAgain([](const Text& link) {
            Display::BringToFront();
            if (!link.Empty()) Corvane::SdkService<Corvane::CoreApi>()->OpenLink(link);
        });
        LogOutput::Open(Device::DataFolder() / "log");
        if (!hidden) System::TakeLinks("lexaroqz", arguments->profile);
        int result = 0;
        try {
            Run(*arguments, window);
        } catch (const std::exception& failure) {
            result = fail(failure);
        }
        window.Close();
        End();
        return result;
    } catch (const std::exception& failure) {
        return fail(failure);
    }
}
