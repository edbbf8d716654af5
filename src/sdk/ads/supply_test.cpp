/*
 * Checks two things about the limits for adverts: that a bad part of the JSON is dropped without
 * spoiling the rest, and which numbered opportunities are then excluded.
 */
#include "sdk/ads/supply.h"

#include <gtest/gtest.h>

using namespace Harbix;

TEST(AdsSupplyConfig, ValidPartsApplyDespiteInvalidOnes) {
    const auto supply = AdsSupplyConfig::Parse(
        R"({"enabled": false, "opportunitiesPerAd": "3", "opportunities": [2, 5], "cappingRules": [
        {"impressions": 2, "period": 1, "unit": "HOUR"}, {"impressions": 9, "period": 1, "unit": "day"},
        {"impressions": "3", "period": 1, "unit": "DAY"}, {"impressions": 5, "period": 0, "unit": "SESSION"}]})");
    EXPECT_FALSE(supply.Enabled);
    // The JSON gives this number as the text "3", which isn't converted, so the field keeps its
    // default of 0.
    EXPECT_EQ(supply.OpportunitiesPerAd, 0);
    // The unit "day" in lower case and the text "3" as impressions each cost only their own rule.
    // The session rule stays, although its period is 0.
    EXPECT_EQ(supply.CappingRules,
        (std::vector<Corvane::FrequencyOption>{
            {2, Corvane::FrequencyUnit::HOUR, 1}, {5, Corvane::FrequencyUnit::SESSION}}));
    // Input that is empty, cut off or not an object leaves Enabled at its default of true.
    for (auto* broken : {"", "[]", "{", "7"}) EXPECT_TRUE(AdsSupplyConfig::Parse(broken).Enabled) << broken;
}

TEST(AdsSupplyConfig, AdvertsAppearOnlyAtTheListedOpportunities) {
    struct Case {
        std::vector<int> opportunities;
        int perAd;
        std::vector<int> shown;  // the opportunities from −1 to 7 at which adverts appear
    };
    const Case cases[] = {
        {{}, 0, {-1, 0, 1, 2, 3, 4, 5, 6, 7}},
        {{}, 3, {-1, 0, 1, 4, 7}},
        {{2, 5}, 0, {-1, 0, 2, 5}},
    };
    for (auto& [only, perAd, shown] : cases) {
        AdsSupplyConfig supply;
        supply.Opportunities = only;
        supply.OpportunitiesPerAd = perAd;
        std::vector<int> found;
        // Starts below 1 to cover places without a counter, which neither the list nor the
        // interval may exclude.
        for (int opportunity = -1; opportunity < 8; ++opportunity) {
            if (!supply.Excludes(opportunity)) found.push_back(opportunity);
        }
        EXPECT_EQ(found, shown);
    }
}
