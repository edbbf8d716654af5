// A scroll view that shows one slide at a time. A swipe turns to the next slide. When the player lets go,
// the view always comes to rest on a slide.
#pragma once
#include "base/numbers.h"
#include "engine/camera.h"
#include "engine/parts.h"
#include "framework/binders/scroll_progress.h"
#include "framework/binders/tweener.h"

namespace Harbix {

class CarouselBinder : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, CarouselBinder, _slideCountSource, _slideIndexSource, _touchState, _centerSlide,
            _slideCount, _slideIndex, _gestureDistance, _multiSwipe, _tweenTime, _tweenEquation);
    }

protected:
    void OnStarted() override {
        _scroll = &node->GetOrAdd<ScrollRect>();
        _slideCountSource.Bind<int>([this](int count) { SetSlideCount(count); });
        _slideCountSource.BindList(
            [this](const ObservableListArgs<>& change) { SetSlideCount(change.list->Count()); });
        _slideIndexSource.Bind<int>([this](int index) { SetIndex(index); });
        if (*_scroll->horizontal && *_scroll->vertical) _scroll->vertical = false;
        _scroll->showNeighbor = [self = Weak(this)](int by) {
            if (self && !self->node->GetOrAdd<Tweener>().IsTweening()) self->SetIndex(self->_slideIndex + by);
        };
    }
    void OnDestroyed() override { ReportTouch(false); }

    void OnTick() override {
        if (Input::WasPrimaryPressed()) _beginPointer = PointerPosition();
    }
    void OnLateTick() override {
        if (!_scroll->content) return;
        const bool isDragging = _scroll->IsDragging();
        const bool wasDragging = std::exchange(_wasDragging, isDragging);
        if (isDragging && !wasDragging) BeginDrag();
        if (!isDragging && wasDragging) EndDrag();
        if (_mustShowSlide && !isDragging) ShowSlide();
    }

    std::vector<Node*> Slides() const {
        auto slides = _scroll->content->node.Children();
        std::erase_if(slides, [](Node* slide) { return !slide->ActiveSelf() || !slide->Rect(); });
        return slides;
    }
    Weak<ScrollRect> _scroll;

private:
    void SetSlideCount(int count) {
        _slideCount = count;
        if (count > 0 && _slideIndex >= count) {
            SetIndex(count - 1);
        } else {
            _mustShowSlide = true;
        }
    }
    void SetIndex(int index) {
        if (!*_scroll->enabled || index == _slideIndex || index < 0 || index >= _slideCount) return;
        _slideIndex = index;
        _slideIndexSource.Post(index);
        _mustShowSlide = true;
    }

    // ---- Dragging ----
    Vec2 PointerPosition() const { return Camera::Interface().ScreenToWorld(Input::MousePosition()).Flat(); }
    void ReportTouch(bool touching) { _touchState.Post(touching); }

    void BeginDrag() {
        ReportTouch(true);
        if (auto* tweener = node->Get<Tweener>()) tweener->StopTween(false);
        _startProgress = GetProgress(*_scroll);
    }
    void EndDrag() {
        ReportTouch(false);
        _mustShowSlide = true;  // back to the current slide, unless a new one is set below
        Vec2 dragOffset = PointerPosition() - _beginPointer;
        float forward = *_scroll->horizontal ? -dragOffset.x : dragOffset.y;
        if (std::abs(forward) < _gestureDistance) return;
        int next = _slideIndex + (forward > 0 ? 1 : -1);
        if (_multiSwipe && _slideCount > 1) {
            float progress = GetProgress(*_scroll);
            next = RoundToInt(progress * float(_slideCount - 1)) + (progress >= _startProgress ? 1 : -1);
        }
        SetIndex(std::clamp(next, 0, _slideCount - 1));
    }

    // ---- Turning to a slide ----
    void ShowSlide() {
        auto slides = Slides();
        if (_slideIndex < 0 || _slideIndex >= int(slides.size())) return;  // the slide doesn't exist yet
        float hidden = GetHiddenLength(*_scroll);
        if (hidden <= 0) return;
        _mustShowSlide = false;
        Engine::Rect slide = slides[size_t(_slideIndex)]->Rect()->WorldRect();
        Engine::Rect view = _scroll->View().WorldRect();
        float scale = view.width / std::max(_scroll->View().Size().x, 1.f);
        Vec2 offset = _centerSlide ? slide.Center() - view.Center()
                                   : Vec2{slide.x - view.x, slide.Max().y - view.Max().y};
        float from = GetProgress(*_scroll);
        float distance = (*_scroll->horizontal ? offset.x : -offset.y) / scale;
        float to = std::clamp(from + distance / hidden, 0.f, 1.f);
        _scroll->Stop();
        if (std::abs(to - from) * hidden < 0.1f) return;
        const bool isFirst = !std::exchange(_hasShownSlide, true);
        if (isFirst) return SetProgress(*_scroll, to);
        auto& tweener = node->GetOrAdd<Tweener>();
        tweener.StopTween(false);
        tweener.SetEquation(_tweenEquation)
            .SetUpdateDelegate({this, &CarouselBinder::ApplyTween})
            .StartToEnd(from, to)
            .Tween(_tweenTime);
    }
    void ApplyTween() { SetProgress(*_scroll, node->Get<Tweener>()->Value()); }

    ObserverOf<int, IObservableList> _slideCountSource;
    ObserverOf<int> _slideIndexSource;
    ObserverOf<AnyPost> _touchState;  // gets true when the player starts to drag, and false at the end
    bool _centerSlide = false;        // false: the slide lies at the left or upper edge of the view
    int _slideCount = 3, _slideIndex = 0;
    int _gestureDistance = 100;  // shorter swipes don't turn
    bool _multiSwipe = false;    // a long swipe may turn several slides
    float _tweenTime = 0.5f;     // seconds
    EquationEnum _tweenEquation = EquationEnum::Linear;

    bool _wasDragging = false;
    bool _mustShowSlide = true;     // the slide at _slideIndex must still be brought into view
    bool _hasShownSlide = false;       // false until the first slide, which appears without a tween
    Vec2 _beginPointer;        // where the player pressed
    float _startProgress = 0;  // the progress when the drag began
};

}
