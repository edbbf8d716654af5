// Binders that scroll or react to scrolling, and a carousel whose slides grow towards the middle.
#include "engine/camera.h"
#include "engine/parts.h"
#include "framework/binders/auto_scroll.h"
#include "framework/binders/carousel_binder.h"
#include "framework/binders/register.h"
#include "framework/binders/scroll_progress.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

namespace {

// Scrolls to the observed part of the content, from 0 to 1, as soon as there is something to scroll.
class ScrollRectBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollRectBinder, _tweenTime, _delegate, _disableOnComplete);
    }

private:
    void OnStarted() override {
        _scroll = &node->GetOrAdd<ScrollRect>();
        _delegate.Bind<std::optional<float>>([this](const std::optional<float>& percent) {
            _requestedPart = percent;
            _scroll->enabled = !percent;  // the player can't scroll until this part is reached
        });
        _delegate.Bind<float>([this](float percent) { _requestedPart = percent; });
        _disableOnComplete.Bind<bool>([this](bool) { OnComplete(); });
    }
    void OnLateTick() override {
        if (!_requestedPart || !_scroll->content || GetHiddenLength(*_scroll) <= 0) return;
        const float from = GetProgress(*_scroll);
        const float to = ProgressAt(*_scroll, *std::exchange(_requestedPart, {}));
        auto& tweener = node->GetOrAdd<Tweener>();
        tweener.StopTween(true);
        if (_tweenTime <= 0) {
            SetProgress(*_scroll, to);
            return OnComplete();
        }
        _scroll->enabled = true;
        tweener.StartToEnd(from, to).Tween(_tweenTime);
        tweener.SetUpdateDelegate({this, &ScrollRectBinder::ScrollWithTweener})
            .SetCompleteDelegate({this, &ScrollRectBinder::OnComplete});
    }
    void ScrollWithTweener() { SetProgress(*_scroll, node->Get<Tweener>()->Value()); }
    void OnComplete() {
        if (!_requestedPart) _scroll->enabled = !_disableOnComplete.GetValue<bool>();
    }
    float _tweenTime = 0.5f;  // seconds
    ObserverOf<std::optional<float>, float> _delegate;
    ObserverOf<bool> _disableOnComplete;  // the player can't scroll after the binder has scrolled
    Weak<ScrollRect> _scroll;
    std::optional<float> _requestedPart;  // where to scroll; empty when that has begun
};

class ScrollRectStateBinder final : public StateBinderBase {
private:
    void OnStart() override {
        _scroll = &node->GetOrAdd<ScrollRect>();
        _horizontal = _scroll->horizontal;
        _vertical = _scroll->vertical;
    }
    void OnBind(bool state) override {
        _scroll->enabled = state;
        _scroll->horizontal = state && _horizontal;
        _scroll->vertical = state && _vertical;
        _scroll->Stop();
    }
    Weak<ScrollRect> _scroll;
    bool _horizontal = false, _vertical = false;  // the directions in which the view scrolls when it is on
};

// Calls _triggerReached on every scroll movement within _threshold of the content's top. With `_inverse`, it
// does so beyond _threshold.
class ScrollTopTriggerBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollTopTriggerBinder, _inverse, _threshold, _triggerReached);
    }

private:
    void OnStarted() override {
        auto& scroll = node->GetOrAdd<ScrollRect>();
        _scrollConnection = scroll.changed.Connect([this, &scroll](Vec2) {
            float edge = _inverse ? Rect()->offsetMax->y : Rect()->offsetMin->y;
            float distanceToTop =
                scroll.content->anchoredPosition->y + std::abs(scroll.content->sizeDelta->y) + edge;
            const bool isReached = _inverse ? distanceToTop > _threshold : distanceToTop < _threshold;
            if (distanceToTop > 0.01f && isReached) _triggerReached.InvokeAction();
        });
    }
    bool _inverse = false;
    float _threshold = 0;
    ActionObserver _triggerReached;
    Connection _scrollConnection;
};

// Enlarges its node while the player pulls a scroll view beyond an edge. This suits a picture above a list.
class AdaptWithScrollEdge final : public Component {
public:
    enum class Adaptation : int32_t { SCALE = 0, SIZE = 1 };
    enum class Edge : int32_t { TOP = 0, BOTTOM = 1, LEFT = 2, RIGHT = 3 };

