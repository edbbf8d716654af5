/*
 * Keeps the rules in memory by id and answers lookups by type and trigger. Rules enter through
 * AddToData and leave together through Clear, and both raise DynamicRuleUpdateEvent once the store
 * has changed, so that handlers see the new state. The counts of what the player did live in
 * UserFeatureStatsRepository as well as in each rule; CountEvent updates both and tells the
 * subclass when a rule may leave its saved copy. Popups are registered here under names that
 * ignore case.
 */
#include "metagame/liveops/rule_store.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/liveops/feature_stats_repository.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/domain_events.h"

// An unknown id counts as inactive.
bool Harbix::IDynamicContentRuleService::CheckRuleActive(int featureId) const {
    auto rule = GetById(featureId);
    return rule && rule->IsActive();
}

namespace Lexaro {

using Store = DynamicContentRuleBaseService;
// The key of a preference for developers. It lets GetByTrigger return rules with a negative priority.
static constexpr const char* NegativePrioritiesKey = "dcNEgPriorities";

Store::DynamicContentRuleBaseService() {
    // Registers a separate handler for each listed type, and all of them lead to CountEvent. A new
    // kind of event is counted only once it is added to this list.
    CountEvents<DynamicImpressionEvent, DynamicConversionEvent, DynamicConversionMetadataEvent,
        DynamicCloseEvent, DynamicClickEvent, DynamicActionEvent>();
    _lasting += DomainEvents::RegisterDomainEventHandler<ClearUserFeatureStatsCacheEvent>([this](auto& what) {
        UserFeatureStatsRepository::Clear(what);
        // Each rule holds its own stats, so clearing the repository alone would leave the old
        // counts in use.
        for (auto& [id, rule] : _rules) rule->Stats = UserFeatureStatsRepository::Load(id);
    });
    AddConsoleCommands();
}

// ---- Adding and removing rules ----

void Store::AddToData(
    const std::vector<Ref<LocalTriggerDTO>>& records, const std::vector<Ref<UserFeatureStatsDto>>& counts) {
    DynamicRuleUpdateEvent update;
    for (auto& record : records) {
        auto rule = Make<DynamicContentRule>(record);
        // The new rule object starts from the counts stored on this device. Without this,
        // replacing a rule would reset its counts, and with them its caps.
        rule->Stats = UserFeatureStatsRepository::Load(rule->Id());
        _rules.Set(rule->Id(), rule);
        update.UpdateIds.push_back(rule->Id());
        if (!update.Touches(record->ContentType)) update.UpdatedTypes.push_back(record->ContentType);
    }
    // Runs after all records are in, so that counts for new rules find them. Counts for rules that
    // aren't in the store are skipped.
    for (auto& serverStats : counts) {
        auto rule = GetById(serverStats->FeatureId);
        if (!rule) continue;
        rule->MergeStats(*serverStats);
        UserFeatureStatsRepository::Save(*rule->Stats);
    }
    Log::Info()
        .WithDimension("new_dynamic_content_rule_ids", Join(update.UpdateIds, ","))
        .Message("Added new DynamicContentRules");
    DomainEvents::Raise(update);
}

// The store is already empty when the event is raised, so a handler that looks up a removed id
// finds nothing.
void Store::Clear() {
    const auto removed = std::exchange(_rules, {});
    DomainEvents::Raise(DynamicRuleUpdateEvent{.RemovedIds = removed.Keys()});
}

// ---- Finding rules ----

Store::Rules Store::GetAllByType(DynamicContainerType type, bool includeInactive) const {
    Rules rules = _rules.Values();
    std::erase_if(rules,
        [&](auto& rule) { return rule->Dto->ContentType != type || !(includeInactive || rule->IsActive()); });
    return rules;
}

Store::Rules Store::GetAllByTrigger(const Text& trigger, DynamicContainerType type) const {
    // Asks for inactive rules too, because the next step tests IsActive itself, and only for rules
    // that apply at the trigger.
    Rules rules = GetAllByType(type, true);
    std::erase_if(rules, [&](auto& rule) { return !rule->AppliesAt(trigger) || !rule->IsActive(); });
    // Highest priority first. The sort is stable, so rules of equal priority keep the store's
    // order: priorities 5, 10, 10 become 10, 10, 5, with the earlier 10 in front.
    std::ranges::stable_sort(rules, std::greater(), [](auto& rule) { return rule->Priority(); });
    return rules;
}

Ref<DynamicContentRule> Store::GetByTrigger(const Text& trigger, DynamicContainerType type) const {
    Rules rules = GetAllByTrigger(trigger, type);
    if (rules.empty()) return nullptr;
    // Looking at the first rule is enough: if the highest priority is -1, the others can't be 0 or
    // more. GetAllByTrigger does return such rules.
    const bool isAllowed = rules[0]->Priority() >= 0 || PlayerPrefsProxy::GetBool(NegativePrioritiesKey);
    return isAllowed ? rules[0] : nullptr;
}

// ---- Registered popups ----

void Store::KeepGamePopup(const Text& id, GamePopupMaker make) {
    // The first maker registered under a name stays, and later ones are ignored, even if their
    // names differ in case.
    _gamePopups.try_emplace(ToLower(id), std::move(make));
}

void Store::RegisterNativePopup(const Text& id, Ref<NativePopupContent> popup) {
    // Unlike in KeepGamePopup, a later popup replaces the earlier one of the same name.
    _nativePopups.Set(ToLower(id), std::move(popup));
}

bool Store::IsPopup(const Text& id) const {
    return _gamePopups.contains(ToLower(id)) || _nativePopups.Contains(ToLower(id));
}

Ref<DynamicGamePopupConfig> Store::GetRegisteredPopup(const Text& id) const {
    auto found = _gamePopups.find(ToLower(id));
    // The maker runs on every call, so the config is built when it is asked for, not when it is
    // registered.
    return found == _gamePopups.end() ? nullptr : found->second();
}

Ref<NativePopupContent> Store::GetRegisteredNativePopup(const Text& id) const {
    return _nativePopups.Get(ToLower(id));
}

// ---- Counting ----

template <class... Events>
void Store::CountEvents() {
    ((_lasting +=
         DomainEvents::RegisterDomainEventHandler<Events>([this](auto& event) { CountEvent(event); })),
        ...);
}

void Store::CountEvent(const DynamicContentEvent& event) {
    auto rule = GetById(event.FeatureId);
    // Events for rules that aren't in the store are neither counted nor published.
    if (!rule) return;
    rule->Count(event);
    UserFeatureStatsRepository::Save(*rule->Stats);
    Service<IDataEventService>()->Publish(event);
    const auto type = event.GetEventType();
    const bool isImpression = type == DynamicContentEventType::IMPRESSION;
    const bool isConversion = type == DynamicContentEventType::CONVERSION;
    // Comes after Count, since this very event may have made the rule inactive. If an impression
    // or conversion does that, the saved copy stays until an event of another type, such as a
    // close or a click, arrives for the rule.
    if (!isImpression && !isConversion && !rule->IsActive()) ExpireFeature({rule->Id()});
}

// ---- Console commands ----

void Store::AddConsoleCommands() {
    // The setting is stored in the preferences and affects GetByTrigger from its next call on.
    _lasting += GameConsole::AddCallback(
        "triggers-toggleNegativePriority",
        [] {
            PlayerPrefsProxy::PutBool(
                NegativePrioritiesKey, !PlayerPrefsProxy::GetBool(NegativePrioritiesKey));
        },
        "Lets rules with a priority below 0 be chosen, or no longer");
    _lasting += GameConsole::AddCallback(
        "dyncon-eval",
        [this](int id) {
            if (!GetById(id)) return Log::Info("feature not found");
            Log::Info("DynCon Feauture", {{"id", id}, {"is_active", CheckRuleActive(id)}});
        },
        "Whether a feature is active");
    _lasting += GameConsole::AddCallback(
        "dyncon-info",
        [this](int id) {
            auto rule = GetById(id);
            if (!rule) return Log::Info("feature not found");
            auto& dto = *rule->Dto;
            // Counts are shown against their caps, for example "3/5" for three impressions out of
            // five. Expired is listed apart from isActive because a rule can be inactive without
            // having expired.
            Log::Info("Dyncon feature",
                {{"id", id}, {"isActive", rule->IsActive()},
                    {"Expired", rule->UpdateRules() == DynamicContentRuleState::EXPIRED},
                    {"Impressions", Concat(rule->Stats->Impressions, "/", dto.MaxImpressions)},
                    {"Actions", Concat(rule->TotalActions(), "/", dto.MaxActions)},
                    {"Conversions", Concat(rule->Stats->Conversions, "/", dto.MaxConversions)},
                    {"End", dto.EndDate ? dto.EndDate->ToString() : "NONE"}});
        },
        "A feature's counts and caps");
}

}
