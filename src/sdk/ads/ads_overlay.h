// Covers the screen while an advert is loading or shown. As soon as there is a button for closing the
// overlay, the back key works, too. If the player would lose a reward, the overlay asks first. There, the
// back key means "stay".
//
//   auto& overlay = AdsOverlay::Open();
//   overlay.Show(advert, AdType::REWARDED, {.Seconds = 15});
//   co_await Until([&] { return overlay.IsOver(); });
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/action.h"
#include "sdk/ads/house_network.h"

namespace Harbix {

class AdsOverlay final : public ObservableBehaviour {
public:
    // ASKING: whether the player really wants to lose the reward.
    enum class State : int32_t { WAITING = 0, SHOWING_AD = 1, ASKING = 2 };

    static AdsOverlay& Open();  // in the state WAITING
    struct Length {
        int Seconds = 5;  // the length of a video, or the time until another advert can be closed
        float CloseAfterSeconds = 0;  // after how many seconds the player may give up a video
    };
    void Show(const HouseAdvert& advert, AdType type, Length length);
    void Close();

    bool IsOver() const { return _isOver; }  // the player has closed it
    // Whether the countdown should be running, but hasn't moved for more than this many seconds. Never true
    // if `seconds` is below 0.
    bool IsStuck(double seconds) const;
    bool IsWatched() const { return _remainingSeconds <= 0; }
    const Text& FollowedLink() const { return _followedLink; }  // the link that the player has clicked

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    Routine CountDown();
    Routine FadeOut();
    void OnClose();
    void OnLeave() { _isOver = true; }
    void OnStay();
    void OnFollow();

    bool _isOver = false;
    double _shownAt = 0;  // when the advert appeared
    double _countedAt = 0;  // when the countdown last moved
    int _remainingSeconds = 0;  // what is left of Length::Seconds
    Text _link, _followedLink;

    Observable<State> _state;
    Observable<bool> _showCancelButton;  // whether the overlay can be closed
    Observable<bool> _isRewarded, _isCounting;
    Observable<Text> _secondsLeft;
    Observable<Ref<AssetConfig>> _picture;
    Observable<LocalizableString> _title, _line;
    Observable<Color> _background;
    Observable<Action<>> _onCancel{{this, &AdsOverlay::OnClose}}, _onLeave{{this, &AdsOverlay::OnLeave}};
    Observable<Action<>> _onStay{{this, &AdsOverlay::OnStay}}, _onFollow{{this, &AdsOverlay::OnFollow}};
};

}
