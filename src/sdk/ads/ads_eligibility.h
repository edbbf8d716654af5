// May this player see an advert at this place, now? By the server's configuration, by its rule for the place, and by what he
// has seen already.
//
//   Service<AdsEligibilityService> rules;
//   if (auto why = rules->WhyNoInterstitial(AdsPlacement::DUELS_END_INTERSTITIAL); !why.Empty()) return Log::Info(why);
//   rules->Shown(AdType::INTERSTITIAL, AdsPlacement::DUELS_END_INTERSTITIAL);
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

// The server's rule for one place. A place without any has no adverts.
struct DynamicAdDTO : DynamicConfigModel {
    Text LoadPlacementId;
    int Cooldown = 0;  // seconds between two; 0: none
    int ImpressionThreshold = 0;  // in one run of the game; 0: any number
    Lexaro::AdsOpportunityId OpportunityId{};  // what counts how often one could have come here

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PacesOfPlayer {
    mutable std::map<Text, Corvane::Frequency> _paces;
};

class AdsEligibilityService : OfPlayer<PacesOfPlayer> {
public:
    Ref<AdsConfig> Config;  // null until the server has sent it
    std::map<Lexaro::AdsOpportunityId, int> Opportunities;  // in this run of the game

    // Each says why not, in a word for the log; "" when nothing is against it.
    Text WhyNoneAtAll() const { return _shield.Static(); }
    Text WhyNoBanner(const Text& placement) const;
    Text WhyNoInterstitial(const Placement& placement) const;
    Text WhyNoOfferWall() const;
    Text WhyNoVideo(const Text& placement) const;
    // where only those that he has seen stand against another
    std::optional<DateTime> NextVideo(const Text& placement) const;

    void Shown(AdType type, const Text& placement);

private:
    Ref<DynamicAdDTO> RuleOf(AdType type, const Text& placement) const;  // of several, the most important
    Text WhyNoneUnasked(bool isEnabled, const std::vector<Ref<RuleDto>>& rules) const;
    Text WhyNoneDue(AdType type, const Text& placement) const;  // of those that have no rule for each place
    Corvane::Frequency& PaceOf(const Text& key, std::vector<Corvane::FrequencyOption> limits) const;
    Corvane::Frequency& PaceOf(AdType type, const DynamicAdDTO& rule) const;
    Corvane::Frequency& PaceOfInterstitials() const;  // of them all, wherever they come

    PlayerShield _shield;
    Service<IDynamicConfigService> _configs;
};

}
