// Every model of the list has a view: for lists that are short, or arranged by a layout.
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
    static Node& Shown(const Item& item) { return item.skeleton ? *item.skeleton->node : *item.view->node; }
    Routine FillPools();

    ActionObserver _poolReady;
    bool _ready = false;                          // the pools hold the views that are made in advance
    std::vector<ObservableListArgs<>> _pending;   // came before that
    Routines _filling;
};

}
