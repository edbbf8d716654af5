/*
 * Checks the query string, the classes of screens and the matching of targets. Fields that a
 * result depends on get fixed values, and the screen is a hidden display of a chosen size, so the
 * machine that runs the tests has no say in them.
 */
#include "platform/services/device_info.h"

#include <gtest/gtest.h>

#include "engine/display.h"
#include "platform/foundation/api/records/session.h"

using namespace Kindrel;

TEST(DeviceInfos, FormTheExpectedQueryString) {
    DeviceInfo device;
    device.Version = "1.75.1 a&b";
    device.AppDataId = "id";
    device.QuellonToken = "token";
    device.UtcOffsetInMinutes = -180;

    auto query = device.ToQueryString();
    EXPECT_TRUE(query.starts_with("c_platform=android&c_version=1.75.1%20a%26b&")) << query;

    // A hash without a branch must change nothing, hence the comparison with the earlier string.
    device.AutoConfigHash = "hash";
    EXPECT_EQ(device.ToQueryString(), query);
    device.AutoConfigBranch = "a b";
    EXPECT_TRUE(device.ToQueryString().ends_with("&c_ac_branch=a%20b"));
    device.AutoConfigRefreshTime = 7;
    EXPECT_TRUE(device.ToQueryString().ends_with("&c_ac_branch=a%20b&c_ac_refresh_time=7&c_ac_hash=hash"));
    // Pins the order and the format of the middle part: a bool is written as "True", and a
    // negative offset keeps its sign.
    const auto part =
        "&c_push_enabled=True&c_quellon_token=token&Game=19&c_utc_offset=-180&c_app_data_id=id&";
    EXPECT_NE(query.find(part), query.npos) << query;
}

TEST(DeviceInfos, ClassifyTheScreenByItsSize) {
    // The rows lie at the limits: fidelity changes between the widths 674 and 675, the form at 900
    // and 1024.
    struct {
        int width;
        FormFactor form;
        FidelityType fidelity;
    } screens[] = {
        {674, FormFactor::Smartphone, FidelityType::Low},
        {675, FormFactor::Smartphone, FidelityType::High},
        {900, FormFactor::Phablet, FidelityType::High},
        {1024, FormFactor::Tablet, FidelityType::High},
    };
    for (auto& [width, form, fidelity] : screens) {
        Engine::Display::OpenHidden(width, 2 * width);
        EXPECT_EQ(DeviceInfo().FormFactor(), form) << width;
        EXPECT_EQ(DeviceInfo().Fidelity(), fidelity) << width;
        Engine::Display::Close();
    }
}

TEST(DeviceInfos, MatchTargetsByVersionBundleAndPlatform) {
    DeviceInfo device;
    device.Version = "5.2.7";
    device.Bundle = "game";
    auto target = Make<TargetDto>();
    auto applies = [&] { return AppliesToThisDevice({target}, device); };
    EXPECT_TRUE(AppliesToThisDevice({}, device));
    EXPECT_TRUE(applies());

    target->MinimumClientVersion = Make<ClientVersion>("5.2.7");
    target->MaximumClientVersion = Make<ClientVersion>("5.3.0");
    EXPECT_TRUE(applies());
    // Minimum and maximum are now equal, which leaves no version that matches.
    target->MaximumClientVersion = Make<ClientVersion>("5.2.7");
    EXPECT_FALSE(applies());

    target->MaximumClientVersion = nullptr;
    target->Bundle = "other";
    EXPECT_FALSE(applies());
    // This bundle fits every device, so only the platform can cause the next mismatch.
    target->Bundle = "Unknown";
    target->Platform = Platform::iOS;
    EXPECT_FALSE(applies());
    target->Platform = Platform::All;
    target->Store = PlatformStore::GoogleCheckout;
    EXPECT_TRUE(applies());
}
