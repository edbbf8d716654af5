/*
 * Finds the rule of the remote configuration that keeps adverts from the player, and describes it
 * for the log. Both reasons pass the rules and their tag to FirstMatchingRule, which reads the
 * predicate of each rule and has it evaluated until one holds. The static reason is kept once
 * there are rules, while the dynamic one is worked out on each call.
 */
#include "sdk/ads/player_shield.h"

#include "base/json.h"
#include "platform/foundation/log.h"
#include "sdk/ads/remote_ads.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/core/service_factory.h"
#include "sdk/predicates/predicates.h"

namespace Harbix {

using Sdk = Corvane::CorvaneServiceFactory;

// A rule that isn't JSON is logged and gives no predicate, as does one without a text for it. A
// broken rule therefore doesn't stop those after it from being tried.
static std::optional<Text> PredicateOf(const Corvane::ConfigProperty& rule) try {
    const Value file = ParseJson(rule.value.View());
    if (file.Is<Value::Map>() && file["predicate"].Is<Text>()) return file["predicate"].As<Text>();
    return std::nullopt;
} catch (const FormatError& failure) {
    Log::Warn(failure, {{"rule", rule.key}});
    return std::nullopt;
}

Text PlayerShield::FirstMatchingRule(const Corvane::ConfigType& rules, const Text& tag) {
    for (auto& rule : rules.GetAllConfigProperties(nullptr, {tag})) {
        const auto predicate = PredicateOf(*rule);
        // An empty predicate is evaluated too. Only a missing one is passed over.
        if (predicate && Sdk::GetService<Corvane::Predicates>()->Eval(*predicate)) {
            return Concat(R"(Player Shield - {"id":")", rule->id, R"(","version":")", rule->version,
                R"(","predicate":")", *predicate, "\"}");
        }
    }
    return "";
}

static Corvane::ConfigType GetShieldRules() {
    return Sdk::GetService<Corvane::DynamicRemoteConfig>()->GetConfigType(RemoteAds::ShieldType);
}

Text PlayerShield::StaticReason() const {
    // An empty text is also a final result, so the optional has to tell whether the rules were
    // evaluated.
    if (_staticReason) return *_staticReason;
    const auto rules = GetShieldRules();
    const Text first = FirstMatchingRule(rules, "rule_static");
    // Without rules, the configuration may still be on its way, so the result isn't final.
    if (!rules.All().empty()) _staticReason = first;
    return first;
}

Text PlayerShield::DynamicReason() const {
    return FirstMatchingRule(GetShieldRules(), "rule_dynamic");
}

}
