/*
 * Runs both checkers on small JSON documents and compares the whole lists of faults, so their
 * wording and order count as well.
 */
#include "sdk/config/config_check.h"

#include <gtest/gtest.h>

#include "base/json.h"

using namespace Corvane;

TEST(ConfigCheck, NamesUnknownAndInvalidSettings) {
    struct Case {
        std::vector<std::string> (*faultsOf)(const Value&);
        const char* file;
        std::vector<std::string> faults;
    };
    // Each checker gets a document without faults and one with several. TRUE passes because case
    // doesn't matter for a bool, while yes fails. The last fault shows that type and key must
    // match together: bidvault_enabled is known for AdsConfig-android, but not for
    // AdsSupplyConfig.
    const Case cases[] = {
        {FaultsOfConfig,
            R"({"heartbeat": {"enabled": true, "samplingPercentage": 100}, "performance_reporting": {"fps_reporting_interval": 1.5}})",
            {}},
        {FaultsOfConfig,
            R"({"heartbeat": {"enabled": "yes", "intervall": 15}, "performance_reporting": {"fps_reporting_interval": 0}})",
            {"heartbeat/enabled: it is true or false", "heartbeat/intervall: no setting is called so",
                "performance_reporting/fps_reporting_interval: 0 is beyond its limits"}},
        {FaultsOfDynamicConfig,
            R"({"AdsConfig-android": [{"key": "bidvault_enabled", "value": "TRUE", "tags": ["a"]}], "PlayerShieldConfig-android": [{"key": "any", "value": "{}"}]})",
            {}},
        {FaultsOfDynamicConfig,
            R"({"AdsConfig-android": [{"key": "bidvault_enabled", "value": "yes"}, {"key": "nimbus_timeout", "value": "5"}],
                                    "AdsSupplyConfig": [{"key": "bidvault_enabled", "value": "true"}]})",
            {"AdsConfig-android/bidvault_enabled: yes is neither true nor false",
                "AdsConfig-android/nimbus_timeout: no setting is called so",
                "AdsSupplyConfig/bidvault_enabled: no setting is called so"}},
    };
    // The JSON is printed on a failure to show which case it was, and EXPECT_EQ lets the remaining
    // cases run.
    for (auto& [faultsOf, file, faults] : cases) EXPECT_EQ(faultsOf(ParseJson(file)), faults) << file;
}
