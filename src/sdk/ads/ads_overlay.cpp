/*
 * Moves the overlay from loading to the advert and on to its end. Show fills the observable fields
 * and starts CountDown, which reduces the remaining seconds and finally offers the close button.
 * The input handlers only switch the state or set _isOver; they don't remove anything. Whoever
 * opened the overlay polls IsOver and IsStuck and then calls Close, which fades the node out and
 * destroys it.
 */
#include "sdk/ads/ads_overlay.h"

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/template.h"
#include "framework/shell/api/errors_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/ads/api/records/settings.h"

namespace Harbix {

using enum AdsOverlay::State;

static constexpr float FadeSeconds = 0.2f;

AdsOverlay& AdsOverlay::Open() {
    Node& node = Assets::Load<Template>("ads/AdsOverlay")->Instantiate();
    node.SurviveSceneChanges();
    return *node.Get<AdsOverlay>();
}

void AdsOverlay::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _showCancelButton, _isRewarded, _isCounting, _secondsLeft, _picture, _title,
        _line, _background, _onCancel, _onLeave, _onStay, _onFollow);
    ObservableBehaviour::Fields(binder);
}

void AdsOverlay::OnStarted() {
    const float delay = Settings::AdsOverlayCancelButtonDelaySeconds();
    // An advert may have arrived during the delay. Show has then decided about the button, so this
    // callback must leave it alone.
    After(delay, [this] {
        if (_state == WAITING) _showCancelButton.Set(true);
    });
}

void AdsOverlay::Show(const HouseAdvert& advert, AdType type, Length length) {
    _picture.Set(Make<AssetConfig>(advert.Picture));
    _title.Set({advert.Title, ""});
    _line.Set({advert.Line, ""});
    _background.Set(advert.Background);
    _link = advert.Link;
    _isRewarded.Set(type == AdType::REWARDED);
    // This also takes back a button that the waiting state had offered. A rewarded video without a
    // delay can be given up at once, after a question; other types get the button when the
    // countdown ends.
    _showCancelButton.Set(_isRewarded && length.CloseAfterSeconds <= 0);
    if (_isRewarded && length.CloseAfterSeconds > 0) {
        After(length.CloseAfterSeconds, [this] { _showCancelButton.Set(true); });
    }
    _remainingSeconds = length.Seconds;
    // Both clocks must start here. If _countedAt kept its 0, IsStuck would measure from time 0 and
    // could report a new advert as stuck.
    _shownAt = _countedAt = Time::Unscaled();
    _state.Set(SHOWING_AD);
    Start(CountDown());
}

// The state ASKING doesn't count, because the countdown rests there on purpose.
bool AdsOverlay::IsStuck(double seconds) const {
    return seconds >= 0 && _state == SHOWING_AD && _remainingSeconds > 0 &&
        Time::Unscaled() - _countedAt > seconds;
}

Routine AdsOverlay::CountDown() {
    _isCounting.Set(true);
    while (_remainingSeconds > 0) {
        _secondsLeft.Set(Concat(_remainingSeconds));
        co_await RealSeconds(1);
        // The loop goes on while the player is being asked, but takes no seconds off, so an
        // unanswered question can't complete the video.
        if (_state == SHOWING_AD && HouseNetwork::simulatedTrouble != HouseNetwork::Trouble::NEVER_ENDS) {
            --_remainingSeconds;
            _countedAt = Time::Unscaled();
        }
    }
    _isCounting.Set(false);
    _showCancelButton.Set(true);
}

void AdsOverlay::OnClose() {
    if (!_showCancelButton) return;
    // If the player presses the back key instead of answering, nothing is lost.
    if (_state == ASKING) return OnStay();
    if (_state == WAITING) {
        DomainEvents::Raise(ErrorDomainEvent(Lexaro::LexaroErrors::RewardVideo::RewardVideoNotLoaded, nullptr,
            "AdsOverlay - Force cancel by user"));
    }
    if (_state == SHOWING_AD && _isRewarded && _remainingSeconds > 0) {
        _state.Set(ASKING);
    } else {
        _isOver = true;
    }
}

void AdsOverlay::OnStay() {
    // Without this, the time spent on the question would count as standstill: after 10 seconds in
    // ASKING, a limit of 5 would close the advert at once.
    _countedAt = Time::Unscaled();
    _state.Set(SHOWING_AD);
}

static constexpr double MinSecondsBeforeClick = 0.7;

// A click right after the advert has appeared was meant for what was on the screen before.
void AdsOverlay::OnFollow() {
    if (Time::Unscaled() - _shownAt < MinSecondsBeforeClick) return;
    _followedLink = _link;
    _isOver = true;
}

void AdsOverlay::Close() {
    Start(FadeOut());
}

Routine AdsOverlay::FadeOut() {
    auto& group = *node->Get<CanvasGroup>();
    // The game beneath can be touched again while the overlay is still fading.
    group.blocksRaycasts = false;
    for (float alpha = 1; alpha > 0; alpha -= Frame::RealDelta() / FadeSeconds) {
        group.alpha = alpha;
        co_await NextFrame();
    }
    node->Destroy();
}

}
