/*
 * Reads from the remote configuration how many adverts a place may have and what they earn. For
 * looks up the property for a type and a place, Parse turns its JSON into a supply, and IsAllowed
 * can still switch the whole type off. The caller then asks the finished supply through Excludes
 * and RewardFor, which change nothing.
 */
#include "sdk/ads/supply.h"

#include "base/json.h"
#include "platform/foundation/log.h"
#include "sdk/ads/remote_ads.h"
#include "sdk/config/dynamic_config.h"

namespace Harbix {

AdsSupplyConfig AdsSupplyConfig::For(AdType type, const Text& placement) {
    const auto properties =
        RemoteAds::SupplyOfPlace.Find({RemoteAds::TagOf(type), Concat("placement_", placement)});
    // A place without a property gets the default supply. Whether the type is allowed is checked
    // in both cases, so a place can't switch on what is off for its type.
    auto supply = properties ? Parse(properties->value) : AdsSupplyConfig();
    supply.Enabled = supply.Enabled && IsAllowed(type);
    return supply;
}

bool AdsSupplyConfig::IsAllowed(AdType type) {
    return RemoteAds::AdTypeEnabled({RemoteAds::TagOf(type)}) && RemoteAds::HasProvider(type);
}

static Value::List ListIn(const Value& value) {
    return value.Is<Value::List>() ? value.As<Value::List>() : Value::List();
}
static std::optional<int> ToNumber(const Value& value) {
    // A number that is written as a text, such as "5", isn't accepted.
    return value.Is<int64_t>() || value.Is<double>() ? std::optional(value.To<int>()) : std::nullopt;
}

// Entries that can't be read are ignored.
AdsSupplyConfig AdsSupplyConfig::Parse(const Text& json) try {
    AdsSupplyConfig supply;
    const Value file = ParseJson(json.View());
    if (!file.Is<Value::Map>()) return supply;
    if (file["enabled"].Is<bool>()) supply.Enabled = file["enabled"].As<bool>();
    supply.OpportunitiesPerAd = ToNumber(file["opportunitiesPerAd"]).value_or(0);
    for (auto& number : ListIn(file["opportunities"])) supply.Opportunities.push_back(number.To<int>());
    for (auto& option : ListIn(file["rewardOptions"])) {
        const auto quantity = ToNumber(option["quantity"]);
        // For the probability, ToNumber only tests the type. Even an optional that holds 0 counts
        // as present, so 0.3 passes and is read below as a double. The signature has to be a text,
        // but it isn't kept.
        const bool isComplete = ToNumber(option["probability"]) && quantity &&
            option["currency"].Is<Text>() && option["signature"].Is<Text>();
        if (isComplete) {
            supply.RewardOptions.push_back(
                {option["probability"].To<double>(), option["currency"].As<Text>(), *quantity});
        }
    }
    for (auto& rule : ListIn(file["cappingRules"])) {
        // The unit has to be one of the names of the enumeration, such as "HOUR". Otherwise the
        // whole rule is dropped.
        const auto unit = rule["unit"].Is<Text>() ? ParseEnum<Corvane::FrequencyUnit>(rule["unit"].As<Text>())
                                                  : std::nullopt;
        const auto impressions = ToNumber(rule["impressions"]);
        const auto period = ToNumber(rule["period"]);
        if (unit && impressions && period) supply.CappingRules.emplace_back(*impressions, *unit, *period);
    }
    return supply;
} catch (const FormatError& failure) {
    Log::Warn(failure);
    // What was read so far is discarded, so the place is treated as if it had no property.
    return {};
}

// Each option covers a stretch as long as its probability. With 0.2 and 0.5, a draw of 0.1 gives
// the first, 0.6 the second, and 0.8 none. The result points into RewardOptions, so it must not
// outlive this supply.
const AdsSupplyConfig::Reward* AdsSupplyConfig::RewardFor(double draw) const {
    double sum = 0;
    for (auto& option : RewardOptions) {
        sum += option.Probability;
        if (draw < sum) return &option;
    }
    return nullptr;
}

bool AdsSupplyConfig::Excludes(int opportunity) const {
    // Opportunities are counted from 1, and a smaller number is never excluded.
    if (opportunity < 1) return false;
    if (!Opportunities.empty() && !std::ranges::count(Opportunities, opportunity)) return true;
    // If OpportunitiesPerAd is 3, the opportunities 1, 4 and 7 remain. A list has to allow them
    // too: with 1, 2 and 4 in it, only 1 and 4 are left.
    return OpportunitiesPerAd > 0 && (opportunity - 1) % OpportunitiesPerAd != 0;
}

}
