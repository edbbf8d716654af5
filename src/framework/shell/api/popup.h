// The skeleton around a popup's content: title, buttons, intro and outro.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"

namespace Engine {
class Image;
}

namespace Harbix {

class IPopupsService;
class Tweener;

class Popup : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    Weak<Node> container;        // the content's parent
    bool enableBlackout = true;  // if false, the background is darkened only after some seconds
    bool isPage = false;         // fills the screen, so popups over it have it as their background
    bool isClear = false;        // leaves a part of the screen visible, which isn't blurred
    bool showsBelow = false;     // adds something to the popup below, which stays visible
    Color BlackoutStartColor{1, 1, 1, 0}, BlackoutEndColor{0.4f, 0.4f, 0.4f, 1};

    Weak<PopupContent> Content;
    Text uniqueID;
    bool DisableCloseFromBlackout = false;

    void Initialize();            // applies the content's settings, and starts the intro
    void OnIntroAnimationEnds();  // called by intros that are animation clips
    void ClosePopupWithCancel() {
        Dismiss(_outroTweenOnCancel.Get(), &PopupContent::OnOutroAfterCancelComplete);
    }
    void ClosePopupWithAccept() {
        Dismiss(_outroTweenOnAccept.Get(), &PopupContent::OnOutroAfterAcceptComplete);
    }
    void DestroyPopup();
    void DestroyPopupImmediately();  // the blackout stays if this was the last popup

    // These replace the texts of the content.
    void SetTitle(Text label);
    void SetAccept(Text label);

    bool IsAnimating() const { return _isAnimating; }
    bool IsClosing() const { return _isClosing; }

protected:
    void Fields(ObservableBinder& binder) override;

private:
    using Hook = void (PopupContent::*)();
    void Play(Tweener* tween, Action<> done);
    void Dismiss(Tweener* outro, Hook afterwards);
    void Close(void (IPopupsService::*destroy)(Popup*));
    void SetAnimating(bool animating);

    Observable<LocalizableString> _titleString, _acceptButtonString{"ERROR_MESSAGING:OK"_text};
    Observable<Text> _titleArgs;
    Observable<bool> _isCancelButtonVisible, _isAcceptButtonVisible, _hasHeader;
    Observable<Action<>> _onCancelPopup, _onAcceptPopup;

    Weak<Tweener> _introTween, _outroTweenOnAccept, _outroTweenOnCancel;
    bool introUsesAnimationClip = false;
    Weak<Node> _medallion;
    Weak<Image> _disc, _icon;

    bool _isAnimating = true, _isClosing = false;
    bool _titleOverride = false, _acceptOverride = false;
};

}
