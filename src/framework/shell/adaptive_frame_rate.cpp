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

// An idle screen is not drawn: what moves gives a new picture frame after frame, whether it has asked or not. A single one is a clock
// that ticks; an early second look tells.
void AdaptiveFrameRateService::OnUpdate() {
    constexpr float afterInput = 2.5f, afterMovement = 0.25f, untilRest = 2;
    _highRateLeft -= Time::UnscaledDelta();
    if (Input::PrimaryHeld() || !Input::Events().empty()) EnableHighFPS(afterInput);
    const bool isNew = std::exchange(_picturesDrawn, Display::PicturesDrawn()) != Display::PicturesDrawn();
    if (std::exchange(_wasNew, isNew) && isNew) EnableHighFPS(afterMovement);
    if (_highRateLeft < 0) {
        Time::targetFrameRate = isNew || _highRateLeft > -untilRest ? LowRate
            : App::Paused()                                         ? HiddenRate
                                                                    : RestRate;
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
