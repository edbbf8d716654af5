/*
 * Gives an item its view on insertion, holding list changes back until the pools are filled.
 * OnPoolsMade starts the filling, and FillPools then replays the queued changes through the base
 * class. Later insertions, removals and moves only mark the items as changed, and OnLateTick puts
 * the nodes in order once per tick.
 */
#include "framework/binders/list_binder.h"

#include "engine/parts.h"

namespace Harbix {

// ---- Making views in advance ----

void ListBinder::OnPoolsMade() {
    _filling.StopAll();
    _pendingChanges.clear();
    _arePoolsFilled =
        std::ranges::all_of(_templates, [](auto& viewTemplate) { return viewTemplate.poolSize <= 0; });
    if (_arePoolsFilled) {
        _poolReady.InvokeAction();
    } else {
        _filling.Start(FillPools());
    }
}

Routine ListBinder::FillPools() {
    constexpr int viewsPerFrame = 25;
    int viewCount = 0;
    for (size_t i = 0; i < _pools.size(); ++i) {
        for (int j = 0; j < _templates[i].poolSize; ++j) {
            _pools[i].Create();
            ++viewCount;
            if (viewCount % viewsPerFrame == 0) co_await NextFrame();
        }
    }
    co_await NextFrame();
    // Set before the replay. The queue is swapped out first, so the loop walks a list that nothing
    // else appends to.
    _arePoolsFilled = true;
    for (auto& change : std::exchange(_pendingChanges, {})) ListBinderBase::OnChange(change);
    _poolReady.InvokeAction();
}

// ---- Changes ----

void ListBinder::OnChange(const ObservableListArgs<>& change) {
    if (_arePoolsFilled) {
        ListBinderBase::OnChange(change);
    } else {
        _pendingChanges.push_back(change);
    }
}

// Without a model, the last one stays on the screen until another one comes.
void ListBinder::ShowSingle(const Ref<Object>& model) {
    if (!model) return;
    for (auto& item : Items(_items)) {
        if (item->isLeaving) continue;
        if (item->model == model) return item->view->Bind(model);
        Remove(*item, true);
    }
    Insert(model, /*index=*/0, /*animate=*/true);
}

void ListBinder::PlaceView(Item& item, bool animate) {
    auto position = std::ranges::find(_items, &item, [](auto& held) { return held.get(); });
    item.placedIndex = int(position - _items.begin());
    // Goes right behind the node of the item before it. Other nodes may lie between those of the items.
    int index = position == _items.begin() ? 0 : ListNodeOf(**std::prev(position)).SiblingIndex() + 1;
    // Taking the node out of its old place shifts later siblings down by one. With the previous
    // node at 4 and this one at 2, the target 5 becomes 4.
    if (ListNodeOf(item).SiblingIndex() < index) --index;
    if (item.skeleton) {
        item.skeleton->PlayMoveTo(index, animate);
    } else {
        item.view->node->SetSiblingIndex(index);
    }
}

void ListBinder::OnLateTick() {
    if (std::exchange(_itemsChanged, false)) {
        // Goes upwards because PlaceView positions a node relative to the item before it, which
        // must already be in place.
        for (size_t i = 0; i < _items.size(); ++i) {
            if (_items[i]->placedIndex != int(i) && _items[i]->view) PlaceView(*_items[i], true);
        }
    }
    UpdateScrollLock();
}

void ListBinder::Describe(PartFields& f) {
    ListBinderBase::Describe(f);
    f.Field("_viewSkeleton", &ListBinder::_skeletonTemplate);
    PART_FIELDS(f, ListBinder, _poolReady, _centerWhenLocked);
}

}
