/*
 * Checks the floor price and the choice of the winner without a server, by handing forecasts to
 * ReadForecast as text. One test runs a table of adverts against a single forecast, the other
 * replaces the forecast and watches the price change. The expected numbers contain only the
 * forecast's own padding, so they hold only while the remote configuration adds none.
 */
#include "sdk/ads/auction.h"

#include <gtest/gtest.h>

#include "base/json.h"

using namespace Harbix;
using enum ImpressionPrecision;

TEST(AdAuction, TheFloorPriceFollowsTheLoadedAdvertsRevenue) {
    AdAuction auction;
    auction.ReadForecast(R"([{"adUnitId": "unit", "lineItems": [
        {"networkLineItemId": "plain", "networkName": "house", "estimatedCpm": 3, "paddingPercentage": 25},
        {"networkLineItemId": "backfill", "networkName": "house", "estimatedCpm": 3, "isBackfill": true},
        {"networkLineItemId": "ignored", "networkName": "house", "estimatedCpm": 3, "shouldIgnore": true}]}])");
    struct Case {
        const char* item;
        double revenue;
        ImpressionPrecision precision;
        std::optional<double> floor;
    };
    // "unknown" is not in the forecast, so only its revenue counts. For "plain", the higher of
    // revenue and estimate is raised by 25 per cent: max(1, 3) * 1.25 = 3.75, and max(4, 3) * 1.25
    // = 5. With exact revenue the estimate is left out: 1 * 1.25 = 1.25.
    const Case cases[] = {
        {"unknown", 0.002, PUBLISHER_DEFINED, 2},
        {"unknown", 0.002, ESTIMATED, std::nullopt},
        {"unknown", 0, EXACT, std::nullopt},
        {"plain", 0.001, PUBLISHER_DEFINED, 3.75},
        {"plain", 0.001, EXACT, 1.25},
        {"plain", 0.004, PUBLISHER_DEFINED, 5},
        {"backfill", 0.004, EXACT, 0},
        {"ignored", 0.004, EXACT, std::nullopt},
    };
    for (auto& [item, revenue, precision, floor] : cases) {
        const AdValue loadedAd{"unit", item, "house", revenue, precision};
        const auto actualFloor = auction.FloorPrice(AdType::REWARDED, &loadedAd);
        // Has to stop the test on a mismatch, because the next line reads the value inside.
        ASSERT_EQ(actualFloor.has_value(), floor.has_value()) << item << ' ' << revenue;
        if (floor) EXPECT_NEAR(*actualFloor, *floor, 1e-9) << item << ' ' << revenue;
        // The bid equals the floor of the fourth case, which shows that a tie wins.
        EXPECT_EQ(auction.IsWonBy(0.00375, AdType::REWARDED, &loadedAd), floor && *floor <= 3.75)
            << item << ' ' << revenue;
    }
    // There is no advert to bid against.
    EXPECT_TRUE(auction.IsWonBy(0, AdType::REWARDED, nullptr));
}

TEST(AdAuction, AnUnreadableForecastKeepsThePreviousOne) {
    AdAuction auction;
    // The price reveals which forecast is in use: 0 while the backfill item is known, and 0.004 *
    // 1000 = 4 without it.
    const AdValue loadedAd{"unit", "backfill", "house", 0.004, EXACT};
    auto floor = [&] { return auction.FloorPrice(AdType::REWARDED, &loadedAd); };

    auction.ReadForecast(
        R"([{"adUnitId": "unit", "lineItems": [{"networkLineItemId": "backfill", "networkName": "house", "isBackfill": true}]}])");
    EXPECT_EQ(floor(), 0);

    EXPECT_FALSE(auction.ReadForecast("<html>"));
    EXPECT_EQ(floor(), 0);

    auction.ReadForecast(
        R"([{"adUnitId": "unit", "lineItems": [{"networkLineItemId": "backfill", "networkName": "house", "isBackfill": true}, {"networkName": "house"}]}])");
    // The second item has no id, so the whole forecast was dropped, including the valid backfill
    // item.
    EXPECT_EQ(floor(), 4);
}
