// What view models do to scroll views, and hear of them.
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/binders/scroll_progress.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

// ---- Positions ----

// So that this part of the content lies at the view's start.
float ProgressAt(const ScrollRect& scroll, float part) {
    Vec2 size = scroll.content->Size();
    float hidden = GetHidden(scroll);
    return hidden > 0 ? std::clamp(part * (*scroll.horizontal ? size.x : size.y) / hidden, 0.f, 1.f) : 0;
}

// Scrolls there as soon as there is something to scroll.
class ScrollRectBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollRectBinder, _tweenTime, _delegate, _disableOnComplete);
    }

private:
    void OnStarted() override {
        _scroll = &node->GetOrAdd<ScrollRect>();
        _delegate.Bind<std::optional<float>>([this](const std::optional<float>& percent) {
            _percent = percent;
            _scroll->enabled = !percent;  // nobody scrolls before it is done
        });
        _delegate.Bind<float>([this](float percent) { _percent = percent; });
        _disableOnComplete.Bind<bool>([this](bool) { OnComplete(); });
    }
    void OnLateTick() override {
        if (!_percent || !_scroll->content || GetHidden(*_scroll) <= 0) return;
        float from = GetProgress(*_scroll), to = ProgressAt(*_scroll, *std::exchange(_percent, {}));
        auto& tweener = node->GetOrAdd<Tweener>();
        tweener.StopTween(true);
        if (_tweenTime <= 0) {
            SetProgress(*_scroll, to);
            return OnComplete();
        }
        _scroll->enabled = true;
        tweener.StartToEnd(from, to).Tween(_tweenTime);
        tweener.SetUpdateDelegate({this, &ScrollRectBinder::Follow}).SetCompleteDelegate({this, &ScrollRectBinder::OnComplete});
    }
    void Follow() { SetProgress(*_scroll, node->Get<Tweener>()->Value()); }
    void OnComplete() {
        if (!_percent) _scroll->enabled = !_disableOnComplete.GetValue<bool>();
    }
    float _tweenTime = 0.5f;
    ObserverOf<std::optional<float>, float> _delegate;
    ObserverOf<bool> _disableOnComplete;
    Weak<ScrollRect> _scroll;
    std::optional<float> _percent;  // still to be reached
};

class ScrollPercentBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollPercentBinder, _percentSource, _setOnEnable);
    }

private:
    void OnStarted() override {
        _percentSource.Bind<float>([this](float) { Start(Set()); });
    }
    void OnEnabled() override {
        if (_setOnEnable) Start(Set());
    }
    Routine Set() {
        co_await EndOfFrame();  // the content has its size then
        auto* scroll = node->Get<ScrollRect>();
        if (!scroll || !scroll->content) co_return;
        SetProgress(*scroll, ProgressAt(*scroll, _percentSource.GetValue<float>()));
    }
    ObserverOf<float> _percentSource;
    bool _setOnEnable = false;
};

class ScrollRectStateBinder final : public StateBinderBase {
private:
    void OnStart() override {
        _scroll = &node->GetOrAdd<ScrollRect>();
        _horizontal = _scroll->horizontal, _vertical = _scroll->vertical;
    }
    void OnBind(bool state) override {
        _scroll->enabled = state;
        _scroll->horizontal = state && _horizontal;
        _scroll->vertical = state && _vertical;
        _scroll->Stop();
    }
    Weak<ScrollRect> _scroll;
    bool _horizontal = false, _vertical = false;
};

// ---- Near the ends ----

// Tells when the view comes near an end, and when it leaves it.
class ScrollEdgesTriggerBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollEdgesTriggerBinder, _scroll, _minimumOffset, _maximumOffset, _minimumReached,
            _maximumReached, _minimumLeft, _maximumLeft);
    }

