/*
 * Runs the settings service against a pretend server and a clock that the tests move by hand.
 * Restart makes a new service object while the caches on the device remain, which stands for the
 * next start of the client. Load turns the callback of LoadFromServer into a return value by
 * running the server until the callback came. The number of requests then shows whether the
 * settings came from the cache or from the server.
 */
#include "app/startup/config_settings_service.h"

#include <gtest/gtest.h>

#include "app/startup/app_config.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/testing.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/testing.h"
#include "platform/services/user_service.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;

namespace {

// Time stands still until a test changes `now`, so the age of a cached copy is exact.
struct SettableClock : Clock {
    DateTime now = DateTime(2050, 1, 1);
    DateTime ServerTime() override { return now; }
};

struct SettingsService : testing::Test {
    PretendServer server;
    Ref<SettableClock> clock = Make<SettableClock>();
    Ref<ConfigSettingsService> settings;

    SettingsService() {
        CommonServiceFactory::Register<IClock>(clock);
        CommonServiceFactory::Register<INetworkRequestService, INetworkRequestService>();
        PlayerPrefsProxy::DeleteAll();
        // Without this, settings cached by one test would answer the first load of the next.
        Service<DiskBasedCache>()->Flush();
        Restart();
    }
    ~SettingsService() override { PlayerPrefsProxy::DeleteAll(); }
    void Restart() { settings = Make<ConfigSettingsService>(); }
    void SetServerSettings(OrderedMap<Text, Text> all) {
        auto answer = Make<ConfigSettingsResponse>();
        answer->Settings = std::move(all);
        server.Answer("config", Response::Success<ConfigSettingsResponse>(answer));
    }
    bool Load() {
        std::optional<bool> result;
        settings->LoadFromServer([&](bool success) { result = success; });
        server.RunUntil([&] { return result.has_value(); });
        return *result;
    }
    size_t RequestCount() const { return server.Routes().size(); }
};

}

// The key is the feature's name followed by "-min-client-version". Here 1.40.0 is below 1.80.0, so
// the feature is off, while "other" has no such key and so no minimum.
TEST_F(SettingsService, FeaturesCanRequireAMinimumClientVersion) {
    SetServerSettings({{"feature-min-client-version", "1.80.0"}});
    ASSERT_TRUE(Load());
    CommonServiceFactory::Register<ISettings>(settings);
    auto support = AppConfig::IsFeatureSupported("feature", "1.40.0");
    EXPECT_FALSE(support.IsSupported);
    EXPECT_EQ(support.Minimum, ClientVersion(1, 80));
    EXPECT_TRUE(AppConfig::IsFeatureSupported("other", "1.40.0").IsSupported);
}

TEST_F(SettingsService, TheCacheLastsTwoWeeksOrUntilTheServerAnswers) {
    SetServerSettings({{"a", "1"}});
    ASSERT_TRUE(Load());
    EXPECT_EQ(RequestCount(), 1);

    SetServerSettings({{"a", "2"}});
    // Day 13 is within the two weeks: no second request is sent, and the new value "2" isn't seen
    // yet.
    clock->now = clock->now.AddDays(13);
    Restart();
    ASSERT_TRUE(Load());
    EXPECT_EQ(RequestCount(), 1);
    EXPECT_EQ(settings->FindSetting("a"), "1");

    // Now the copy is 13 + 2 = 15 days old, so the server is asked again.
    clock->now = clock->now.AddDays(2);
    Restart();
    ASSERT_TRUE(Load());
    EXPECT_EQ(settings->FindSetting("a"), "2");

    // The copy saved on day 15 is also 15 days old by now, but this time the server fails. The
    // load still succeeds with the old copy.
    clock->now = clock->now.AddDays(15);
    server.Answer("config", Response::Failure(Make<Error>(-1, "", 500)));
    Restart();
    ASSERT_TRUE(Load());
    EXPECT_EQ(settings->FindSetting("a"), "2") << "Outdated settings are better than none";
}

TEST_F(SettingsService, FailedLoadsAndStartupTasksAreRetriedOnce) {
    // An answer without settings counts as a failure, so it is requested twice.
    SetServerSettings({});
    EXPECT_FALSE(Load());
    EXPECT_EQ(RequestCount(), 2);

    SetServerSettings({{"a", "1"}});
    // Both are captured by reference. The first attempt fails (1 > 1 is false) and the second
    // succeeds (2 > 1).
    int failures = 1, attempts = 0;
    settings->AddStartupTask("levels", [&](Answer<bool> done) {
        ++attempts;
        done(attempts > failures);
    });
    EXPECT_TRUE(Load());
    EXPECT_EQ(attempts, 2);

    // `attempts` goes on from 2, so attempts 3 and 4 both fail, and there is no fifth.
    failures = 4;
    EXPECT_FALSE(Load());
    EXPECT_EQ(attempts, 4);
}

TEST_F(SettingsService, OnlyAPlayersFirstStartWaitsForTheRefresh) {
    SetServerSettings({{"a", "1"}});
    ASSERT_TRUE(Load());
    auto user = Make<DeviceUserDto>();
    user->Id = 7;
    Service<UserService>()->User = user;
    bool done = false;
    SetServerSettings({{"a", "2"}});
    settings->RefreshConfigsWithSegmentations([&] { done = true; });
    EXPECT_FALSE(done);
    server.RunUntil([&] { return done; });
    EXPECT_EQ(settings->FindSetting("a"), "2");

    Restart();
    // The load runs without a player, as before signing in. The player comes back just before the
    // refresh.
    Service<UserService>()->User = nullptr;
    ASSERT_TRUE(Load());
    Service<UserService>()->User = user;
    done = false;
    settings->RefreshConfigsWithSegmentations([&] { done = true; });
    // The server hasn't been run since the call, so the callback must have been called at once.
    EXPECT_TRUE(done);
}
