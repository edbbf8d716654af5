// What lists on a screen have in common. They follow an observable list (or a single model), choose a template for each
// model and take the views from pools. Which models have a view at the moment, and where, is up to the derived binder.
//
//   "ListBinder": {"_dataSource": {"vm": "/:GamesVM", "field": "_games"}, "_templates": [{"viewObject": "GameCard"}]}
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
    ViewModel<>* GetView(const Ref<Object>& model) const;  // null while it has none

    static void Describe(PartFields& f);

protected:
    // A model that is shown. It stays until its view is out.
    struct Item : Tracked {
        Ref<Object> model;
        int templateId = 0;
        int place = -1;  // among the items, as its view knows it
        bool leaving = false;  // its view goes out
        Weak<ViewModel<>> view;  // none while it is out of sight
        Weak<ViewSkeleton> skeleton;  // around the view
        // For lists whose items have views only while they are in sight:
        Vec2 position;  // anchored
        Engine::Rect area;  // that it covers in the list's node
        Weak<RectTransform> holder;  // keeps its place in a layout
        int since = 0;  // the frame in which it came
    };
    using Items = std::vector<std::shared_ptr<Item>>;

    virtual void OnInserted(Item& item, bool animate) = 0;
    virtual void OnRemoved(Item& item) { (void)item; }  // its view is back in the pool
    virtual void PlaceView(Item& item, bool animate) = 0;  // its view is new, or its place has changed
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
    RectTransform& PatternOf(int templateId);  // an idle copy, to be measured
    ComponentPool<ViewModel<>>& PoolOf(int templateId);

    // The scroll view above moves only while what is in it is larger than its view.
    void LockScroll();

    ObserverOf<IObservableList, ObservableValue> _dataSource;
    std::vector<ViewTemplate> _templates;
    Ref<Template> _skeletonTemplate;
    Items _items;  // in the order of the list; those that leave between them
    std::vector<ComponentPool<ViewModel<>>> _pools;  // one for each template
    Weak<ScrollRect> _scroll;
    bool _autoLockScroll = false, _centerWhenLocked = false;
    bool _changed = false;  // the order, or the number of items
    TemplateNotFoundBehaviour _templateNotFoundBehaviour =
        TemplateNotFoundBehaviour::DrawModelWithFirstTemplate;

private:
    void BindData();
    void MakePools();
    void Refresh();
    Item* Find(const Ref<Object>& model, int index = 0) const;
    size_t PlaceFor(int index) const;
    void Rebind(Item& item, const Ref<Object>& model);
    void PlayOutro(Item& item, bool animate, Answer<> done);
    void Drop(Item& item);

    ObserverOf<std::vector<ViewTemplate>> _templateSource;  // instead of _templates
    Weak<IObservableList> _list;
    std::unique_ptr<ComponentPool<ViewSkeleton>> _skeletonPool;
    std::vector<Weak<Node>> _patterns;  // one for each template, once it was needed
    int _leaving = 0;
    bool _hasUndrawn = false;  // elements without an item: no template is for them

    struct Unlocked {
        bool wide;
        ScrollRect::Movement movement;
        Vec2 anchorMin, anchorMax, pivot, place;
    };
    std::optional<Unlocked> _unlocked;  // how the scroll view was before it was locked
};
ENUM_NAMES(ListBinderBase::TemplateNotFoundBehaviour, DrawModelWithFirstTemplate, DoNotDrawModel)

}