    static void Describe(PartFields& f);

private:
    void OnStarted() override {
        if (!_scroll) _scroll = node->GetInParents<ScrollRect>();
        _rectSize = Rect()->Size();
        _rectSizeDelta = Rect()->sizeDelta;
        _originalScale = Place()->scale;
        // Moves the pivot to the side opposite to _edge, so that the node grows towards _edge. The node
        // itself stays where it is.
        auto axis = PullAxis();
        Vec2 pivot = Rect()->pivot;
        Vec2 place = Rect()->anchoredPosition;
        const float newPivot = _edge == Edge::BOTTOM || _edge == Edge::LEFT;
        place.*axis += _rectSize.*axis * (newPivot - pivot.*axis);
        pivot.*axis = newPivot;
        Rect()->pivot = pivot;
        Rect()->anchoredPosition = place;
        if (_scroll) _scrollConnection = _scroll->changed.Connect([this](Vec2 part) { AdaptToScroll(part); });
    }
    // The axis along which the player pulls.
    float Vec2::* PullAxis() const {
        const bool isVertical = _edge == Edge::TOP || _edge == Edge::BOTTOM;
        return isVertical ? &Vec2::y : &Vec2::x;
    }
    void AdaptToScroll(Vec2 scrollPosition) {
        auto axis = PullAxis();
        const float position = scrollPosition.*axis;
        const float beyond = _edge == Edge::TOP || _edge == Edge::RIGHT ? position - 1 : -position;
        const float scrollLength = _scroll->content->Size().*axis - _scroll->View().Size().*axis;
        const float pulled = std::max(beyond, 0.f) * scrollLength;
        if (_adaptation == Adaptation::SIZE) {
            Vec2 size = _rectSizeDelta;
            size.*axis += pulled;
            Rect()->sizeDelta = size;
        } else if (_rectSize.*axis > 0) {
            Place()->scale = _originalScale * (1 + pulled / _rectSize.*axis);
        }
    }
    Weak<ScrollRect> _scroll;  // if the file names none, the nearest above this node
    Adaptation _adaptation = Adaptation::SCALE;
    Edge _edge = Edge::TOP;
    Vec2 _rectSize, _rectSizeDelta;
    Vec3 _originalScale;
    Connection _scrollConnection;
};
ENUM_NAMES(AdaptWithScrollEdge::Adaptation, SCALE, SIZE)
ENUM_NAMES(AdaptWithScrollEdge::Edge, TOP, BOTTOM, LEFT, RIGHT)

void AdaptWithScrollEdge::Describe(PartFields& f) {
    PART_FIELDS(f, AdaptWithScrollEdge, _scroll, _adaptation, _edge);
}

// Sets the height of a spacer when an event in a screen file calls OnHeightChanged.
class ExpandableScroll final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ExpandableScroll, _spacer, _spacerHeight);
        f.Method("OnHeightChanged", &ExpandableScroll::OnHeightChanged);
    }

private:
    void OnHeightChanged() {
        if (_spacer) _spacer->SetSizeKeepingAnchors(1, float(_spacerHeight));
    }
    Weak<RectTransform> _spacer;
    int _spacerHeight = 0;
};

enum class ScollConditions : int32_t { ALWAYS = 0, IF_FIRST = 1, IF_LAST = 2 };
ENUM_NAMES(ScollConditions, ALWAYS, IF_FIRST, IF_LAST)

// Scrolls the nearest scroll view above to its node when _centerHandler asks for it.
class ScrollToBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollToBinder, _anchorPoint, _anchorPointObserver, _centerHandler,
            _centerHandlerExpectedInt, _useObserverTiming, _tweenTiming, _tweenTime, _useObserverDelayTime,
            _tweenDelay, _tweenDelayTime, _onComplete, _easingType, _inputDisabledWhileSrolling,
            _initialOffset, _scrollOffset, _conditionalScrollOffset, _scrollOffsetCondition,
            _callCompleteOnCancel);
    }

