// How many adverts there are for a place, as the maker's remote configuration says: type "AdsSupplyConfig", with the tags
// "type_interstitial" and "placement_game.classicTurn".
#pragma once
#include "sdk/ads/frequency.h"
#include "sdk/ads/house_network.h"

namespace Harbix {

struct AdsSupplyConfig {
    bool Enabled = true;
    std::vector<Corvane::FrequencyOption> CappingRules;
    std::vector<int> Opportunities;  // if there are any, only at these, from 1
    int OpportunitiesPerAd = 0;  // one at the first, and after so many more the next

    struct Reward {
        double Probability = 0;
        Text Currency;
        int Quantity = 0;
    };
    std::vector<Reward> RewardOptions;  // what a video may be reported to have paid
    const Reward* RewardFor(double draw) const;  // from 0 to 1; may be none

    // everything is allowed that it says nothing of
    static AdsSupplyConfig For(AdType type, const Text& placement);
    static bool IsAllowed(AdType type);  // anywhere
    static AdsSupplyConfig Parse(const Text& json);
    bool Excludes(int opportunity) const;  // below 1: it is not counted there
};

}
