#include "framework/binders/recycle_list_binder.h"

#include "engine/layout.h"
#include "engine/parts.h"

namespace Harbix {

void RecycleListBinder::OnStarted() {
    // Every element gets an item, whatever the screen file says.
    _templateNotFoundBehaviour = TemplateNotFoundBehaviour::DrawModelWithFirstTemplate;
    auto* scroll = node->GetInParents<ScrollRect>();
    if (!_viewport && scroll) _viewport = &scroll->View();
    _viewportManager.emplace(
        _viewport.Get(), [this](auto& holder) { OnEnter(holder); }, [this](auto& holder) { OnExit(holder); },
        nullptr, _extraSpace);
    // The first update does nothing, because the children of other lists haven't been laid out by then.
    // OnLateTick lays out these holders itself. So the first views needn't wait for the second frame.
    _viewportManager->Update();
    ListBinderBase::OnStarted();
}

// ---- Holders ----

void RecycleListBinder::OnInserted(Item& item, bool animate) {
    auto& pattern = PatternOf(item.templateId);
    auto& holder = *Node::New(pattern.node.name + " HOLDER", node).Rect();
    holder.pivot = *pattern.pivot;
    holder.SetEdges(pattern.anchorMin, pattern.anchorMax, pattern.offsetMin, pattern.offsetMax);
    holder.scale = *pattern.scale;
    holder.SetWorldPosition({-9999, -9999, 0});  // out of sight until the layout has placed it
    if (auto* original = pattern.node.Get<LayoutElement>()) {
        auto& element = holder.node.Add<LayoutElement>();
        element.minWidth = *original->minWidth;
        element.minHeight = *original->minHeight;
        element.preferredWidth = *original->preferredWidth;
        element.preferredHeight = *original->preferredHeight;
        element.flexibleWidth = *original->flexibleWidth;
        element.flexibleHeight = *original->flexibleHeight;
        element.ignoreLayout = *original->ignoreLayout;
        element.layoutPriority = *original->layoutPriority;
    }
    item.holder = &holder;
    _viewportManager->Add(holder);
    if (IsPersistent(item)) ShowView(item, animate);
}

void RecycleListBinder::OnRemoved(Item& item) {
    if (!item.holder) return;
    _viewportManager->Remove(*item.holder);
    // Destroy comes into effect at the end of the frame. Until then the holder must not take up room.
    item.holder->node.SetActive(false);
    item.holder->node.Destroy();
}

std::shared_ptr<ListBinderBase::Item> RecycleListBinder::ItemIn(const RectTransform& holder) const {
    auto found = std::ranges::find_if(_items, [&](auto& item) { return item->holder == &holder; });
    return found == _items.end() ? nullptr : *found;
}

// ---- Views ----

void RecycleListBinder::PlaceView(Item& item, bool) {
    item.view->node->SetParent(&item.holder->node, false);
    item.view->Rect()->FillParent();
}

void RecycleListBinder::OnLateTick() {
    if (std::exchange(_itemsChanged, false)) {
        for (size_t i = 0; i < _items.size(); ++i) {
            auto& holder = _items[i]->holder->node;
            if (&node->Child(i) != &holder) holder.SetSiblingIndex(int(i));
        }
        // Now the holders get their places, so that the list isn't empty until the next frame.
        Layout::Rebuild(_scroll && _scroll->content ? _scroll->content->node : *node);
    }
    _viewportManager->Update();
}

void RecycleListBinder::OnEnter(RectTransform& holder) {
    auto item = ItemIn(holder);
    if (!item) return;
    if (!item->view) ShowView(*item, true);
    auto* paged = dynamic_cast<IPaginableOnLastItem*>(item->view.Get());
    if (paged && item == _items.back()) paged->OnEnterViewportAsLastItem();
}

void RecycleListBinder::OnExit(RectTransform& holder) {
    auto item = ItemIn(holder);
    if (item && item->view && !item->isLeaving && !IsPersistent(*item)) HideView(*item);
}

void RecycleListBinder::Describe(PartFields& f) {
    ListBinderBase::Describe(f);
    PART_FIELDS(f, RecycleListBinder, _viewport, _extraSpace);
}

}
