// Knows whether the server has enabled the word power meter, and whether the player has switched it on.
#pragma once
#include "match/hud/api/word_power_meter_service.h"
#include "metagame/api/feature_coordinator.h"

namespace Lexaro {

class WordPowerMeterService final : public BaseService,
                                    public IWordPowerMeterService,
                                    public IFeatureService {
public:
    bool IsEnabled() const override;
    bool IsSwitchedOn() const override;
    void SwitchOn(bool on) override;

    void TrackWordPowerMeterToggle(bool isActive) override {
        Track("wpm", isActive, _wordPowerMeterToggleFlowOrder);
    }
    void TrackZoomToggle(bool isActive) override { Track("zoom", isActive, _zoomToggleFlowOrder); }
    void ResetFlowOrders() override { _wordPowerMeterToggleFlowOrder = _zoomToggleFlowOrder = 1; }

private:
    void EnabledStatusChange(bool enabled) override;
    void OnTeardown() override { _resumed = {}; }
    static void Track(std::string_view setting, bool isActive, int& flowOrder);

    int _wordPowerMeterToggleFlowOrder = 1, _zoomToggleFlowOrder = 1;
    Connection _resumed;
};

}
