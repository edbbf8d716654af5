// Knows whether the server has enabled the word power meter, and whether the player has switched it on.
#pragma once
#include "match/hud/api/word_power_meter_service.h"
#include "metagame/api/feature_coordinator.h"

namespace Lexaro {

// The service keeps one tap counter per toggle, so taps on the zoom toggle don't advance the
// meter's flow order.
class WordPowerMeterService final : public BaseService,
                                    public IWordPowerMeterService,
                                    public IFeatureService {
public:
    bool IsEnabled() const override;
    bool IsSwitchedOn() const override;
    void SetSwitchedOn(bool on) override;

    void TrackWordPowerMeterToggle(bool isActive) override {
        TrackButton("wpm", isActive, _wordPowerMeterToggleFlowOrder);
    }
    void TrackZoomToggle(bool isActive) override { TrackButton("zoom", isActive, _zoomToggleFlowOrder); }
    // Sets both counters back to 1, the value they also have at construction, so the next tap of
    // either toggle is sent as the first step.
    void ResetFlowOrders() override { _wordPowerMeterToggleFlowOrder = _zoomToggleFlowOrder = 1; }

private:
    void EnabledStatusChange(bool enabled) override;
    // The resume handler captures `this`, so the connection has to go at teardown.
    void OnTeardown() override { _resumeConnection = {}; }
    static void TrackButton(std::string_view setting, bool isActive, int& flowOrder);

    int _wordPowerMeterToggleFlowOrder = 1, _zoomToggleFlowOrder = 1;
    Connection _resumeConnection;
};

}
