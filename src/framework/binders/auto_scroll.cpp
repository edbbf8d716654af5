#include "framework/binders/auto_scroll.h"

#include "engine/app.h"

namespace Harbix {

Vec2 AutoScrollHelper::GetFinalPosition() const {
    if (!scroll || !scroll->content || !item) return {};
    auto& space = scroll->View();
    auto within = [&](RectTransform& rect) {
        auto& local = rect.LocalRect();
        return Engine::Rect::Between(
            space.ToLocal(rect.ToWorld(local.Min())).Flat(), space.ToLocal(rect.ToWorld(local.Max())).Flat());
    };
    Engine::Rect view = space.LocalRect(), content = within(*scroll->content), target = within(*item);
    // The item's point should come to lie on the view's; the content still covers the view.
    auto way = [&](float Vec2::* axis, float part) {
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

}
