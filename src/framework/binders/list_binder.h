// Shows a list in which every model has a view. This suits short lists, and lists that a layout arranges.
#pragma once
#include "framework/binders/list_binder_base.h"

namespace Harbix {

class ListBinder final : public ListBinderBase {
public:
    static void Describe(PartFields& f);

protected:
    void OnInserted(Item& item, bool animate) override { ShowView(item, animate); }
    void PlaceView(Item& item, bool animate) override;
    void OnChange(const ObservableListArgs<>& change) override;
    void ShowSingle(const Ref<Object>& model) override;
    void OnPoolsMade() override;
    void OnLateTick() override;

private:
    // The node that stands in the list: the skeleton's if there is one, otherwise the view's.
    static Node& ListNodeOf(const Item& item) {
        return item.skeleton ? *item.skeleton->node : *item.view->node;
    }
    Routine FillPools();

    ActionObserver _poolReady;
    bool _arePoolsFilled = false;  // the views that are made in advance exist
    std::vector<ObservableListArgs<>> _pendingChanges;  // changes that came before the views existed
    Routines _filling;
};

}
