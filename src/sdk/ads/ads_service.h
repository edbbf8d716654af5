// Loads adverts, chooses which network may show one, and shows it.
#pragma once
#include "base/routine.h"
#include "sdk/ads/ad_reports.h"
#include "sdk/ads/ads_eligibility.h"
#include "sdk/ads/auction.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/core/service_factory.h"

namespace Harbix {

class AdsService final : public BaseService, public IAdsService, public Tracked {
public:
    bool IsReady() const override { return _isReady; }

    bool IsRewardedVideoEligible(const Placement& placement) override;
    bool IsRewardedVideoLoaded() const override { return IsAvailable(AdType::REWARDED); }
    std::optional<DateTime> NextRewardedVideo(const Placement& placement) const override {
        return _rules->NextVideoTime(placement.Primary);
    }
    void ShowRewardedVideo(const Placement& placement, Answer<bool> watched) override;
    void ShowInterstitial(const Placement& placement, Answer<bool> shown) override;
    // How long a rewarded video takes, in seconds. While there are auctions, this is the longest possible
    // time.
    static int VideoSeconds();
    void CountOpportunity(Lexaro::AdsOpportunityId id) override { ++_rules->Opportunities[id]; }

    bool IsBannerEligible() const override { return _rules->WhyNoBanner(AdsPlacement::BANNER).Empty(); }
    void UpdateGdpr(bool accepted) override;

private:
    void Init() override;
    void RequestConfig();
    void ApplyConfig(Ref<AdsConfig> config);
    void AddConsoleCommands();
    Routine PlayVideo(Placement placement, Answer<bool> watched);
    Routine PlayInterstitial(Placement placement, Answer<bool> shown);
    struct Viewing {
        bool IsShown = false;  // whether an advert has appeared
        bool IsWatched = false;  // whether the player has watched it to the end
        Text Link;  // the link that the player has clicked
    };
    // Opens the overlay, shows an advert and closes the overlay. Writes the result to `viewing`.
    Routine ShowAdvert(AdType type, Placement placement, Viewing* viewing);
    Routine FollowLink(Text link);
    // Logs and reports that no advert is shown. `whyNot` may be "" if another one is on the screen.
    void ReportSkipped(AdType type, const Placement& placement, const Text& reason, const Text& whyNot);
    Routine LoadFirstAdvert(AdType type);
    void LoadAdvert(AdType type);
    void LoadOnFirstRequest(AdType type);
    void LoadBid(AdType type);
    std::optional<AdValue> LoadedAdvert(AdType type) const;  // the advert that _network has loaded
    bool IsAvailable(AdType type) const { return _network.IsAvailable(type) || _bidder.IsAvailable(type); }
    HouseNetwork* ChooseNetwork(AdType type);  // null if there is no advert
    void CountAuction(AdType type, bool isWonByBidder);
    static void ShowLoadError();

    Service<AdsEligibilityService> _rules;
    HouseNetwork _network;
    HouseNetwork _bidder{AdMediator::NIMBUS};  // has adverts only while there are auctions
    AdAuction _auction;
    std::set<AdType> _typesAwaitingRequest;  // types that aren't loaded until the game asks for an advert
    std::map<AdType, int> _lostAuctions;  // how many auctions the bidder's current advert has lost
    Corvane::SdkService<AdReports> _reports;
    bool _isReady = false;
    std::optional<bool> _gdprAcceptedBeforeInit;
    RoutineHandle _showRoutine;
    Routines _routines;
};

}
