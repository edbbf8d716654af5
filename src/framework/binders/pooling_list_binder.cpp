/*
 * Each late tick runs in a fixed order: measure the views, place the items again if something
 * changed, then show or hide views. Measured sizes feed the placement, and the placement writes
 * the area of each item, which the visibility pass compares with the padded viewport. A new size
 * is passed on through _itemsChanged, while the sizes recorded at the last placement reveal a
 * resize of the viewport or of this node. An item that has had no view yet counts with the size of
 * its template.
 */
#include "framework/binders/pooling_list_binder.h"

#include "engine/app.h"
#include "engine/parts.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

// The template's size stands in so that the item can be placed and tested for visibility before it
// has a view. Its corner stays at 0 until ArrangeItems computes it.
void PoolingListBinder::OnInserted(Item& item, bool) {
    Vec2 size = PatternOf(item.templateId).Size();
    item.area = {0, 0, size.x, size.y};
    if (IsPersistent(item)) ShowView(item, true);
}

void PoolingListBinder::PlaceView(Item& item, bool animate) {
    if (item.skeleton) {
        item.skeleton->PlayMoveTo(item.position, animate);
    } else if (item.view) {
        item.view->Rect()->anchoredPosition = item.position;
    }
}

void PoolingListBinder::OnLateTick() {
    if (!_viewport && _scroll) _viewport = &_scroll->View();
    if (!_viewport) return;
    // In the first frame, nothing has its size yet.
    const bool isFirstFrame = !std::exchange(_wasUpdated, true);
    if (isFirstFrame) return;
    MeasureViews();
    const bool isResized = _arrangedViewportSize != _viewport->Size() || _arrangedSize != Rect()->Size();
    if (_itemsChanged || isResized || _updateMode == UpdateMode::AGGRESSIVE) {
        ArrangeItems();
    }
    UpdateVisibleViews();
    UpdateScrollLock();
}

// The size of a view may differ from that of its template, and it may change.
void PoolingListBinder::MeasureViews() {
    for (auto& item : _items) {
        // Without a view, the item keeps the last size known for it.
        if (!item->view) continue;
        Vec2 size = item->skeleton ? item->skeleton->Rect()->Size() : item->view->Rect()->Size();
        if (size == item->area.Size()) continue;
        item->area.width = size.x;
        item->area.height = size.y;
        // OnLateTick tests this right after measuring, so the other items move in the same frame.
        _itemsChanged = true;
    }
}

void PoolingListBinder::ArrangeItems() {
    _itemsChanged = false;
    float offset = _startSpace + _itemOffset;
    float count = 0;
    for (auto& item : _items) {
        if (!item->isLeaving) ++count;
    }
    // One slot per item that stays: 10 at the start, three slots of 100 and 20 at the end give
    // 330.
    float length = _startSpace + _itemSpace * count + _endSpace;
    if (_itemLayout == LayoutMode::HORIZONTAL_CENTERED) {
        // With a length of 330 in a viewport 500 wide, the items shift by 85. A longer list shifts
        // by 0 and scrolls from its start.
        offset += std::max(0.f, _viewport->Size().x - length) / 2;
    }

    for (auto& item : _items) {
        // Leaving items take no slot, so those behind them close the gap.
        if (item->isLeaving) continue;
        Vec2 position{offset, 0};
        if (IsVertical()) {
            position = {0, _itemLayout == LayoutMode::VERTICAL_DYNAMIC_INVERSE ? offset : -offset};
        }
        if (position != item->position) {
            item->position = position;
            PlaceView(*item, true);
        }
        offset += _itemSpace + (HasDynamicHeights() ? item->area.height : 0);
    }
    // The loop adds a gap after the last item too, which is taken off here. Heights of 40 and 60
    // with gaps of 10 end at 120, so the length is 110 plus _endSpace.
    if (HasDynamicHeights()) length = offset - (count > 0 ? _itemSpace : 0) + _endSpace;
    Rect()->SetSizeKeepingAnchors(IsVertical() ? 1 : 0, length);

    // Recorded after the node got its new length, or that change would count as a resize in the
    // next tick.
    _arrangedViewportSize = _viewport->Size();
    _arrangedSize = Rect()->Size();
    // What the items cover decides which of them have a view.
    for (auto& item : _items) {
        auto& pattern = PatternOf(item->templateId);
        Vec2 pivot = pattern.pivot;
        Vec2 anchor = *pattern.anchorMin + (*pattern.anchorMax - *pattern.anchorMin) * pivot;
        // Anchor point plus position gives the pivot, and going back by pivot times size gives the
        // lower corner. In a node from 0 to 300 with anchor and pivot at 0.5 and position 0, an
        // item 100 wide starts at 150 - 50 = 100.
        Vec2 corner =
            Rect()->LocalRect().Min() + anchor * _arrangedSize + item->position - pivot * item->area.Size();
        item->area.x = corner.x;
        item->area.y = corner.y;
    }
}

void PoolingListBinder::UpdateVisibleViews() {
    auto world = ToWorldRect(*_viewport, {_viewportPadding, _viewportPadding});
    auto visibleArea =
        Engine::Rect::Between(Place()->ToLocal(world.Min()).Flat(), Place()->ToLocal(world.Max()).Flat());
    for (size_t i = 0; i < _items.size(); ++i) {
        auto item = _items[i];  // a copy, because views may change the list
        bool isVisible = item->area.Overlaps(visibleArea);
        if (isVisible && !item->view) {
            // Only new items appear with an animation, not those that scroll into sight.
            constexpr int animatedFrames = 3;  // frames
            // An item added in frame 100 still appears with an animation in frame 103, but not in
            // 104.
            ShowView(*item, Time::FrameCount() - item->addedFrame <= animatedFrames);
        } else if (!isVisible && item->view && !item->isLeaving && !IsPersistent(*item)) {
            HideView(*item);
        }
    }
}

void PoolingListBinder::Describe(PartFields& f) {
    ListBinderBase::Describe(f);
    PART_FIELDS(f, PoolingListBinder, _viewport);
    f.Field("_skeleton", &PoolingListBinder::_skeletonTemplate);
    PART_FIELDS(f, PoolingListBinder, _startSpace, _endSpace, _itemSpace, _itemOffset, _viewportPadding,
        _itemLayout, _updateMode);
}

}
