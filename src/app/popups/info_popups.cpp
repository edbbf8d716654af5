/*
 * Steps a popup through the children of its pages node, and accepts it when the player goes past
 * the last one. ProcessConfig counts the slides and sets the starting state, and both buttons then
 * go through TurnSlidesBy.
 */
#include "app/popups/info_popups.h"

#include "engine/parts.h"
#include "framework/shell/api/reward_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void InfoPopupContent::Describe(PartFields& f) {
    DynamicGamePopupContent::Describe(f);
    PART_FIELDS(f, InfoPopupContent, _pages, _hidesCurrencyHeader);
}

void InfoPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, SlideIndex, _slideCount, _isLastSlide, _next, _back);
    DynamicGamePopupContent::Fields(binder);
}

void InfoPopupContent::ProcessConfig() {
    DynamicGamePopupContent::ProcessConfig();
    if (_pages) _slideCount.Set(int(_pages->ChildCount()));
    TurnSlidesBy(0);  // sets _isLastSlide
    // The flag keeps a second ProcessConfig from decrementing again, and tells Settle whether
    // there is a decrement to undo.
    if (_hidesCurrencyHeader && !_hasHiddenHeader) {
        _hasHiddenHeader = true;
        Service<IRewardService>()->DecrementShow();
    }
}

void InfoPopupContent::TurnSlidesBy(int count) {
    // With three slides, index 2 plus 1 reaches 3 and accepts the popup. Going back from index 0
    // gives -1, which is clamped to 0 below.
    if (SlideIndex + count >= _slideCount) return Accept();
    SlideIndex.Set(std::max(0, SlideIndex + count));
    _isLastSlide.Set(SlideIndex == _slideCount - 1);
}

void InfoPopupContent::OnClose() {
    DynamicGamePopupContent::OnClose();
    if (auto callback = ConfigAs<Config>().Callback) callback();
}

void InfoPopupContent::Settle() {
    if (_hasHiddenHeader) Service<IRewardService>()->IncrementShow();
}

}
