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
        return _rules->NextVideo(placement.Primary);
    }
    void ShowRewardedVideo(const Placement& placement, Answer<bool> watched) override;
    void ShowInterstitial(const Placement& placement, Answer<bool> over) override;
    static int SecondsOfVideo();  // that the player chooses to watch; while there are auctions, at most
    void CountOpportunity(Lexaro::AdsOpportunityId id) override { ++_rules->Opportunities[id]; }

    bool IsBannerEligible() const override { return _rules->WhyNoBanner(AdsPlacement::BANNER).Empty(); }
    void UpdateGdpr(bool accepted) override;

private:
    void Init() override;
    void RequestConfig();
    void Take(Ref<AdsConfig> config);
    void AddConsoleCommands();
    Routine PlayVideo(Placement placement, Answer<bool> watched);
    Routine PlayInterstitial(Placement placement, Answer<bool> over);
    struct Viewing {
        bool IsShown = false, IsWatched = false;  // at all; to its end
        Text Link;                                // that he has followed
    };
    Routine Show(AdType type, Placement placement, Viewing* viewing);  // from the first shade to the last
    Routine Follow(Text link);
    bool CanBegin(AdType type, const Placement& placement, const Text& reason, const Text& whyNot);
    Routine LoadFirst(AdType type);
    void Load(AdType type);
    void LoadIfAwaited(AdType type);
    void LoadBid(AdType type);
    std::optional<AdValue> AtHand(AdType type) const;  // of the network that needs no auction
    bool IsAvailable(AdType type) const { return _network.IsAvailable(type) || _bidder.IsAvailable(type); }
    HouseNetwork* Choose(AdType type);  // null: there is none at hand
    static void SayNoneCame();

    Service<AdsEligibilityService> _rules;
    // the second has adverts only while there are auctions
    HouseNetwork _network, _bidder{AdMediator::NIMBUS};
    AdAuction _auction;
    std::set<AdType> _awaitsWish;  // none is loaded before it is wanted
    std::map<AdType, int> _lost;  // auctions, by the advert that the bidder has at hand
    Corvane::SdkService<AdReports> _reports;
    bool _isReady = false;
    std::optional<bool> _gdprAcceptedBeforeInit;
    RoutineHandle _show;
    Connections _connections;
    Routines _routines;
};

}
