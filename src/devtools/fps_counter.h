// Shows developers the frames per second. The console's commands "Fps-on" and "Fps-off" switch it.
#pragma once
#include "base/signal.h"
#include "engine/label.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct FPSInfo {
    float average = 0, low = 0, high = 0, samples = 0, stddev = 0;
};

class FPSModel {
public:
    float periodSeconds = 1;
    std::optional<FPSInfo> Update(float frameSeconds);  // returns a result at the end of each period

private:
    struct Period {
        int frames = 0;
        float seconds = 0;
        float low = std::numeric_limits<float>::max();
        float high = 0;
        float mean = 0;
        float squares = 0;  // the sum of the squared distances from the mean
    } _period;
};

class FPSCounter : public Component {
public:
    static void Describe(PartFields& f);
    void OnStarted() override;
    void OnTick() override;

private:
    void SetShown(bool isShown);

    Weak<Label> _fpsText;
    FPSModel _model;
    Connections _commands;
};

}
