/*
 * Checks that limits from the server's settings are kept in the preferences and used for the next
 * configuration, that each environment has its own preferences and cache files, and that a console
 * command selects an environment or a custom address. The preferences and the environment belong
 * to the whole process and not to a test. So the tests clear what they have stored, and the first
 * also clears the preferences before it begins.
 */
#include "app/startup/kindrel_services_config.h"

#include <gtest/gtest.h>

#include "app/startup/environment_config.h"
#include "app/startup/environment_selector.h"
#include "engine/preferences.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/testing.h"
#include "platform/network/network_service.h"
#include "platform/services/device_info.h"
#include "platform/services/disk_based_cache.h"
#include "sdk/config/api/config_settings_service.h"

using namespace Lexaro;

TEST(PlatformStart, UsesTheLimitsLastSentByTheServer) {
    Testing::GiveSettings(
        {{"kd-config-max-concurrent-api-requests", "8"}, {"kd-config-file-persistence-max-mb-size", "20"}});
    PlayerPrefsProxy::DeleteAll();
    auto following = SubscribeToKindrelServicesSettings();

    // The settings already say 8 and 20, but nothing has been saved yet, so the defaults apply.
    // Only the event below makes the subscription save them.
    EXPECT_EQ(LexaroKindrelServicesConfig().MaxConcurrentApiRequests, 5);
    EXPECT_EQ(LexaroKindrelServicesConfig().FilePersistenceMaximumBytesSize, 10 << 20);
    ConfigSettingsUpdatedEvent::Raise();
    // The event also reaches the network service that is already running.
    EXPECT_EQ(Service<NetworkService>()->MaxNumberOfConcurrentApiRequests(), 8);
    EXPECT_EQ(LexaroKindrelServicesConfig().MaxConcurrentApiRequests, 8);
    // The setting counts megabytes and the configuration bytes: 20 << 20 is 20,971,520.
    EXPECT_EQ(LexaroKindrelServicesConfig().FilePersistenceMaximumBytesSize, 20 << 20);
    EXPECT_EQ(Service<DeviceInfo>()->ClientVersion(), ClientVersion(1, 75, 1));
    PlayerPrefsProxy::DeleteAll();
}

TEST(Environments, HaveSeparatePreferencesAndCaches) {
    EnvironmentConfig::SetEnvironment(Environment::QA, "http://qa");
    PlayerPrefsProxy::PutInt("n", 1);
    EXPECT_TRUE(Service<DiskBasedCache>()->FilePath({"Inventory", 1}).string().ends_with("Inventory.1q.dat"));
    EnvironmentConfig::SetEnvironment(Environment::PRODUCTION, "http://live");
    // The 1 was written under QA. The same key has no value in production and reads as 0.
    EXPECT_EQ(PlayerPrefsProxy::GetInt("n"), 0);
    EXPECT_TRUE(EnvironmentConfig::IsProduction());
    PlayerPrefsProxy::DeleteAll();
}

TEST(Environments, AreChosenAtTheConsole) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    auto commands = AdminEnvironmentSelector::AddCommands();
    GameConsole::Parse("set-environment http://other:80");
    EXPECT_EQ(AdminEnvironmentSelector::GetCustomUrl(), "http://other:80");
    GameConsole::Parse("set-environment PRODUCTION");
    EXPECT_EQ(AdminEnvironmentSelector::GetSelected(), Environment::PRODUCTION);
    // Choosing an environment by name also removes the custom address set before.
    EXPECT_EQ(AdminEnvironmentSelector::GetCustomUrl(), "");
    GameConsole::Parse("set-environment custom_url");  // ignored, because the address is missing
    EXPECT_EQ(AdminEnvironmentSelector::GetSelected(), Environment::PRODUCTION);
    Engine::Preferences::Shared().DeleteAll();
}
