// The views of hints. An element that can have a hint gets a binder in its screen file:
//
//   "HintsBinder": {"_trigger": "HINT_START_GAME", "_initialCheckDelay": 2}
//
// Triggers begin with HINT_. The files in content/server/features say what a hint tells the player, and when.
#pragma once
#include "app/lobby/tooltips/alignments.h"
#include "engine/sprite.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_views.h"
#include "match/hud/api/hint_service.h"
#include "match/hud/hints/hint_config.h"
#include "platform/foundation/common_service_factory.h"

namespace Engine {
class Canvas;
class RectTransform;
}
namespace Lexaro {
class Bubble;
}

namespace Harbix {

void RegisterHints();

// Asks for the hint with its trigger. While that hint is shown, the binder's node is drawn above the shade.
class HintsBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    Text _trigger;

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _onInteract); }
    void OnEnabled() override;
    void OnDisabled() override;
    void StartCheck(bool ignoreRules);
    Routine Check(Text trigger, bool ignoreRules);
    void SetHighlighted(bool isHighlighted);

    int _sortingOrder = 3;
    float _initialCheckDelay = 0;
    // If set, the binder also asks for its hint when the lobby has moved to this panel.
    NavigationViews _navigationView{};
    bool _checkOnEnable = true, _ignoreRules = false, _earlyTap = false;
    bool _respectAdSpace = false;  // the advert banner moves the node, so the hint must follow
    Weak<Node> _group;  // if set, the hint may also stand beside this node
    Vec2 _offset;
    ObservableEvent _onInteract;

    RoutineHandle _checkRoutine;
    Text _queuedTrigger;  // the trigger, while it is in the queue of hints
    Weak<Canvas> _highlightCanvas;  // set while the node is drawn above the shade
    Connections _connections;
};

struct HintStyle {
    static void Describe(PartFields& f);

    Color HintColor;
    Ref<Sprite> Icon;
};

// Shows a hint in one form: as a bubble, as a banner or with the rest of the screen shaded.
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

    void PlaceBanner(float adspace);

    // A presentation has either a bubble, which points at the focus, or a banner at the
    // other end of the screen.
    Weak<Lexaro::Bubble> _bubble;
    Vec2 _cardSize;  // of the bubble, when it was last placed
    Weak<RectTransform> _banner;
    HintRequest _request;
    Service<IDisplayService> _display;
    Observable<State> _state{State::HIDDEN};
    Observable<Lexaro::Alignment> _alignment;  // where on the screen the focus is
    Observable<Text> _title, _message, _buttonText;
    Observable<Color> _color;
    Observable<Ref<Sprite>> _icon;
    Connection _iconLoad;  // the icon that is being loaded, for hints that call to action
    Observable<bool> _hasTitle, _isCta, _isClosable, _showArrow;
    Observable<Action<>> _interact, _close;
    Observable<Action<>> _next;  // the view calls this when it has opened or closed
};
ENUM_NAMES(HintPrefabVM::State, NONE, OPENING, OPENED, CLOSING, CLOSED, HIDDEN)

// The layer that shows all hints, one at a time.
class HintVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    void ShowHint(HintRequest request);  // its Config must be set
    bool Hide(bool force);  // false if the hint can't be closed yet, which `force` ignores

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _touched); }
    void OnCreated() override;
    Routine RunHint(HintRequest request);
    void OnTick() override;
    void OnTouched();

    Weak<HintPrefabVM> _fullscreenVM, _bannerVM, _tooltipVM;
    std::vector<HintStyle> _styles;  // by StyleID; the first one also serves unknown ids

    Weak<HintPrefabVM> _visibleHint;
    Ref<DynamicHintConfig> _config;
    Text _trigger;
    RoutineHandle _hintRoutine;
    float _adspace = 0;
    Connection _adsConnection;
    Observable<Action<>> _touched{{this, &HintVM::OnTouched}};  // called for a tap anywhere
};

}
