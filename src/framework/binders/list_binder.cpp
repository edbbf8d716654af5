#include "framework/binders/list_binder.h"

#include "engine/parts.h"

namespace Harbix {

// ---- Making views in advance ----

void ListBinder::OnPoolsMade() {
    _filling.StopAll();
    _pending.clear();
    _ready = std::ranges::all_of(_templates, [](auto& one) { return one.poolSize <= 0; });
    if (_ready) {
        _poolReady.InvokeAction();
    } else {
        _filling.Start(FillPools());
    }
}

Routine ListBinder::FillPools() {
    constexpr int viewsPerFrame = 25;
    int made = 0;
    for (size_t i = 0; i < _pools.size(); ++i) {
        for (int j = 0; j < _templates[i].poolSize; ++j) {
            _pools[i].Create();
            ++made;
            if (made % viewsPerFrame == 0) co_await NextFrame();
        }
    }
    co_await NextFrame();
    _ready = true;
    for (auto& change : std::exchange(_pending, {})) ListBinderBase::OnChange(change);
    _poolReady.InvokeAction();
}

// ---- Changes ----

void ListBinder::OnChange(const ObservableListArgs<>& change) {
    if (_ready) {
        ListBinderBase::OnChange(change);
    } else {
        _pending.push_back(change);
    }
}

// Without a model, the last one stays on the screen until another one comes.
void ListBinder::ShowSingle(const Ref<Object>& model) {
    if (!model) return;
    for (auto& item : Items(_items)) {
        if (item->leaving) continue;
        if (item->model == model) return item->view->Bind(model);
        Remove(*item, true);
    }
    Insert(model, /*index=*/0, /*animate=*/true);
}

void ListBinder::PlaceView(Item& item, bool animate) {
    auto at = std::ranges::find(_items, &item, [](auto& held) { return held.get(); });
    item.place = int(at - _items.begin());
    // Goes right behind the node of the item before it. Other nodes may lie between those of the items.
    int index = at == _items.begin() ? 0 : Shown(**std::prev(at)).SiblingIndex() + 1;
    if (Shown(item).SiblingIndex() < index) --index;
    if (item.skeleton) {
        item.skeleton->PlayMoveTo(index, animate);
    } else {
        item.view->node->SetSiblingIndex(index);
    }
}

void ListBinder::OnLateTick() {
    if (std::exchange(_changed, false)) {
        for (size_t i = 0; i < _items.size(); ++i) {
            if (_items[i]->place != int(i) && _items[i]->view) PlaceView(*_items[i], true);
        }
    }
    LockScroll();
}

void ListBinder::Describe(PartFields& f) {
    ListBinderBase::Describe(f);
    f.Field("_viewSkeleton", &ListBinder::_skeletonTemplate);
    PART_FIELDS(f, ListBinder, _poolReady, _centerWhenLocked);
}

}
