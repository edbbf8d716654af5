// What view models do to scroll views, and hear of them.
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/binders/scroll_progress.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"

namespace Harbix {

namespace {

class ScrollPercentBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ScrollPercentBinder, _percentSource, _setOnEnable); }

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
            Compare(
                size - before <= _maximumOffset, size - now <= _maximumOffset, _maximumReached, _maximumLeft);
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

}

void RegisterScrollBinders() {
    REGISTER_PARTS(ScrollPercentBinder, ScrollEdgesTriggerBinder);
}

}
