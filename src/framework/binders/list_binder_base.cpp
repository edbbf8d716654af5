/*
 * Keeps _items in step with an observable list or a single model, and lends each shown item a view
 * from the pool of its template. BindData rebuilds the pools and then binds the data, after which
 * OnChange turns list changes into Insert, Remove and Rebind calls. Derived classes hook in
 * through OnInserted, OnRemoved and PlaceView, and ShowView and HideView do the renting and
 * returning. A removed item stays in _items, marked as leaving, until its outro ends, so list
 * indices must go through ItemIndexFor before they are used on _items.
 */
#include "framework/binders/list_binder_base.h"

#include "engine/app.h"
#include "engine/parts.h"
#include "framework/binders/list_binder.h"
#include "framework/binders/pooling_list_binder.h"
#include "framework/binders/recycle_list_binder.h"
#include "framework/binders/register.h"
#include "framework/mvvm/geometry.h"
#include "platform/foundation/log.h"

namespace Harbix {

constexpr int MaxUnusedViews = 255;  // a pool keeps at most this many unused views

// ---- The data ----

void ListBinderBase::OnStarted() {
    _scroll = node->GetInParents<ScrollRect>();
    // Without a template source the templates already in _templates are used at once. With one,
    // binding waits for a non-empty set, and every further non-empty set rebuilds everything.
    if (!_templateSource.HasObservable()) return BindData();
    _templateSource.Bind<std::vector<ViewTemplate>>([this](const std::vector<ViewTemplate>& templates) {
        if (templates.empty()) return;
        _templates = templates;
        BindData();
    });
}

void ListBinderBase::BindData() {
    // The order matters. Unbinding comes first so that the old source is detached during the
    // rebuild, the views must go back while their old pools exist, and the new pools must exist
    // before the source delivers models.
    _dataSource.UnBind();
    RemoveAll();
    MakePools();
    _dataSource.BindList([this](IObservableList& list) { _list = &list; },
        [this](const ObservableListArgs<>& change) { OnChange(change); },
        [this](const Ref<Object>& model) { return GetView(model); }, /*autoAdd=*/true);
    _dataSource.BindModel([this](const Ref<Object>& model) { ShowSingle(model); });
}

void ListBinderBase::OnChange(const ObservableListArgs<>& change) {
    switch (change.action) {
        case ObservableActionType::INSERT: return Insert(change.item, change.index, true);
        case ObservableActionType::REMOVE:
            // FindItem gives null for a model that was not drawn or is already leaving, and then
            // there is nothing to do.
            if (auto* item = FindItem(change.item, change.index)) Remove(*item, true);
            return;
        case ObservableActionType::UPDATE:
            if (auto* item = FindItem(change.item, change.index)) Rebind(*item, change.item);
            return;
        case ObservableActionType::MOVE:
            if (auto* item = FindItem(change.item)) {
                auto position = std::ranges::find(_items, item, [](auto& held) { return held.get(); });
                // This shared copy keeps the item alive between the erase and the insert.
                auto movedItem = *position;
                _items.erase(position);
                // Computed after the erase, so the index counts without the moved item. Moving A
                // to 2 in A B C D leaves B C D, and inserting at 2 gives B C A D.
                _items.insert(_items.begin() + ptrdiff_t(ItemIndexFor(change.index)), movedItem);
                _itemsChanged = true;
                Rebind(*movedItem, change.item);
            }
            return;
        case ObservableActionType::CLEAR: return RemoveAll();
        // Starts from nothing, so the pass below creates items for the whole list.
        case ObservableActionType::CLEAR_AND_ADD_RANGE: RemoveAll(); [[fallthrough]];
        default: InsertMissingItems();
    }
}

// Called when several elements have been added at once. Creates the items that are missing.
void ListBinderBase::InsertMissingItems() {
    if (!_list) return;
    auto models = _list->Objects();
    for (int i = 0; i < int(models.size()); ++i) {
        // Going upwards means that earlier models already have their items. With items A C and
        // models A B C, B is inserted at 1 and C then matches at 2. A model without a template
        // never matches, so it goes to Insert on every pass and gets no item there.
        size_t itemIndex = ItemIndexFor(i);
        if (itemIndex >= _items.size() || _items[itemIndex]->model != models[size_t(i)]) {
            Insert(models[size_t(i)], i, true);
        }
    }
}

void ListBinderBase::ShowSingle(const Ref<Object>& model) {
    RemoveAll();
    if (model) Insert(model, /*index=*/0, /*animate=*/true);
}

// ---- Items ----

bool ListBinderBase::HasModel(const Item& item, const Ref<Object>& model) const {
    return _list ? _list->ModelEquals(item.model, model) : item.model == model;
}

// Tries the expected position first, which is quick and picks the right one among equal models,
// then searches all items. Leaving items are never returned. The pointer is valid only while the
// item stays in _items.
ListBinderBase::Item* ListBinderBase::FindItem(const Ref<Object>& model, int index) const {
    auto shows = [&](const Item& item) { return !item.isLeaving && HasModel(item, model); };
    if (size_t itemIndex = ItemIndexFor(index); itemIndex < _items.size() && shows(*_items[itemIndex])) {
        return _items[itemIndex].get();
    }
    auto found = std::ranges::find_if(_items, [&](auto& item) { return shows(*item); });
    return found == _items.end() ? nullptr : found->get();
}

// The position in _items of the list's element at `index`. The two differ while items are leaving, or if some
// elements have no item.
size_t ListBinderBase::ItemIndexFor(int index) const {
    // First turns the list index into an index among drawn models. If the first of X A B has no
    // template, B at 2 becomes 1. The count runs over the list, so it is skipped until Insert has
    // met such a model.
    if (_hasModelsWithoutItem && _list) {
        auto isDrawn = [this](auto& model) {
            return std::ranges::count(_templates, ViewTemplateHelper::GetTemplateValue(model),
                       &ViewTemplate::viewOption) > 0;
        };
        const auto earlierModels = _list->Objects() | std::views::take(std::max(index, 0));
        index = int(std::ranges::count_if(earlierModels, isDrawn));
    }
    size_t itemIndex = 0;
    // Clamped to the range from 0 to the size, so the result can be used for inserting but must be
    // checked before it is used for reading.
    if (_leavingCount == 0) return std::min(size_t(std::max(index, 0)), _items.size());
    // Steps over leaving items. In A, leaving L, B, index 1 gives position 2, and index 2 gives 3,
    // the end.
    for (; itemIndex < _items.size(); ++itemIndex) {
        if (_items[itemIndex]->isLeaving) continue;
        if (index <= 0) break;
        --index;
    }
    return itemIndex;
}

void ListBinderBase::Insert(const Ref<Object>& model, int index, bool animate) {
    // If the model was removed a moment ago, its old view may still be playing its outro. That view goes now.
    for (size_t i = 0; _leavingCount > 0 && i < _items.size(); ++i) {
        auto item = _items[i];
        if (item->isLeaving && HasModel(*item, model)) RemoveNow(*item);
    }
    int templateId = ViewTemplateHelper::GetTemplateValue(model);
    // TemplateOf throws if there are no templates at all, and gives null if this model is not to
    // be drawn.
    if (!TemplateOf(templateId)) {
        _hasModelsWithoutItem = true;
        return;
    }
    auto item = std::make_shared<Item>();
    item->model = model;
    item->templateId = templateId;
    item->addedFrame = Time::FrameCount();
    // The item must be in _items before OnInserted, because placing a view looks up the item's
    // position there.
    _items.insert(_items.begin() + ptrdiff_t(ItemIndexFor(index)), item);
    _itemsChanged = true;
    OnInserted(*item, animate);
}

void ListBinderBase::Rebind(Item& item, const Ref<Object>& model) {
    int templateId = ViewTemplateHelper::GetTemplateValue(model);
    item.model = model;
    if (templateId != item.templateId) {
        // HideView finds the pool by item.templateId, so the old view must go back before the id
        // changes. The new view then appears without an intro.
        if (item.view) HideView(item);
        OnRemoved(item);
        item.templateId = templateId;
        _itemsChanged = true;
        OnInserted(item, false);
    } else if (item.view) {
        item.view->Bind(model);
    }
}

// The item must not be leaving yet, or it would be counted twice. Without an animated view or
// skeleton the answer comes at once, so the item may be gone when this returns.
void ListBinderBase::Remove(Item& item, bool animate) {
    item.isLeaving = true;
    ++_leavingCount;
    // The list or the item may be gone before the outro ends, for instance after RemoveAll, so
    // both are held weakly.
    PlayOutro(item, animate, [this, list = Weak<Component>(this), removedItem = Weak<Item>(&item)] {
        if (list && removedItem) RemoveNow(*removedItem);
    });
}

void ListBinderBase::RemoveNow(Item& item) {
    // Searches from the end, where RemoveAll begins.
    auto found =
        std::find_if(_items.rbegin(), _items.rend(), [&](auto& held) { return held.get() == &item; });
    // The item may have been taken out already, and must not be counted or returned to its pool
    // twice.
    if (found == _items.rend()) return;
    // Keeps the item alive after the erase, as the parameter may refer to an object that only
    // _items owned.
    auto removedItem = *found;
    // The base of a reverse iterator lies one past its element. For the last of three items it is
    // 3, so the element to erase is at 2.
    _items.erase(std::prev(found.base()));
    if (removedItem->isLeaving) --_leavingCount;
    _itemsChanged = true;
    if (removedItem->view) HideView(*removedItem);
    OnRemoved(*removedItem);
}

void ListBinderBase::RemoveAll() {
    // No items remain, so models without a template are noticed afresh by later insertions.
    _hasModelsWithoutItem = false;
    while (!_items.empty()) RemoveNow(*_items.back());
}

// ---- Views ----

const ViewTemplate* ListBinderBase::TemplateOf(int templateId) const {
    if (_templates.empty()) {
        throw InvalidOperation("Your ViewTemplate empty, rebuild asset bundles and check the prefab.");
    }
    auto found = std::ranges::find(_templates, templateId, &ViewTemplate::viewOption);
    if (found != _templates.end()) return &*found;
    // Other ids fall back to the first template here, which agrees with the fallback in PoolOf.
    if (_templateNotFoundBehaviour == TemplateNotFoundBehaviour::DrawModelWithFirstTemplate) {
        return &_templates.front();
    }
    Log::Warn(
        "No template was found for desired model and DontDrawTheModel is selected, so ListBinder will not draw the model",
        {{"game_object", node->Path()}, {"id", templateId}});
    return nullptr;
}

// Views still in use must have been returned before this, which BindData does with RemoveAll.
void ListBinderBase::MakePools() {
    for (auto& pool : _pools) pool.Clean();
    _pools.clear();
    for (auto& pattern : std::exchange(_patterns, {})) {
        if (pattern) pattern->Destroy();
    }
    _skeletonPool = _skeletonTemplate
        ? std::make_unique<ComponentPool<ViewSkeleton>>(node, _skeletonTemplate, MaxUnusedViews)
        : nullptr;
    for (size_t i = 0; i < _templates.size(); ++i) {
        if (!_templates[i].viewObject) {
            Log::Error("ListBinder::InitPools - null template",
                {{"game_object_name", node->name}, {"template_index", i}});
        }
    }
    // Done before the pools are made, so that the pool at an index belongs to the template at the
    // same index. FillPools and PatternOf rely on this.
    std::erase_if(_templates, [](auto& viewTemplate) { return !viewTemplate.viewObject; });
    for (auto& viewTemplate : _templates) {
        _pools.emplace_back(node, viewTemplate.viewObject, MaxUnusedViews).Id = viewTemplate.viewOption;
    }
    OnPoolsMade();
}

ComponentPool<ViewModel<>>& ListBinderBase::PoolOf(int templateId) {
    auto found = std::ranges::find(_pools, templateId, &NodePool::Id);
    // Needs at least one pool. Insert makes sure of that, since TemplateOf throws when there are
    // no templates.
    return found == _pools.end() ? _pools.front() : *found;
}

RectTransform& ListBinderBase::PatternOf(int templateId) {
    // The pools lie side by side in memory, so the distance from the first one is the index. The
    // third pool gives 2.
    const auto index = size_t(&PoolOf(templateId) - _pools.data());
    auto& viewObject = _templates[index].viewObject;
    // A template that has a live node serves as its own pattern. Otherwise one inactive copy is
    // made on first use and kept until MakePools runs again.
    if (viewObject->LiveNode()) return *viewObject->LiveNode()->Rect();
    _patterns.resize(_templates.size());
    auto& pattern = _patterns[index];
    if (!pattern) {
        pattern = &viewObject->Instantiate(node);
        pattern->SetActive(false);
    }
    return *pattern->Rect();
}

bool ListBinderBase::IsPersistent(const Item& item) const {
    auto model = item.model.As<IPersistent>();
    // The model's own answer, if it can give one, takes precedence over the template's setting.
    return model ? model->IsPersistent() : TemplateOf(item.templateId)->persistent;
}

void ListBinderBase::ShowView(Item& item, bool animate) {
    auto* view = PoolOf(item.templateId).Rent();
    if (!view) {
        throw InvalidOperation(Concat("A template of ", node->Path(), " has no view model at its root"));
    }
    item.view = view;
    // The skeleton has to be set before PlaceView, because ListBinder moves the skeleton's node
    // instead of the view's when there is one.
    if (_skeletonPool) {
        item.skeleton = _skeletonPool->Rent();
        item.skeleton->Init(*view);
    }
    // Forgets any earlier place. The view is then placed without animation while not yet activated
    // here, and the intro comes last, once the model is bound.
    item.placedIndex = -1;
    PlaceView(item, false);
    view->node->SetActive(true);
    view->Bind(item.model);
    if (item.skeleton) {
        item.skeleton->PlayIntro(animate, nullptr);
    } else if (auto* animated = dynamic_cast<IAnimatedView*>(view)) {
        animated->PlayIntro(animate, nullptr);
    }
}

void ListBinderBase::HideView(Item& item) {
    // The item lets go of both before they return to their pools, where they can be rented for
    // another item.
    auto* view = std::exchange(item.view, nullptr).Get();
    auto* skeleton = std::exchange(item.skeleton, nullptr).Get();
    if (skeleton) {
        skeleton->Dispose();
    } else if (auto* animated = dynamic_cast<IAnimatedView*>(view)) {
        // Ends the view's animation at once, with no callback.
        animated->PlayOutro(/*animate=*/false, /*done=*/nullptr);
    }
    if (view) {
        view->Unbind();
        // The view may sit under another node, such as a skeleton's. It moves back under the list
        // before both go to their separate pools.
        if (view->node->Parent() != node) view->node->SetParent(node, false);
        PoolOf(item.templateId).Return(view);
    }
    if (skeleton) _skeletonPool->Return(skeleton);
}

void ListBinderBase::PlayOutro(Item& item, bool animate, Answer<> done) {
    if (item.skeleton) return item.skeleton->PlayOutro(animate, std::move(done));
    if (auto* animated = dynamic_cast<IAnimatedView*>(item.view.Get())) {
        return animated->PlayOutro(animate, std::move(done));
    }
    // Nothing can play an outro here, so the answer is given immediately. Remove depends on it to
    // finish the removal.
    done();
}

// ---- Look-ups ----

int ListBinderBase::GetIndex(const Ref<Object>& model) const {
    return _list ? _list->GetIndex(model) : 0;
}

Ref<Object> ListBinderBase::GetParentModel() const {
    auto* owner = dynamic_cast<ViewModel<>*>(_dataSource.Target());
    return owner ? owner->ModelObject() : nullptr;
}

ViewModel<>* ListBinderBase::GetView(const Ref<Object>& model) const {
    auto* item = FindItem(model);
    return item ? item->view.Get() : nullptr;
}

// ---- Scrolling ----

void ListBinderBase::UpdateScrollLock() {
    if (!_autoLockScroll || !_scroll || !_scroll->content) return;
    auto& content = *_scroll->content;
    // While locked, the scroll's own flag may have been switched off below, so the remembered
    // direction is used.
    bool isHorizontal = _stateBeforeLock ? _stateBeforeLock->wide : *_scroll->horizontal;
    Vec2 freeSpace = _scroll->View().Size() - content.Size();
    bool contentFits = (isHorizontal ? freeSpace.x : freeSpace.y) >= 0;
    // Acts only when the state flips. A view of 300 with content of 200 has 100 free and locks
    // once, and content of 350 gives -50 and unlocks. An exact fit counts as fitting.
    if (contentFits == _stateBeforeLock.has_value()) return;
    auto& canScroll = isHorizontal ? _scroll->horizontal : _scroll->vertical;
    if (contentFits) {
        _stateBeforeLock = {isHorizontal, _scroll->movement, content.anchorMin, content.anchorMax,
            content.pivot, content.anchoredPosition};
        _scroll->movement = ScrollRect::Movement::Clamped;
        // Without centring, the movement type is all that changes, both here and when unlocking.
        if (!_centerWhenLocked) return;
        canScroll = false;
        float Vec2::* axis = isHorizontal ? &Vec2::x : &Vec2::y;
        // Anchors and pivot at one half with a position of 0 put the content in the middle along
        // the scroll axis. The other axis keeps its values.
        for (auto* property : {&content.anchorMin, &content.anchorMax, &content.pivot}) {
            SetAxis(*property, axis, 0.5f);
        }
        SetAxis(content.anchoredPosition, axis, 0);
    } else {
        // Emptying the saved state is also what marks the scroll as unlocked for the next call.
        auto oldState = *std::exchange(_stateBeforeLock, {});
        _scroll->movement = oldState.movement;
        if (!_centerWhenLocked) return;
        canScroll = true;
        content.anchorMin = oldState.anchorMin;
        content.anchorMax = oldState.anchorMax;
        content.pivot = oldState.pivot;
        content.anchoredPosition = oldState.position;
    }
}

void ListBinderBase::Describe(PartFields& f) {
    PART_FIELDS(f, ListBinderBase, _dataSource, _templates, _templateSource, _templateNotFoundBehaviour,
        _autoLockScroll);
}

void RegisterListBinders() {
    REGISTER_PARTS(ListBinder, PoolingListBinder, RecycleListBinder, ViewSkeleton);
}

}
