/*
 * Decides whether an advert may appear now and, if not, gives the reason as text; an empty text
 * means yes. The checks run from general switches and the shield through the server's rules and
 * the supply to the limits on frequency, and the first obstacle is the one returned.
 * CountImpression closes the circle: it adds to the same counters that the checks read and saves
 * them on the device. Callers have to report each shown advert there, or the limits never take
 * hold.
 */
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
static const ComponentKind<DynamicAdDTO> videoKind{DynamicComponentType::ADS_REWARDEDVIDEOS_CONFIG};
static const ComponentKind<DynamicAdDTO> interstitialKind{DynamicComponentType::ADS_INTERSTITIALS_CONFIG};

// NextVideoTime compares with this text to recognise a limit that was reached, so the checks must
// return this very constant. It stands for limits per session as well as for pauses.
static constexpr const char* InCooldown = "placement is in cooldown";

static bool AreAdsOff() {
    return !Settings::AdsEnabled();
}

// ---- How often adverts may appear ----

// How often the player has seen the adverts with this key, and the limits for them. The numbers are stored
// on this device.
Frequency& AdsEligibilityService::FrequencyOf(const Text& key, std::vector<FrequencyOption> limits) const {
    auto [frequency, isNew] = _frequencies.try_emplace(key);
    // The limits may have changed since the last call.
    Frequency current(std::move(limits));
    // The counts in memory are used if there are any; the saved ones are read only at the first
    // use of a key. If they can't be parsed, a warning is logged and counting starts afresh.
    if (!isNew) {
        current.Stats.Merge(frequency->second.Stats);
    } else if (const Text savedStats = PlayerPrefsProxy::GetString(PlayerKey(key)); !savedStats.Empty()) {
        try {
            current.Stats.Merge(*FromJson<FrequencyState>(savedStats));
        } catch (const FormatError& failure) {
            Log::Warn(failure, {{"placement", key}});
        }
    }
    // The reference leads to the stored entry, which the next call with the same key overwrites
    // with its own limits.
    return frequency->second = std::move(current);
}

Frequency& AdsEligibilityService::FrequencyOf(AdType type, const DynamicAdDTO& rule) const {
    auto limits = AdsSupplyConfig::For(type, rule.LoadPlacementId).CappingRules;
    // The rule's limits come on top of those of the supply. A Cooldown of 60 allows one advert in
    // 60 seconds, and an ImpressionThreshold of 3 allows three per session. Zero adds no limit.
    if (rule.Cooldown > 0) limits.emplace_back(1, FrequencyUnit::SECOND, rule.Cooldown);
    if (rule.ImpressionThreshold > 0) limits.emplace_back(rule.ImpressionThreshold, FrequencyUnit::SESSION);
    return FrequencyOf("ad/" + rule.LoadPlacementId, std::move(limits));
}

// All placements share this one key, so an interstitial in one place also delays those elsewhere.
// Config must be set.
Frequency& AdsEligibilityService::FrequencyOfInterstitials() const {
    std::vector<FrequencyOption> limits{
        {1, FrequencyUnit::SECOND, int(Config->InterstitialCooldown.TotalSeconds())}};
    if (Config->InterstitialDailyCap > 0) {
        limits.emplace_back(Config->InterstitialDailyCap, FrequencyUnit::DAY, 1);
    }
    return FrequencyOf("ad/interstitials", std::move(limits));
}

// ---- The server's rules ----

Ref<DynamicAdDTO> AdsEligibilityService::RuleOf(AdType type, const Text& placement) const {
    auto rules = _configs->GetAll(type == AdType::REWARDED ? videoKind : interstitialKind, false);
    std::erase_if(rules, [&](auto& rule) { return rule->LoadPlacementId != placement || !rule->IsActive(); });
    // A config without a rule ranks at -1, below one with priority 0. Among equals the first in
    // the list wins: of -1, 5, 5 it is the second entry.
    auto priority = [](auto& rule) { return rule->Rule ? rule->Rule->Priority() : -1; };
    auto first = std::ranges::max_element(rules, {}, priority);
    return first == rules.end() ? nullptr : *first;
}

// ---- Adverts that appear without a request ----

Text AdsEligibilityService::WhyNoneUnrequested(bool isEnabled, const std::vector<Ref<RuleDto>>& rules) const {
    Service<Lexaro::ILexaroProfileService> profile;
    if (AreAdsOff()) return "Ads are disabled";
    if (Text shieldReason = _shield.StaticReason(); !shieldReason.Empty()) return shieldReason;
    if (!isEnabled) return "disabled by config";
    // An empty list restricts nobody, so the rule engine is asked only if there are rules.
    if (!rules.empty() && !Service<IRuleEngineService>()->Eval(rules, profile->Self()->UserId)) {
        return "rules";
    }
    if (profile->Self()->NoAdsEnabled()) return "NoAds is enabled for player profile";
    return "";
}

