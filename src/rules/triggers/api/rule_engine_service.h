#pragma once
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct RuleDto;

// Tells whether the server's conditions hold for a player.
class IRuleEngineService {
public:
    virtual ~IRuleEngineService() = default;
    virtual bool Eval(const std::vector<Ref<RuleDto>>& rules, int /*userId*/) { return rules.empty(); }  // all of them
};

}
