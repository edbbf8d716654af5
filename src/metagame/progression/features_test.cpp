/*
 * Tests the feature coordinator and the in-game badges with fakes and saved preferences. The first
 * test collects the calls that a fake feature service receives in one string, so that their order
 * is checked as well as their number. The second creates two badge services in turn, and the later
 * one knows of the earlier one's badges only through the preferences.
 */
#include <gtest/gtest.h>

#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/testing.h"
#include "metagame/progression/feature_coordinator.h"
#include "metagame/progression/ingame_badges_service.h"
#include "modes/streamline/register.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"
#include "platform/services/device_info.h"
#include "sdk/config/api/config_settings_service.h"

using namespace Lexaro;

TEST(FeatureCoordinator, TellsOnlyInitialisedServicesOfEachChange) {
    struct Levels : QuietLevels {
        bool locked = false;
        bool CheckFeatureLocked(FeatureLocks) const override { return locked; }
    };
    struct Meter : IFeatureService {
        std::string calls;
        void Init() override { calls += "init "; }
        void OnTeardown() override { calls += "end "; }
        void EnabledStatusChange(bool enabled) override { calls += enabled ? "on " : "off "; }
    };
    auto settings = Testing::GiveSettings({{"wpm-feature-enabled", "true"}});
    auto levels = Make<Levels>();
    auto meter = Make<Meter>();
    RegisterStreamlineService();
    CommonServiceFactory::Register<ILevelUpService>(levels);
    Service<DeviceInfo>()->Version = "1.63.0";
    constexpr auto Name = FeatureName::WORD_POWER_METER;
    FeatureCoordinator features;
    features.SetFeatureService(Name, meter,
        {.IsOn = Settings::WpmFeatureEnabled, .Name = "wpm", .Lock = FeatureLocks::WORD_POWER_METER});

    // Changed settings don't reach a service that hasn't been initialised.
    ConfigSettingsUpdatedEvent::Raise();
    EXPECT_EQ(meter->calls, "");
    features.InitializeFeature(Name);
    // The first call gives "init on ". Neither the repeated call nor the unchanged settings add
    // anything, while the teardown adds "end " and makes a new initialisation possible.
    features.InitializeFeature(Name);
    ConfigSettingsUpdatedEvent::Raise();
    DomainEvents::Raise(TeardownStartEvent{});
    features.InitializeFeature(Name);
    levels->locked = true;
    FeatureLockDeltaEvent::Raise(FeatureLocks::WORD_POWER_METER, true);
    EXPECT_EQ(meter->calls, "init on end init on off ");
    // The lock reached the service as "off ", yet IsEnabled stays true, so it doesn't reflect the
    // lock.
    EXPECT_TRUE(features.IsEnabled(Name));

    // The key begins with the Name given above, "wpm". The device's 1.63.0 is below 99.0.0, so the
    // config alone turns the feature off.
    settings->values.Set("wpm-min-client-version", "99.0.0");
    EXPECT_FALSE(features.IsConfigEnabled(Name));
    EXPECT_THROW(features.IsEnabled(FeatureName::GAUNTLET), InvalidArgument);
}

TEST(IngameBadges, ASeenBadgeReturnsOnlyWhenForced) {
    // Unreadable data must leave an empty list and not stop the service from being created.
    PlayerPrefsProxy::PutString("badges_service_pending", "no JSON");
    PlayerPrefsProxy::DeleteKey("badges_service_seen");
    int changeCount = 0;
    auto badgeConnection =
        DomainEvents::RegisterDomainEventHandler<IngameBadgeChangeEvent>([&](auto&) { ++changeCount; });

    IngameBadgesService badges;
    // Ignored, because the badge isn't pending. The second AddPending below is ignored too, so
    // only two of these four calls raise an event.
    badges.AddSeen("duels", "7", false);
    badges.AddPending("duels", "7", false);
    badges.AddPending("duels", "7", false);
    EXPECT_EQ(PlayerPrefsProxy::GetString("badges_service_pending"), R"({"duels":["7"]})");
    badges.AddSeen("duels", "7", false);
    EXPECT_EQ(PlayerPrefsProxy::GetString("badges_service_pending"), "{}");
    EXPECT_EQ(changeCount, 2);

    IngameBadgesService later;
    later.AddPending("duels", "7", false);
    EXPECT_TRUE(later.IsSeen("duels", "7") && !later.IsPending("duels", "7"));
    later.AddPending("duels", "7", true);
    EXPECT_TRUE(!later.IsSeen("duels", "7") && later.IsPending("duels", "7"));
}
