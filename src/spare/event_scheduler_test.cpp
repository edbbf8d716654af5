/*
 * Tests the event scheduler, the disk-based cache and the feature service. The scheduler test sets
 * its own clock and steps frames by hand, so it can tell what one frame runs from what Drain runs.
 * The other two register the serializers first, then check results through the public methods.
 */
#include "spare/event_scheduler.h"

#include <gtest/gtest.h>

#include "platform/foundation/testing.h"
#include "platform/services/feature_service.h"
#include "spare/granular_cache.h"
#include "wire/serializers.h"

using namespace Kindrel;

TEST(EventScheduler, RunsOneEventAFrameInTheOrderOfTheirTimes) {
    DateTime now(2024, 1, 31, 12, 0, 0, 0, DateTimeKind::Utc);
    std::string calls;
    // The clock reads the local variable, so assigning to now moves the scheduler's time.
    EventScheduler events([&] { return now; });
    auto recordCall = [&](const char* name) { return [&calls, name] { calls += name; }; };
    EXPECT_EQ(events.ScheduleAt(now, recordCall("now ")), 0);
    EXPECT_EQ(calls, "now ");
    const DateTime soon = now.AddSeconds(1);
    // Added first but due last, to show that time decides the order before insertion does.
    events.ScheduleAt(soon.AddSeconds(1), recordCall("last "));
    events.ScheduleAt(soon, recordCall("a "));
    const int eventB = events.ScheduleAt(soon, recordCall("b "));
    events.ScheduleAt(soon, recordCall("c "));

    // The callbacks run after their time, and not at exactly that time.
    now = soon;
    Frame::Step(0.1);
    EXPECT_EQ(calls, "now ");
    now = soon.AddSeconds(5);
    // All four callbacks are overdue, but one frame runs only the first.
    Frame::Step(0.1);
    EXPECT_EQ(calls, "now a ");

    EXPECT_TRUE(events.Cancel(eventB));
    EXPECT_FALSE(events.Cancel(eventB));
    // Runs c and last in one call, since both times are before soon plus five seconds.
    events.Drain();
    EXPECT_EQ(calls, "now a c last ");
}

TEST(GranularDiskBasedCache, ReloadsValuesFromDiskAfterAMemoryWarning) {
    CommonServiceFactory::Register<ISerializer, Serializers>();
    GranularDiskBasedCache<std::vector<Text>> cache("letters/of the week");
    cache.SetCacheValue("a", {"a", "b"});
    cache.SetCacheValue("c", {"c"});
    cache.FlushContent();
    cache.SetCacheValue("d", {"d"});  // while the file is being written
    cache.FlushContent();
    // Wait until no write is going on, so that the values can be read back after the memory
    // warning.
    Testing::RunUntil([&] { return !cache.IsWriting(); });
    cache.OnDidReceiveMemoryWarning();

    EXPECT_EQ(cache.TryGetValue("a"), (std::vector<Text>{"a", "b"}));
    EXPECT_EQ(cache.TryGetValue("d"), std::vector<Text>{"d"});
    EXPECT_EQ(cache.AllKeys().size(), 3u);
    EXPECT_TRUE(cache.TryGetValue("x").empty());
}

TEST(FeatureService, EnablesAFeatureOnlyFromItsMinimumVersion) {
    CommonServiceFactory::Register<ISerializer, Serializers>();
    FeatureService features;
    features.SetPersistentFeatureOverride("Offline");
    // The override alone doesn't enable a feature that has no version set.
    EXPECT_FALSE(features.HasFeature("Offline"));
    features.SetFeatureVersion("Offline", ClientVersion("0.0.0"));
    EXPECT_TRUE(features.HasFeature("Offline"));
    // A minimum above the client's version wins over the override.
    features.SetFeatureVersion("Offline", ClientVersion("9999.0.0"));
    EXPECT_FALSE(features.HasFeature("Offline"));
    features.ClearPersistentFeatureOverride("Offline");
}
