// A tile of their own for players whom their friends can find: the offer, and what is still missing for it.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"

namespace Lexaro {

struct SocialVipConfig : DynamicGamePopupConfig {
    static constexpr int FeatureId = 206;
    explicit SocialVipConfig(const Text& from = "")
        : DynamicGamePopupConfig("SocialButterflyUpsellPopupContent", "popups/socialupsell.ab") {
        SetDynamicData(from, FeatureId);
    }
};

// After a step: what it has brought, and which one is left.
struct SocialVipProgressConfig : DynamicGamePopupConfig {
    SocialVipProgressConfig()
        : DynamicGamePopupConfig("SocialButterflyCongratulationsPopupContent", "popups/socialupsell.ab") {}
};

void RegisterSocialVip();

}
