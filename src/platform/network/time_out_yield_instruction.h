// Waits for an HTTP call until it ends or stands still: a slow one that goes on moving may take any time.
//
//   bool timedOut = co_await TimeOutYieldInstruction(call, seconds, network);
#pragma once
#include "engine/http.h"

namespace Kindrel {

// Whether the network is slow, to the knowledge of all calls together. Says so when it changes.
class SlowNetwork {
public:
    static constexpr double WarningThresholdSeconds = 5;
    void Set(bool slow);

private:
    bool _slow = false;
};

class TimeOutYieldInstruction {
public:
    // Both must outlast the wait.
    TimeOutYieldInstruction(const Engine::HttpCall& call, double idleSeconds, SlowNetwork& network);
    bool Ready();
    bool Result() const { return _timedOut; }

private:
    const Engine::HttpCall* _call;
    SlowNetwork* _network;
    double _idleSeconds;
    double _lastByteTime;
    uint64_t _moved = 0;
    bool _timedOut = false;
};

}
