// Replacements for the adverts services in tests.
#pragma once
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/api/ad_tracking_service.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

// Never has an advert.
struct QuietAds : IAdsService {
    // Code that waits until the service is ready would wait forever with this replacement.
    bool IsReady() const override { return false; }
    bool IsRewardedVideoEligible(const Placement&) override { return false; }
    bool IsRewardedVideoLoaded() const override { return false; }
    std::optional<DateTime> NextRewardedVideo(const Placement&) const override { return std::nullopt; }
    // The answer comes before the call returns, so the caller must already be in a state in which
    // its callback can run.
    void ShowRewardedVideo(const Placement&, Answer<bool> watched) override { watched(false); }
    void ShowInterstitial(const Placement&, Answer<bool> over) override { over(false); }
    void CountOpportunity(Lexaro::AdsOpportunityId) override {}
    bool IsBannerEligible() const override { return false; }
    void UpdateGdpr(bool /*accepted*/) override {}
};

struct QuietTracking : IAdTrackingService {
    bool CanRequestIDFAAuthorization() const override { return false; }
    // Answers at once, so that whatever waits for the prompt goes on without a popup.
    void TryPromptForIDFA(Answer<> done) override { done(); }
    void TryPromptNativeTrackingAuthorization(const Text& /*context*/, bool /*goToNativeSettings*/) override {
    }
    void IDFAPrimerPopupOpened(IDFAPrimerPopupLaunchType) override {}
    void IDFAPrimerPopupAllowed(IDFAPrimerPopupLaunchType) override {}
    void IDFAPrimerPopupRefused(IDFAPrimerPopupLaunchType) override {}
};

// Shows videos that end at once.
struct FakeVideos final : QuietAds {
    // Both can be changed at any time through the Ref from Install. IsLoaded only affects
    // IsRewardedVideoLoaded: ShowRewardedVideo answers in the same way even if it is false.
    bool IsLoaded = true, IsWatched = true;
    Function<void()> Meanwhile;  // called while a video is shown; may be empty

    // The returned object is the one that is registered, so a test can change its fields while the
    // game uses it.
    static Ref<FakeVideos> Install() {
        auto videos = Make<FakeVideos>();
        CommonServiceFactory::Register<IAdsService>(videos);
        return videos;
    }
    // Stays true even if IsLoaded is false, which lets a test offer a video that has not loaded
    // yet.
    bool IsRewardedVideoEligible(const Placement&) override { return true; }
    bool IsRewardedVideoLoaded() const override { return IsLoaded; }
    void ShowRewardedVideo(const Placement&, Answer<bool> watched) override {
        // Runs before IsWatched is read, so it can still decide how this video ends.
        if (Meanwhile) Meanwhile();
        watched(IsWatched);
    }
};

}
