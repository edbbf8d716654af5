#include "framework/shell/adaptive_frame_rate.h"

#include "engine/display.h"
#include "engine/input.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/high_fps_binder.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

AdaptiveFrameRateService::~AdaptiveFrameRateService() {
    Time::targetFrameRate = HighRate;
}

void AdaptiveFrameRateService::EnableHighFPS(float timeInSeconds) {
    _highRateLeft = std::max(_highRateLeft, timeInSeconds);
    Time::targetFrameRate = HighRate;
}

// Display only counts pictures that differ from the last one. New pictures in
// two frames in a row mean that something is moving. A single one may just be
// a clock that ticks. To find out, the next frame comes at LowRate.
void AdaptiveFrameRateService::OnUpdate() {
    constexpr float secondsAfterInput = 2.5f, secondsAfterMovement = 0.25f, secondsUntilRest = 2;
    _highRateLeft -= Time::UnscaledDelta();
    if (Input::IsPrimaryHeld() || !Input::Events().empty()) EnableHighFPS(secondsAfterInput);
    const int lastPicturesDrawn = std::exchange(_picturesDrawn, Display::DrawnPictureCount());
    const bool isPictureNew = lastPicturesDrawn != Display::DrawnPictureCount();
    const bool wasPictureNew = std::exchange(_wasPictureNew, isPictureNew);
    if (wasPictureNew && isPictureNew) EnableHighFPS(secondsAfterMovement);
    if (_highRateLeft < 0) {
        if (isPictureNew || _highRateLeft > -secondsUntilRest) {
            Time::targetFrameRate = LowRate;
        } else {
            Time::targetFrameRate = App::IsPaused() ? HiddenRate : RestRate;
        }
    }
}

void HighFPSBinder::Describe(PartFields& f) {
    StateBinderBase::Describe(f);
    PART_FIELDS(f, HighFPSBinder, _duration, _startOnEnable);
}

void HighFPSBinder::OnBind(bool state) {
    if (state) Service<IDisplayService>()->EnableHighFPS(_duration);
}

}
