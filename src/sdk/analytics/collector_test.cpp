/*
 * Tests event reporting, player consents and remote settings between the SDK's services and a test
 * server. The fixture removes what earlier tests have stored, so that no test depends on another.
 * A test typically sets the services to work, gives them the address with SetAddress(), and lets
 * Run() step frames until the result shows. What the server has received is read from the files in
 * its folder, not from the client's own state.
 */
#include <gtest/gtest.h>

#include <future>

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "engine/preferences.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/testing.h"
#include "sdk/analytics/analytics.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/config/remote_config.h"
#include "sdk/core/background_work.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "sdk/core/shared_fact.h"
#include "server/core/testing.h"

using namespace Corvane;

namespace {

// Starts the SDK's services as in a new installation. They don't know the server's address yet.
struct Reporting : testing::Test {
    Lexaro::Server::Testing::TestServer server;

    Reporting() {
        // Preferences and the two storage folders outlive a test, and the services are shared by
        // the whole process. All of them have to be reset here.
        Engine::Preferences::Shared().DeleteAll();
        std::filesystem::remove_all(GetMountPointForLocalPersistentStorage("zintera-analytics")
                .ConvertRelativeMountPointPathToFullPath(""));
        std::filesystem::remove_all(GetMountPointForLocalPersistentStorage("zintera-remoteconfig")
                .ConvertRelativeMountPointPathToFullPath(""));
        CorvaneServiceFactory::ShutDownAll();
    }
    // Members are destroyed after this body, so the services end while the server still exists.
    ~Reporting() override { CorvaneServiceFactory::ShutDownAll(); }

    static void Run(const std::function<bool()>& until) { Kindrel::Testing::RunUntil(until, 0.1); }
    // The events with this name that the server has received.
    std::vector<Value> ReceivedEvents(const Text& name) const {
        std::vector<Value> events;
        // A missing file counts as no events. Without a line break, rfind() returns npos, and npos
        // + 1 wraps around to 0, which leaves nothing to parse.
        auto file = ReadFile(server.Folder() / "events.jsonl").value_or(Bytes());
        // Drops the last line if the server is still writing it.
        file.resize(AsChars(file).rfind('\n') + 1);
        for (auto& line : Split(AsChars(file), "\n", true)) {
            if (Value event = ParseJson(line); event["name"] == Value(name)) events.push_back(event);
        }
        return events;
    }
};

}

TEST_F(Reporting, EveryEventArrivesOnceOverABadConnection) {
    std::string faults;
    // Makes a list of 50 entries, of which 20 are ok. The others force the client to repeat
    // requests.
    for (int i = 0; i < 10; ++i) faults += "503,cut,ok,garbage,ok,";
    server.Set("route=event&faults=" + faults);
    SdkService<UserIdProvider>()->Set("7");
    SdkService<Analytics> analytics;
    analytics->Start();
    // The number differs in each event, so that a lost one can be told from one that arrived
    // twice.
    for (int i = 0; i < 1000; ++i) analytics->Track(EventType::Game, "move", {{"number", i}, {"game", "g"}});
    // The events are stored, although the server's address isn't known yet.
    analytics->OnApplicationPause(true);
    SdkService<ServiceHost>()->SetAddress(server.Url());

    Run([&, frame = 0]() mutable {
        ++frame;
        // After several failures, the client stops sending. This makes it try again.
        if (frame % 300 == 0) analytics->OnApplicationPause(false);
        // ReceivedEvents() parses the whole file, so it is called only in every 100th frame.
        return frame % 100 == 0 && ReceivedEvents("move").size() >= 1000;
    });

    std::set<int> numbers;
    for (auto& event : ReceivedEvents("move")) {
        numbers.insert(event["parameters"]["number"].To<int>());
        // Within a batch, a later move needs to carry only its changed number. The game must still
        // be there after the server has restored the event from the earlier one.
        EXPECT_EQ(event["parameters"]["game"], Value("g"));
        EXPECT_EQ(event["user"], Value("7"));
        EXPECT_EQ(event["device"], Value(SdkService<DeviceTokenProvider>()->Get()));
    }
    // 1000 different numbers mean that no event was lost, and a total of 1000 means that none
    // arrived twice.
    EXPECT_EQ(numbers.size(), 1000u);
    EXPECT_EQ(ReceivedEvents("move").size(), 1000u);
    EXPECT_EQ(ReceivedEvents("sys.install").size(), 1u);
}

