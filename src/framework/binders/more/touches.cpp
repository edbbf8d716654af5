// Binders for presses, double clicks, swipes and drags, and a panel that the player can pull out.
#include "engine/canvas.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/parts.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/game_buttons.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/touch_binder.h"
#include "framework/binders/touch_manager.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/geometry.h"
#include "framework/shell/api/popup.h"

namespace Harbix {

namespace {

// Turns the events of a TouchManager into observer calls and node movement. The simple binders
// hook TouchDown, TouchMove or TouchUp in SubscribeTo. The pull-out panel makes its own
// connections: TouchDown notes where the panel is, TouchMove moves it along with the finger, and
// OnTick notices the release and starts a tween, whose completion updates the state that the
// screen can observe. The draggable button is a TouchManager itself and listens to its own events.
// TouchDown has to come before the moves of a press, because it resets or records what they are
// judged by.
class TouchManagerDoubleClickBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerDoubleClickBinder, _onDoubleClickObserver);
    }

private:
    void SubscribeTo(TouchManager& touch) override {
        Subscribe(touch.TouchUp, [this](auto& touch) {
            if (touch.isDoubleClick) Invoke(_onDoubleClickObserver, touch);
        });
    }
    TouchObserver _onDoubleClickObserver;
};

class TouchManagerPressBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TouchManagerPressBinder, _onPressObserver); }

private:
    void SubscribeTo(TouchManager& touch) override {
        Subscribe(touch.TouchDown, [this](auto& touch) { Invoke(_onPressObserver, touch); });
    }
    TouchObserver _onPressObserver;
};

class TouchManagerSwipeBinder final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerSwipeBinder, _swipeUp, _swipeDown, _swipeLeft, _swipeRight, Threshold,
            OnlyTriggerOnce);
    }

private:
    void SubscribeTo(TouchManager& touch) override {
        touch.disablePointerExitHandler = true;
        Subscribe(touch.TouchDown, [this](auto&) { _hasTriggered = false; });
        Subscribe(touch.TouchMove, [this](auto& touch) { DetectSwipe(touch.deltaMovementPosition); });
    }
    // Judges the movement of a single event, not the whole travel, so a slow swipe made of short
    // steps isn't reported. Without OnlyTriggerOnce, each step that is long enough invokes an
    // action again.
    void DetectSwipe(Vec2 movement) {
        float length = movement.Length();
        // Compares squares: with the default 200, a step of 15 units counts (225) and one of 14
        // doesn't (196). A Threshold above zero also keeps a zero length out of the division
        // below.
        if (length * length < Threshold || (OnlyTriggerOnce && _hasTriggered)) return;
        Vec2 direction = movement / length;
        // A swipe may be up to 30° off the axis.
        const bool isVertical = std::abs(direction.x) < 0.5f;
        // Both can't be true, since the squares of x and y add up to 1. For a diagonal both are
        // false, and the press can still trigger later because _hasTriggered isn't set yet.
        const bool isHorizontal = std::abs(direction.y) < 0.5f;
        if (!isVertical && !isHorizontal) return;
        _hasTriggered = true;
        auto& verticalSwipe = direction.y > 0 ? _swipeUp : _swipeDown;
        auto& horizontalSwipe = direction.x > 0 ? _swipeRight : _swipeLeft;
        auto& swipe = isVertical ? verticalSwipe : horizontalSwipe;
        swipe.InvokeAction();
    }
    ActionObserver _swipeUp, _swipeDown, _swipeLeft, _swipeRight;
    float Threshold = 200;         // the square of the distance that the finger must move in one frame
    bool OnlyTriggerOnce = false;  // report only one swipe for each press
    bool _hasTriggered = false;
};

// Moves its node with the finger.
class TouchManagerDrag final : public TouchBinder {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TouchManagerDrag, _constrainHorizontally, _horizontalConstraint, _constrainVertically,
            _verticalConstraint);
    }

