#include "framework/binders/snapping_scrollers.h"

#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/mvvm/geometry.h"
#include "framework/mvvm/view_interfaces.h"

namespace Harbix {

void CenteringScroller::OnStarted() {
    movement = Movement::Unrestricted;
    vertical = false;
    _listSource.BindList([this](IObservableList& list) { _list = &list; },
        [this](const ObservableListArgs<>&) { _dirty = true; }, /*getView=*/nullptr, /*autoAdd=*/true);
    _goNextIndex.Bind([this] { GoToNextIndex(); });
    _goPreviousIndex.Bind([this] { GoToPreviousIndex(); });
    _goIndex.Bind<int>([this](int index) { GoIndex(index); });
    turn = [this](int by) {
        if (content->node.GetOrAdd<Tweener>().IsTweening()) return;
        if (by > 0) {
            GoToNextIndex();
        } else {
            GoToPreviousIndex();
        }
    };
}

// ---- The items ----

void CenteringScroller::Collect() {
    _items.clear();
    for (auto* child : content->node.Children()) {
        auto* item = child->Get<ViewModel<>>();
        if (item && item->IsActiveAndEnabled()) _items.push_back(item);
    }
    if (_list) {
        std::ranges::stable_sort(
            _items, {}, [&](auto& item) { return _list->GetIndex(item->ModelObject()); });
    }
    _dirty = _items.empty();
    if (!_dirty) GoToIndex(InitialIndex, false);
}

int CenteringScroller::Nearest() const {
    auto distance = [&](auto& item) {
        return item ? std::abs(Place()->ToLocal(item->Place()->WorldPosition()).x)
                    : std::numeric_limits<float>::max();
    };
    return int(std::ranges::min_element(_items, {}, distance) - _items.begin());
}

// ---- Moving to an item ----

void CenteringScroller::GoIndex(int index) {
    if (index == _currentIndex) return;
    if (_dirty) {
        InitialIndex = index;
    } else {
        GoToIndex(index, true);
    }
}

void CenteringScroller::GoToIndex(int index, bool tween) {
    if (index < 0 || index >= int(_items.size()) || !_items[size_t(index)]) return;
    _currentIndex = InitialIndex = index;
    float place = PlaceFor(index);
    Stop();
    auto& tweener = content->node.GetOrAdd<Tweener>();
    tweener.StopTween(false);
    if (tween) {
        tweener.SetEquation(_animationEasingType)
            .Tween(_animationTime)
            .MoveToX(place)
            .SetCompleteDelegate({this, &CenteringScroller::Reached});
    } else {
        SetAxis(content->position, &Vec3::x, place);
        Reached();
    }
    if (_goIndex.GetValue<int>() != index) _goIndex.Set(index);
}

void CenteringScroller::GoToItem(const ViewModel<>& item, bool tween) {
    auto found = std::ranges::find(_items, &item, [](auto& held) { return held.Get(); });
    if (found != _items.end()) GoToIndex(int(found - _items.begin()), tween);
}

void CenteringScroller::OnLateTick() {
    if (!content) return;
    if (_dirty) Collect();
    ScrollRect::OnLateTick();
    Arrange();
    if (_items.empty()) return;
    const bool wasDragging = std::exchange(_wasDragging, Dragging());
    if (wasDragging != Dragging()) {
        _pendingCentering = !Dragging();
        content->node.GetOrAdd<Tweener>().StopTween(false);
    }
    if (!_pendingCentering) return;
    constexpr float brake = 0.85f;  // how much of the speed is left after a sixtieth of a second
    velocity.x *= std::pow(brake, Time::UnscaledDelta() * 60);
    if (std::abs(velocity.x) >= _minSpeedToAutoScroll) return;
    _pendingCentering = false;
    GoToIndex(Nearest(), true);
}

void CenteringScroller::Describe(PartFields& f) {
    ScrollRect::Describe(f);
    PART_FIELDS(f, CenteringScroller, InitialIndex, _listSource, _animationEasingType, _animationTime,
        _minSpeedToAutoScroll, _goNextIndex, _goPreviousIndex, _goIndex, _onIndexReached);
}

// ---- InfiniteScroller ----

// The row repeats itself, so the item can come to the middle in many places. Returns the nearest one.
float InfiniteScroller::PlaceFor(int index) const {
    float now = content->position->x;
    return now + std::remainder(-Step() * float(index) - now, Length());
}

// Of all its places in the repeating row, each item takes the one that is nearest to the middle.
void InfiniteScroller::Arrange() {
    float now = content->position->x;
    float width = std::max(View().Size().x, 1.f);
    for (size_t i = 0; i < _items.size(); ++i) {
        if (!_items[i]) continue;
        float place = std::remainder(Step() * float(i) + now, Length());
        float part = (width / 2 + place) / width;
        SetAxis(_items[i]->Place()->position, &Vec3::x, place - now);
        if (auto* percent = dynamic_cast<IPercent*>(_items[i].Get())) percent->SetPercent(part);
        bool middle = part > 0.4f && part < 0.6f;
        // The item in the middle is drawn above the others.
        if (middle && List() && List()->Count() > 3) {
            _items[i]->node->SetSiblingIndex(int(content->node.ChildCount()));
        }
    }
}

void InfiniteScroller::Describe(PartFields& f) {
    CenteringScroller::Describe(f);
    f.Field("_itemSize", &InfiniteScroller::ItemSize);
    PART_FIELDS(f, InfiniteScroller, _space, _dragByPlayer);
}

void RegisterSnappingScrollers() {
    REGISTER_PARTS(CenteringScroller, InfiniteScroller);
}

}
