// What lies behind the topmost popup: the screen as it was, blurred and darkened. A tap on it closes the popup.
#pragma once
#include "engine/image.h"
#include "framework/shell/api/popups_service.h"

namespace Harbix {

class PopupBlackoutComponent final : public Component {
public:
    static void Describe(PartFields& f);

    bool IsVisible() const { return _isVisible; }  // up, or coming up

    // The picture is taken when the first popup opens, and anew for one that opens over a page.
    void FadeIn(Color start, Color end, bool isClear = false);
    void Renew();  // the screen below has become another one
    void HiddenBlackout();  // shows it only after a while
    void CoverPopup(Color end, bool isPage);  // a popup opens over another
    // so many are left; `end` is for the first, when it is alone again
    void ShowBehind(size_t popups, Color end);

    void FadeOut(Color start, Color end, std::optional<float> duration = {});
    void ForceFadeOutImmediately() { FadeOut(_image->color, _image->color, 0); }

private:
    void OnLoaded() override;
    void OnRectChanged() override { ShowPicture(); }
    void ShowPicture();
    void ComeUp();
    Ref<Texture> Screen() const;
    Routine Fade(Color from, Color to, float seconds);
    Routine Appear(Color from, Color to, float seconds, float delay);
    Routine Disappear(Color from, Color to, float seconds);

    float _fadeIn = 0.3f, _fadeOut = 0.2f, _hiddenBlurDelay = 2;  // seconds
    Weak<RawImage> _image;
    bool _isVisible = false, _isOverPopup = false;
    bool _isClear = false;  // the lowest popup wants the screen as it is, which lives on: it has no picture
    std::vector<Ref<Texture>> _pictures;  // from the lowest popup's
    Connection _tapped;
};

}
