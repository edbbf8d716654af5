#include "framework/shell/popup_blackout.h"

#include "engine/blurred_screen.h"
#include "engine/parts.h"
#include "framework/binders/touch_manager.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

void PopupBlackoutComponent::Describe(PartFields& f) {
    PART_FIELDS(f, PopupBlackoutComponent, _fadeIn, _fadeOut, _hiddenBlurDelay);
}

void PopupBlackoutComponent::OnLoaded() {
    _image = &node->GetOrAdd<RawImage>();
    auto& touch = node->GetOrAdd<TouchManager>();
    touch.disableInteractionColorChange = true;
    touch.disableInteractionEffect = true;
    _tapConnection = touch.TouchUp.Connect([](auto&) { Service<IPopupsService>()->FadeOutTopmostPopup(); });
}

void PopupBlackoutComponent::ShowNewPicture() {
    // This ends a fade that is running, and keeps the blackout out of the new picture.
    node->SetActive(false);
    if (!std::exchange(_isVisible, true)) {
        _pictures = {TakePicture()};  // without any popup
    } else {
        _pictures.push_back(_pictures.back());
    }
    ShowPicture();
    node->SetActive(true);
}

void PopupBlackoutComponent::RenewPicture() {
    _image->enabled = false;
    // Only replaces the picture of the screen. Pictures of a page are kept.
    std::ranges::replace(_pictures, Ref(_pictures.front()), TakePicture());
    ShowPicture();
    _image->enabled = true;
}

// Shows the topmost popup's picture. If the window has changed its shape since, the picture is scaled so
// that it still covers the window, and cropped.
void PopupBlackoutComponent::ShowPicture() {
    if (_pictures.empty()) return;
    const Ref<Texture>& picture = _pictures.back();
    _image->texture = picture;
    if (!picture) return;
    const Vec2 windowSize = Rect()->LocalRect().Size();
    const Vec2 pictureSize = picture->Size();
    const float scale = std::max({windowSize.x / pictureSize.x, windowSize.y / pictureSize.y, 1e-3f});
    const Vec2 visiblePart{windowSize.x / pictureSize.x / scale, windowSize.y / pictureSize.y / scale};
    _image->uvRect = {(1 - visiblePart.x) / 2, (1 - visiblePart.y) / 2, visiblePart.x, visiblePart.y};
}

Ref<Texture> PopupBlackoutComponent::TakePicture() const {
    return _isClear ? Ref<Texture>() : BlurredScreen();
}

void PopupBlackoutComponent::FadeIn(Color start, Color end, bool isClear) {
    if (_isVisible) return PopupBlackoutFadeCompleteEvent::Raise(true);
    // If it is still fading out behind another popup, it darkens again from there.
    if (!_pictures.empty() && _isClear == isClear) start = _image->color;
    _isClear = isClear;
    ShowNewPicture();
    Start(Appear(start, end, _fadeIn, 0));
}

void PopupBlackoutComponent::HiddenBlackout() {
    _isClear = false;
    ShowNewPicture();
    const Color grey{0.5f, 0.5f, 0.5f, 1};
    Start(Appear(grey.WithAlpha(0), grey, _fadeIn, _hiddenBlurDelay));
}

void PopupBlackoutComponent::CoverPopup(Color end, bool isPage) {
    _coverColor = end;
    const bool needsPicture = isPage || !_pictures.back();
    _pictures.push_back(needsPicture ? BlurredScreen() : _pictures.back());
    ShowPicture();
    _image->color = end;
}

void PopupBlackoutComponent::ShowBehind(size_t popupCount, Color end) {
    if (_pictures.size() > popupCount) _pictures.resize(popupCount);
    ShowPicture();
    if (popupCount != 1) return;
    if (std::exchange(_coverColor, std::nullopt)) _image->color = end;
}

void PopupBlackoutComponent::FadeOut(Color start, Color end, std::optional<float> duration) {
    if (!std::exchange(_isVisible, false)) return;
    StopAll();
    _coverColor.reset();
    end.a = std::min(end.a, _image->color->a);  // it may not have faded in completely
    Start(Disappear(end, start, duration.value_or(_fadeOut)));
    PopupBlackoutFadeCompleteEvent::Raise(false);
}

Routine PopupBlackoutComponent::Fade(Color from, Color to, float seconds) {
    // A second popup ends the fade: the first one has gone, and the screen would shine through.
    for (float t = 0; t < seconds && !_coverColor; t += Time::Delta()) {
        _image->color = Lerp(from, to, TweenEquation::Evaluate(EquationEnum::SineEaseOut, t / seconds));
        co_await NextFrame();
    }
    _image->color = _coverColor.value_or(to);
}

Routine PopupBlackoutComponent::Appear(Color from, Color to, float seconds, float delay) {
    _image->color = from;
    if (delay > 0) co_await Seconds(delay);
    co_await Fade(from, to, seconds);
    PopupBlackoutFadeCompleteEvent::Raise(true);
}

Routine PopupBlackoutComponent::Disappear(Color from, Color to, float seconds) {
    co_await Fade(from, to, seconds);
    _image->texture = nullptr;
    _pictures.clear();
    node->SetActive(false);
}

}
