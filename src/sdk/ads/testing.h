// For tests of what the game's own data switch off: adverts that nobody has asked for.
#pragma once
#include "sdk/ads/ads_eligibility.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/records/ads.h"

namespace Lexaro {

// Allows them until the next start; once the service is ready.
inline void AllowUnaskedAdverts() {
    auto& config = *Service<Harbix::AdsEligibilityService>()->Config;
    config.EnableBanners = config.EnableInterstitials = true;
    AdsReadyEvent::Raise();  // banners look again
}

}
