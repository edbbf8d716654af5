// Watches the machine's free memory. When little is left, reports it and frees what can be loaded again.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

class AdaptivePerformanceService : public BaseService {
public:
    // Does nothing if it has acted in the last minute. The server can change this interval.
    void TriggerMemoryWarning();

protected:
    void Init() override;

private:
    int _seconds = 0;
    std::optional<DateTime> _lastWarning;
};

}
