// The requests about adverts.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "sdk/ads/api/records/ads.h"
#include "social/api/records/players.h"

namespace Lexaro::Api {

// The first type is what the request sends, here nothing, and the second is what it returns.
inline constexpr Endpoint<void, AdsConfig> GetAdsConfig{Get, "ads/config"};
inline constexpr Endpoint<AdsMopubGdprRequest> SetAdsConsent{Post, "me/ads-mopub-gdpr"};

}
