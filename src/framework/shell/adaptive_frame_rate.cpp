#include "framework/shell/adaptive_frame_rate.h"

#include "engine/display.h"
#include "engine/input.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/high_fps_binder.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

AdaptiveFrameRateService::~AdaptiveFrameRateService() { Time::targetFrameRate = HighRate; }

void AdaptiveFrameRateService::EnableHighFPS(float timeInSeconds) {
    _highRateLeft = std::max(_highRateLeft, timeInSeconds);
    Time::targetFrameRate = HighRate;
}

// An idle screen is not drawn: a new picture means that something moves, whether it has asked or not.
void AdaptiveFrameRateService::OnUpdate() {
    constexpr float afterInput = 2.5f, afterMovement = 0.25f, untilRest = 2;
    _highRateLeft -= Time::UnscaledDelta();
    if (Input::PrimaryHeld() || !Input::Events().empty()) EnableHighFPS(afterInput);
    if (std::exchange(_picturesDrawn, Display::PicturesDrawn()) != Display::PicturesDrawn()) EnableHighFPS(afterMovement);
    if (_highRateLeft < 0) Time::targetFrameRate = _highRateLeft > -untilRest ? LowRate : RestRate;
}

void HighFPSBinder::Describe(PartFields& f) {
    StateBinderBase::Describe(f);
    PART_FIELDS(f, HighFPSBinder, _duration, _startOnEnable);
}

void HighFPSBinder::OnBind(bool state) {
    if (state) Service<IDisplayService>()->EnableHighFPS(_duration);
}

}