Text AdsEligibilityService::WhyNoneDue(AdType type, const Text& placement) const {
    // The offer wall comes here without WhyNoneUnrequested, so the static reason is checked here,
    // too. For banners it is checked twice.
    for (auto& shieldReason : {_shield.StaticReason(), _shield.DynamicReason()}) {
        if (!shieldReason.Empty()) return shieldReason;
    }
    auto supply = AdsSupplyConfig::For(type, placement);
    if (!supply.Enabled) return "none is due by the supply";
    return FrequencyOf("ad/" + placement, std::move(supply.CappingRules)).CanDisplay(Now()) ? "" : InCooldown;
}

Text AdsEligibilityService::WhyNoBanner(const Text& placement) const {
    if (!Config) return "no config";
    const Text why = WhyNoneUnrequested(Config->EnableBanners, Config->BannerRules);
    return why.Empty() ? WhyNoneDue(AdType::BANNER, placement) : why;
}

Text AdsEligibilityService::WhyNoInterstitial(const Placement& placement) const {
    if (!Config) return "no config";
    if (Text why = WhyNoneUnrequested(Config->EnableInterstitials, Config->InterstitialRules); !why.Empty()) {
        return why;
    }
    // Interstitials don't pass through WhyNoneDue, so the shield's dynamic reason needs its own
    // check here.
    if (Text shieldReason = _shield.DynamicReason(); !shieldReason.Empty()) return shieldReason;
    const auto rule = RuleOf(AdType::INTERSTITIAL, placement.Primary);
    if (!rule) return "interstitial model not found";
    const auto supply = AdsSupplyConfig::For(AdType::INTERSTITIAL, placement.Primary);
    const auto opportunityCount = Opportunities.find(rule->OpportunityId);
    // An opportunity that hasn't been counted yet can't be excluded by its number; then only
    // Enabled decides.
    if (!supply.Enabled ||
        (opportunityCount != Opportunities.end() && supply.Excludes(opportunityCount->second))) {
        return "none is due by the supply";
    }
    // Two limits must both agree: the one shared by all interstitials, then the one of this
    // placement.
    if (!FrequencyOfInterstitials().CanDisplay(Now())) return "others were shown a moment ago";
    return FrequencyOf(AdType::INTERSTITIAL, *rule).CanDisplay(Now()) ? "" : InCooldown;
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

// Doesn't read Config, so videos can be offered even while it is null.
Text AdsEligibilityService::WhyNoVideo(const Text& placement) const {
    if (AreAdsOff()) return "Ads are disabled";
    for (auto& shieldReason : {_shield.StaticReason(), _shield.DynamicReason()}) {
        if (!shieldReason.Empty()) return shieldReason;
    }
    const auto rule = RuleOf(AdType::REWARDED, placement);
    if (!rule || !AdsSupplyConfig::For(AdType::REWARDED, placement).Enabled) {
        return "rewarded video model not found";
    }
    return FrequencyOf(AdType::REWARDED, *rule).CanDisplay(Now()) ? "" : InCooldown;
}

std::optional<DateTime> AdsEligibilityService::NextVideoTime(const Text& placement) const {
    // Other obstacles have no known end, so they give no time. This check also guarantees that
    // RuleOf finds a rule below, where the result is used without a null check.
    if (WhyNoVideo(placement) != InCooldown) return std::nullopt;
    const auto next =
        FrequencyOf(AdType::REWARDED, *RuleOf(AdType::REWARDED, placement)).NextOpportunity(Now());
    return next.Type == next.DATE_TIME ? std::optional(next.NextTime) : std::nullopt;
}

// ---- Counting ----

void AdsEligibilityService::CountImpression(AdType type, const Text& placement) {
    // A new limit in total doesn't count the adverts that have appeared without a limit.
    const bool isLimited = !AdsSupplyConfig::For(type, placement).CappingRules.empty();
    auto countImpression = [=](const Text& key, Frequency& frequency) {
        frequency.AddImpression(Now());
        if (!isLimited) frequency.Stats.totalImpressions = 0;
        // Saved after each impression, so the counts outlast the session.
        PlayerPrefsProxy::PutString(PlayerKey(key), ToJson(frequency.Stats));
    };
    const bool hasOwnRule = type == AdType::INTERSTITIAL || type == AdType::REWARDED;
    if (!hasOwnRule) {
        return countImpression("ad/" + placement,
            FrequencyOf("ad/" + placement, AdsSupplyConfig::For(type, placement).CappingRules));
    }
    // An interstitial counts twice: for the shared limit and for its placement. If its rule is no
    // longer active, only the shared count grows. A video without an active rule isn't counted at
    // all.
    if (type == AdType::INTERSTITIAL) countImpression("ad/interstitials", FrequencyOfInterstitials());
    if (const auto rule = RuleOf(type, placement)) {
        countImpression("ad/" + placement, FrequencyOf(type, *rule));
    }
}

}
