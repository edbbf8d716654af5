// The one door to all adverts.
//
//   if (ads->IsRewardedVideoEligible(AdsPlacement::DPC_UNLOCK)) …                    // may the button be there?
//   ads->ShowRewardedVideo(AdsPlacement::DPC_UNLOCK, [](bool watched) { … });        // waits for one that still loads
//   ads->ShowInterstitial(AdsPlacement::DUELS_END_INTERSTITIAL, [](bool) { Leave(); });
#pragma once
#include "base/ordered_map.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {
enum class AdsOpportunityId : int32_t;
}

namespace Harbix {

struct Placement {
    Text Primary;  // one of AdsPlacement
    OrderedMap<Text, Text> Extras;  // what is reported of it besides

    Placement(const char* primary) : Primary(primary) {}
    Placement(Text primary, OrderedMap<Text, Text> extras = {})
        : Primary(std::move(primary)), Extras(std::move(extras)) {}
};

struct AdsReadyEvent : SingletonEvent<AdsReadyEvent> {};
struct RewardedVideoLoadedAdEvent : SingletonEvent<RewardedVideoLoadedAdEvent> {
    bool IsLoaded = false;
};

class IAdsService : public virtual IBaseService {
public:
    virtual bool IsReady() const = 0;

    // ---- Videos that the player watches for a reward. What one pays for has its own limits, which the server counts ----
    virtual bool IsRewardedVideoEligible(const Placement&) = 0;  // it may be offered
    virtual bool IsRewardedVideoLoaded() const = 0;
    // when there will be one again, where that is known
    virtual std::optional<DateTime> NextRewardedVideo(const Placement&) const = 0;
    // Tells the player when there is none. True: he has watched it to its end.
    virtual void ShowRewardedVideo(const Placement&, Answer<bool> watched) = 0;

    // ---- Those that come unasked, between two screens ----
    virtual void ShowInterstitial(const Placement&, Answer<bool> over = nullptr) = 0;  // true: there was one
    // a place may have one only every so many times
    virtual void CountOpportunity(Lexaro::AdsOpportunityId) = 0;

    virtual bool IsBannerEligible() const = 0;

    virtual void UpdateGdpr(bool accepted) = 0;  // whether they may be chosen by what the player does
};

}
