// Evaluates the server's conditions for a player. An invalid rule throws.
//
//   if (Service<IRuleEngineService>()->Eval(offer->EligibilityRules, userId)) …
#pragma once
#include "base/object.h"
#include "rules/triggers/api/enums/rules.h"

namespace Harbix {

class IRuleDataService;
struct RuleDto;
struct RuleParamsBase;

class IRule {
public:
    Ref<RuleParamsBase> Params;  // shared with the RuleDto; null stands for the default parameters

    virtual ~IRule() = default;
    virtual RuleKeys Key() const = 0;
    virtual bool Evaluate(IRuleDataService& data, int userId) = 0;
    Ref<RuleDto> ToDto() const;
};

class IRuleEngineService {
public:
    virtual ~IRuleEngineService() = default;

    // Makes a new rule. Returns null if this engine doesn't know the kind.
    virtual Ref<IRule> Get(RuleKeys key, Ref<RuleParamsBase> parameters = nullptr) const = 0;

    // User 0 stands for the signed-in player. In a list, all rules must hold; those after the first that
    // doesn't hold aren't evaluated.
    virtual bool Eval(RuleKeys key, Ref<RuleParamsBase> parameters, int userId = 0) = 0;
    virtual bool Eval(const std::vector<Ref<RuleDto>>& rules, int userId = 0) = 0;
    virtual bool Eval(const std::vector<Ref<IRule>>& rules, int userId = 0) = 0;
};

}
