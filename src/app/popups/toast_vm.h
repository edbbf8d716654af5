// The view of a toast, and the part that lets the player drag it.
#pragma once
#include "app/popups/api/toasts.h"
#include "framework/binders/touch_manager.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/player_model.h"

namespace Lexaro {

class ToastVM : public ViewModel<LexaroToastModel> {
public:
    static void Describe(PartFields& f);

    void ShowToast();
    void HideToast();  // until ShowToast is called again
    void KillToast();  // for good
    bool IsKilled() const { return _isKilled; }
    bool IsHidden() const { return _isHidden; }
    bool IsRead() const;  // the toast has been visible long enough to be read

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

private:
    static bool IsInMatch();
    double SecondsToRead() const;
    void OnTick() override;
    void PlaceNearBoard();
    void PlaceClearOfButtons();
    void MoveTo(float offsetX, float offsetY, bool isBesideChest);
    Routine SlideIn();
    Routine SlideOutAfterInput();
    Routine SlideOutAfterReading();
    void SlideOut();
    void Select();
    void OnToastCompleted();

    Observable<LocalizableString> titleText, toastText;
    Observable<Text> messageParameter;
    Observable<ToastUITheme> uiTheme;
    Observable<ToastMessage> toastMessage;
    Observable<Ref<AssetConfig>> _image;
    Observable<bool> _hasImage;
    Observable<Ref<LexaroPlayerModel>> refPlayer;
    Observable<bool> _hasPlayer, _hasTitle;
    Observable<Action<>> onSelect{{this, &ToastVM::Select}};
    Observable<Action<>> hide{{this, &ToastVM::KillToast}};

    // Fills the meter of a challenge from the previous progress to the present one.
    Routine FillMeter(float from, float to);
    Observable<bool> _hasMeter, _showReward;
    Observable<float> _meterPercent;
    Observable<Text> _meterProgress;
    Observable<Ref<AssetConfig>> _icon;
    Observable<int> _rewardQuantity;

    Weak<Tweener> _slide;  // slides the toast in, waits, and slides it out with the sequence "End"
    float _top = 0;        // distance from the top of the screen, outside a match
    // Relative to the middle of the screen, during a match.
    float _topInMatch = 0, _topBesideBoard = 0;
    float _secondsInMatch = 0;  // how long a toast with a short text stays during a match
    double _shownAt = 0;
    bool _isKilled = false, _isHidden = false, _isBesideChest = false;
};

// Lets the player drag a toast up and down. When the player lets go, the toast slides out. If the player has
// hardly moved it, that was a tap, which selects the toast.
class ToastTouch final : public TouchManager {
public:
    static void Describe(PartFields& f);

private:
    static constexpr float DISTANCE_THRESHOLD = 15;
    void OnCreated() override;
    void TouchUpInteractionEffect(bool valid) override;

    Weak<Tweener> _slideTweener;
    float _dragMin = 0, _dragMax = 0;
    ActionObserver _onClickObserver;
    Connections _connections;
};

}
