// The client's main program. It opens a window, or runs unseen: --screenshot saves what a player would see,
// and --test plays a recorded test.
#include <iostream>

#include "app/startup/game_main.h"
#include "app/startup/game_server.h"
#include "app/startup/service_registration.h"
#include "base/numbers.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/notice.h"
#include "engine/one_window.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "platform/foundation/build_commit.h"
#include "platform/foundation/log_output.h"
#include "platform/games/api/deep_link_route.h"
#include "all_features.h"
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

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

using namespace Lexaro;

namespace {

struct Arguments {
    std::string profile = "player";
    std::string scene;  // a scene to show instead of the game
    std::string link;  // "lexaroqz://PLACE": the place to open
    std::string screenshot;
    std::string test;  // the name of a recorded test, see devtools/harness/harness.h
    std::vector<std::string> commands;
    int width = 0, height = 0;  // pixels; 0: OpenUnseen chooses the size
    int frames = 120;
    bool console = false;
    bool guest = false;

    bool IsUnseen() const { return !screenshot.empty() || !test.empty(); }
};

// The script ./play takes this text out of this file for --help.
constexpr std::string_view usage = R"(
Usage: ./play [LINK] [OPTION VALUE]...

LINK opens a place in the game, for example lexaroqz://LEAGUES. The options are:

