#include "app/popups/info_popups.h"

#include "engine/parts.h"
#include "metagame/api/reward_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void InfoPopupContent::Describe(PartFields& f) {
    DynamicGamePopupContent::Describe(f);
    f.Field("_slideCount", &InfoPopupContent::_slideCount);
    f.Field("_hidesCurrencyHeader", &InfoPopupContent::_hidesCurrencyHeader);
}

void InfoPopupContent::Fields(ObservableBinder& binder) {
    binder.Field("SlideIndex", SlideIndex);
    binder.Field("_isLastSlide", _isLastSlide);
    binder.Field("_next", _next);
    binder.Field("_back", _back);
    DynamicGamePopupContent::Fields(binder);
}

void InfoPopupContent::ProcessConfig() {
    DynamicGamePopupContent::ProcessConfig();
    Turn(0);
    if (_hidesCurrencyHeader && !std::exchange(_hasHiddenHeader, true)) Service<IRewardService>()->DecrementShow();
}

void InfoPopupContent::Turn(int by) {
    if (SlideIndex + by >= _slideCount) return Accept();
    SlideIndex.Set(std::max(0, SlideIndex + by));
    _isLastSlide.Set(SlideIndex == _slideCount - 1);
}

void InfoPopupContent::OnClose() {
    DynamicGamePopupContent::OnClose();
    if (auto callback = ConfigAs<Config>().Callback) callback();
}

void InfoPopupContent::OnDestroyed() {
    if (_hasHiddenHeader) Service<IRewardService>()->IncrementShow();
    DynamicGamePopupContent::OnDestroyed();
}

}
