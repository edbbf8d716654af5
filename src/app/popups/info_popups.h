// Popups that explain something, slide by slide.
//
// A new slide show needs no code, only a screen file. It uses the template
// popups/infohowtoplaylexaro/prefabs/Slides.json, and adds its slides to the node Pages.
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

    Weak<Node> _pages;  // has a child for each slide; null if the popup has only one slide
    bool _hidesCurrencyHeader = false;  // while the popup is open
    bool _hasHiddenHeader = false;
    Observable<int> SlideIndex;
    Observable<int> _slideCount{1};
    Observable<bool> _isLastSlide;
    // On the last slide, _next closes the popup.
    Observable<Action<>> _next{[this] { TurnSlidesBy(1); }};
    Observable<Action<>> _back{[this] { TurnSlidesBy(-1); }};
};

}
