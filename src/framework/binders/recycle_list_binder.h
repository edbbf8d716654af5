// A long list in a scroll view whose items are arranged by a layout. Each has a holder of its size there; only those in
// sight, or nearly, have a view.
#pragma once
#include "framework/binders/list_binder_base.h"
#include "framework/mvvm/viewport_manager.h"

namespace Harbix {

class RecycleListBinder final : public ListBinderBase {
public:
    static void Describe(PartFields& f);

protected:
    void OnStarted() override;
    void OnInserted(Item& item, bool animate) override;
    void OnRemoved(Item& item) override;
    void PlaceView(Item& item, bool animate) override;
    void OnLateTick() override;

private:
    void OnEnter(RectTransform& holder);
    void OnExit(RectTransform& holder);
    std::shared_ptr<Item> ItemIn(const RectTransform& holder) const;

    Weak<RectTransform> _viewport;  // none: the scroll view's
    // half beyond either edge: there the next views are ready, for Tab leads only to what exists
    Vec2 _extraSpace{0, 480};
    std::optional<ViewportManager> _manager;
};

}
