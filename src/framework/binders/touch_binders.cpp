// What touches do to view models and to nodes.
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/key_tap.h"
#include "framework/binders/register.h"
#include "framework/binders/touch_manager.h"
#include "framework/binders/ui_raycast.h"
#include "framework/mvvm/geometry.h"
#include "framework/mvvm/keystroke_event.h"
#include "framework/shell/api/popup.h"

namespace Harbix {

// ---- Where touches are caught ----

void UIRaycast::OnDraw(Painter& painter) {
    if (painter.Picking()) Graphic::OnDraw(painter);
}

bool UICircularRaycast::HitTest(Vec2 screen, const Engine::Camera& camera) const {
    auto& rect = node->Rect()->LocalRect();
    return (camera.ScreenToLocal(screen, *Place()) - rect.Center()).Length() < std::min(rect.width, rect.height) / 2;
}

bool TapByKey(Node& node) {
    const auto& rect = *node.Rect();
    const Vec2 middle = Camera::Of(node).WorldToScreen(rect.ToWorld(rect.LocalRect().Center())).Flat();
    const auto hits = EventSystem::RaycastAll(middle);
    if (Input::PrimaryHeld() || hits.empty() || !hits[0].component->node->IsBelow(node)) return false;
    constexpr int finger = 99;  // no hand has it
    Input::Post({Input::Event::Down, finger, middle});
    Input::Post({Input::Event::Up, finger, middle});
    return true;
}

bool IsUnderMouse(const Node& node) {
    const auto hits = EventSystem::RaycastAll(Input::MousePosition());
    return !hits.empty() && hits[0].component->node->IsBelow(node);
}

namespace {

// ---- Actions of a view model ----
// One that takes a place gets that of the touch, one that takes a text the node's name.
using TouchObserver = ObserverOf<Action<>, Action<Vec2>, Action<Text>, ObservableEvent>;

class TouchBinder : public Component {
protected:
    virtual void Listen(TouchManager& touch) = 0;

    // The call runs while this binder is enabled.
    void When(Signal<TouchManager&>& event, Function<void(TouchManager&)> call) {
        _touches += event.Connect([this, call = std::move(call)](TouchManager& touch) {
            if (IsActiveAndEnabled()) call(touch);
        });
    }
    static void Invoke(Observer& action, const TouchManager& touch) {
        if (action.IsValue<Action<Vec2>>()) action.InvokeAction(touch.currentWorldTouchPosition);
        else if (action.IsValue<Action<Text>>()) action.InvokeAction(touch.node->name);
        else action.InvokeAction();
    }

private:
    void OnStarted() override {
        if (auto* touch = node->Get<TouchManager>()) Listen(*touch);
    }
    Connections _touches;
};

class TouchManagerClickBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TouchManagerClickBinder, _onClickObserver); }

private:
    void Listen(TouchManager& touch) override {
        When(touch.TouchUp, [this](auto& touch) { Invoke(_onClickObserver, touch); });
    }
    TouchObserver _onClickObserver;
};

// A key does what a tap on the button does, as long as a finger could reach it.
class KeyBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, KeyBinder, _key, _quietSeconds); }

private:
    void OnEnabled() override {
        _lastKey = Time::Unscaled();
        _written = EventSystem::Selected();
        _keys = PriorityEvents<KeystrokeEvent>::RegisterHighestPriority([this](KeystrokeEvent& e) {
            const double quiet = Time::Unscaled() - std::exchange(_lastKey, Time::Unscaled());
            if (e.Keystroke.key == _key && quiet >= (IsBetween() ? 1 : _quietSeconds)) e.stopPropagation = TapByKey(*node);
        });
    }
    void OnDisabled() override { _keys = {}; }
    // It has popped up while somebody was writing a line elsewhere.
    bool IsBetween() const {
        auto* popup = node->GetInParents<Popup>();
        return _written && popup && !_written->node->IsBelow(*popup->node);
    }

    Key _key = Key::Enter;
    float _quietSeconds = 0;  // for what pops up while somebody types: without any key so long, or his Enter isn't meant for it
    double _lastKey = 0;
    Weak<Component> _written;
    Connection _keys;
};

class TouchManagerDoubleClickBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TouchManagerDoubleClickBinder, _onDoubleClickObserver); }

private:
    void Listen(TouchManager& touch) override {
        When(touch.TouchUp, [this](auto& touch) {
            if (touch.isDoubleClick) Invoke(_onDoubleClickObserver, touch);
        });
    }
    TouchObserver _onDoubleClickObserver;
};

class TouchManagerPressBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TouchManagerPressBinder, _onPressObserver); }

private:
    void Listen(TouchManager& touch) override {
        When(touch.TouchDown, [this](auto& touch) { Invoke(_onPressObserver, touch); });
    }
    TouchObserver _onPressObserver;
};

class TouchManagerHoldBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerHoldBinder, _onHoldObserver, _onHoldCancelObserver);
    }

private:
    void Listen(TouchManager& touch) override {
        constexpr float halfAThumb = 32;
        touch.SetSensibility(halfAThumb);
        When(touch.TouchHold, [this](auto& touch) { Invoke(_onHoldObserver, touch); });
        When(touch.TouchHoldCanceled, [this](auto& touch) { Invoke(_onHoldCancelObserver, touch); });
    }
    TouchObserver _onHoldObserver, _onHoldCancelObserver;
};

class TouchManagerSwipeBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerSwipeBinder, _swipeUp, _swipeDown, _swipeLeft, _swipeRight, Threshold,
            OnlyTriggerOnce);
    }

private:
    void Listen(TouchManager& touch) override {
        touch.disablePointerExitHandler = true;
        When(touch.TouchDown, [this](auto&) { _triggered = false; });
        When(touch.TouchMove, [this](auto& touch) { Look(touch.deltaMovementPosition); });
    }
    void Look(Vec2 step) {
        float length = step.Length();
        if (length * length < Threshold || (OnlyTriggerOnce && _triggered)) return;
        Vec2 way = step / length;
        bool upright = std::abs(way.x) < 0.5f, level = std::abs(way.y) < 0.5f;
        if (!upright && !level) return;
        _triggered = true;
        (upright ? way.y > 0 ? _swipeUp : _swipeDown : way.x > 0 ? _swipeRight : _swipeLeft).InvokeAction();
    }
    ActionObserver _swipeUp, _swipeDown, _swipeLeft, _swipeRight;
    float Threshold = 200;         // of a frame's movement, squared
    bool OnlyTriggerOnce = false;  // in each press
    bool _triggered = false;
};

// Moves its node with the finger.
class TouchManagerDrag final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerDrag, _constrainHorizontally, _horizontalConstraint, _constrainVertically,
            _verticalConstraint);
    }

private:
    void Listen(TouchManager& touch) override {
        touch.disablePointerExitHandler = true;
        When(touch.TouchMove, [this](auto& touch) {
            Vec3 at = *Place()->position + touch.deltaMovementPosition;
            auto keep = [](float value, Vec2 limits) { return std::max(std::min(value, limits.x), limits.y); };
            if (_constrainHorizontally) at.x = keep(at.x, _horizontalConstraint);
            if (_constrainVertically) at.y = keep(at.y, _verticalConstraint);
            Place()->position = at;
        });
    }
    bool _constrainHorizontally = false, _constrainVertically = false;
    Vec2 _horizontalConstraint, _verticalConstraint;  // the largest, the smallest
};

// A touch anywhere on the screen, or a key.
class TouchAnywhereBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchAnywhereBinder, _handler, _ignoreSelf);
    }

private:
    void OnTick() override {
        if (Input::Keystrokes().empty() && !Input::AnyKeyDown()) return;
        if (!_ignoreSelf || !Input::PrimaryDown() || !IsUnderMouse(*node)) _handler.InvokeAction();
    }
    ActionObserver _handler;
    bool _ignoreSelf = false;  // not one on this node
};

