// Offers a special tile style to players who connect their address book and allow notifications, and shows
// which of these steps are left.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"

namespace Lexaro {

struct SocialVipConfig : DynamicGamePopupConfig {
    static constexpr int FeatureId = 206;  // stands for this popup in analytics
    explicit SocialVipConfig(const Text& from = "")
        : DynamicGamePopupConfig("SocialButterflyUpsellPopupContent", "popups/socialupsell.ab") {
        SetDynamicData(from, FeatureId);
    }
};

// Opened after each step. Shows what it has brought, and which step is left.
struct SocialVipProgressConfig : DynamicGamePopupConfig {
    SocialVipProgressConfig()
        : DynamicGamePopupConfig("SocialButterflyCongratulationsPopupContent", "popups/socialupsell.ab") {}
};

void RegisterSocialVip();

}
