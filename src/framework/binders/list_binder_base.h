// The base of binders that show a list. It follows an observable list or a single model, chooses a template
// for each model and takes the views from pools. The derived binder decides which models have a view at the
// moment, and where the views are.
//
//   "ListBinder": {
//       "_dataSource": {"vm": "/:GamesVM", "field": "_games"}, "_templates": [{"viewObject": "GameCard"}]}
#pragma once
#include "engine/scroll_rect.h"
#include "framework/binders/view_skeleton.h"
#include "framework/mvvm/component_pool.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_interfaces.h"
#include "framework/mvvm/view_template.h"

namespace Harbix {

class ListBinderBase : public Component, public IViewFactory {
public:
    enum class TemplateNotFoundBehaviour : int32_t { DrawModelWithFirstTemplate = 0, DoNotDrawModel = 1 };

    int GetIndex(const Ref<Object>& model) const override;
    using IViewFactory::GetIndex;
    Ref<Object> GetParentModel() const override;
    ViewModel<>* GetView(const Ref<Object>& model) const;  // null if the model has no view

    static void Describe(PartFields& f);

protected:
    // A model that the list shows. After its removal, the item stays until the view's outro has ended.
    struct Item : Tracked {
        Ref<Object> model;
        int templateId = 0;
        int placedIndex = -1;  // the index of the item when its view was last placed; −1: not yet
        bool isLeaving = false;  // the model was removed, and the view plays its outro
        Weak<ViewModel<>> view;  // null if the item has no view at the moment
        Weak<ViewSkeleton> skeleton;  // around the view, if the list uses skeletons
        // The rest is only for lists whose items have a view while they are in sight:
        Vec2 position;  // anchored
        Engine::Rect area;  // what the item covers, in the coordinates of the list's node
        Weak<RectTransform> holder;  // an empty node that stands for the item in a layout
        int addedFrame = 0;  // the frame in which the model was added
    };
    using Items = std::vector<std::shared_ptr<Item>>;

    virtual void OnInserted(Item& item, bool animate) = 0;
    virtual void OnRemoved(Item& item) { (void)item; }  // called after the view went back to its pool
    // Moves the item's view to its place. Called for new views, and when the place has changed.
    virtual void PlaceView(Item& item, bool animate) = 0;
    virtual void OnChange(const ObservableListArgs<>& change);
    virtual void ShowSingle(const Ref<Object>& model);
    virtual void OnPoolsMade() {}
    void OnStarted() override;

    // ---- Changes ----
    void Insert(const Ref<Object>& model, int index, bool animate);
    void Remove(Item& item, bool animate);
    void RemoveAll();

    // ---- Views ----
    void ShowView(Item& item, bool animate);
    void HideView(Item& item);
    bool IsPersistent(const Item& item) const;
    const ViewTemplate* TemplateOf(int templateId) const;
    RectTransform& PatternOf(int templateId);  // an inactive copy of the template, for measuring
    ComponentPool<ViewModel<>>& PoolOf(int templateId);

    // With _autoLockScroll, the surrounding scroll view can't be moved while its content fits into it.
    void UpdateScrollLock();

    ObserverOf<IObservableList, ObservableValue> _dataSource;
    std::vector<ViewTemplate> _templates;
    Ref<Template> _skeletonTemplate;
    Items _items;  // in the order of the list, with removed ones among them until their outro has ended
    std::vector<ComponentPool<ViewModel<>>> _pools;  // one for each template
    Weak<ScrollRect> _scroll;
    bool _autoLockScroll = false, _centerWhenLocked = false;
    // The order or the number of items has changed. The derived binder then places them and resets this.
    bool _itemsChanged = false;
    TemplateNotFoundBehaviour _templateNotFoundBehaviour =
        TemplateNotFoundBehaviour::DrawModelWithFirstTemplate;

private:
    void BindData();
    void MakePools();
    void InsertMissingItems();
    Item* FindItem(const Ref<Object>& model, int index = 0) const;
    bool HasModel(const Item& item, const Ref<Object>& model) const;
    size_t ItemIndexFor(int index) const;
    void Rebind(Item& item, const Ref<Object>& model);
    void PlayOutro(Item& item, bool animate, Answer<> done);
    void RemoveNow(Item& item);

    ObserverOf<std::vector<ViewTemplate>> _templateSource;  // replaces _templates if it is linked
    Weak<IObservableList> _list;
    std::unique_ptr<ComponentPool<ViewSkeleton>> _skeletonPool;
    std::vector<Weak<Node>> _patterns;  // for PatternOf: one for each template, made when first needed
    int _leavingCount = 0;  // number of items that are leaving
    bool _hasModelsWithoutItem = false;  // some models have no item, because no template fits them

    struct ScrollState {
        bool wide;
        ScrollRect::Movement movement;
        Vec2 anchorMin, anchorMax, pivot, position;
    };
    std::optional<ScrollState> _stateBeforeLock;  // the scroll view's state before it was locked
};
ENUM_NAMES(ListBinderBase::TemplateNotFoundBehaviour, DrawModelWithFirstTemplate, DoNotDrawModel)

}