// ---- Calls that a screen file lists ----

class TouchManagerEvents final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerEvents, OnClick, OnTouch, OnEnter, OnExit, OnDrag, OnRelease);
    }

private:
    void Listen(TouchManager& touch) override {
        When(touch.TouchDown, [this](auto&) {
            _isMoving = false;
            OnTouch.Raise();
        });
        When(touch.TouchMove, [this](auto&) {
            _isMoving = true;
            OnDrag.Raise();
        });
        When(touch.TouchUp, [this](auto&) { (_isMoving ? OnRelease : OnClick).Raise(); });
        When(touch.TouchEnter, [this](auto&) { OnEnter.Raise(); });
        When(touch.TouchExit, [this](auto&) { OnExit.Raise(); });
    }
    ScreenEvent<> OnClick, OnTouch, OnEnter, OnExit, OnDrag, OnRelease;
    bool _isMoving = false;
};

// ---- A panel that is pulled out ----

// Follows the finger between its place at the start and finalPosition, and then goes to one of them. A tap does so, too.
class SwipePull final : public ObservableBehaviour {
public:
    enum class Direction : int32_t { Vertical = 0, Horizontal = 1 };

    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _closeAction, _isInFinalPosition, _isTouchDown, _percent);
    }
    float At() const { return (*Rect()->anchoredPosition).*_axis; }

    void OnStarted() override {
        if (!_touchManager) _touchManager = node->Get<TouchManager>();
        _axis = _direction == Direction::Horizontal ? &Vec2::x : &Vec2::y;
        _initialPosition = At();
        _closeAction.Set({this, &SwipePull::GoToInitial});
        if (!_touchManager) return;
        _touchManager->disablePointerExitHandler = true;
        _touches += _touchManager->TouchDown.Connect([this](auto&) {
            node->GetOrAdd<Tweener>().StopTween(false);
            _isTouchDown.Set(true);
            _isFlicking = false;
            _start = At();
        });
        _touches += _touchManager->TouchMove.Connect([this](auto& touch) { Follow(touch); });
    }
    void Follow(const TouchManager& touch) {
        if (!_isTouchDown) return;
        auto [low, high] = std::minmax(_initialPosition, finalPosition);
        SetAxis(Rect()->anchoredPosition, _axis, std::clamp(_start + touch.travelVector.*_axis, low, high));
        float step = touch.deltaMovementPosition.*_axis * (finalPosition < _initialPosition ? -1 : 1);
        if (std::abs(step) > 1) _swipingTowardsFinalPosition = step > 0;
        if (float length = touch.deltaMovementPosition.Length(); length > 0) _isFlicking = length > 10;
    }
    void OnTick() override {
        if (_isTouchDown && !_touchManager->IsTouching()) LetGo();
        auto* tweener = node->Get<Tweener>();
        if (_isTouchDown || (tweener && tweener->IsTweening())) TellPercent();
    }
    void LetGo() {
        bool tap = _touchManager->travelVector.Length() < 5, towards = _swipingTowardsFinalPosition;
        bool out = _isInFinalPosition ? !tap && (towards || (_percent >= 0.85f && !_isFlicking))
                                      : tap || (towards && (_percent > 0.15f || _isFlicking));
        GoTo(out ? finalPosition : _initialPosition);
    }
    void GoToInitial() { GoTo(_initialPosition); }
    void GoTo(float place) {
        _isTouchDown.Set(false);
        auto& tweener = node->GetOrAdd<Tweener>();
        tweener.StopTween(false);
        tweener.Tween(_tweenDuration).SetEquation(_tweenEquation).SetCompleteDelegate({this, &SwipePull::Arrive});
        if (_direction == Direction::Horizontal) tweener.MoveAnchoredX(place);
        else tweener.MoveAnchoredY(place);
    }
    void Arrive() {
        TellPercent();
        _isInFinalPosition.Set(_percent > 0.9f);
    }
    void TellPercent() {
        float way = finalPosition - _initialPosition;
        _percent.Set(way != 0 ? (At() - _initialPosition) / way : 0, true);
    }

    Direction _direction = Direction::Vertical;
    float finalPosition = 0;  // anchored
    float _tweenDuration = 0.2f;
    EquationEnum _tweenEquation = EquationEnum::CubicEaseOut;
    Weak<TouchManager> _touchManager;  // none: the node's own
    float Vec2::*_axis = nullptr;
    float _initialPosition = 0, _start = 0;
    bool _swipingTowardsFinalPosition = false, _isFlicking = false;  // as the finger moved last
    Observable<Action<>> _closeAction;
    Observable<bool> _isInFinalPosition, _isTouchDown;
    Observable<float> _percent;
    Connections _touches;
};
ENUM_NAMES(SwipePull::Direction, Vertical, Horizontal)
void SwipePull::Describe(PartFields& f) {
    PART_FIELDS(f, SwipePull, _direction, finalPosition, _tweenDuration, _tweenEquation, _touchManager);
}

