#include "sdk/ads/remote_ads.h"

#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/log.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/config/remote_config.h"
#include "sdk/core/service_factory.h"

namespace Harbix::RemoteAds {

static const Corvane::RemoteSetting<int> CacheMinutes{"ads_config/dynamic_config_cache_minutes", "Zintera.Ads.DynamicConfigCacheMinutes", 60, 0};

void Register() {
    Corvane::SdkService<Corvane::RemoteConfig>()->Register({&CacheMinutes});
    for (auto* type : {Supply, Tuning, Demand, Shield}) {
        Corvane::SdkService<Corvane::DynamicRemoteConfig>()->RegisterConfigType(type, CacheMinutes.Get());
    }
}

Ref<Corvane::ConfigProperty> Find(const char* type, const char* key, const std::vector<Text>& tags) {
    return Corvane::SdkService<Corvane::DynamicRemoteConfig>()->GetConfigType(type).GetConfigProperty(key, tags);
}

Text Setting(const char* key, const std::vector<Text>& tags) {
    const auto property = Find(Tuning, key, tags);
    return property ? property->value : nullptr;
}

// What is no number counts as 0.
double Number(const char* key, double otherwise, const std::vector<Text>& tags) {
    const Text value = Setting(key, tags);
    return value.Null() ? otherwise : ParseNumber<double>(Text(Trim(value.View()))).value_or(0);
}

bool IsTrue(const Text& value) { return ToLower(Trim(value.View())) == "true"; }

Text TagOf(AdType type) { return Concat("type_", ToLower(EnumName(type))); }

// ---- The demand ----

static Value Read(const Corvane::ConfigProperty& property) try {
    return ParseJson(property.value.View());
} catch (const FormatError& failure) {
    Log::Warn(failure, {{"property", property.key}});
    return {};
}

Value DemandOf(AdMediator mediator, AdType type) {
    const auto property = Find(Demand, "adtype_config", {TagOf(type)});
    const Value networks = property ? Read(*property) : Value();
    if (!networks.Is<Value::List>()) return {};
    for (auto& network : networks.As<Value::List>()) {
        if (network["providerType"].ToText() == EnumName(mediator)) return network;
    }
    return {};
}

bool Serves(AdMediator mediator, AdType type) {
    const auto account = Find(Demand, "general_config", {Concat("provider_", EnumName(mediator))});
    if (account) {
        const Value says = Read(*account);
        if (says["enabled"] != Value(true) || says["apiKey"].ToText().Empty()) return false;
    }
    return !Find(Demand, "adtype_config", {TagOf(type)}) || DemandOf(mediator, type)["enabled"] == Value(true);
}

}
