// What the collector hears of a run: how long each step of its start and each request took, and every five minutes that
// somebody plays.
#pragma once
#include "framework/mvvm/client_events.h"

namespace Lexaro {

class UsageReports {
public:
    UsageReports();

private:
    void OnStartup(StartupState next);
    void TellStartup(const Text& phase, double now);
    void OnSecond();
    void TellPlaytime();

    Text _phase;  // of the program's start, until it is over
    double _startupBegan = 0, _phaseBegan = 0;
    bool _hasStarted = false;
    double _lastTouch = 0, _nextReport = 0;
    const std::string _session;
    Connections _connections;
};

}
