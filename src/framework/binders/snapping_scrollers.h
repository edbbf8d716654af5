// Rows that always come to rest with one item in the middle. CenteringScroller has two ends, InfiniteScroller
// goes round in a circle. The items are the children of the content that have a view model, in the order of
// the bound list.
#pragma once
#include "engine/scroll_rect.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/view_model.h"

namespace Harbix {

class CenteringScroller : public ScrollRect {
public:
    void GoToIndex(int index, bool tween);
    void GoToItem(const ViewModel<>& item, bool tween);
    virtual void GoToNextIndex() { GoToIndex(_currentIndex + 1, true); }
    virtual void GoToPreviousIndex() { GoToIndex(_currentIndex - 1, true); }
    // Goes at once to the item that contains the node, or is the node.
    void GoToItem(const Node& inside) {
        auto item = std::ranges::find_if(_items,
            [&](auto& view) { return view && (view->node == &inside || inside.IsBelow(*view->node)); });
        if (item != _items.end()) GoToIndex(int(item - _items.begin()), false);
    }
    int CurrentIndex() const { return _currentIndex; }

    int InitialIndex = 0;  // the item in the middle when the items have been found, or have changed

    static void Describe(PartFields& f);

protected:
    void OnStarted() override;
    void OnLateTick() override;
    // Where the content must be, so that the item is in the middle.
    virtual float ContentPositionFor(int index) const { return -_items[size_t(index)]->Place()->position->x; }
    // Called in each frame, after the content has moved.
    virtual void ArrangeItems() {}

    std::vector<Weak<ViewModel<>>> _items;
    IObservableList* List() const { return _list.Get(); }
    float _minSpeedToAutoScroll = 500;  // units per second; a slower row moves to its nearest item

private:
    void CollectItems();
    void GoIndex(int index);
    void NotifyIndexReached() { _onIndexReached.InvokeAction(); }
    int NearestIndex() const;

    ObserverOf<IObservableList> _listSource;
    ObserverOf<ObservableEvent> _goNextIndex, _goPreviousIndex;
    ObserverOf<int> _goIndex;  // the current index; the row moves when the view model changes it
    ActionObserver _onIndexReached;
    EquationEnum _animationEasingType = EquationEnum::CubicEaseOut;
    float _animationTime = 0.5f;

    int _currentIndex = 0;
    bool _itemsChanged = true;  // the items have changed
    bool _wasDragging = false;
    bool _pendingCentering = false;  // the player has let go, but the row is still too fast
    Weak<IObservableList> _list;
};

class InfiniteScroller final : public CenteringScroller {
public:
    InfiniteScroller() { _minSpeedToAutoScroll = 280; }
    void GoToNextIndex() override { GoToIndex(WrapIndex(CurrentIndex() + 1), true); }
    void GoToPreviousIndex() override { GoToIndex(WrapIndex(CurrentIndex() - 1), true); }

    float ItemSize = 300;

    static void Describe(PartFields& f);

protected:
    float ContentPositionFor(int index) const override;
    void ArrangeItems() override;
    bool WantsDrag(const PointerEvent& event) override {
        return _dragByPlayer && ScrollRect::WantsDrag(event);
    }

private:
    float Step() const { return ItemSize + _space; }
    float Length() const { return Step() * float(_items.size()); }
    int WrapIndex(int index) const {
        return _items.empty() ? 0 : (index + int(_items.size())) % int(_items.size());
    }

    float _space = 20;
    bool _dragByPlayer = true;
};

}
