/*
 * Reads the typed configurations that the server's rules carry as JSON components, and keeps them
 * until rules, sign-in or replacement data change. Each kind of component registers its type and
 * record when it is constructed, and CheckData tests data strictly against that list. Read parses
 * on the first request and answers later ones from _configs. ResetConfigs empties that cache and
 * raises OnUpdate, so listeners have to read again.
 */
#include "metagame/liveops/dynamic_config_service.h"

#include "app/startup/api/auth_service.h"
#include "base/json.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "platform/foundation/common_service_factory.h"

// Accepts seconds from DateTime::Min() up to, but not including, DateTime::Max(). An empty text
// gives `otherwise` silently; a text such as "soon" or a number out of range gives it too, with a
// warning.
Base::DateTime Harbix::DynamicConfigModel::GetDateTime(const Text& unixSeconds, DateTime otherwise) const {
    if (unixSeconds.Empty()) return otherwise;
    auto seconds = ParseNumber<double>(unixSeconds);
    if (seconds && *seconds >= DateTime::Min().UnixSeconds() && *seconds < DateTime::Max().UnixSeconds()) {
        return DateTime::FromUnixSeconds(*seconds);
    }
    Log::Warn("Failed to parse DateTime for feature", {{"feature_id", FeatureId}});
    return otherwise;
}

// ---- What the game reads ----

static std::vector<const Harbix::ComponentKindBase*>& AllKinds() {
    // A static inside the function exists from the first call on, so kinds that are global
    // constants in other files can register in whatever order those files are initialized.
    static std::vector<const Harbix::ComponentKindBase*> kinds;
    return kinds;
}

Harbix::ComponentKindBase::ComponentKindBase(DynamicComponentType type, const RecordType& record)
    : Type(type), _record(record) {
    AllKinds().push_back(this);
}

void Harbix::ComponentKindBase::CheckData(DynamicComponentType type, const Text& data) {
    const auto kind = std::ranges::find(AllKinds(), type, &ComponentKindBase::Type);
    if (kind == AllKinds().end()) {
        throw FormatError(Concat("nothing in the game reads components of the type ", EnumName(type)));
    }
    // The parsed record is dropped; what counts is whether strict reading throws.
    FromJson(data, (*kind)->_record, /*strict=*/true);
}

namespace Lexaro {

DynamicConfigService::DynamicConfigService() {
    _connections += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>(
        [this](auto&) { ResetConfigs(); });
    _connections += DomainEvents::RegisterDomainEventHandler<DynamicRuleUpdateEvent>([this](auto& update) {
        if (update.UpdateIds.empty()) {
            // The rules were reset. OnUpdate is raised when there are new rules.
            _configs.clear();
        } else if (update.Touches(DynamicContainerType::DATA)) {
            ResetConfigs();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<DynamicConfigLPUpdate>([this](auto& update) {
        if (update.Reset) {
            _replacedData.erase(update.DCType);
        } else {
            _replacedData[update.DCType] = update.Data;
        }
        ResetConfigs();
    });
}

void DynamicConfigService::ResetConfigs() {
    // The cache is emptied first, since listeners may call Read while OnUpdate is raised and would
    // otherwise get the old configurations.
    _configs.clear();
    OnUpdate.Raise();
}

static constexpr int FeatureIdWithoutRule = 99;

// For data from DynamicConfigLPUpdate, which belongs to no rule.
static Ref<DynamicConfigModel> ParseWithoutRule(const Text& data, const RecordType& record) try {
    auto config = FromJson(data, record).As<DynamicConfigModel>();
    config->FeatureId = FeatureIdWithoutRule;
    return config;
} catch (const std::exception& failure) {
    Log::Error(failure, {{"dynamic_component_data", data}});
    return nullptr;
}

static Ref<DynamicConfigModel> ParseComponent(const Ref<DynamicContentRule>& rule,
    const ServerDynamicComponentDTO& component, const RecordType& record) try {
    auto config = FromJson(component.Data, record).As<DynamicConfigModel>();
    config->FeatureId = rule->Id();
    config->GameTrigger = rule->Dto->GameTriggers;
    config->Rule = rule;
    return config;
} catch (const std::exception& failure) {
    Log::Error(failure,
        {{"dynamic_component_id", component.ComponentId}, {"dynamic_component_type", component.Type},
            {"dynamic_component_data", component.Data}, {"dynamic_content_rule_id", rule->Id()},
            {"dynamic_content_typename", record.Name()},
            {"dynamic_content_rule_storefront_context", rule->Dto->StoreFrontContext},
            {"dynamic_content_rule_asset_bundle", rule->Dto->AssetBundle},
            {"dynamic_content_rule_asset_name", rule->Dto->AssetName}});
    return nullptr;
}

DynamicConfigService::Configs DynamicConfigService::Read(
    Type type, const RecordType& record, bool onlyActive) {
    // The entry is created before parsing, so an empty result is remembered too, and a broken
    // component isn't parsed and logged again at each call. The record is part of the key, because
    // the same type read into another record gives other objects.
    auto [entry, isNew] = _configs.try_emplace({type, &record});
    // Replacement data takes the place of the rules even if it can't be parsed; the list is then
    // empty.
    if (const auto replacement = _replacedData.find(type); isNew && replacement != _replacedData.end()) {
        if (auto config = ParseWithoutRule(replacement->second, record)) entry->second.push_back(config);
    } else if (isNew) {
        for (auto& rule :
            Service<IDynamicContentRuleService>()->GetAllByType(DynamicContainerType::DATA, true)) {
            for (auto& component : rule->Dto->ServerComponents) {
                if (component->Type != type) continue;
                if (auto config = ParseComponent(rule, *component, record)) entry->second.push_back(config);
            }
        }
    }
    // Filtering works on a copy. The cache keeps inactive configurations, so one that becomes
    // active later is found without parsing again.
    Configs configs = entry->second;
    if (onlyActive) std::erase_if(configs, [](auto& config) { return !config->IsActive(); });
    return configs;
}

}
