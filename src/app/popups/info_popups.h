// Popups that explain something, slide by slide.
//
// A new slide show needs no code, only a screen file. Its frame is the template
// popups/infohowtoplaylexaro/prefabs/Slides.json.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"

namespace Lexaro {

class InfoPopupContent : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        using DynamicGamePopupConfig::DynamicGamePopupConfig;
        Action<> Callback;  // called when the player has closed the popup
    };
    static void Describe(PartFields& f);

    void ProcessConfig() override;
    void OnClose() override;
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void TurnSlidesBy(int count);

    int _slideCount = 1;
    bool _hidesCurrencyHeader = false;  // while the popup is open
    bool _hasHiddenHeader = false;
    Observable<int> SlideIndex;
    Observable<bool> _isLastSlide;
    // On the last slide, _next closes the popup.
    Observable<Action<>> _next{[this] { TurnSlidesBy(1); }};
    Observable<Action<>> _back{[this] { TurnSlidesBy(-1); }};
};

}
