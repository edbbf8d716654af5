// Binders that let view models move a scroll view, and tell them when it comes near an end.
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/binders/scroll_progress.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"

namespace Harbix {

namespace {

// Scrolls to a point of the content. The observable gives the point as a fraction of the content's length.
class ScrollPercentBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ScrollPercentBinder, _percentSource, _setOnEnable); }

private:
    void OnStarted() override {
        _percentSource.Bind<float>([this](float) { Start(ScrollToPercent()); });
    }
    void OnEnabled() override {
        if (_setOnEnable) Start(ScrollToPercent());
    }
    Routine ScrollToPercent() {
        co_await EndOfFrame();  // by then the content has its size
        auto* scroll = node->Get<ScrollRect>();
        if (!scroll || !scroll->content) co_return;
        SetProgress(*scroll, ProgressAt(*scroll, _percentSource.GetValue<float>()));
    }
    ObserverOf<float> _percentSource;
    bool _setOnEnable = false;
};

// Calls the view model when the view comes near an end of the content, and when it moves away from there.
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
            bool isHorizontal = _scroll->horizontal;
            float size = isHorizontal ? _scroll->content->Size().x : _scroll->content->Size().y;
            float position = size * (isHorizontal ? part.x : part.y);
            float oldPosition = std::exchange(_lastPosition, position);
            NotifyEdge(size - oldPosition <= _maximumOffset, size - position <= _maximumOffset,
                _maximumReached, _maximumLeft);
            NotifyEdge(
                oldPosition <= _minimumOffset, position <= _minimumOffset, _minimumReached, _minimumLeft);
        });
    }
    static void NotifyEdge(bool wasNear, bool isNear, Observer& reached, Observer& left) {
        if (wasNear != isNear) (isNear ? reached : left).InvokeAction();
    }
    Weak<ScrollRect> _scroll;  // by default the one on this node
    float _minimumOffset = 0;  // distance from the left or lower end
    float _maximumOffset = 0;  // distance from the right or upper end
    ActionObserver _minimumReached, _maximumReached, _minimumLeft, _maximumLeft;
    float _lastPosition = 0;
    Connection _scrolled;
};

}

void RegisterScrollBinders() {
    REGISTER_PARTS(ScrollPercentBinder, ScrollEdgesTriggerBinder);
}

}
