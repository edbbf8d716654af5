// A toast on the screen.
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
    void HideToast();  // for a while: it does not complete
    void KillToast();
    bool IsKilled() const { return _isKilled; }
    bool IsHidden() const { return _isHidden; }
    bool IsRead() const;  // as far as one can tell

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

private:
    static bool IsInMatch();
    void OnTick() override;
    void PassUnderBoard();
    void LeaveButtonsFree();
    void Lie(float aside, float top, bool isBesideChest);
    Routine SlideIn();
    Routine AwaitPlayer();
    Routine LeaveMatch();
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
    Observable<Action<>> onSelect{{this, &ToastVM::Select}}, hide{{this, &ToastVM::KillToast}};

    // A challenge's meter fills from where it stood to where it stands.
    Routine FillMeter(float from, float to);
    Observable<bool> _hasMeter, _showReward;
    Observable<float> _meterPercent;
    Observable<Text> _meterProgress;
    Observable<Ref<AssetConfig>> _icon;
    Observable<int> _rewardQuantity;

    Weak<Tweener> _slide;  // its sequences: in, stay, "End"
    float _top = 0;                              // outside a match
    float _topInMatch = 0, _topBesideBoard = 0;  // from the screen's middle
    float _secondsInMatch = 0;  // enough to read it
    double _shownAt = 0;
    bool _isKilled = false, _isHidden = false, _isBesideChest = false;
};

// A toast follows the finger up and down. A tap chooses it, a longer way throws it out.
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