private:
    void SubscribeTo(TouchManager& touch) override {
        touch.disablePointerExitHandler = true;
        Subscribe(touch.TouchMove, [this](auto& touch) {
            // Starts from the node's current position, so travel beyond a limit isn't remembered:
            // when the finger turns back, the node follows at once.
            Vec3 at = *Place()->position + touch.deltaMovementPosition;
            auto limit = [](float value, Vec2 limits) {
                // With limits (100, −50), 130 becomes 100 and −80 becomes −50. If the minimum is
                // above the maximum, the minimum wins.
                return std::max(std::min(value, limits.x), limits.y);
            };
            if (_constrainHorizontally) at.x = limit(at.x, _horizontalConstraint);
            if (_constrainVertically) at.y = limit(at.y, _verticalConstraint);
            Place()->position = at;
        });
    }
    bool _constrainHorizontally = false, _constrainVertically = false;
    Vec2 _horizontalConstraint, _verticalConstraint;  // x: the maximum, y: the minimum
};

// A panel that the player can pull out. It follows the finger between its first position and finalPosition.
// When the player lets go, it moves to one of the two. A tap moves it to the other one.
class SwipePull final : public ObservableBehaviour {
public:
    enum class Direction : int32_t { Vertical = 0, Horizontal = 1 };

    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _closeAction, _isInFinalPosition, _isTouchDown, _percent);
    }
    float CurrentPosition() const { return (*Rect()->anchoredPosition).*_axis; }

    void OnStarted() override {
        if (!_touchManager) _touchManager = node->Get<TouchManager>();
        _axis = _direction == Direction::Horizontal ? &Vec2::x : &Vec2::y;
        // The panel must lie at its closed position when it starts, because this is where it
        // returns to and where _percent is 0.
        _initialPosition = CurrentPosition();
        // Set before the early return, so that the action can close the panel even without a
        // TouchManager.
        _closeAction.Set({this, &SwipePull::GoToInitial});
        if (!_touchManager) return;
        _touchManager->disablePointerExitHandler = true;
        _touches += _touchManager->TouchDown.Connect([this](auto&) {
            node->GetOrAdd<Tweener>().StopTween(false);
            _isTouchDown.Set(true);
            _isFlicking = false;
            _touchStartPosition = CurrentPosition();
        });
        _touches += _touchManager->TouchMove.Connect([this](auto& touch) { FollowTouch(touch); });
    }
    void FollowTouch(const TouchManager& touch) {
        if (!_isTouchDown) return;
        auto [low, high] = std::minmax(_initialPosition, finalPosition);
        // Adds the whole travel to the start position instead of adding up steps, so a finger that
        // has gone past an end must come back to it before the panel moves again.
        SetAxis(Rect()->anchoredPosition, _axis,
            std::clamp(_touchStartPosition + touch.travelVector.*_axis, low, high));
        // Flips the sign if the final position is the lower one, so that a positive step leads
        // towards it: from 0 to −300, a movement of −8 gives 8. Steps of at most 1 keep the
        // earlier direction.
        float step = touch.deltaMovementPosition.*_axis * (finalPosition < _initialPosition ? -1 : 1);
        if (std::abs(step) > 1) _swipingTowardsFinalPosition = step > 0;
        const float length = touch.deltaMovementPosition.Length();
        if (length > 0) _isFlicking = length > MinFlickStep;
    }
    void OnTick() override {
        // The release is polled here. FinishTouch runs before UpdatePercent and so decides by the
        // _percent of an earlier tick.
        if (_isTouchDown && !_touchManager->IsTouching()) FinishTouch();
        auto* tweener = node->Get<Tweener>();
        if (_isTouchDown || (tweener && tweener->IsTweening())) UpdatePercent();
    }
    void FinishTouch() {
        const bool isTap = _touchManager->travelVector.Length() < MaxTapTravel;
        const bool towards = _swipingTowardsFinalPosition;
        const bool isNearFinal = _percent >= 0.85f;
        const bool hasLeftInitial = _percent > 0.15f;
        // A panel that is out closes on a tap or when the last clear movement led back, unless
        // that was slow and the panel is still at 0.85 or more: 0.9 returns to the final position,
        // 0.8 closes.
        const bool staysOut = !isTap && (towards || (isNearFinal && !_isFlicking));
        // A closed panel comes out on a tap, or when it is pulled outwards past 0.15 or with a
        // flick. At 0.1 a slow pull falls back, while a flick opens it.
        const bool comesOut = isTap || (towards && (hasLeftInitial || _isFlicking));
        // _isInFinalPosition changes only on arrival, so a touch that interrupts the way out is
        // still judged as if the panel were closed.
        const bool isOut = _isInFinalPosition ? staysOut : comesOut;
        MoveTo(isOut ? finalPosition : _initialPosition);
    }
    void GoToInitial() { MoveTo(_initialPosition); }
    void MoveTo(float position) {
        // Also ends a touch that is still going on: after the close action, FollowTouch ignores
        // the finger until the next TouchDown.
        _isTouchDown.Set(false);
        auto& tweener = node->GetOrAdd<Tweener>();
        tweener.StopTween(false);
        tweener.Tween(_tweenDuration)
            .SetEquation(_tweenEquation)
            .SetCompleteDelegate({this, &SwipePull::OnArrived});
        if (_direction == Direction::Horizontal) {
            tweener.MoveAnchoredX(position);
        } else {
            tweener.MoveAnchoredY(position);
        }
    }
    void OnArrived() {
        UpdatePercent();
        _isInFinalPosition.Set(_percent > 0.9f);
    }
    void UpdatePercent() {
        // From 0 to −300, a panel at −240 gives 0.8. Equal positions give 0 instead of a division
        // by zero.
        float distance = finalPosition - _initialPosition;
        _percent.Set(distance != 0 ? (CurrentPosition() - _initialPosition) / distance : 0, true);
    }

    static constexpr float MinFlickStep = 10;  // units in a frame
    static constexpr float MaxTapTravel = 5;   // units
    Direction _direction = Direction::Vertical;
    float finalPosition = 0;      // the anchored position along the direction of the panel
    float _tweenDuration = 0.2f;  // seconds
    EquationEnum _tweenEquation = EquationEnum::CubicEaseOut;
    Weak<TouchManager> _touchManager;  // if the file names none, the node's own
    float Vec2::* _axis = nullptr;
    float _initialPosition = 0;
    float _touchStartPosition = 0;
    bool _swipingTowardsFinalPosition = false, _isFlicking = false;  // as of the finger's last movement
    Observable<Action<>> _closeAction;
    Observable<bool> _isInFinalPosition, _isTouchDown;
    Observable<float> _percent;
    Connections _touches;
};
ENUM_NAMES(SwipePull::Direction, Vertical, Horizontal)

