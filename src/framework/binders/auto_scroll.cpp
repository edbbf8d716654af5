#include "framework/binders/auto_scroll.h"

#include "engine/app.h"
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

Vec2 AutoScrollHelper::GetFinalPosition() const {
    if (!scroll || !scroll->content || !item) return {};
    auto& space = scroll->View();
    auto within = [&](RectTransform& rect) {
        auto& local = rect.LocalRect();
        return Engine::Rect::Between(space.ToLocal(rect.ToWorld(local.Min())).Flat(), space.ToLocal(rect.ToWorld(local.Max())).Flat());
    };
    Engine::Rect view = space.LocalRect(), content = within(*scroll->content), target = within(*item);
    // The item's point should come to lie on the view's; the content still covers the view.
    auto way = [&](float Vec2::*axis, float part) {
        auto at = [&](const Engine::Rect& rect) { return rect.Min().*axis + rect.Size().*axis * part; };
        float least = view.Max().*axis - content.Max().*axis, most = view.Min().*axis - content.Min().*axis;
        return least <= most ? std::clamp(at(view) - at(target), least, most) : 0;
    };
    float part = float(anchorPoint) / 2;
    Vec2 move{*scroll->horizontal ? way(&Vec2::x, part) : 0, *scroll->vertical ? way(&Vec2::y, 1 - part) : 0};
    return *scroll->content->anchoredPosition + move + offset;
}

static Routine Scroll(AutoScrollHelper helper, float duration, bool disableInput, Function<void()> done) {
    struct Lock {
        Weak<ScrollRect> scroll;
        ~Lock() {
            if (scroll) scroll->enabled = true;
        }
    } lock;
    constexpr float near = 0.1f;
    auto here = [&] { return helper.scroll && helper.scroll->content && helper.item; };
    if (!here()) co_return;
    Vec2 start = helper.scroll->content->anchoredPosition;
    if ((helper.GetFinalPosition() - start).Length() > near && duration > 0) {
        if (disableInput) {
            lock.scroll = helper.scroll;
            helper.scroll->enabled = false;
        }
        for (float t = 0; t < 1;) {
            co_await NextFrame();
            if (!here()) co_return;
            t = std::min(t + Time::Delta() / duration, 1.f);
            float part = std::clamp(TweenEquation::Evaluate(helper.easingType, t), 0.f, 1.f);
            helper.scroll->content->anchoredPosition = Lerp(start, helper.GetFinalPosition(), part);
        }
    }
    helper.scroll->Stop();
    helper.scroll->content->anchoredPosition = helper.GetFinalPosition();
    if (done) done();
}

Routine AutoScrollHelper::AutoScroll(float duration, bool disableInput, Function<void()> done) const {
    return Scroll(*this, duration, disableInput, std::move(done));
}

// ---- An item that a view model calls for ----

namespace {

enum class ScollConditions : int32_t { ALWAYS = 0, IF_FIRST = 1, IF_LAST = 2 };
ENUM_NAMES(ScollConditions, ALWAYS, IF_FIRST, IF_LAST)

class ScrollToBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScrollToBinder, _anchorPoint, _anchorPointObserver, _centerHandler, _centerHandlerExpectedInt,
            _useObserverTiming, _tweenTiming, _tweenTime, _useObserverDelayTime, _tweenDelay, _tweenDelayTime,
            _onComplete, _easingType, _inputDisabledWhileSrolling, _initialOffset, _scrollOffset, _conditionalScrollOffset,
            _scrollOffsetCondition, _callCompleteOnCancel);
    }

private:
    void OnCreated() override {
        _centerHandler.BindState([this](int state) {
            if (state == (_centerHandler.IsValue<bool>() ? 1 : _centerHandlerExpectedInt)) Go();
            else Cancel();
        });
        _centerHandler.Bind([this] { Go(); });
    }
    void OnEnabled() override {
        if (std::exchange(_attempted, false)) Go();
    }
    void Go() {
        _attempted = !node->ActiveInHierarchy();
        if (_attempted) return;
        _scrolling.Stop();
        _underWay = {};
        _scrolling = Start(Run());
    }
    void Cancel() {
        _attempted = false;
        _scrolling.Stop();
        auto helper = std::exchange(_underWay, {});
        if (!helper || !_callCompleteOnCancel) return;
        helper->scroll->content->anchoredPosition = helper->GetFinalPosition();
        _onComplete.InvokeAction();
    }
    Routine Run() {
        float delay = _useObserverDelayTime ? _tweenDelay.GetValue<float>() : _tweenDelayTime;
        if (delay > 0) co_await Seconds(delay);
        co_await EndOfFrame();
        auto anchorPoint = _anchorPointObserver.IsValue<AutoScrollAnchorPoint>() ? _anchorPointObserver.GetValue<AutoScrollAnchorPoint>() : _anchorPoint;
        AutoScrollHelper helper{node->GetInParents<ScrollRect>(), node->Rect(), anchorPoint, _easingType, _scrollOffset};
        if (HasCondition()) helper.offset = helper.offset + _conditionalScrollOffset;
        float duration = _useObserverTiming ? _tweenTiming.GetValue<float>() : _tweenTime;
        if (helper.scroll && _initialOffset != Vec2()) helper.scroll->content->anchoredPosition = _initialOffset;
        _underWay = helper;
        co_await helper.AutoScroll(duration, _inputDisabledWhileSrolling);
        _underWay = {};
        _onComplete.InvokeAction();
    }
    bool HasCondition() const {
        int place = node->SiblingIndex();
        switch (_scrollOffsetCondition) {
            case ScollConditions::IF_FIRST: return place == 0;
            case ScollConditions::IF_LAST: return node->Parent() && place + 1 == int(node->Parent()->ChildCount());
            default: return true;
        }
    }

    AutoScrollAnchorPoint _anchorPoint = AutoScrollAnchorPoint::MIDDLE;
    ObserverOf<AutoScrollAnchorPoint> _anchorPointObserver;  // instead
    ObserverOf<bool, int, AnyEnum, ObservableEvent> _centerHandler;
    int _centerHandlerExpectedInt = 0;
    bool _useObserverTiming = false, _useObserverDelayTime = false;
    ObserverOf<float> _tweenTiming, _tweenDelay;
    float _tweenTime = 0, _tweenDelayTime = 0;
    ActionObserver _onComplete;
    EquationEnum _easingType = EquationEnum::Linear;
    bool _inputDisabledWhileSrolling = false;
    Vec2 _initialOffset;  // where it begins; none: where it is
    Vec2 _scrollOffset, _conditionalScrollOffset;
    ScollConditions _scrollOffsetCondition = ScollConditions::ALWAYS;
    bool _callCompleteOnCancel = true;
    bool _attempted = false;  // called for while it was inactive
    RoutineHandle _scrolling;
    std::optional<AutoScrollHelper> _underWay;
};

}

void RegisterAutoScroll() { REGISTER_PARTS(ScrollToBinder); }

}
