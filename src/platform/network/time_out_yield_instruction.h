// Waits until an HTTP call has ended or has stood still for too long. A slow call may take any time, as long
// as bytes are still sent or received.
//
//   bool timedOut = co_await TimeOutYieldInstruction(call, seconds, network);
#pragma once
#include "engine/http.h"

namespace Kindrel {

// Remembers whether the network is slow, for all calls that share it. Raises an event when this changes.
class SlowNetwork {
public:
    static constexpr double WarningThresholdSeconds = 5;  // without a byte, until a call counts as slow
    void SetSlow(bool isSlow);

private:
    bool _isSlow = false;
};

class TimeOutYieldInstruction {
public:
    // `call` and `network` must exist until the wait has ended.
    TimeOutYieldInstruction(const Engine::HttpCall& call, double maxIdleSeconds, SlowNetwork& network);
    bool Ready();  // called in every frame until it returns true
    bool Result() const { return _timedOut; }

private:
    const Engine::HttpCall* _call;
    SlowNetwork* _network;
    double _maxIdleSeconds;
    double _lastByteTime;
    uint64_t _transferredBytes = 0;
    bool _timedOut = false;
};

}
