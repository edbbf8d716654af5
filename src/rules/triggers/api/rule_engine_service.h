// Tells whether the server's conditions hold for a player. A rule that makes no sense throws.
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
    Ref<RuleParamsBase> Params;  // shared with the record; none: the kind's defaults

    virtual ~IRule() = default;
    virtual RuleKeys Key() const = 0;
    virtual bool Evaluate(IRuleDataService& data, int userId) = 0;
    Ref<RuleDto> ToDto() const;
};

class IRuleEngineService {
public:
    virtual ~IRuleEngineService() = default;

    // A new one each time; null for a kind that this engine does not know.
    virtual Ref<IRule> Get(RuleKeys key, Ref<RuleParamsBase> parameters = nullptr) const = 0;

    // User 0 is whoever is signed in. Of a list all must hold; those after the first that doesn't are not looked at.
    virtual bool Eval(RuleKeys key, Ref<RuleParamsBase> parameters, int userId = 0) = 0;
    virtual bool Eval(const std::vector<Ref<RuleDto>>& rules, int userId = 0) = 0;
    virtual bool Eval(const std::vector<Ref<IRule>>& rules, int userId = 0) = 0;
};

}
