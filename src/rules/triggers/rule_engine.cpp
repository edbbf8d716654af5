/*
 * Keeps a table from each kind of rule to a function that makes it. Eval makes a rule from its key
 * and parameters, then lets it evaluate itself with the registered data service. A list holds if
 * each of its rules does, so an empty list holds. RulesHold wraps this for callers that want false
 * instead of an exception.
 */
#include "rules/triggers/rule_engine.h"

#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "rules/triggers/api/rules_hold.h"
#include "rules/triggers/rule_types.h"

namespace Harbix {

RuleEngineService::RuleEngineService() {
    using enum RuleKeys;
    Register<CommodityRule>(COMMODITY);
    Register<PlayerRule>(PLAYER);
    Register<RuleTypes::DynamicContentRule>(DYNAMIC_CONTENT);
    Register<StatRule>(STATS);
    Register<OrRule>(OR);
    Register<AndRule>(AND);
    Register<EventRule>(EVENT);
    Register<GameConfigRule>(GAME_CONFIG);
    Register<CalendarRule>(CALENDAR_RESTRICT);
    Register<TreeclimbLevelRule>(TREECLIMB_LEVEL);
    Register<CollectionsEnoughCoinsRule>(COLLECTIONS_ENOUGH_COINS);
}

Ref<IRule> RuleEngineService::Get(RuleKeys key, Ref<RuleParamsBase> parameters) const {
    auto construct = _constructors.Get(key);
    // A kind that isn't registered gives a null function pointer.
    if (!construct) return nullptr;
    auto rule = construct();
    rule->Params = std::move(parameters);
    return rule;
}

bool RuleEngineService::Eval(RuleKeys key, Ref<RuleParamsBase> parameters, int userId) {
    auto rule = Get(key, std::move(parameters));
    // A rule that is evaluated directly or in a list throws here. In an AND or OR group, an
    // unknown kind just counts as false.
    if (!rule) throw InvalidArgument(Concat("There is no rule of kind ", EnumName(key)));
    return rule->Evaluate(*_dataService.Get(), userId);
}

bool RuleEngineService::Eval(const std::vector<Ref<RuleDto>>& rules, int userId) {
    return std::ranges::all_of(rules, [&](auto& rule) { return Eval(rule->Key, rule->Params, userId); });
}

bool RuleEngineService::Eval(const std::vector<Ref<IRule>>& rules, int userId) {
    return std::ranges::all_of(
        rules, [&](auto& rule) { return rule->Evaluate(*_dataService.Get(), userId); });
}

// The try covers the whole body, so a failure to get the service also gives false.
bool RulesHold(const std::vector<Ref<RuleDto>>& rules, int userId) try {
    return Service<IRuleEngineService>()->Eval(rules, userId);
} catch (const std::exception& failure) {
    Log::Error(failure);
    return false;
}

}

Lexaro::LexaroRuleEngineService::LexaroRuleEngineService() {
    // The base constructor has already registered the shared kinds, so these are added to them.
    // Both need an ILexaroRuleDataService.
    Register<MetagameRule>(RuleKeys::METAGAME);
    Register<BoostersInActiveGameRule>(RuleKeys::BOOSTERS_IN_ACTIVE_GAME);
}
