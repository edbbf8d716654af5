// Limits how many adverts a place may have. The limits are in the remote configuration, in the type
// "AdsSupplyConfig" with tags such as "type_interstitial" and "placement_game.classicTurn".
#pragma once
#include "sdk/ads/frequency.h"
#include "sdk/ads/house_network.h"

namespace Harbix {

struct AdsSupplyConfig {
    bool Enabled = true;
    std::vector<Corvane::FrequencyOption> CappingRules;
    std::vector<int> Opportunities;  // if there are any, adverts appear only at these, counted from 1
    int OpportunitiesPerAd = 0;  // 3 means adverts at the opportunities 1, 4, 7 and so on

    struct Reward {
        double Probability = 0;
        Text Currency;
        int Quantity = 0;
    };
    std::vector<Reward> RewardOptions;  // only for reports: what the player may have got for a video
    const Reward* RewardFor(double draw) const;  // `draw` is a random number from 0 to 1; may return null

    // The limits for a place. There are none for what the configuration doesn't mention.
    static AdsSupplyConfig For(AdType type, const Text& placement);
    static bool IsAllowed(AdType type);  // at any place
    static AdsSupplyConfig Parse(const Text& json);
    // Whether there should be no advert at an opportunity. Numbers below 1 stand for places without a
    // counter.
    bool Excludes(int opportunity) const;
};

}