TEST_F(Reporting, AnInstallationIsCountedAlthoughItsFirstStartCrashes) {
    // Created directly instead of through SdkService, so that the test can destroy this instance
    // and start a second one.
    auto crashing = Make<Analytics>();
    crashing->Start();
    crashing->OnApplicationPause(true);
    SdkService<UserIdProvider>()->Set("7");
    // From now on, later starts don't report the installation.
    Run([] { return Engine::Preferences::Shared().GetInt("Corvane.Analytics.InstallTracked") != 0; });
    // OnApplicationQuit() isn't called, as in a crash. No address was known until now, so the
    // installation event can reach the server only from what was stored.
    crashing = nullptr;

    SdkService<ServiceHost>()->SetAddress(server.Url());
    auto next = Make<Analytics>();
    next->Start();
    Run([&] { return !ReceivedEvents("sys.install").empty(); });
    const auto installations = ReceivedEvents("sys.install");
    ASSERT_EQ(installations.size(), 1u);
    // The user id was set after Start(), and the event must contain it nevertheless.
    EXPECT_EQ(installations[0]["user"].ToText(), "7");
    EXPECT_EQ(installations[0]["parameters"]["user_id"].ToText(), "7");
}

TEST_F(Reporting, NothingIsReportedWithoutConsent) {
    Lexaro::Server::Testing::Client player(server);
    // The consent is kept by the server for a registered player, so this test needs a real account
    // and its session token instead of an invented id.
    const Text userId = Concat(player.Register()->Id);
    SdkService<UserIdProvider>()->Set(userId);
    SdkService<ServiceHost>()->SessionHeader = [&] {
        return std::pair(std::string("X-Kindrel-SessionToken"), player.token);
    };
    SdkService<ServiceHost>()->SetAddress(server.Url());

    SdkService<PlayerConsents> consents;
    consents->Set(ConsentKind::DataSharing, false);
    // The second round checks that the refusal also holds for a new Analytics instance.
    for (int start = 0; start < 2; ++start) {
        auto analytics = Make<Analytics>();
        analytics->Start();
        for (int i = 0; i < 40; ++i) analytics->Track(EventType::Game, "move", {});
        // Events would arrive within these frames.
        for (int frame = 0; frame < 2000; ++frame) {
            // Steps don't wait for real time, so yielding gives the other threads a chance to run.
            // Otherwise the check below could pass just because nothing had been sent yet.
            Frame::Step(0.1);
            std::this_thread::yield();
        }
        analytics->OnApplicationQuit();
    }
    // The server's file holds events of all names, so its absence also rules out those that
    // Analytics sends by itself.
    EXPECT_FALSE(std::filesystem::exists(server.Folder() / "events.jsonl"));

    // The player's choice also applies to other devices.
    Run([&] { return std::filesystem::exists(server.Folder() / "consents.json"); });
    // Without the preferences, the local copy of the choice is gone. A new PlayerConsents then
    // behaves as on another device: it assumes consent until the server's answer arrives after
    // Start().
    Engine::Preferences::Shared().DeleteAll();
    SdkService<UserIdProvider>()->Set(userId);
    PlayerConsents elsewhere;
    EXPECT_TRUE(elsewhere.IsGranted(ConsentKind::DataSharing));
    elsewhere.Start();
    Run([&] { return !elsewhere.IsGranted(ConsentKind::DataSharing); });
}

TEST_F(Reporting, EachPlayerDecidesAboutTheirOwnEvents) {
    SdkService<UserIdProvider> player;
    SdkService<PlayerConsents> consents;
    SdkService<Analytics> analytics;
    SdkService<BackgroundWork> disk;
    SdkService<ServiceHost>()->SetAddress(server.Url());
    player->Set("7");
    analytics->Track(EventType::Game, "move", {});

    // The disk is so slow that the second player signs in before anything has been stored.
    std::promise<void> otherWork;
    // Blocks the background work until the promise is fulfilled. Player 7's event is therefore
    // still unsaved when the consent is withdrawn and player 8 signs in.
    disk->ScheduleBackgroundWork([&] { otherWork.get_future().wait(); });
    consents->Set(ConsentKind::DataSharing, false);
    player->Set("8");
    otherWork.set_value();
    analytics->Track(EventType::Game, "move", {});
    // This test doesn't call Start(), and calls Update() itself in every frame.
    Run([&] {
        analytics->Update();
        return !ReceivedEvents("move").empty();
    });
    // Player 7 has refused and player 8 hasn't, so all events of these names must belong to player
    // 8. The first check keeps the loop from passing on an empty list.
    for (auto* name : {"move", "sys.user_id", "sys.network_state"}) {
        ASSERT_FALSE(ReceivedEvents(name).empty()) << name;
        for (auto& event : ReceivedEvents(name)) EXPECT_EQ(event["user"].ToText(), "8") << name;
    }

    // The server learns at once that a player agrees again.
    consents->Set(ConsentKind::DataSharing, false);
    consents->Set(ConsentKind::DataSharing, true);
    Run([&] { return !ReceivedEvents("core.player_consent").empty(); });

    // Without an address, the server can't be asked for the first player's choice.
    SdkService<ServiceHost>()->SetAddress(nullptr);
    // Player 7 refused earlier, but this can't be confirmed now. The events must not be stored in
    // the meantime.
    player->Set("7");
    analytics->Track(EventType::Game, "move", {});
    analytics->OnApplicationQuit();
    // The folder is examined only after the disk work has ended, because a later write would go
    // unnoticed.
    disk->GracefulShutdown();
    EXPECT_TRUE(GetMountPointForLocalPersistentStorage("zintera-analytics").GetFiles().empty());
}

