// When this machine's memory runs short, the client says so and lets go of what it can load again.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class AdaptivePerformanceService : public BaseService {
public:
    void TriggerMemoryWarning();  // acts at most once a minute, or as often as the server's settings say

protected:
    void Init() override;

private:
    int _seconds = 0;
    std::optional<DateTime> _last;
    Connection _ticks;
};

}
