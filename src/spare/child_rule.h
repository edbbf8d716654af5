// Finds a rule of a certain kind in a list. The search enters the first AND group that it meets, or with
// `expandOr` also an OR group, and doesn't continue after that group.
#pragma once
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

inline Ref<RuleDto> GetChildRule(std::span<const Ref<RuleDto>> rules, RuleKeys kind, bool expandOr) {
    for (auto& rule : rules) {
        if (rule->Key == kind) return rule;
        if (rule->Key == RuleKeys::AND || (expandOr && rule->Key == RuleKeys::OR)) {
            auto group = rule->Params.As<AndOrRuleParams>();
            return group ? GetChildRule(group->Rules, kind, expandOr) : nullptr;
        }
    }
    return nullptr;
}

}
