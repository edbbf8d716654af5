/*
 * Moves a row of views so that it comes to rest with one item in the middle. OnLateTick drives it:
 * it collects the items after a change, lets ScrollRect move the content, arranges the items, and
 * brakes the row after a drag. GoToIndex then takes over, as it does for the neighbour actions and
 * the bound index, and it alone sets the current index. InfiniteScroller supplies other positions,
 * which close the row into a circle.
 */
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
        [this](const ObservableListArgs<>&) { _itemsChanged = true; }, /*getView=*/nullptr, /*autoAdd=*/true);
    _goNextIndex.Bind([this] { GoToNextIndex(); });
    _goPreviousIndex.Bind([this] { GoToPreviousIndex(); });
    _goIndex.Bind<int>([this](int index) { GoIndex(index); });
    showNeighbor = [this](int by) {
        if (content->node.GetOrAdd<Tweener>().IsTweening()) return;
        if (by > 0) {
            GoToNextIndex();
        } else {
            GoToPreviousIndex();
        }
    };
}

// ---- The items ----

void CenteringScroller::CollectItems() {
    _items.clear();
    for (auto* child : content->node.Children()) {
        auto* item = child->Get<ViewModel<>>();
        if (item && item->IsActiveAndEnabled()) _items.push_back(item);
    }
    if (_list) {
        // The order of the children is not enough, because InfiniteScroller changes it to draw the
        // middle item on top.
        std::ranges::stable_sort(
            _items, {}, [&](auto& item) { return _list->GetIndex(item->ModelObject()); });
    }
    // While no item is found the flag stays set, so the next frame searches again.
    _itemsChanged = _items.empty();
    if (!_itemsChanged) GoToIndex(InitialIndex, false);
}

int CenteringScroller::NearestIndex() const {
    auto distance = [&](auto& item) {
        return item ? std::abs(Place()->ToLocal(item->Place()->WorldPosition()).x)
                    : std::numeric_limits<float>::max();
    };
    return int(std::ranges::min_element(_items, {}, distance) - _items.begin());
}

// ---- Moving to an item ----

void CenteringScroller::GoIndex(int index) {
    // GoToIndex sets _currentIndex before it writes to _goIndex. If that write calls back here,
    // the call ends at this line.
    if (index == _currentIndex) return;
    if (_itemsChanged) {
        // The items are out of date, so the index waits here until CollectItems goes to it.
        InitialIndex = index;
    } else {
        GoToIndex(index, true);
    }
}

void CenteringScroller::GoToIndex(int index, bool tween) {
    // An index outside the row, or one whose view is gone, changes nothing. The row with two ends
    // relies on this when it steps past its first or last item.
    if (index < 0 || index >= int(_items.size()) || !_items[size_t(index)]) return;
    _currentIndex = InitialIndex = index;
    float position = ContentPositionFor(index);
    Stop();
    auto& tweener = content->node.GetOrAdd<Tweener>();
    tweener.StopTween(false);
    if (tween) {
        tweener.SetEquation(_animationEasingType)
            .Tween(_animationTime)
            .MoveToX(position)
            .SetCompleteDelegate({this, &CenteringScroller::NotifyIndexReached});
    } else {
        SetAxis(content->position, &Vec3::x, position);
        NotifyIndexReached();
    }
    if (_goIndex.GetValue<int>() != index) _goIndex.Set(index);
}

void CenteringScroller::GoToItem(const ViewModel<>& item, bool tween) {
    auto found = std::ranges::find(_items, &item, [](auto& held) { return held.Get(); });
    if (found != _items.end()) GoToIndex(int(found - _items.begin()), tween);
}

void CenteringScroller::OnLateTick() {
    if (!content) return;
    if (_itemsChanged) CollectItems();
    ScrollRect::OnLateTick();
    ArrangeItems();
    if (_items.empty()) return;
    const bool wasDragging = std::exchange(_wasDragging, IsDragging());
    // Both the start and the end of a drag stop a running tween. Only the end asks for centering,
    // so a new drag cancels one that is still pending.
    if (wasDragging != IsDragging()) {
        _pendingCentering = !IsDragging();
        content->node.GetOrAdd<Tweener>().StopTween(false);
    }
    if (!_pendingCentering) return;
    constexpr float brake = 0.85f;  // how much of the speed is left after a sixtieth of a second
    // The power makes the braking independent of the frame rate: one frame of 1/30 second leaves
    // 0.85 * 0.85 = 0.7225 of the speed, as much as two frames of 1/60.
    velocity.x *= std::pow(brake, Time::UnscaledDelta() * 60);
    if (std::abs(velocity.x) >= _minSpeedToAutoScroll) return;
    _pendingCentering = false;
    GoToIndex(NearestIndex(), true);
}

void CenteringScroller::Describe(PartFields& f) {
    ScrollRect::Describe(f);
    PART_FIELDS(f, CenteringScroller, InitialIndex, _listSource, _animationEasingType, _animationTime,
        _minSpeedToAutoScroll, _goNextIndex, _goPreviousIndex, _goIndex, _onIndexReached);
}

// ---- InfiniteScroller ----

// The row repeats itself, so the item can come to the middle in many places. Returns the nearest one.
float InfiniteScroller::ContentPositionFor(int index) const {
    float contentX = content->position->x;
    // The remainder lies within half a length on either side. With five items and a step of 320
    // the length is 1600. From 0 to index 4 it turns -1280 into 320, so the row moves one step
    // back and not four forward.
    return contentX + std::remainder(-Step() * float(index) - contentX, Length());
}

// Of all its places in the repeating row, each item takes the one that is nearest to the middle.
void InfiniteScroller::ArrangeItems() {
    float contentX = content->position->x;
    float width = std::max(View().Size().x, 1.f);
    for (size_t i = 0; i < _items.size(); ++i) {
        if (!_items[i]) continue;
        float distance = std::remainder(Step() * float(i) + contentX, Length());
        // The middle of the view gives 0.5, its left edge 0 and its right edge 1. Items outside
        // the view get values below 0 or above 1.
        float part = (width / 2 + distance) / width;
        SetAxis(_items[i]->Place()->position, &Vec3::x, distance - contentX);
        if (auto* percent = dynamic_cast<IPercent*>(_items[i].Get())) percent->SetPercent(part);
        bool isInMiddle = part > 0.4f && part < 0.6f;
        // The item in the middle is drawn above the others.
        if (isInMiddle && List() && List()->Count() > 3) {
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