void SwipePull::Describe(PartFields& f) {
    PART_FIELDS(f, SwipePull, _direction, finalPosition, _tweenDuration, _tweenEquation, _touchManager);
}

// A button that calls different actions for a click, for a fast drag and for the release after a drag.
class DraggableButtonBinder final : public TouchManager {
public:
    static void Describe(PartFields& f) {
        TouchManager::Describe(f);
        PART_FIELDS(f, DraggableButtonBinder, _onClickObserver, _onClickArgument, _clickAudio,
            _onDragObserver, _onDragArgument, _dragAudio, _onReleaseObserver, _onReleaseArgument,
            _releaseAudio);
    }

private:
    void OnCreated() override {
        _connections += TouchDown.Connect([this](TouchManager&) { _wasDragged = false; });
        _connections += TouchMove.Connect([this](TouchManager&) {
            // A drag made only of steps up to 20 units still ends as a click. Each longer step
            // posts the drag action again, and one is enough to make TouchUp post the release
            // instead.
            if (deltaMovementPosition.Length() <= MaxIdleStep) return;
            _wasDragged = true;
            PostWithSound(_onDragObserver, _onDragArgument, _dragAudio);
        });
        _connections += TouchUp.Connect([this](TouchManager&) {
            if (_wasDragged) {
                PostWithSound(_onReleaseObserver, _onReleaseArgument, _releaseAudio);
            } else {
                PostWithSound(_onClickObserver, _onClickArgument, _clickAudio);
            }
        });
    }

    static constexpr float MaxIdleStep = 20;  // units in a frame; slower movements don't count as a drag
    ObserverOf<AnyPost> _onClickObserver, _onDragObserver, _onReleaseObserver;
    int _onClickArgument = 0, _onDragArgument = 0, _onReleaseArgument = 0;
    LexaroButtonAudioType _clickAudio{}, _dragAudio{}, _releaseAudio{};
    bool _wasDragged = false;
    Connections _connections;
};

}

void RegisterTouches() {
    REGISTER_PARTS(TouchManagerDoubleClickBinder, TouchManagerPressBinder, TouchManagerSwipeBinder,
        TouchManagerDrag, SwipePull, DraggableButtonBinder);
}

}
