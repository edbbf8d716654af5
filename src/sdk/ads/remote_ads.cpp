/*
 * Answers from the remote configuration which networks may provide a type of advert and which ad
 * unit it has. Register makes the four configuration types known to the SDK. After that, each
 * question looks up the properties by a tag such as "type_banner" or "provider_MAX", and
 * CanProvide and AdUnitOf build on DemandOf and UnitsIn to read the entry of one network.
 */
#include "sdk/ads/remote_ads.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "sdk/config/remote_config.h"
#include "sdk/core/device_properties_storage.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"

namespace Harbix::RemoteAds {

// Register reads this number and passes it on, so a later value needs another call of Register.
static const Corvane::RemoteSetting<int> CacheMinutes{
    "ads_config/dynamic_config_cache_minutes", "Zintera.Ads.DynamicConfigCacheMinutes", 60, 0};

void Register() {
    Corvane::SdkService<Corvane::DevicePropertiesStorage>()->Add("sys.ads_sdk_version", PackageVersion);
    for (auto* type : {SupplyType, TuningType, DemandType, ShieldType}) {
        Corvane::SdkService<Corvane::DynamicRemoteConfig>()->RegisterConfigType(type, CacheMinutes.Get());
    }
}

Text TagOf(AdType type) {
    return Concat("type_", ToLower(EnumName(type)));
}

// ---- The demand ----

Value DemandOf(AdMediator mediator, AdType type) {
    // The first entry with exactly the name of the network is taken. Without one the result is an
    // empty value, in which CanProvide finds no "enabled" and UnitsIn no units.
    const Value networks = NetworksOfType({TagOf(type)});
    if (!networks.Is<Value::List>()) return {};
    for (auto& network : networks.As<Value::List>()) {
        if (network["providerType"].ToText() == EnumName(mediator)) return network;
    }
    return {};
}

// The ad units of an entry, without those that lack an id or the id of the program that they belong to.
static std::vector<Value> UnitsIn(const Value& demand) {
    const Value named = demand["adUnits"];
    // The units are copied into a vector of their own, so that erasing some leaves the
    // configuration as it is.
    auto units = named.Is<Value::List>() ? std::vector<Value>(named.As<Value::List>()) : std::vector<Value>();
    std::erase_if(units, [](auto& unit) {
        return !unit["adUnitId"].template Is<Text>() || !unit["bundleId"].template Is<Text>();
    });
    return units;
}

bool CanProvide(AdMediator mediator, AdType type) {
    const std::vector<Text> provider{Concat("provider_", EnumName(mediator))};
    // A network without an account property isn't refused here, since the entry of the type can
    // still decide. An account that exists has to be enabled and have its keys, and NIMBUS needs
    // two of them.
    if (AccountOfNetwork.Find(provider)) {
        const Value account = AccountOfNetwork(provider);
        const bool isKnown = !account["apiKey"].ToText().Empty() &&
            (mediator != AdMediator::NIMBUS || !account["publisherKey"].ToText().Empty());
        if (account["enabled"] != Value(true) || !isKnown) return false;
    }
    if (!NetworksOfType.Find({TagOf(type)})) return true;
    const Value demand = DemandOf(mediator, type);
    // Here the type is configured, so a network that isn't listed for it is refused. This differs
    // from a type without any property, which every network may provide.
    if (demand["enabled"] != Value(true)) return false;
    // MAX needs at least one complete ad unit and TAPJOY a placement. For the other networks it is
    // enough to be enabled.
    if (mediator == AdMediator::MAX) return !UnitsIn(demand).empty();
    return mediator != AdMediator::TAPJOY || !demand["placementId"].ToText().Empty();
}

Text AdUnitOf(AdType type) {
    // For a banner this is "house-banner". It is used when the configuration has no usable unit.
    const Text defaultUnit = Concat("house-", ToLower(EnumName(type)));
    if (type == AdType::OFFERWALL) {
        return DemandOf(AdMediator::TAPJOY, type)["placementId"].ToText().OrIfEmpty(defaultUnit);
    }
    const auto units = UnitsIn(DemandOf(AdMediator::MAX, type));
    if (units.empty()) return defaultUnit;
    // A unit made for this program is preferred. With units for the packages a and b, the program
    // b gets the second one, while a program c gets the first.
    const auto ownUnit = std::ranges::find_if(
        units, [](auto& unit) { return unit["bundleId"].ToText() == Corvane::NativeInfo::GetPackageName(); });
    const Value& unit = ownUnit == units.end() ? units[0] : *ownUnit;
    return unit["adUnitId"].ToText();
}

Text DemandInfo() {
    std::vector<std::string> properties;
    auto add = [&](const DynamicSetting<Value>& setting, const char* tag, const char* kind,
                   std::string_view name, bool isUpper) {
        // The tags of networks keep their capitals and those of types don't, but the output is in
        // small letters for both: "provider_MAX" is reported as "p":"max" and "type_banner" as
        // "t":"banner".
        const Text lower = ToLower(name);
        const auto property = setting.Find({Concat(tag, isUpper ? Text(name) : lower)});
        // Properties that don't exist are left out, so a configuration without any gives "[]".
        if (!property) return;
        properties.push_back(Concat("{\"i\":\"", property->id, "\",\"", kind, "\":\"", lower, "\",\"d\":\"",
            property->description, "\",\"v\":", property->version, '}'));
    };
    for (auto* provider : {"MAX", "IRONSOURCE", "NIMBUS", "TAPJOY", "AMAZON", "SOOMLA"}) {
        add(AccountOfNetwork, "provider_", "p", provider, true);
    }
    for (auto type :
        {AdType::NONE, AdType::BANNER, AdType::INTERSTITIAL, AdType::REWARDED, AdType::OFFERWALL}) {
        add(NetworksOfType, "type_", "t", EnumName(type), false);
    }
    return Concat('[', Join(properties, ","), ']');
}

}
