// Decides whether the player may see an advert at a place now. This depends on the server's configuration,
// on its rule for the place, and on the adverts that the player has already seen.
//
//   Service<AdsEligibilityService> rules;
//   const Text why = rules->WhyNoInterstitial(AdsPlacement::DUELS_END_INTERSTITIAL);
//   if (!why.Empty()) return Log::Info(why);
//   rules->CountImpression(AdType::INTERSTITIAL, AdsPlacement::DUELS_END_INTERSTITIAL);
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/api/dynamic_configs.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/api/enums/ads.h"
#include "sdk/ads/api/records/ads.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/frequency.h"
#include "sdk/ads/player_shield.h"
#include "sdk/ads/supply.h"

namespace Harbix {

// The server's rule for one place. Interstitials and rewarded videos appear only at places that have a rule.
struct DynamicAdDTO : DynamicConfigModel {
    Text LoadPlacementId;
    int Cooldown = 0;  // seconds between two adverts; 0 means none
    int ImpressionThreshold = 0;  // the most adverts in one run of the game; 0 means any number
    Lexaro::AdsOpportunityId OpportunityId{};  // the counter for the opportunities at this place

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdFrequenciesOfPlayer {
    mutable std::map<Text, Corvane::Frequency> _frequencies;
};

class AdsEligibilityService : OfPlayer<AdFrequenciesOfPlayer> {
public:
    Ref<AdsConfig> Config;  // null until the server has sent it
    std::map<Lexaro::AdsOpportunityId, int> Opportunities;  // in this run of the game

    // Each function returns the reason why there is no advert, for the log, or "" if there may be one.
    Text WhyNoneAtAll() const { return _shield.StaticReason(); }
    Text WhyNoneForNow() const { return _shield.DynamicReason(); }
    Text WhyNoBanner(const Text& placement) const;
    Text WhyNoInterstitial(const Placement& placement) const;
    Text WhyNoOfferWall() const;
    Text WhyNoVideo(const Text& placement) const;
    // When the next video is possible. Empty if there may be one now, or if the time isn't known.
    std::optional<DateTime> NextVideoTime(const Text& placement) const;

    void CountImpression(AdType type, const Text& placement);

private:
    Ref<DynamicAdDTO> RuleOf(AdType type, const Text& placement) const;  // the most important rule, or null
    // For adverts that appear without a request from the player.
    Text WhyNoneUnrequested(bool isEnabled, const std::vector<Ref<RuleDto>>& rules) const;
    Text WhyNoneDue(AdType type, const Text& placement) const;  // for types without a rule for each place
    Corvane::Frequency& FrequencyOf(const Text& key, std::vector<Corvane::FrequencyOption> limits) const;
    Corvane::Frequency& FrequencyOf(AdType type, const DynamicAdDTO& rule) const;
    Corvane::Frequency& FrequencyOfInterstitials() const;  // of all interstitials together, at any place

    PlayerShield _shield;
    Service<IDynamicConfigService> _configs;
};

}
