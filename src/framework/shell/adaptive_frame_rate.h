// A word game mostly waits for its player: meanwhile half of the frames will do, and fewer still once nothing has moved for a
// while, or the window is out of sight. Whatever happens then begins a frame at once (Display::Run).
#pragma once

namespace Harbix {

class AdaptiveFrameRateService {
public:
    static constexpr int HighRate = 60, LowRate = 30, RestRate = 10, HiddenRate = 1;

    ~AdaptiveFrameRateService();
    void EnableHighFPS(float timeInSeconds);  // never shortens what was asked before
    void OnUpdate();  // once a frame

private:
    float _highRateLeft = 20;  // seconds
    int _picturesDrawn = 0;
    bool _wasNew = false;  // the last frame's picture
};

}
