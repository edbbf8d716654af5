// The whole start, screen included, against the real game server.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/startup/auth_service.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/game_main.h"
#include "app/startup/game_server.h"
#include "app/startup/service_registration.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/scene.h"
#include "framework/shell/api/teardown_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/testing.h"
#include "platform/games/session_service.h"
#include "rooms.h"
#include "server/testing.h"

using namespace Lexaro;
using enum StartupState;
using States = std::vector<StartupState>;

namespace {

const States all{REGISTER_SERVICES_ENTER, REGISTER_SERVICES_EXIT, REGISTER_EVENTS_ENTER, REGISTER_EVENTS_EXIT, INIT_KD_ENTER, INIT_KD_EXIT,
                 INIT_ANONYMOUS_SERVICES_ENTER, INIT_ANONYMOUS_SERVICES_EXIT, INIT_SESSION_ENTER, INIT_SESSION_EXIT, LOAD_CONFIGS_ENTER,
                 LOAD_CONFIGS_EXIT, AUTH_ENTER, AUTH_EXIT, INIT_PROFILE, NAVIGATION, COMPLETE};

struct Startup : testing::Test {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    States states;
    Connection listening;
    Ref<IStartupService> startup;
    std::map<StartupState, std::function<void()>> at;  // what happens when a state begins

    Startup() {
        std::filesystem::remove_all(Device::DataFolder());
        Preferences::Shared().DeleteAll();
        RegisterRooms();
        Display::OpenHidden(366, 650);
    }
    ~Startup() override {
        End();
        std::filesystem::remove_all(folder);
    }
    void Begin() {
        states.clear();
        listening = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
            states.push_back(e.State);
            if (auto found = at.extract(e.State)) found.mapped()();
        });
        GameMain::Begin(Make<GameServer>(folder, std::vector<std::string>{"--test"}));
        startup = CommonServiceFactory::GetService<IStartupService>();
    }
    void End() {
        startup = nullptr;
        App::End();
        Main::ShutDown();
        Testing::Reset();
    }
    void RunTo(StartupState state) {
        int left = 500'000;  // some minutes of the game's time
        for (; startup->State() != state && left > 0; --left) Frames(1);
        ASSERT_GT(left, 0) << "It stays in state " << EnumName(startup->State()).Str();
    }
    static void Frames(int count) {
        for (; count > 0; --count) App::Step(0.0005), std::this_thread::yield();
    }
    void Server(const std::string& parameters) {
        auto url = CommonServiceFactory::GetService<NetworkService>()->BaseUrl;
        EXPECT_EQ(Server::Testing::Http("POST", Concat(url, "/test?", parameters)).status, 200);
    }
    static std::string Message() { return Hand::Find("Message").Get<Label>()->text->Str(); }
    static int UserId() { return CommonServiceFactory::GetService<UserService>()->User->Id; }
    static int Nodes() {
        int count = 0;
        for (auto& scene : Scene::All()) {
            for (auto& root : scene->Roots()) root->Walk([&](Node&) { return ++count, true; });
        }
        return count;
    }
};

}

TEST_F(Startup, TheLoadingScreensTilesFallIntoPlace) {
    RegisterMain();
    GameMain::ShowLoadingScreen();
    auto lastTile = [] { return Display::Picture().Row(650 - 1 - 391)[292]; };  // a free place on it
    for (int i = 0; i < 10; ++i) App::Step(0.05);
    EXPECT_GT(lastTile().g, lastTile().r);  // the backdrop
    for (int i = 0; i < 20; ++i) App::Step(0.05);
    EXPECT_GT(lastTile().r, 200);
    EXPECT_GT(lastTile().r, lastTile().b + 60);
}

TEST_F(Startup, SignsTheDeviceInAndKnowsItAgain) {
    Begin();
    RunTo(COMPLETE);
    EXPECT_EQ(states, all);
    int me = UserId();
    EXPECT_GT(me, 0);
    EXPECT_EQ(CommonServiceFactory::GetService<ILexaroProfileService>()->PrimaryLanguage(), GameLocale::English_US);
    Frames(1);
    EXPECT_THAT(Message(), testing::StartsWith("Welcome, "));
    while (!CommonServiceFactory::GetService<SessionService>()->IsSessionOpen()) Frames(1);

    End();
    Begin();
    RunTo(COMPLETE);
    EXPECT_EQ(UserId(), me);
}

TEST_F(Startup, SaysWhatIsWrongAndTriesAgain) {
    at[INIT_KD_EXIT] = [this] { Server("route=config&faults=garbage,garbage,garbage,garbage,garbage,garbage"); };
    Begin();
    RunTo(ERROR);
    Frames(1);
    EXPECT_EQ(Message(), "The game server's answer makes no sense.");
    Server("route=none&faults=503");
    Hand::Tap("Retry");
    RunTo(COMPLETE);
    States expected(all.begin(), all.begin() + 11);
    expected.push_back(ERROR);
    expected.insert(expected.end(), all.begin() + 10, all.end());
    EXPECT_EQ(states, expected);
}

TEST_F(Startup, WhoeverIsNotLetInSignsInAnew) {
    at[INIT_KD_EXIT] = [this] { Server("route=users&faults=garbage"); };
    Begin();
    RunTo(ERROR);
    Frames(1);
    EXPECT_EQ(Message(), "The game server doesn't let you in.");
    Hand::Tap("Retry");
    RunTo(COMPLETE);
    EXPECT_EQ(std::ranges::count(states, INIT_SESSION_ENTER), 2);
}

TEST_F(Startup, GoesOnByItselfOnceTheServerIsBack) {
    for (const char* fault : {"569", "die"}) {
        at[INIT_KD_EXIT] = [&] { Server(Concat("route=config&faults=", fault)); };
        Begin();
        RunTo(COMPLETE);
        End();
        std::filesystem::remove_all(Device::DataFolder());
    }
    Begin();
    at[INIT_KD_EXIT] = [] {
        DomainEvents::Raise(ConnectivityChangedEvent{false, "test"});
        EXPECT_EQ(Message(), "The game server doesn't answer. Still trying…");
        DomainEvents::Raise(MaintenanceModeEvent{true, nullptr});
        EXPECT_EQ(Message(), "The game server is being looked after. Please come back in a little while.");
        DomainEvents::Raise(MaintenanceModeEvent{true, "Back at noon"});
        EXPECT_EQ(Message(), "Back at noon");
    };
    RunTo(COMPLETE);
}

TEST_F(Startup, BeginsAnewWithoutLeavingAnythingBehind) {
    Begin();
    RunTo(COMPLETE);
    Frames(1000);
    int me = UserId(), nodes = Nodes();
    auto restart = [&](bool clearDiskCache) {
        states.clear();
        CommonServiceFactory::GetService<ITeardownService>()->Teardown("test", clearDiskCache);
        EXPECT_EQ(states, States{UNKNOWN});
        RunTo(COMPLETE);
        States expected(all.begin() + 6, all.end());
        expected.insert(expected.begin(), UNKNOWN);
        EXPECT_EQ(states, expected);
        Frames(1000);
        EXPECT_EQ(Nodes(), nodes);
        EXPECT_EQ(UserId(), me);
    };
    restart(false);
    restart(true);
}
