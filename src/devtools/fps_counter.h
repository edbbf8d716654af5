// How many frames come in a second, for developers: "Fps-on" in the console.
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
    float m_periodLength = 1;
    std::optional<FPSInfo> Update(float frameSeconds);  // something at the end of each period

private:
    struct Period {
        int frames = 0;
        float seconds = 0, low = std::numeric_limits<float>::max(), high = 0;
        float mean = 0, squares = 0;  // of the distances from it
    } _period;
};

class FPSCounter : public Component {
public:
    static void Describe(PartFields& f);
    void OnStarted() override;
    void OnTick() override;

private:
    void Show(bool shown);

    Weak<Label> _fpsText;
    FPSModel _model;
    Connections _commands;
};

}
