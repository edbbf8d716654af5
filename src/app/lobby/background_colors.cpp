// The background of the lobby: three colours, from top to bottom, which change smoothly to those of the panel
// in view.
#include "app/lobby/home_lobby_views.h"
#include "engine/app.h"
#include "engine/parts.h"
#include "framework/binders/gradient_image.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/navigation_views.h"

namespace Lexaro {

namespace {

class BackgroundColorChangeBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, BackgroundColorChangeBinder, _panelChange, _panels, _upper, _lower);
    }

private:
    struct Panel {
        NavigationViews view{};
        Color top, middle, bottom;
        static void Describe(PartFields& f) { PART_FIELDS(f, Panel, view, top, middle, bottom); }
    };
    static constexpr float SECONDS = 0.3f;

    void OnStarted() override {
        _panelChange.Bind<NavigationViews>([this](NavigationViews view) {
            auto panel = std::ranges::find(_panels, view, &Panel::view);
            if (panel == _panels.end()) return;  // the panel has no colours, so the last ones stay
            _fading.Stop();
            _targetColors = *panel;
            _fading = Start(FadeTo(_targetColors));
        });
    }
    // Completes a change of colours that has stopped half-way because a match has begun.
    void OnEnabled() override {
        if (_targetColors.view != NavigationViews::NONE) SetColors(_targetColors);
    }
    Routine FadeTo(Panel to) {
        // The first colours are there at once.
        const Panel from = _currentColors.view == NavigationViews::NONE ? to : _currentColors;
        for (float t = 0; t < 1;) {
            t = std::min(1.f, t + Time::Delta() / SECONDS);
            const float progress = t * t * (3 - 2 * t);
            SetColors({to.view, Lerp(from.top, to.top, progress), Lerp(from.middle, to.middle, progress),
                Lerp(from.bottom, to.bottom, progress)});
            co_await NextFrame();
        }
    }
    void SetColors(const Panel& colors) {
        _currentColors = colors;
        _upper->_topLeftColor = _upper->_topRightColor = colors.top;
        _upper->_bottomLeftColor = _upper->_bottomRightColor = colors.middle;
        _lower->_topLeftColor = _lower->_topRightColor = colors.middle;
        _lower->_bottomLeftColor = _lower->_bottomRightColor = colors.bottom;
    }

    ObserverOf<NavigationViews> _panelChange;
    std::vector<Panel> _panels;
    Weak<UIGradient> _upper, _lower;  // the two halves of the background
    Panel _currentColors, _targetColors;
    RoutineHandle _fading;
};

}

void RegisterBackgroundColors() {
    REGISTER_PARTS(BackgroundColorChangeBinder);
}

}
