#include "framework/binders/pooling_list_binder.h"

#include "engine/app.h"
#include "engine/parts.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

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
    Measure();
    const bool isResized = _arrangedIn != _viewport->Size() || _ownSize != Rect()->Size();
    if (_changed || isResized || _updateMode == UpdateMode::AGGRESSIVE) {
        Arrange();
    }
    ShowVisible();
    LockScroll();
}

// The size of a view may differ from that of its template, and it may change.
void PoolingListBinder::Measure() {
    for (auto& item : _items) {
        if (!item->view) continue;
        Vec2 size = item->skeleton ? item->skeleton->Rect()->Size() : item->view->Rect()->Size();
        if (size == item->area.Size()) continue;
        item->area.width = size.x;
        item->area.height = size.y;
        _changed = true;
    }
}

void PoolingListBinder::Arrange() {
    _changed = false;
    float at = _startSpace + _itemOffset;
    float count = 0;
    for (auto& item : _items) {
        if (!item->leaving) ++count;
    }
    float length = _startSpace + _itemSpace * count + _endSpace;
    if (_itemLayout == LayoutMode::HORIZONTAL_CENTERED) at += std::max(0.f, _viewport->Size().x - length) / 2;

    for (auto& item : _items) {
        if (item->leaving) continue;
        Vec2 place{at, 0};
        if (Upright()) place = {0, _itemLayout == LayoutMode::VERTICAL_DYNAMIC_INVERSE ? at : -at};
        if (place != item->position) {
            item->position = place;
            PlaceView(*item, true);
        }
        at += _itemSpace + (Dynamic() ? item->area.height : 0);
    }
    if (Dynamic()) length = at - _itemOffset - (count > 0 ? _itemSpace : 0) + _endSpace;
    Rect()->SetSizeKeepingAnchors(Upright() ? 1 : 0, length);

    _arrangedIn = _viewport->Size();
    _ownSize = Rect()->Size();
    // What the items cover decides which of them have a view.
    for (auto& item : _items) {
        auto& pattern = PatternOf(item->templateId);
        Vec2 pivot = pattern.pivot;
        Vec2 anchor = *pattern.anchorMin + (*pattern.anchorMax - *pattern.anchorMin) * pivot;
        Vec2 corner =
            Rect()->LocalRect().Min() + anchor * _ownSize + item->position - pivot * item->area.Size();
        item->area.x = corner.x;
        item->area.y = corner.y;
    }
}

void PoolingListBinder::ShowVisible() {
    auto world = ToWorldRect(*_viewport, {_viewportPadding, _viewportPadding});
    auto seen =
        Engine::Rect::Between(Place()->ToLocal(world.Min()).Flat(), Place()->ToLocal(world.Max()).Flat());
    for (size_t i = 0; i < _items.size(); ++i) {
        auto item = _items[i];  // a copy, because views may change the list
        bool visible = item->area.Overlaps(seen);
        if (visible && !item->view) {
            // Only new items appear with an animation, not those that scroll into sight.
            constexpr int newFor = 3;  // frames
            ShowView(*item, Time::FrameCount() - item->since <= newFor);
        } else if (!visible && item->view && !item->leaving && !IsPersistent(*item)) {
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
