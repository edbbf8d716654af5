// Hints on the screen. Whatever may have one carries a binder:
//
//   "HintsBinder": {"_trigger": "HINT_START_GAME", "_initialCheckDelay": 2}
//
// The trigger begins with HINT_. What the hint says, and when, stands in content/server/features.
#pragma once
#include "app/lobby/tooltips/alignments.h"
#include "engine/sprite.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_views.h"
#include "match/hud/api/hint_service.h"
#include "match/hud/hints/hint_config.h"

namespace Engine {
class Canvas;
class RectTransform;
}
namespace Lexaro {
class Bubble;
}

namespace Harbix {

void RegisterHints();

// Asks for the hint of its trigger, and lifts its node over the shade while that is shown.
class HintsBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    Text _trigger;

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _onInteract); }
    void OnEnabled() override;
    void OnDisabled() override;
    void StartCheck(bool ignoreRules);
    Routine Check(Text trigger, bool ignoreRules);
    void Highlight(bool on);

    int _sortingOrder = 3;
    float _initialCheckDelay = 0;
    NavigationViews _navigationView{};  // a panel of the lobby at whose arrival it asks
    bool _checkOnEnable = true, _ignoreRules = false, _earlyTap = false;
    bool _respectAdSpace = false;  // the strip with adverts moves it: its hint goes along
    Weak<Node> _group;             // if given, its hint may stand beside that as well
    Vec2 _offset;
    ObservableEvent _onInteract;

    RoutineHandle _check;
    Text _queued;
    Weak<Canvas> _selfCanvas;  // while it is lifted
    Connections _connections;
};

struct HintStyle {
    static void Describe(PartFields& f);

    Color HintColor;
    Ref<Sprite> Icon;
};

// One way to present a hint.
class HintPrefabVM final : public ObservableBehaviour {
public:
    enum class State : int32_t { NONE = 0, OPENING = 1, OPENED = 2, CLOSING = 3, CLOSED = 4, HIDDEN = 5 };

    static void Describe(PartFields& f);

    void Hydrate(HintRequest request, const HintStyle& style);
    void ChangeState(State state);
    void UpdateAdspace(float height);
    bool CanClose() const {
        return _state == State::OPENED || (_state == State::OPENING && _request.EarlyTap);
    }

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnTick() override;
    void PointAtFocus();
    void OnCtaPressed();

    void StandOpposite(float adspace);

    Weak<Lexaro::Bubble> _bubble;    // points at the focus
    Vec2 _cardSize;                  // with which it does
    Weak<RectTransform> _banner;     // or stands at the other end of the screen
    HintRequest _request;
    Service<IDisplayService> _display;
    Observable<State> _state{State::HIDDEN};
    Observable<Lexaro::Alignment> _alignment;  // where on the screen the focus is
    Observable<Text> _title, _message, _buttonText;
    Observable<Color> _color;
    Observable<Ref<Sprite>> _icon;
    Connection _picture;  // on its way, of one that calls to action
    Observable<bool> _hasTitle, _isCta, _isClosable, _showArrow;
    Observable<Action<>> _interact, _close;
    Observable<Action<>> _next;  // the view has opened, or closed
};
ENUM_NAMES(HintPrefabVM::State, NONE, OPENING, OPENED, CLOSING, CLOSED, HIDDEN)

// The layer on which all of them are shown, one at a time.
class HintVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    void ShowHint(HintRequest request);  // with its Config
    bool Hide(bool force);               // not while it opens, unless forced

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _touched); }
    void OnCreated() override;
    Routine Show(HintRequest request);
    void OnTick() override;
    void OnTouched();

    Weak<HintPrefabVM> _fullscreenVM, _bannerVM, _tooltipVM;
    std::vector<HintStyle> _styles;  // the first also for numbers beyond them

    Weak<HintPrefabVM> _shown;
    Ref<DynamicHintConfig> _config;
    Text _trigger;
    RoutineHandle _showing;
    float _adspace = 0;
    Connection _adspaceChanged;
    Observable<Action<>> _touched{{this, &HintVM::OnTouched}};  // anywhere
};

}