private:
    void OnCreated() override {
        _centerHandler.BindState([this](int state) {
            const int expected = _centerHandler.IsValue<bool>() ? 1 : _centerHandlerExpectedInt;
            if (state == expected) {
                StartScrolling();
            } else {
                CancelScrolling();
            }
        });
        _centerHandler.Bind([this] { StartScrolling(); });
    }
    void OnEnabled() override {
        if (std::exchange(_startWhenEnabled, false)) StartScrolling();
    }
    void StartScrolling() {
        _startWhenEnabled = !node->ActiveInHierarchy();
        if (_startWhenEnabled) return;
        _scrollRoutine.Stop();
        _currentScroll = {};
        _scrollRoutine = Start(ScrollToNode());
    }
    void CancelScrolling() {
        _startWhenEnabled = false;
        _scrollRoutine.Stop();
        auto helper = std::exchange(_currentScroll, {});
        if (!helper || !_callCompleteOnCancel) return;
        helper->scroll->content->anchoredPosition = helper->GetFinalPosition();
        _onComplete.InvokeAction();
    }
    Routine ScrollToNode() {
        float delay = _useObserverDelayTime ? _tweenDelay.GetValue<float>() : _tweenDelayTime;
        if (delay > 0) co_await Seconds(delay);
        co_await EndOfFrame();
        auto anchorPoint = _anchorPointObserver.GetValueOr(_anchorPoint);
        AutoScrollHelper helper{
            node->GetInParents<ScrollRect>(), node->Rect(), anchorPoint, _easingType, _scrollOffset};
        if (MeetsOffsetCondition()) helper.offset = helper.offset + _conditionalScrollOffset;
        float duration = _useObserverTiming ? _tweenTiming.GetValue<float>() : _tweenTime;
        if (helper.scroll && _initialOffset != Vec2()) {
            helper.scroll->content->anchoredPosition = _initialOffset;
        }
        _currentScroll = helper;
        co_await helper.AutoScroll(duration, _inputDisabledWhileSrolling);
        _currentScroll = {};
        _onComplete.InvokeAction();
    }
    bool MeetsOffsetCondition() const {
        int place = node->SiblingIndex();
        switch (_scrollOffsetCondition) {
            case ScollConditions::IF_FIRST: return place == 0;
            case ScollConditions::IF_LAST:
                return node->Parent() && place + 1 == int(node->Parent()->ChildCount());
            default: return true;
        }
    }

    AutoScrollAnchorPoint _anchorPoint = AutoScrollAnchorPoint::MIDDLE;
    ObserverOf<AutoScrollAnchorPoint> _anchorPointObserver;  // if set, used instead of _anchorPoint
    ObserverOf<bool, int, AnyEnum, ObservableEvent> _centerHandler;
    int _centerHandlerExpectedInt = 0;
    bool _useObserverTiming = false, _useObserverDelayTime = false;
    ObserverOf<float> _tweenTiming, _tweenDelay;
    float _tweenTime = 0, _tweenDelayTime = 0;  // seconds
    ActionObserver _onComplete;
    EquationEnum _easingType = EquationEnum::Linear;
    bool _inputDisabledWhileSrolling = false;
    Vec2 _initialOffset;  // where the content starts; (0, 0): where it is
    Vec2 _scrollOffset, _conditionalScrollOffset;
    ScollConditions _scrollOffsetCondition = ScollConditions::ALWAYS;
    bool _callCompleteOnCancel = true;
    bool _startWhenEnabled = false;  // Go was called while the node was inactive
    RoutineHandle _scrollRoutine;
    std::optional<AutoScrollHelper> _currentScroll;  // the current movement
};

class ScalableCarouselElement final : public ObservableBehaviour {
public:
    static void Describe(PartFields&) {}
    void SetScaleAndAlpha(float scale, float alpha) {
        Place()->scale = Vec3(scale, scale, 1);
        _alpha.Set(alpha);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _alpha); }
    Observable<float> _alpha;
};

// A carousel whose slides become smaller and more transparent with their distance from the middle.
class ScalableCarouselBinder final : public CarouselBinder {
public:
    static void Describe(PartFields& f) {
        CarouselBinder::Describe(f);
        PART_FIELDS(
            f, ScalableCarouselBinder, _minScale, _maxScale, _minAlpha, _maxAlpha, _maxShift, _slidingParent);
    }

private:
    void OnLateTick() override {
        CarouselBinder::OnLateTick();
        if (!_scroll->content) return;
        float middle = (_slidingParent ? *_slidingParent : *Place()).WorldPosition().x;
        for (auto* slide : Slides()) {
            auto* element = slide->Get<ScalableCarouselElement>();
            if (!element) continue;
            float shift = std::abs(slide->Place().WorldPosition().x - middle);
            float closeness = _maxShift > 0 ? 1 - std::min(shift / _maxShift, 1.f) : shift == 0;
            element->SetScaleAndAlpha(
                Lerp(_minScale, _maxScale, closeness), Lerp(_minAlpha, _maxAlpha, closeness));
        }
    }
    float _minScale = 0.8f, _maxScale = 1, _minAlpha = 0, _maxAlpha = 1;
    float _maxShift = 600;  // the distance from the middle at which slides are smallest
    Weak<Transform> _slidingParent;  // its position is the middle; if the file names none, this node's is
};

}

void RegisterScrolling() {
    REGISTER_PARTS(ScrollRectBinder, ScrollRectStateBinder, ScrollTopTriggerBinder, AdaptWithScrollEdge,
        ExpandableScroll, ScrollToBinder, ScalableCarouselElement, ScalableCarouselBinder);
}

}
