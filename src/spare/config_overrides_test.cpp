/*
 * Applies one enabled and one disabled override to a map of settings and checks both the map and
 * the remembered previous value.
 */
#include "spare/config_overrides.h"

#include <gtest/gtest.h>

using namespace Lexaro;

TEST(ConfigOverrides, ApplyOnlyWhileEnabled) {
    ConfigSettingsOverrider overrides;
    overrides.AddOverride("a", "1");
    overrides.AddOverride("a", "2");
    overrides.AddOverride("b", "3");
    // Index 1 is "b", because the second override for "a" was ignored.
    overrides.Overrides[1].OverrideEnabled = false;

    OrderedMap<Text, Text> settings;
    settings.Set("a", "0");
    overrides.PostProcessConfigSettings(settings);
    EXPECT_EQ(settings.Get("a"), Text("1"));
    EXPECT_EQ(settings.Get("b"), Text());
    EXPECT_EQ(overrides.Overrides[0].PreviousValue, Text("0"));
}
