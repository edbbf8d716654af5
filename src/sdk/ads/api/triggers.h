// The triggers that adverts fire.
#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger ClickRewardedVideo{"CLICK_REWARDED_VIDEO"};
inline const Trigger ClickOfferwall{"CLICK_OFFERWALL"};
inline const Trigger ClickAdsUpsell{"CLICK_ADS_UPSELL"};  // the player wants to get rid of adverts

}