// A finger needs more pixels on a finer screen before it drags.
class DragCorrector final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, DragCorrector, baseTH, basePPI);
    }

private:
    void OnStarted() override { EventSystem::dragThreshold = float(baseTH * int(Screen::Dpi()) / std::max(basePPI, 1)); }
    int baseTH = 6, basePPI = 210;
};

// Says what an icon is for while the mouse rests on it.
class MouseTip final : public Component, public IPointerEnter, public IPointerExit {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MouseTip, _text, _textSource, _bubble); }

private:
    void OnCreated() override {
        _textSource.Bind<LocalizableString>([this](const LocalizableString& text) { _text = text; });
    }
    void OnPointerEnter(PointerEvent& event) override {
        if (event.pointer == Input::Mouse && !_text.Empty()) _shown = Start(Show());
    }
    void OnPointerExit(PointerEvent&) override { Hide(); }
    void OnDisabled() override { Hide(); }
    void Hide() {
        _shown.Stop();
        if (auto bubble = std::exchange(_open, nullptr)) bubble->Destroy();
    }
    Routine Show() {
        const double due = Time::Unscaled() + 0.4;
        co_await Until([due] { return Input::PrimaryDown() || Time::Unscaled() >= due; });
        if (Input::PrimaryDown() && node->Get<TouchManager>()) co_return;  // he knows what it does; else he asks what it is
        _open = &_bubble->Instantiate(node);
        _open->GetFirstInChildren<Label>(true)->text = _text.Localize();
        co_await NextFrame();  // now it has its size
        const auto bubble = _open->Rect()->WorldRect(), screen = node->GetInParents<Canvas>()->Root().Rect()->WorldRect();
        const float outside = std::max(0.f, bubble.Max().x - screen.Max().x) - std::max(0.f, screen.x - bubble.x);
        const float above = bubble.y < screen.y ? Rect()->WorldRect().height + bubble.height : 0;  // where there is no room below
        _open->Place().SetWorldPosition(_open->Place().WorldPosition() + Vec3(-outside, above));
        co_await Until([this] { return Input::PrimaryDown() || Input::AnyKeyDown() || !IsUnderMouse(*node); });  // a page may have come over it
        if (auto bubble = std::exchange(_open, nullptr)) bubble->Destroy();
    }

    LocalizableString _text;
    ObserverOf<LocalizableString> _textSource;  // none: always the same
    Ref<Template> _bubble;
    Weak<Node> _open;
    RoutineHandle _shown;
};

}

void RegisterTouchBinders() {
    REGISTER_PARTS(TouchManager, TouchManagerEvents, TouchManagerClickBinder, KeyBinder, TouchManagerDoubleClickBinder,
        TouchManagerPressBinder, TouchManagerHoldBinder, TouchManagerSwipeBinder, TouchManagerDrag, TouchAnywhereBinder,
        SwipePull, DragCorrector, MouseTip, UIRaycast, UICircularRaycast);
}

}
