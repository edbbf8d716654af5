// A helper for tests of banners and interstitials. The game's own configuration switches these adverts off.
#pragma once
#include "sdk/ads/ads_eligibility.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/records/ads.h"

namespace Lexaro {

// Switches banners and interstitials on until the client's next start. The adverts service must be ready.
inline void AllowUnaskedAdverts() {
    auto& config = *Service<Harbix::AdsEligibilityService>()->Config;
    config.EnableBanners = config.EnableInterstitials = true;
    AdsReadyEvent::Raise();  // lets banners check again whether they may appear
}

}