TEST_F(Reporting, SettingsAreLoadedFromTheServerAndCached) {
    static const RemoteSetting<int> flush("analytics_config/flush_time", "test.Flush", 7);
    static const RemoteSetting<int> missing("no/such", "test.Missing", 5);
    // A value outside the range isn't clamped: for 15, the setting returns its default 3 and not
    // the maximum 10.
    static const RemoteSetting<float> narrow(
        "heartbeat/interval", "test.Interval", /*defaultValue=*/3, /*min=*/1, /*max=*/10);
    RemoteConfig config;
    int loaded = 0;
    auto connection = config.OnLoaded.Connect([&] { ++loaded; });
    config.Start();
    // Without an address nothing is loaded, so the settings return their defaults.
    Frame::Step(0.1);
    EXPECT_EQ(loaded, 0);
    EXPECT_EQ(flush.Get(), 7);

    SdkService<ServiceHost>()->SetAddress(server.Url());
    Run([&] { return loaded == 1; });
    EXPECT_EQ(flush.Get(), 120);
    EXPECT_EQ(missing.Get(), 5);
    EXPECT_EQ(narrow.Get(), 3);  // the server's value is 15, which is too much

    // The document is less than an hour old, so it isn't downloaded again.
    RemoteConfig again;
    auto second = again.OnLoaded.Connect([&] { ++loaded; });
    again.Start();
    // The count rises from 1 to 2 within Start(), without a frame step, so the document comes from
    // the cache.
    EXPECT_EQ(loaded, 2);
}

TEST_F(Reporting, TheVariantWhoseTagsFitBestIsChosen) {
    ConfigType::Properties variants;
    // Each variant's value is its joined tags, so the value shows which one was chosen: {"a", "b"}
    // gives "ab", and no tags give "".
    const std::vector<Text> tagLists[] = {{}, {"a"}, {"b"}, {"a", "b"}, {"c"}};
    for (auto& tags : tagLists) {
        auto variant = Make<ConfigProperty>();
        variant->key = "capping";
        variant->value = Join(tags, "");
        variant->tags = tags;
        variants.push_back(variant);
    }
    ConfigType type(variants);
    // All variants have the same key, so the tags decide. "ab" fits in two tags and wins over "a"
    // and "b", which fit in one.
    EXPECT_EQ(type.GetConfigProperty("capping", {"a", "b"})->value, "ab");
    EXPECT_EQ(type.GetConfigProperty("capping", {"a"})->value, "a");
    EXPECT_EQ(type.GetConfigProperty("capping")->value, "");
    EXPECT_EQ(type.GetConfigProperty("other"), nullptr);
    EXPECT_EQ(type.GetAllConfigProperties(nullptr, {"b"}).size(), 2u);

    DynamicRemoteConfig config;
    int fetched = 0;
    auto connection = config.OnFetchCompleted.Connect([&] { ++fetched; });
    config.Fetch();
    EXPECT_EQ(fetched, 1);  // at once, because no type is registered

    config.RegisterConfigType("BugsnagConfig-android", 60);
    SdkService<ServiceHost>()->SetAddress(server.Url());
    // The second call comes while the first download is still under way. The count was 1 before,
    // and the test waits for it to reach 2.
    config.Fetch();
    config.Fetch();
    Run([&] { return fetched == 2; });
    EXPECT_EQ(config.GetConfigType("BugsnagConfig-android")
                  .GetConfigProperty("bugsnag_sampling_rate")
                  ->GetValueAsInt(),
        100);
    // The values are stored for the next start.
    EXPECT_TRUE(DynamicRemoteConfig()
            .GetConfigType("BugsnagConfig-android")
            .GetConfigProperty("bugsnag_sampling_rate"));
}
