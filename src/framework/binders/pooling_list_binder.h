// A long list in a scroll view that places its items itself. Only those in sight have a view.
#pragma once
#include "framework/binders/list_binder_base.h"

namespace Harbix {

class PoolingListBinder final : public ListBinderBase {
public:
    enum class LayoutMode : int32_t {
        VERTICAL = 0,                  // an item each _itemSpace
        HORIZONTAL = 2,
        HORIZONTAL_CENTERED = 4,       // while they are narrower than the view
        VERTICAL_DYNAMIC = 5,          // by the items' own heights, _itemSpace between them
        VERTICAL_DYNAMIC_INVERSE = 6,  // upwards
    };
    // places are found anew after changes, or in each frame
    enum class UpdateMode : int32_t { FAST = 0, AGGRESSIVE = 1 };

    static void Describe(PartFields& f);
    void LoadAllElements() {  // from now on all have a view
        _viewportPadding = std::numeric_limits<float>::max() / 4;
        ShowVisible();
    }

protected:
    void OnInserted(Item& item, bool animate) override;
    void PlaceView(Item& item, bool animate) override;
    void OnLateTick() override;

private:
    bool Upright() const {
        return _itemLayout != LayoutMode::HORIZONTAL && _itemLayout != LayoutMode::HORIZONTAL_CENTERED;
    }
    bool Dynamic() const { return _itemLayout >= LayoutMode::VERTICAL_DYNAMIC; }
    void Measure();
    void Arrange();
    void ShowVisible();

    Weak<RectTransform> _viewport;  // none: the scroll view's
    float _startSpace = 0, _endSpace = 0, _itemSpace = 0, _itemOffset = 0;
    float _viewportPadding = 0;
    LayoutMode _itemLayout = LayoutMode::VERTICAL;
    UpdateMode _updateMode = UpdateMode::FAST;
    Vec2 _arrangedIn;               // the sizes of the viewport and of this node when places were found
    Vec2 _ownSize;
    bool _isStart = false;
};
ENUM_NAMES(PoolingListBinder::LayoutMode, VERTICAL, HORIZONTAL, HORIZONTAL_CENTERED, VERTICAL_DYNAMIC,
    VERTICAL_DYNAMIC_INVERSE)
ENUM_NAMES(PoolingListBinder::UpdateMode, FAST, AGGRESSIVE)

}
