// The kinds of rules. Each kind compares a fact about the player with the parameters of the rule.
#pragma once
#include "rules/triggers/api/rule_data_service.h"
#include "rules/triggers/api/rule_engine_service.h"

namespace Harbix {

// The result is false if the operator doesn't suit the type.
bool Compare(RuleOperators op, int64_t playerValue, int64_t ruleValue);
bool Compare(RuleOperators op, DateTime playerValue, DateTime ruleValue);
// Ignores upper and lower case. IN looks for the player's value in a list such as "x, y, z".
bool Compare(RuleOperators op, const Text& playerValue, const Text& ruleValue);

// ---- Evaluating the parameters ----

// In these two, a member rule of an unknown kind doesn't hold.
bool AllHold(const AndOrRuleParams& rule, IRuleDataService& data, int userId);
bool AnyHolds(const AndOrRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const PlayerRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const CommodityRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const StatRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const DynamicContentRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const EventRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const GameConfigRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const CalendarRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const TreeclimbLevelRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const CollectionsEnoughCoinsRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const GameEventRuleParams& rule, IRuleDataService& data, int userId);
// The next three throw InvalidCast unless `data` is an ILexaroRuleDataService.
bool Holds(const MetagameRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const Lexaro::MetagameObjectRuleParams& rule, IRuleDataService& data, int userId);
bool Holds(const BoostersInActiveGameRuleParams& rule, IRuleDataService& data, int userId);

// The date that the rule asks for: the hour of refDate's day, or the day of its week or month.
DateTime GetQualifyingDate(const CalendarRuleParams& rule, DateTime refDate);

// ---- Rules as objects ----

template <RuleKeys key, std::derived_from<RuleParamsBase> T,
    bool (*holds)(const T&, IRuleDataService&, int) = Holds>
class RuleBase final : public IRule {
public:
    RuleKeys Key() const override { return key; }
    bool Evaluate(IRuleDataService& data, int userId) override { return holds(GetParams(), data, userId); }

    T& GetParams() {
        if (!Params) Params = Make<T>();
        if (!Params.template Is<T>()) {
            throw InvalidCast(Concat("A rule of kind ", EnumName(key), " takes ", T::record.Name()));
        }
        return static_cast<T&>(*Params);
    }
};

using AndRule = RuleBase<RuleKeys::AND, AndOrRuleParams, AllHold>;
using OrRule = RuleBase<RuleKeys::OR, AndOrRuleParams, AnyHolds>;
using PlayerRule = RuleBase<RuleKeys::PLAYER, PlayerRuleParams>;
using CommodityRule = RuleBase<RuleKeys::COMMODITY, CommodityRuleParams>;
using StatRule = RuleBase<RuleKeys::STATS, StatRuleParams>;
using EventRule = RuleBase<RuleKeys::EVENT, EventRuleParams>;
using GameConfigRule = RuleBase<RuleKeys::GAME_CONFIG, GameConfigRuleParams>;
using CalendarRule = RuleBase<RuleKeys::CALENDAR_RESTRICT, CalendarRuleParams>;
using TreeclimbLevelRule = RuleBase<RuleKeys::TREECLIMB_LEVEL, TreeclimbLevelRuleParams>;
using CollectionsEnoughCoinsRule =
    RuleBase<RuleKeys::COLLECTIONS_ENOUGH_COINS, CollectionsEnoughCoinsRuleParams>;
// The parameters of this rule can't be sent, so no rule engine makes it.
using GameEventRule = RuleBase<RuleKeys::GAME_EVENT, GameEventRuleParams>;
namespace RuleTypes {
using DynamicContentRule = RuleBase<RuleKeys::DYNAMIC_CONTENT, DynamicContentRuleParams>;
}

}

namespace Lexaro {

using MetagameRule = RuleBase<RuleKeys::METAGAME, MetagameRuleParams>;
using BoostersInActiveGameRule = RuleBase<RuleKeys::BOOSTERS_IN_ACTIVE_GAME, BoostersInActiveGameRuleParams>;
// The parameters of this rule can't be sent either.
using MetagameObjectRule = RuleBase<RuleKeys::METAGAME_OBJECT, MetagameObjectRuleParams>;

}
