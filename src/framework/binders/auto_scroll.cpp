#include "framework/binders/auto_scroll.h"

#include "engine/app.h"

namespace Harbix {

Vec2 AutoScrollHelper::GetFinalPosition() const {
    if (!scroll || !scroll->content || !item) return {};
    auto& viewport = scroll->View();
    auto toViewport = [&](RectTransform& rect) {
        auto& local = rect.LocalRect();
        return Engine::Rect::Between(viewport.ToLocal(rect.ToWorld(local.Min())).Flat(),
            viewport.ToLocal(rect.ToWorld(local.Max())).Flat());
    };
    Engine::Rect view = viewport.LocalRect();
    Engine::Rect content = toViewport(*scroll->content);
    Engine::Rect target = toViewport(*item);
    // How far the content must move along one axis, at most until its edge reaches that of the view.
    // `part` is the point of the view and of the item to be aligned: 0 is the left or lower edge, 1 the
    // opposite one.
    auto shiftAlong = [&](float Vec2::* axis, float part) {
        auto pointOf = [&](const Engine::Rect& rect) { return rect.Min().*axis + rect.Size().*axis * part; };
        float minShift = view.Max().*axis - content.Max().*axis;
        float maxShift = view.Min().*axis - content.Min().*axis;
        return minShift <= maxShift ? std::clamp(pointOf(view) - pointOf(target), minShift, maxShift) : 0;
    };
    float part = float(anchorPoint) / 2;
    const float x = *scroll->horizontal ? shiftAlong(&Vec2::x, part) : 0;
    const float y = *scroll->vertical ? shiftAlong(&Vec2::y, 1 - part) : 0;
    return *scroll->content->anchoredPosition + Vec2{x, y} + offset;
}

static Routine ScrollToItem(
    AutoScrollHelper helper, float duration, bool disableInput, Function<void()> done) {
    // Lets the player scroll again, also when the routine is stopped.
    struct Lock {
        Weak<ScrollRect> scroll;
        ~Lock() {
            if (scroll) scroll->enabled = true;
        }
    } lock;
    constexpr float tolerance = 0.1f;
    auto exists = [&] { return helper.scroll && helper.scroll->content && helper.item; };
    if (!exists()) co_return;
    Vec2 start = helper.scroll->content->anchoredPosition;
    if ((helper.GetFinalPosition() - start).Length() > tolerance && duration > 0) {
        if (disableInput) {
            lock.scroll = helper.scroll;
            helper.scroll->enabled = false;
        }
        for (float t = 0; t < 1;) {
            co_await NextFrame();
            if (!exists()) co_return;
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
    return ScrollToItem(*this, duration, disableInput, std::move(done));
}

}
