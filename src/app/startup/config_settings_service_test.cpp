#include "app/startup/config_settings_service.h"

#include <gtest/gtest.h>

#include "app/startup/app_config.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/testing.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/pretend_server.h"
#include "platform/services/user_service.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;

namespace {

struct Now : Clock {
    DateTime now = DateTime(2050, 1, 1);
    DateTime ServerTime() override { return now; }
};

struct Settings : testing::Test {
    PretendServer server;
    Ref<Now> clock = Make<Now>();
    Ref<ConfigSettingsService> settings;

    Settings() {
        CommonServiceFactory::Register<IClock>(clock);
        CommonServiceFactory::Register<INetworkRequestService, INetworkRequestService>();
        PlayerPrefsProxy::DeleteAll();
        Service<DiskBasedCache>()->Flush();
        Restart();
    }
    ~Settings() override { PlayerPrefsProxy::DeleteAll(); }
    void Restart() { settings = Make<ConfigSettingsService>(); }
    void Serve(OrderedMap<Text, Text> all) {
        auto answer = Make<ConfigSettingsResponse>();
        answer->Settings = std::move(all);
        server.Answer("config", Response::Success<ConfigSettingsResponse>(answer));
    }
    bool Load() {
        std::optional<bool> result;
        settings->LoadFromServer([&](bool success) { result = success; });
        server.Run([&] { return result.has_value(); });
        return *result;
    }
    size_t Asked() const { return server.Routes().size(); }
};

}

TEST_F(Settings, AreReadAsWhatTheyAre) {
    Serve({{"int", "12"}, {"half", "12.5"}, {"big", "3000000000"}, {"yes", "true"}, {"maybe", "yes"}, {"float", "0.5"}, {"version", " '1.80.0' "},
           {"feature-min-client-version", "1.80.0"}, {"list", "a,,b"}, {"json", "[1, 2]"}, {"text", "T"}, {"empty", ""}});
    EXPECT_EQ(settings->GetSetting("int", 7), 7);
    ASSERT_TRUE(Load());
    Testing::HeardLog log;
    EXPECT_EQ(settings->GetSetting("int", 7), 12);
    EXPECT_EQ(settings->GetSetting("half", 7), 7);
    EXPECT_EQ(settings->GetSetting("big", 7), 7);
    EXPECT_TRUE(settings->GetSetting("yes", false));
    EXPECT_FALSE(settings->GetSetting("maybe", false));
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 3);
    EXPECT_EQ(settings->GetSetting("float", 0.0f), 0.5f);
    EXPECT_EQ(settings->GetSetting("version", ClientVersion()), ClientVersion(1, 80));
    EXPECT_EQ(settings->GetListSetting("list"), (std::vector<Text>{"a", "", "b"}));
    EXPECT_EQ(settings->GetSetting("json", std::vector<int>()), (std::vector{1, 2}));
    EXPECT_EQ(settings->GetSetting("text", "other"), "T");
    EXPECT_EQ(settings->GetSetting("empty", "other"), "other");
    EXPECT_EQ(settings->GetSetting("missing"), nullptr);

    auto support = AppConfig::IsFeatureSupported(*settings, "feature-min-client-version", "1.40.0");
    EXPECT_FALSE(support.IsSupported);
    EXPECT_EQ(support.Minimum, ClientVersion(1, 80));
    EXPECT_TRUE(AppConfig::IsFeatureSupported(*settings, "other-min-client-version", "1.40.0").IsSupported);
}

TEST_F(Settings, AreKeptForSomeDays) {
    Serve({{"a", "1"}});
    ASSERT_TRUE(Load());
    EXPECT_EQ(Asked(), 1);
    Serve({{"a", "2"}});
    clock->now = clock->now.AddDays(13);
    Restart();
    ASSERT_TRUE(Load());
    EXPECT_EQ(Asked(), 1);
    EXPECT_EQ(settings->GetSetting("a"), "1");
    clock->now = clock->now.AddDays(2);
    Restart();
    ASSERT_TRUE(Load());
    EXPECT_EQ(settings->GetSetting("a"), "2");

    clock->now = clock->now.AddDays(15);
    server.Answer("config", Response::Failure(Make<Error>(-1, "", 500)));
    Restart();
    ASSERT_TRUE(Load());  // better than none
    EXPECT_EQ(settings->GetSetting("a"), "2");
}

TEST_F(Settings, StartUpNeedsThemAndWhatOthersEntered) {
    Serve({});
    EXPECT_FALSE(Load());
    EXPECT_EQ(Asked(), 2);
    Serve({{"a", "1"}});
    int failures = 1, attempts = 0;
    settings->AddStartupTask("levels", [&](Answer<bool> done) { done(++attempts > failures); });
    EXPECT_TRUE(Load());
    EXPECT_EQ(attempts, 2);
    failures = 4;
    EXPECT_FALSE(Load());
    EXPECT_EQ(attempts, 4);
}

TEST_F(Settings, APlayersFirstStartWaitsForHisOwn) {
    Serve({{"a", "1"}});
    ASSERT_TRUE(Load());
    auto user = Make<DeviceUserDto>();
    user->Id = 7;
    Service<UserService>()->User = user;
    bool done = false;
    Serve({{"a", "2"}});
    settings->RefreshConfigsWithSegmentations([&] { done = true; });
    EXPECT_FALSE(done);
    server.Run([&] { return done; });
    EXPECT_EQ(settings->GetSetting("a"), "2");

    Restart();
    Service<UserService>()->User = nullptr;
    ASSERT_TRUE(Load());
    Service<UserService>()->User = user;
    done = false;
    settings->RefreshConfigsWithSegmentations([&] { done = true; });
    EXPECT_TRUE(done);
}
