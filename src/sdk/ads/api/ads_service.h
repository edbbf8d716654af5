// The service through which the game shows adverts.
//
//   // May the game offer a video here?
//   if (ads->IsRewardedVideoEligible(AdsPlacement::DPC_UNLOCK)) …
//   // Waits until a video has loaded.
//   ads->ShowRewardedVideo(AdsPlacement::DPC_UNLOCK, [](bool watched) { … });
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
    OrderedMap<Text, Text> Extras;  // further facts for reports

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

    // ---- Videos that the player watches for a reward ----

    // Whether the game may offer a video. If none was loaded at the start, this begins to load one. The
    // server also limits what the player gets for videos.
    virtual bool IsRewardedVideoEligible(const Placement&) = 0;
    virtual bool IsRewardedVideoLoaded() const = 0;
    // When the next video will be possible, if this is known.
    virtual std::optional<DateTime> NextRewardedVideo(const Placement&) const = 0;
    // Answers true if the player has watched the video to its end. If no video can be loaded, an error
    // message appears.
    virtual void ShowRewardedVideo(const Placement&, Answer<bool> watched) = 0;

    // ---- Interstitials: adverts between two screens ----

    // Answers true if there was one.
    virtual void ShowInterstitial(const Placement&, Answer<bool> shown = nullptr) = 0;
    // Counts an opportunity for an interstitial. Places can be limited to every so many opportunities.
    virtual void CountOpportunity(Lexaro::AdsOpportunityId) = 0;

    virtual bool IsBannerEligible() const = 0;

    virtual void UpdateGdpr(bool accepted) = 0;  // whether adverts may depend on what the player does
};

}