private:
    void OnStarted() override {
        if (!_scroll) _scroll = &node->GetOrAdd<ScrollRect>();
        _scrolled = _scroll->changed.Connect([this](Vec2 part) {
            bool wide = _scroll->horizontal;
            float size = wide ? _scroll->content->Size().x : _scroll->content->Size().y;
            float now = size * (wide ? part.x : part.y), before = std::exchange(_previous, now);
            Compare(size - before <= _maximumOffset, size - now <= _maximumOffset, _maximumReached, _maximumLeft);
            Compare(before <= _minimumOffset, now <= _minimumOffset, _minimumReached, _minimumLeft);
        });
    }
    static void Compare(bool wasNear, bool isNear, Observer& reached, Observer& left) {
        if (wasNear != isNear) (isNear ? reached : left).InvokeAction();
    }
    Weak<ScrollRect> _scroll;  // none: the node's own
    float _minimumOffset = 0, _maximumOffset = 0;  // from the left or bottom, from the right or top
    ActionObserver _minimumReached, _maximumReached, _minimumLeft, _maximumLeft;
    float _previous = 0;
    Connection _scrolled;
};

// Calls an action on every movement beyond a threshold near the content's top.
class ScrollTopTriggerBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollTopTriggerBinder, _inverse, _threshold, _triggerReached);
    }

private:
    void OnStarted() override {
        auto& scroll = node->GetOrAdd<ScrollRect>();
        _scrolled = scroll.changed.Connect([this, &scroll](Vec2) {
            float edge = _inverse ? Rect()->offsetMax->y : Rect()->offsetMin->y;
            float place = scroll.content->anchoredPosition->y + std::abs(scroll.content->sizeDelta->y) + edge;
            if (place > 0.01f && (_inverse ? place > _threshold : place < _threshold)) _triggerReached.InvokeAction();
        });
    }
    bool _inverse = false;
    float _threshold = 0;
    ActionObserver _triggerReached;
    Connection _scrolled;
};

// Grows while the view is pulled beyond an edge: a picture above a list.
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
        // It grows away from the opposite edge, and has not moved.
        bool upright = _edge <= Edge::BOTTOM;
        float Vec2::*axis = upright ? &Vec2::y : &Vec2::x;
        Vec2 pivot = Rect()->pivot, place = Rect()->anchoredPosition;
        float to = _edge == Edge::BOTTOM || _edge == Edge::LEFT;
        place.*axis += _rectSize.*axis * (to - pivot.*axis);
        pivot.*axis = to;
        Rect()->pivot = pivot;
        Rect()->anchoredPosition = place;
        if (_scroll) _scrolled = _scroll->changed.Connect([this](Vec2 part) { Adapt(part); });
    }
    void Adapt(Vec2 part) {
        bool upright = _edge <= Edge::BOTTOM;
        float Vec2::*axis = upright ? &Vec2::y : &Vec2::x;
        float beyond = _edge == Edge::TOP || _edge == Edge::RIGHT ? part.*axis - 1 : -(part.*axis);
        float pulled = std::max(beyond, 0.f) * (_scroll->content->Size().*axis - _scroll->View().Size().*axis);
        if (_adaptation == Adaptation::SIZE) {
            Vec2 size = _rectSizeDelta;
            size.*axis += pulled;
            Rect()->sizeDelta = size;
        } else if (_rectSize.*axis > 0) {
            Place()->scale = _originalScale * (1 + pulled / _rectSize.*axis);
        }
    }
    Weak<ScrollRect> _scroll;  // none: the nearest above
    Adaptation _adaptation = Adaptation::SCALE;
    Edge _edge = Edge::TOP;
    Vec2 _rectSize, _rectSizeDelta;
    Vec3 _originalScale;
    Connection _scrolled;
};
ENUM_NAMES(AdaptWithScrollEdge::Adaptation, SCALE, SIZE)
ENUM_NAMES(AdaptWithScrollEdge::Edge, TOP, BOTTOM, LEFT, RIGHT)
void AdaptWithScrollEdge::Describe(PartFields& f) {
    PART_FIELDS(f, AdaptWithScrollEdge, _scroll, _adaptation, _edge);
}

// Makes room when a screen file's event says so.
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

}

void RegisterScrollBinders() {
    REGISTER_PARTS(ScrollRectBinder, ScrollPercentBinder, ScrollRectStateBinder, ScrollEdgesTriggerBinder,
        ScrollTopTriggerBinder, AdaptWithScrollEdge, ExpandableScroll);
}

}
