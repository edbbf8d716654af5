// The server's settings for adverts.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<int> AdsConfigDays{"ads-config-cache-expiring-time-days", 7};
inline const Setting<bool> AdsEnabled{"ads-enabled", true};
inline const Setting<float> AdsOverlayCancelButtonDelaySeconds{
    "ads-overlay-cancel-button-delay-seconds", 3.f};
inline const Setting<float> BlitzTimeLimitToSkipAds{"blitz-time-limit-to-skip-ads", 600.f};
// In ads_test.cpp, the test for a missing video waits 10.5 seconds, just longer than this default.
// If the default grows, that wait has to grow too.
inline const Setting<float> RewardVideoLoadingTimeout{"reward-video-loading-timeout", 10.f};
inline const Setting<std::vector<Text>> RewardedVideoTriggerAllowedPlacements{
    "rv-trigger-allowed-placements"};

}