  --profile NAME         play as another player, with a separate account and separate settings.
                         Several players can play at the same time. With a new name, "I have an
                         account" on the first screen lists everybody who has played here
  --console on           for developers: the key ` opens a console, which shows the log and takes
                         commands
  --scene ARCHIVE/NAME   show a file of content/archives without the game. What the code fills in
                         stays empty. "--scene gallery" shows the UI parts that screens can use

These options run the game without a window:

  --screenshot FILE.png  save a picture of what the player sees
  --test NAME            play a recorded test. If it fails, the exit code is 1
  --size WIDTHxHEIGHT    the size of the picture or of the test's screen, in pixels

For a screenshot, there are also:

  --guest on             a new player accepts the terms and goes on to the first match
  --run COMMAND          run a command of the console after the start. Can be used several times
  --frames N             wait for so many frames before taking the picture; the default is 120
)";

// Printed if the profile has a window already.
constexpr std::string_view alreadyOpen = R"(
Lexaro Live is open already. If somebody else is playing there, add --profile and your name.
To play a new version, close it and start again. If you can't see it, it is on another desktop.
This closes all your windows of the game: pkill -u $USER -x lexaro
)";

bool IsLink(std::string_view word) {
    return word.starts_with("lexaroqz:");
}

// Returns all words up to the next option or link, so that a name of several words needs no quotes.
std::string ReadName(std::span<char*> argv, size_t& next) {
    std::string name;
    for (; next < argv.size(); ++next) {
        const std::string_view word = argv[next];
        if (word.starts_with("--") || IsLink(word)) break;
        if (!name.empty()) name += ' ';
        name += word;
    }
    return name;
}

std::optional<Arguments> ParseArguments(std::span<char*> argv) {
    constexpr int maxNumber = 8192;
    Arguments arguments;
    for (size_t i = 1; i < argv.size();) {
        std::string_view name = argv[i++];
        if (IsLink(name)) {
            arguments.link = name;
            continue;
        }
        if (name == "--profile") {
            arguments.profile = ReadName(argv, i);
            if (arguments.profile.empty()) return std::nullopt;
            continue;
        }
        std::string_view value = i < argv.size() ? argv[i++] : "";
        bool isValid = !value.empty();
        auto readNumber = [&](std::string_view text, int& to) {
            auto number = ParseNumber<int>(text);
            isValid = isValid && number && *number > 0 && *number <= maxNumber;
            if (isValid) to = *number;
        };
        if (name == "--console") {
            arguments.console = value == "on";
        } else if (name == "--test") {
            arguments.test = value;
        } else if (name == "--guest") {
            arguments.guest = value == "on";
        } else if (name == "--run") {
            arguments.commands.emplace_back(value);
        } else if (name == "--screenshot") {
            arguments.screenshot = value;
        } else if (name == "--tracking_payload") {  // read by Corvane::Analytics
        } else if (name == "--scene") {
            arguments.scene = value == "gallery" ? "gallery/Gallery" : value;
        } else if (name == "--frames") {
            readNumber(value, arguments.frames);
        } else if (size_t x = value.find('x'); name == "--size" && x != value.npos) {
            readNumber(value.substr(0, x), arguments.width);
            readNumber(value.substr(x + 1), arguments.height);
        } else {
            isValid = false;
        }
        if (!isValid) return std::nullopt;
    }
    return arguments;
}

void StartPackages() {
    using namespace Corvane;
    using Sdk = CorvaneServiceFactory;
    using Packages = PackageRegistry;
    auto addCoreServices = [] {
        ServiceBehaviourRegister::Add(Sdk::GetService<BackgroundWork>());
        ServiceBehaviourRegister::Add(Sdk::GetService<CoreApi>());
        ServiceBehaviourRegister::Add(Sdk::GetService<PlayerConsents>());
    };
    auto addRemoteConfig = [] { ServiceBehaviourRegister::Add(Sdk::GetService<RemoteConfig>()); };
    auto fetchDynamicConfig = [] { SdkService<DynamicRemoteConfig>()->Fetch(); };

    // Each has a priority, a name, a version, a start, and what follows when all packages have started.
    Packages::RegisterPackage({1, "core", CoreVersion, addCoreServices});
    Packages::RegisterPackage({20, "analytics", "2.4.3", &Analytics::Init});
    Packages::RegisterPackage({60, "remoteconfig", "3.0.2", addRemoteConfig, fetchDynamicConfig});
    Packages::RegisterPackage({140, "ads", RemoteAds::PackageVersion, &RemoteAds::Register});
    Packages::RegisterPackage({91, "bugsnag", "6.3.4-1.0.1", &ErrorReports::Init});
    Packages::RegisterSilentPackages();
    Packages::Initialize();
    CorvanePlatform::Instance();
}

// Opens a hidden window. A recorded test gets the size at which it was recorded, because its drags are in
// pixels.
void OpenUnseen(const Arguments& arguments) {
    const auto test = arguments.test.empty() ? nullptr : Harness::LoadTest(arguments.test);
    if (arguments.width) {
        Display::OpenHidden(arguments.width, arguments.height);
    } else if (test && test->Width) {
        Display::OpenHidden(test->Width, test->Height);
    } else {
        Display::OpenHidden(366, 650);  // the smallest screen that the game is designed for, at half size
    }
}

// Starts the game, and the game server if none is running. A server that is started for a developer allows
// the console's commands that change the account.
void BeginGame(bool isDeveloper) {
    auto allProfiles = Device::DataFolder().parent_path();
    const auto options = isDeveloper ? std::vector<std::string>{"--developers"} : std::vector<std::string>();
    // This folder lies beside those of the profiles, whose names never contain a dot.
    GameMain::Begin(Make<GameServer>(allProfiles / "server.data", options));
}

void ShowScene(const std::string& address) {
    Scene& scene = Scene::Load(address);
    Scene::SetActive(scene);
    Node& root = *scene.Roots().front();
    if (root.GetFirstInChildren<Canvas>(true)) return;
    // A popup's file has no canvas of its own.
    Node& canvas =
        Template::Parse(R"({"name": "Canvas", "Canvas": {}, "Image": {"color": "paper"}})")->Instantiate();
    root.SetParent(&canvas, false);
}

// Runs one frame in real time, because the game server needs time to answer.
void RunFrame() {
    App::Step(1 / 60.0);
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
}

// Runs frames until the start of the game is complete, for at most 20 seconds. A new player is asked to
// agree to the terms first, and the start waits for the answer: with `acceptsTerms` this function agrees,
// otherwise it returns true at that point. Returns false if the start has failed or isn't over yet.
bool AwaitStart(bool acceptsTerms) {
    Service<IStartupService> startup;
    auto isAskedForConsent = [] {
        return Service<IPopupsService>()->CurrentPopupName() == "ToSAgreementPopUp";
    };
    double lastTime = Time::SinceStart();
    const double deadline = lastTime + 20;
    while (lastTime < deadline && !startup->IsComplete() && startup->State() != StartupState::ERROR) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        const double now = Time::SinceStart();
        const double elapsed = now - std::exchange(lastTime, now);
        App::Step(std::min(elapsed, 0.25));
        if (!isAskedForConsent()) continue;
        if (!acceptsTerms) return true;
        if (Hand::TryFind("Accept") && Hand::Obstacle("Accept").empty()) Hand::Tap("Accept");
    }
    return startup->IsComplete();
}

// Plays a recorded test and prints its results. Throws if the test fails.
void PlayTest(const std::string& name) {
    const auto test = Harness::LoadTest(name);
    if (!test) throw InvalidArgument(Concat("There is no test ", Harness::FileOf(name).string()));
    // The test's screenshots show the game without the developers' tools.
    for (auto* tool : {"ConsoleCanvas", "HarnessCanvas/Feedback"}) {
        Scene::Lasting().Find(tool)->GetOrAdd<CanvasGroup>().alpha = 0;
    }
    const Harness::Results results;
    const auto outcome = std::make_shared<Harness::Outcome>();
    Routines routines;
    for (auto run = routines.Start(Harness::RunTest(test, outcome)); run.IsRunning();) RunFrame();
    std::cout << results.Summary();
    if (!outcome->failure.empty()) throw InvalidOperation(outcome->failure);
}

// Runs a command of the console. It may be one of the server's, which the console knows only some time after
// the start. It may also restart the game, so the new start is awaited.
void RunCommand(const std::string& command, bool acceptsTerms) {
    for (int frame = 0; frame < 60; ++frame) RunFrame();  // a second
    if (!ConsoleService::RunCommand(command)) {
        throw InvalidArgument(Concat("The console can't do \"", command, "\". The log says why"));
    }
    AwaitStart(acceptsTerms);
}

void RunClient(const Arguments& arguments, OneWindow& window) {
    const bool isUnseen = arguments.IsUnseen();
    const bool leadsToPlace =
        arguments.link.empty() || DeepLinkRoute(arguments.link).TopLevelRoute != TopLevelRoute::UNKNOWN;
    if (isUnseen && !leadsToPlace) throw InvalidArgument(Concat("There is no place called ", arguments.link));
    if (isUnseen) {
        OpenUnseen(arguments);
    } else {
        Display::OpenWindow("Lexaro Live");
    }
    RegisterAllFeatures();
    const bool isDeveloper = arguments.console || !arguments.commands.empty() || !arguments.test.empty();
    if (isDeveloper) ConsoleService::Start();
    StartPackages();
    if (!arguments.link.empty()) Corvane::SdkService<Corvane::CoreApi>()->OpenLink(arguments.link);
    if (arguments.scene.empty()) {
        BeginGame(isDeveloper);
    } else {
        RegisterMain();
        // Otherwise the start of the game registers the clock.
        CommonServiceFactory::Register<IClock, Clock>();
        ShowScene(arguments.scene);
    }
    if (!isUnseen) {
        Display::Run();
        window.Close();
        return GameMain::PrepareToQuit();
    }
    bool hasStarted = !arguments.scene.empty() || AwaitStart(arguments.guest);
    if (hasStarted && !arguments.test.empty()) return PlayTest(arguments.test);
    for (auto& command : arguments.commands) RunCommand(command, arguments.guest);
    for (int i = 0; i < arguments.frames; ++i) RunFrame();
    if (!arguments.screenshot.empty()) Display::SaveScreenshot(arguments.screenshot);
    if (!hasStarted) {
        throw InvalidOperation(Concat("The start has not come to its end",
            arguments.screenshot.empty() ? "" : "; the picture shows why"));
    }
}

// Closes the window first, so that the player doesn't have to wait. The services hand their last work to the
// background worker when the program ends, so the worker is stopped after them.
void ShutDown() {
    Display::Close();
    App::ShutDown();
    // This saves the last analytics events.
    if (auto analytics = Corvane::CorvaneServiceFactory::GetServiceIfExists<Corvane::Analytics>()) {
        analytics->OnApplicationQuit();
    }
    Corvane::SdkService<Corvane::BackgroundWork>()->GracefulShutdown();
    Main::ShutDown();
    Notice::RemoveAll();
    LogOutput::Close();
}

// Ends the program without destroying static objects, because other threads may still use them. For example,
// the pool may be loading a word list.
[[noreturn]] void End(int result) {
    std::cout.flush();
#if __has_feature(address_sanitizer)
    __lsan_do_leak_check();  // std::_Exit doesn't look for leaks
#endif
    std::_Exit(result);
}

}

int main(int argc, char** argv) {
    System::SetArguments(argc, argv);
    if (argc == 2 && argv[1] == std::string_view("--help")) {
        std::cout << usage.substr(1);
        return 0;
    }
    auto arguments = ParseArguments({argv, size_t(argc)});
    if (!arguments) {
        std::cerr << usage.substr(1);
        return 2;
    }
    Device::SetProfile(arguments->profile);
    if (arguments->IsUnseen()) setenv("SDL_AUDIODRIVER", "dummy", 1);  // no sound either
    auto reportFailure = [&](const std::exception& failure) {
        std::cerr << "lexaro: " << failure.what() << "\n";
        if (!arguments->IsUnseen()) Display::ShowFailure("Lexaro Live can't start", failure.what());
        return 1;
    };
    try {
        OneWindow window(Device::DataFolder(), arguments->link);
        const bool isUnseen = arguments->IsUnseen();
        if (!window.IsFirst() && isUnseen) {
            throw InvalidOperation(
                "This player is in a window already. Close it, or choose another --profile");
        }
        if (!window.IsFirst()) {
            if (arguments->link.empty()) {
                std::cerr << alreadyOpen.substr(1);
            }
            return 0;
        }
        // An unseen run can't open links for programs that are started meanwhile.
        if (isUnseen) window.Close();
        window.OnStartedAgain([](const Text& link) {
            Display::BringToFront();
            if (!link.Empty()) Corvane::SdkService<Corvane::CoreApi>()->OpenLink(link);
        });
        LogOutput::Open(Device::DataFolder() / "log");
        LogOutput::NoteStart(BuildCommit().View());
        if (!isUnseen) System::RegisterForLinks("lexaroqz", arguments->profile);
        int result = 0;
        try {
            RunClient(*arguments, window);
        } catch (const std::exception& failure) {
            result = reportFailure(failure);
        }
        window.Close();
        ShutDown();
        End(result);
    } catch (const std::exception& failure) {
        End(reportFailure(failure));
    }
}
