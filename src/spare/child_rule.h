// Finds a rule of a kind among others. The way leads into the first group that it meets, and never out again.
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
