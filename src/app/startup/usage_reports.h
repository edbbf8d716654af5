// Reports to analytics how long each step of the program's start and each request took. While the player is
// playing, it also reports this every five minutes.
#pragma once
#include "framework/mvvm/client_events.h"

namespace Lexaro {

class UsageReports {
public:
    UsageReports();

private:
    void OnStartupStateChanged(StartupState next);
    void ReportStartupPhase(const Text& phase, double now);
    void OnSecond();
    void ReportPlaytime();

    Text _phase;  // the state of the start that is being measured
    double _startupBegan = 0, _phaseBegan = 0;
    bool _isStartupMeasured = false;
    double _lastTouch = 0;
    double _nextReport = 0;  // when the next Playtime is due
    const std::string _session;
    Connections _connections;
};

}
