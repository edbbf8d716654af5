// Shows a long list in a scroll view whose items a layout arranges. In the layout, each item has an empty
// node of its size, the holder. Only the holders in sight, or nearly in sight, contain a view.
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

    Weak<RectTransform> _viewport;  // by default the scroll view's
    // Added to the size of the viewport, half of it at each edge. The views there exist before they are in
    // sight, because the Tab key only leads to what exists.
    Vec2 _extraSpace{0, 480};
    std::optional<ViewportManager> _viewportManager;
};

}
