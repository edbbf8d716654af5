// Players' counters, as the rules ask for them. Whoever keeps some registers a service of his own.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class IPlayerStatsService {
public:
    virtual ~IPlayerStatsService() = default;
    virtual int64_t GetStat(int /*userId*/, const Text& /*key*/) { return 0; }
};

}
