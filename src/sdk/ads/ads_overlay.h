// The whole screen while an advert is awaited or seen. × and the back key always lead out of it, but for the question
// whether to leave: there the back key stays.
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
    // the last: whether to lose the reward
    enum class State : int32_t { WAITING = 0, SHOWING_AD = 1, ASKING = 2 };

    static AdsOverlay& Open();  // waiting
    struct Length {
        int Seconds = 5;  // until a video has been watched, or another can be closed
        float CloseAfter = 0;  // of a video: from then on the player may give it up
    };
    void Show(const HouseAdvert& advert, AdType type, Length length);
    void Close();

    bool IsOver() const { return _isOver; }  // the player has closed it
    // it has stood still for so long, although it should go on; below 0: never
    bool IsStuck(double seconds) const;
    bool IsWatched() const { return _seconds <= 0; }
    const Text& FollowedLink() const { return _followedLink; }  // he wants to go there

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
    double _shownAt = 0, _movedAt = 0;
    int _seconds = 0;  // until a video has been watched, or the × of another comes
    Text _link, _followedLink;

    Observable<State> _state;
    Observable<bool> _showCancelButton;  // also the ×
    Observable<bool> _isRewarded, _isCounting;
    Observable<Text> _secondsLeft;
    Observable<Ref<AssetConfig>> _picture;
    Observable<LocalizableString> _title, _line;
    Observable<Color> _background;
    Observable<Action<>> _onCancel{{this, &AdsOverlay::OnClose}}, _onLeave{{this, &AdsOverlay::OnLeave}};
    Observable<Action<>> _onStay{{this, &AdsOverlay::OnStay}}, _onFollow{{this, &AdsOverlay::OnFollow}};
};

}
