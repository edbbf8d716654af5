// Popups that explain something, slide by slide.
//
// A slide show needs a file alone: popups/infohowtoplaylexaro/prefabs/Slides.json is its frame.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"

namespace Lexaro {

class InfoPopupContent : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        using DynamicGamePopupConfig::DynamicGamePopupConfig;
        Action<> Callback;  // when it closes
    };
    static void Describe(PartFields& f);

    void ProcessConfig() override;
    void OnClose() override;
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void Turn(int by);

    int _slideCount = 1;
    bool _hidesCurrencyHeader = false;  // as those of minigames do
    bool _hasHiddenHeader = false;
    Observable<int> SlideIndex;
    Observable<bool> _isLastSlide;
    // beyond the last one, it closes
    Observable<Action<>> _next{[this] { Turn(1); }}, _back{[this] { Turn(-1); }};
};

}
