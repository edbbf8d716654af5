// The background of the topmost popup: a blurred and darkened
// picture of the screen. A tap on it closes the popup.
#pragma once
#include "engine/image.h"
#include "framework/shell/api/popups_service.h"

namespace Harbix {

class PopupBlackoutComponent final : public Component {
public:
    static void Describe(PartFields& f);

    bool IsVisible() const { return _isVisible; }  // also while it fades in

    void FadeIn(Color start, Color end, bool isClear = false);
    void RenewPicture();  // takes a new picture of the screen below the popups
    void HiddenBlackout();  // fades in only after _hiddenBlurDelay
    // Call this when a popup opens over another one. If the other one is a page, a new picture is taken.
    void CoverPopup(Color end, bool isPage);
    // Shows the background of the topmost popup. `popupCount` is the number of open popups. `end` is the
    // background's colour when only the lowest popup is left.
    void ShowBehind(size_t popupCount, Color end);

    void FadeOut(Color start, Color end, std::optional<float> duration = {});
    void ForceFadeOutImmediately() { FadeOut(_image->color, _image->color, 0); }

private:
    void OnLoaded() override;
    void OnRectChanged() override { ShowPicture(); }
    void ShowPicture();
    void ShowNewPicture();
    Ref<Texture> TakePicture() const;
    Routine Fade(Color from, Color to, float seconds);
    Routine Appear(Color from, Color to, float seconds, float delay);
    Routine Disappear(Color from, Color to, float seconds);

    float _fadeIn = 0.3f, _fadeOut = 0.2f, _hiddenBlurDelay = 2;  // seconds
    Weak<RawImage> _image;
    bool _isVisible = false;
    std::optional<Color> _coverColor;  // the end colour of a popup that has opened over another one
    bool _isClear = false;  // the lowest popup leaves the screen visible, so it has no picture
    std::vector<Ref<Texture>> _pictures;  // one for each popup, the lowest first
    Connection _tapConnection;
};

}
