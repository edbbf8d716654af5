// Shows a long list in a scroll view. It places the items itself, and only items in sight have a view.
#pragma once
#include "framework/binders/list_binder_base.h"

namespace Harbix {

class PoolingListBinder final : public ListBinderBase {
public:
    enum class LayoutMode : int32_t {
        VERTICAL = 0,  // one item every _itemSpace units
        HORIZONTAL = 2,
        HORIZONTAL_CENTERED = 4,       // in the middle of the view if all items fit into it
        VERTICAL_DYNAMIC = 5,          // items have their own heights, and gaps of _itemSpace
        VERTICAL_DYNAMIC_INVERSE = 6,  // the same, but from the bottom up
    };
    // FAST: items are placed again only after changes. AGGRESSIVE: in each frame.
    enum class UpdateMode : int32_t { FAST = 0, AGGRESSIVE = 1 };

    static void Describe(PartFields& f);
    // From now on all items have a view, whether in sight or not.
    void LoadAllElements() {
        _viewportPadding = std::numeric_limits<float>::max() / 4;
        UpdateVisibleViews();
    }

protected:
    void OnInserted(Item& item, bool animate) override;
    void PlaceView(Item& item, bool animate) override;
    void OnLateTick() override;

private:
    bool IsVertical() const {
        return _itemLayout != LayoutMode::HORIZONTAL && _itemLayout != LayoutMode::HORIZONTAL_CENTERED;
    }
    bool HasDynamicHeights() const { return _itemLayout >= LayoutMode::VERTICAL_DYNAMIC; }
    void MeasureViews();
    void ArrangeItems();
    void UpdateVisibleViews();

    Weak<RectTransform> _viewport;  // by default the scroll view's
    float _startSpace = 0, _endSpace = 0, _itemSpace = 0, _itemOffset = 0;
    float _viewportPadding = 0;
    LayoutMode _itemLayout = LayoutMode::VERTICAL;
    UpdateMode _updateMode = UpdateMode::FAST;
    Vec2 _arrangedViewportSize;  // the size of the viewport when the items were placed
    Vec2 _arrangedSize;     // the size of this node then
    bool _wasUpdated = false;
};
ENUM_NAMES(PoolingListBinder::LayoutMode, VERTICAL, HORIZONTAL, HORIZONTAL_CENTERED, VERTICAL_DYNAMIC,
    VERTICAL_DYNAMIC_INVERSE)
ENUM_NAMES(PoolingListBinder::UpdateMode, FAST, AGGRESSIVE)

}
