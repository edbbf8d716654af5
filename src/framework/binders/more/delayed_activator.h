// Entrance animations that start one after the other. A DelayedActivatorContainer sorts the activators below
// it and plays them, _childDelay seconds apart. Elements outside the screen are put in place at once.
// In the example, each card has a size of 0 before its entrance, and then grows to its full size:
//
//   {"name": "Cards", "DelayedActivatorContainer": {"_playOnEnable": true, "_childDelay": 0.1}, "children": [
//       {"name": "Card", "DelayedActivator": {"_orderFromHierarchy": true},
//        "Tweener": {"_tweenerSequences": [
//           {"tweenTypeValues": [["ScaleTo", 0]]},
//           {"duration": 0.3, "equation": "BackEaseOut", "tweenTypeValues": [["ScaleTo", 1]]}]}}]}
#pragma once
#include "framework/binders/tweener.h"
#include "framework/shell/api/display_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class DelayedActivatorContainer;

class DelayedActivator final : public ObservableBehaviour {
public:
    // The keys by which the container sorts its activators.
    enum class Order : int32_t { None = 0, Base = 1, HierarchyIndex = 2, External = 3, Parent = 4 };

    static void Describe(PartFields& f);

    bool Played() const { return _hasPlayed; }
    // Plays the entrance. Returns whether the next activator should wait for _childDelay.
    bool Play();
    void Complete();  // ends the entrance in the next frame
    void Reset();  // goes back to the state before the entrance
    // The most important key comes first.
    std::array<int, 4> SortKeys() const {
        return {SortKey(Order::Parent), SortKey(Order::Base), SortKey(Order::External),
            SortKey(Order::HierarchyIndex)};
    }

protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    int SortKey(Order order) const;
    int SortKeyOfParent(Order order) const {
        return _parentDelayedActivator ? _parentDelayedActivator->SortKey(order) : 0;
    }
    bool IsVisibleOnScreen() const;

    ObserverOf<int> _order;
    bool _playRightAfterParent = false;  // takes all keys from the DelayedActivator above this node
    Order _orderFromParent = Order::None;  // which key of that activator is this one's Parent key
    int _baseOrder = 0;
    bool _orderFromHierarchy = false;
    Weak<DelayedActivatorContainer> _container;  // if the file names none, the nearest above this node
    bool _assignTweenerOnAwake = true;
    Weak<Tweener> _tweener;
    ObservableEvent _onPlay, _onReset, _onComplete;
    Service<IDisplayService> _displayService;
    Weak<DelayedActivator> _parentDelayedActivator;
    bool _hasPlayed = false;
};
ENUM_NAMES(DelayedActivator::Order, None, Base, HierarchyIndex, External, Parent)

class DelayedActivatorContainer final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    void Play(bool reset);
    void Reset() { _hasPlayed = _hasCompleted = false; }
    void SetInitialDelay(float initialDelay) { _initialDelay = initialDelay; }  // seconds
    void SetChildDelay(float childDelay) { _childDelay = childDelay; }  // seconds

    // With _playOnEnable, this also plays the entrances, unless they have been played and _playOnce is set.
    void Subscribe(DelayedActivator& delayedActivator);
    void Unsubscribe(DelayedActivator& delayedActivator);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { CancelCoroutine(); }

private:
    Routine PlayCoroutine(bool reset);
    void CancelCoroutine();
    void SortWaitingActivators();

    // Plays when the source is raised, becomes true or becomes _state.
    ObserverOf<bool, int, AnyEnum, ObservableEvent> _dataSource;
    int _state = 0;
    bool _playOnEnable = false, _playOnce = false;
    bool _allowRestartWhenFired = false;
    bool _forceTriggerCompleteAction = false;  // call _onCompleteAllActivatorsObserver even without _playOnce
    float _childDelay = 0.2f, _initialDelay = 0;  // seconds
    ActionObserver _onCompleteAllActivatorsObserver;

    std::vector<Weak<DelayedActivator>> _activators;
    std::vector<Weak<DelayedActivator>> _waitingActivators;  // not played yet
    bool _isPlaying = false, _needsSorting = false, _hasPlayed = false, _hasCompleted = false;
    RoutineHandle _playRoutine;
};

}
