#include "sdk/ads/ads_eligibility.h"

#include "base/json.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/clock.h"
#include "platform/services/user_service.h"
#include "rules/triggers/api/rule_engine_service.h"
#include "sdk/ads/api/records/settings.h"

namespace Harbix {

using Corvane::Frequency, Corvane::FrequencyOption, Corvane::FrequencyState, Corvane::FrequencyUnit;

RECORD(DynamicAdDTO, LoadPlacementId = 1, Cooldown = 2, ImpressionThreshold = 3, OpportunityId = 4);

static constexpr const char* InCooldown = "placement is in cooldown";

static bool AreAdsOff() {
    return !Settings::AdsEnabled();
}

// ---- How often adverts may appear ----

// How often the player has seen the adverts with this key, and the limits for them. The numbers are stored
// on this device.
Frequency& AdsEligibilityService::PaceOf(const Text& key, std::vector<FrequencyOption> limits) const {
    auto [pace, isNew] = _paces.try_emplace(key);
    // The limits may have changed since the last call.
    Frequency current(std::move(limits));
    if (!isNew) {
        current.Stats.Merge(pace->second.Stats);
    } else if (const Text kept = PlayerPrefsProxy::GetString(OwnKey(key)); !kept.Empty()) {
        try {
            current.Stats.Merge(*FromJson<FrequencyState>(kept));
        } catch (const FormatError& failure) {
            Log::Warn(failure, {{"placement", key}});
        }
    }
    return pace->second = std::move(current);
}

Frequency& AdsEligibilityService::PaceOf(AdType type, const DynamicAdDTO& rule) const {
    auto limits = AdsSupplyConfig::For(type, rule.LoadPlacementId).CappingRules;
    if (rule.Cooldown > 0) limits.emplace_back(1, FrequencyUnit::SECOND, rule.Cooldown);
    if (rule.ImpressionThreshold > 0) limits.emplace_back(rule.ImpressionThreshold, FrequencyUnit::SESSION);
    return PaceOf("ad/" + rule.LoadPlacementId, std::move(limits));
}

Frequency& AdsEligibilityService::PaceOfInterstitials() const {
    std::vector<FrequencyOption> limits{
        {1, FrequencyUnit::SECOND, int(Config->InterstitialCooldown.TotalSeconds())}};
    if (Config->InterstitialDailyCap > 0) {
        limits.emplace_back(Config->InterstitialDailyCap, FrequencyUnit::DAY, 1);
    }
    return PaceOf("ad/interstitials", std::move(limits));
}

// ---- The server's rules ----

Ref<DynamicAdDTO> AdsEligibilityService::RuleOf(AdType type, const Text& placement) const {
    const auto component = type == AdType::REWARDED ? DynamicComponentType::ADS_REWARDEDVIDEOS_CONFIG
                                                    : DynamicComponentType::ADS_INTERSTITIALS_CONFIG;
    auto rules = _configs->GetAll<DynamicAdDTO>(component, false);
    std::erase_if(rules, [&](auto& rule) { return rule->LoadPlacementId != placement || !rule->IsActive(); });
    auto priority = [](auto& rule) { return rule->Rule ? rule->Rule->Priority() : -1; };
    auto first = std::ranges::max_element(rules, {}, priority);
    return first == rules.end() ? nullptr : *first;
}

// ---- Adverts that appear without a request ----

Text AdsEligibilityService::WhyNoneUnasked(bool isEnabled, const std::vector<Ref<RuleDto>>& rules) const {
    Service<Lexaro::ILexaroProfileService> profile;
    if (AreAdsOff()) return "Ads are disabled";
    if (Text shielded = _shield.Static(); !shielded.Empty()) return shielded;
    if (!isEnabled) return "disabled by config";
    if (!rules.empty() && !Service<IRuleEngineService>()->Eval(rules, profile->Self()->UserId)) {
        return "rules";
    }
    if (profile->Self()->NoAdsEnabled()) return "NoAds is enabled for player profile";
    return "";
}

Text AdsEligibilityService::WhyNoneDue(AdType type, const Text& placement) const {
    for (auto& shielded : {_shield.Static(), _shield.Dynamic()}) {
        if (!shielded.Empty()) return shielded;
    }
    auto supply = AdsSupplyConfig::For(type, placement);
    if (!supply.Enabled) return "none is due by the supply";
    return PaceOf("ad/" + placement, std::move(supply.CappingRules)).CanDisplay(Now()) ? "" : InCooldown;
}

Text AdsEligibilityService::WhyNoBanner(const Text& placement) const {
    if (!Config) return "no config";
    const Text why = WhyNoneUnasked(Config->EnableBanners, Config->BannerRules);
    return why.Empty() ? WhyNoneDue(AdType::BANNER, placement) : why;
}

Text AdsEligibilityService::WhyNoInterstitial(const Placement& placement) const {
    if (!Config) return "no config";
    if (Text why = WhyNoneUnasked(Config->EnableInterstitials, Config->InterstitialRules); !why.Empty()) {
        return why;
    }
    if (Text shielded = _shield.Dynamic(); !shielded.Empty()) return shielded;
    const auto rule = RuleOf(AdType::INTERSTITIAL, placement.Primary);
    if (!rule) return "interstitial model not found";
    const auto supply = AdsSupplyConfig::For(AdType::INTERSTITIAL, placement.Primary);
    const auto counted = Opportunities.find(rule->OpportunityId);
    if (!supply.Enabled || (counted != Opportunities.end() && supply.Excludes(counted->second))) {
        return "none is due by the supply";
    }
    if (!PaceOfInterstitials().CanDisplay(Now())) return "others were shown a moment ago";
    return PaceOf(AdType::INTERSTITIAL, *rule).CanDisplay(Now()) ? "" : InCooldown;
}

// ---- Adverts that the player asks for. Players who have bought "no adverts" can see them, too. ----

Text AdsEligibilityService::WhyNoOfferWall() const {
    if (!Config) return "no config";
    if (AreAdsOff() || !Config->EnableOfferwall) return "offerwall disabled by config";
    const int self = Service<Lexaro::ILexaroProfileService>()->Self()->UserId;
    if (!Config->OfferwallRules.empty() &&
        !Service<IRuleEngineService>()->Eval(Config->OfferwallRules, self)) {
        return "offerwall rules";
    }
    return WhyNoneDue(AdType::OFFERWALL, AdsPlacement::OFFERWALL);
}

Text AdsEligibilityService::WhyNoVideo(const Text& placement) const {
    if (AreAdsOff()) return "Ads are disabled";
    for (auto& shielded : {_shield.Static(), _shield.Dynamic()}) {
        if (!shielded.Empty()) return shielded;
    }
    const auto rule = RuleOf(AdType::REWARDED, placement);
    if (!rule || !AdsSupplyConfig::For(AdType::REWARDED, placement).Enabled) {
        return "rewarded video model not found";
    }
    return PaceOf(AdType::REWARDED, *rule).CanDisplay(Now()) ? "" : InCooldown;
}

std::optional<DateTime> AdsEligibilityService::NextVideo(const Text& placement) const {
    if (WhyNoVideo(placement) != InCooldown) return std::nullopt;
    const auto next = PaceOf(AdType::REWARDED, *RuleOf(AdType::REWARDED, placement)).NextOpportunity(Now());
    return next.Type == next.DATE_TIME ? std::optional(next.NextTime) : std::nullopt;
}

// ---- Counting ----

void AdsEligibilityService::Shown(AdType type, const Text& placement) {
    auto count = [](const Text& key, Frequency& pace) {
        pace.AddImpression(Now());
        PlayerPrefsProxy::PutString(OwnKey(key), ToJson(pace.Stats));
    };
    const bool hasOwnRule = type == AdType::INTERSTITIAL || type == AdType::REWARDED;
    if (!hasOwnRule) {
        return count(
            "ad/" + placement, PaceOf("ad/" + placement, AdsSupplyConfig::For(type, placement).CappingRules));
    }
    if (type == AdType::INTERSTITIAL) count("ad/interstitials", PaceOfInterstitials());
    if (const auto rule = RuleOf(type, placement)) count("ad/" + placement, PaceOf(type, *rule));
}

}
