// Lowers the frame rate while the game waits for the player. The rate drops further when nothing has moved
// for a while, and when the window isn't visible. Input starts the next frame early (see Display::Run).
#pragma once

namespace Harbix {

class AdaptiveFrameRateService {
public:
    // Frames per second.
    static constexpr int HighRate = 60, LowRate = 30, RestRate = 10, HiddenRate = 1;

    ~AdaptiveFrameRateService();
    void EnableHighFPS(float timeInSeconds);  // doesn't shorten the time of an earlier call
    void OnUpdate();  // once a frame

private:
    float _highRateLeft = 20;  // seconds
    int _picturesDrawn = 0;
    bool _wasPictureNew = false;  // whether the last frame had a new picture
};

}
