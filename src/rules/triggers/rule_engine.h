// Makes the rules of each kind, and evaluates them with the data of the registered IRuleDataService.
#pragma once
#include "platform/foundation/common_service_factory.h"
#include "rules/triggers/api/rule_data_service.h"
#include "rules/triggers/api/rule_engine_service.h"

namespace Harbix {

class RuleEngineService : public IRuleEngineService {
public:
    RuleEngineService();  // registers the kinds of rules that any game can use

    template <std::derived_from<IRule> T>
    RuleEngineService& Register(RuleKeys key) {
        _constructors.Set(key, &New<T>);
        return *this;
    }
    // Returns null if the kind isn't registered.
    template <std::derived_from<IRule> T>
    Ref<T> Get() const {
        return std::ranges::any_of(_constructors, [](auto& kind) { return kind.second == &New<T>; })
            ? Make<T>()
            : nullptr;
    }

    Ref<IRule> Get(RuleKeys key, Ref<RuleParamsBase> parameters = nullptr) const override;
    bool Eval(RuleKeys key, Ref<RuleParamsBase> parameters, int userId = 0) override;
    bool Eval(const std::vector<Ref<RuleDto>>& rules, int userId = 0) override;
    bool Eval(const std::vector<Ref<IRule>>& rules, int userId = 0) override;

private:
    template <class T>
    static Ref<IRule> New() {
        return Make<T>();
    }

    OrderedMap<RuleKeys, Ref<IRule> (*)()> _constructors;
    Service<IRuleDataService> _dataService;
};

}

namespace Lexaro {

// Adds the kinds of rules that only this game has.
class LexaroRuleEngineService final : public RuleEngineService {
public:
    LexaroRuleEngineService();
};

}
