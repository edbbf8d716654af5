/*
 * Plays entrances one after the other. An activator subscribes to its container when it is
 * enabled; the container's routine sorts a copy of its list by SortKeys, plays the front element,
 * and waits before the next one only if Play returned true. An activator's _hasPlayed makes the
 * routine skip it until Reset clears the flag. Elements that subscribe during a run join the
 * waiting list, which is then sorted again. DelayedActivatorSimple needs no container: it works
 * out its own delay from its place among its siblings.
 */
#include "framework/binders/more/delayed_activator.h"

#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

// ---- An element ----

void DelayedActivator::OnCreated() {
    if (!_container && node->Parent()) _container = node->Parent()->GetInParents<DelayedActivatorContainer>();
    if (!_tweener && _assignTweenerOnAwake) _tweener = node->Get<Tweener>();
}

void DelayedActivator::OnEnabled() {
    // Looked up each time, as the node may have moved. The search starts at the parent because an
    // activator that found itself would make SortKey recurse without end.
    _parentDelayedActivator = node->Parent() ? node->Parent()->GetInParents<DelayedActivator>() : nullptr;
    if (!_container) return;
    _container->Subscribe(*this);
    // Subscribe may already have called Reset, which clears _hasPlayed. An activator that still
    // counts as played goes to its end instead of back to its start.
    if (_hasPlayed) {
        Complete();
    } else {
        Reset();
    }
}

void DelayedActivator::OnDisabled() {
    if (_container) _container->Unsubscribe(*this);
}

int DelayedActivator::SortKey(Order order) const {
    // Every key then equals the parent's, and the stable sort leaves the two in the order in which
    // they subscribed.
    if (_playRightAfterParent) return SortKeyOfParent(order);
    switch (order) {
        case Order::Base: return _baseOrder;
        case Order::HierarchyIndex: return _orderFromHierarchy ? node->SiblingIndex() : 0;
        case Order::External: return _order.GetValue<int>();
        // With _orderFromParent set to Base and a parent whose _baseOrder is 2, this key is 2. If
        // it is set to Parent, the search climbs one activator higher.
        case Order::Parent: return SortKeyOfParent(_orderFromParent);
        default: return 0;
    }
}

bool DelayedActivator::IsVisibleOnScreen() const {
    if (!node->Rect()) return true;
    const float width = _displayService->Width();
    const float height = _displayService->Height();
    // World coordinates have their origin in the middle of the screen: at 1920 by 1080, x runs
    // from -960 to 960 and y from -540 to 540.
    return Engine::Rect{-width / 2, -height / 2, width, height}.Overlaps(ToWorldRect(*node->Rect()));
}

bool DelayedActivator::Play() {
    bool isVisible = IsVisibleOnScreen();
    if (!isVisible) {
        Complete();
    } else if (_tweener) {
        _hasPlayed = true;
        _tweener->StartTweeningSequence(Tweener::AllSequences);
        _tweener->SetCompleteDelegate([self = Weak(this)] {
            if (self) self->_onComplete.Raise();
        });
    }
    // _onPlay is raised for elements off the screen too, but they cost no delay. Neither does an
    // element with no tweener and no observers, since nothing would be seen.
    const bool hasEffect = _tweener || _onPlay.HasObservers();
    _onPlay.Raise();
    return isVisible && hasEffect;
}

void DelayedActivator::Complete() {
    // Until the next frame, Played() still returns false for an element that hasn't played.
    // Without a tweener nothing happens, not even _onComplete.
    After(0, [this] {
        if (!_tweener) return;
        _hasPlayed = true;
        _onComplete.Raise();
        _tweener->CompleteTweeningSequence();
    });
}

void DelayedActivator::Reset() {
    if (_tweener) {
        _hasPlayed = false;
        // Starts the first sequence only to apply its beginning, then stops it. The element rests
        // in that state until Play starts all sequences.
        _tweener->StartTweeningSequence(0);
        _tweener->AffectTweenWithPercentage(0);
        _tweener->StopTween(false);
    }
    _onReset.Raise();
}

void DelayedActivator::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _onPlay, _onReset, _onComplete);
}

void DelayedActivator::Describe(PartFields& f) {
    PART_FIELDS(f, DelayedActivator, _order, _playRightAfterParent, _orderFromParent, _baseOrder,
        _orderFromHierarchy, _container, _assignTweenerOnAwake, _tweener);
}

// ---- The container ----

void DelayedActivatorContainer::OnCreated() {
    _dataSource.BindState([this](int state) {
        // A bool source arrives as 0 or 1, so _state counts only for numbers and enums.
        const int activeState = _dataSource.IsValue<bool>() ? 1 : _state;
        if (state == activeState) Play(_allowRestartWhenFired);
    });
    _dataSource.Bind([this] { Play(_allowRestartWhenFired); });
}

void DelayedActivatorContainer::OnEnabled() {
    // Handles only the later times that the node is enabled, when all entrances are reset and
    // replayed. The first run is started by Subscribe.
    if (!_playOnEnable || _playOnce || _hasPlayed) return;
    _hasCompleted = false;
    Play(true);
}

void DelayedActivatorContainer::Subscribe(DelayedActivator& delayedActivator) {
    _activators.push_back(&delayedActivator);
    // The newcomer is sorted in among those that still wait. During _initialDelay this has no
    // effect, as the routine then replaces the waiting list with all activators.
    if (_isPlaying) {
        _waitingActivators.push_back(&delayedActivator);
        _needsSorting = true;
    }
    if (_hasPlayed && _playOnce && _hasCompleted) {
        delayedActivator.Complete();
    } else if (_playOnEnable) {
        delayedActivator.Reset();
        // The first subscriber starts the run. For the next ones this call returns at once, unless
        // _allowRestartWhenFired is set: then each restarts the run and its _initialDelay.
        Play(false);
    }
}

void DelayedActivatorContainer::Unsubscribe(DelayedActivator& delayedActivator) {
    std::erase(_activators, &delayedActivator);
}

void DelayedActivatorContainer::Play(bool reset) {
    if ((_isPlaying && !_allowRestartWhenFired) || !node->ActiveInHierarchy()) return;
    CancelCoroutine();
    _hasCompleted = false;
    // Must follow CancelCoroutine, which clears the flag. It is true during _initialDelay as well.
    _isPlaying = true;
    _playRoutine = Start(PlayCoroutine(reset));
}

void DelayedActivatorContainer::CancelCoroutine() {
    _playRoutine.Stop();
    _isPlaying = false;
}

void DelayedActivatorContainer::SortWaitingActivators() {
    _needsSorting = false;
    // Destroyed activators must go first, because the sort dereferences each entry. Keys are
    // compared from left to right, so {0, 1, 0, 5} comes before {0, 2, 0, 0}.
    std::erase(_waitingActivators, nullptr);
    std::ranges::stable_sort(_waitingActivators, {},
        [](const Weak<DelayedActivator>& activator) { return activator->SortKeys(); });
}

Routine DelayedActivatorContainer::PlayCoroutine(bool reset) {
    co_await Seconds(_initialDelay);
    _hasPlayed = true;
    _waitingActivators = _activators;
    SortWaitingActivators();
    if (reset) {
        // Goes through a copy: Reset raises _onReset, and a handler that enables another activator
        // would add to _waitingActivators during the loop.
        for (auto& activator : std::vector(_waitingActivators)) {
            if (activator) activator->Reset();
        }
    }
    while (!_waitingActivators.empty()) {
        if (_needsSorting) SortWaitingActivators();
        auto next = _waitingActivators.front();
        _waitingActivators.erase(_waitingActivators.begin());
        if (!next || next->Played()) continue;
        const bool isPlaying = next->Play();
        // With a _childDelay of 0.2 and the second of three elements off the screen, the first
        // plays at 0 and the other two at 0.2. The run ends at 0.4, whether or not the tweens have
        // finished.
        if (isPlaying && _childDelay > 0) co_await Seconds(_childDelay);
    }
    _isPlaying = false;
    if (!_playOnce && !_forceTriggerCompleteAction) co_return;
    _hasCompleted = true;
    _onCompleteAllActivatorsObserver.InvokeAction();
}

void DelayedActivatorContainer::Describe(PartFields& f) {
    PART_FIELDS(f, DelayedActivatorContainer, _dataSource, _state, _playOnEnable, _playOnce,
        _allowRestartWhenFired, _forceTriggerCompleteAction, _childDelay, _initialDelay,
        _onCompleteAllActivatorsObserver);
}

// ---- Without a container ----

namespace {

enum class ActivationOptions : int32_t {
    SiblingIndexAscending = 0,
    SiblingIndexDescending = 1,  // the last sibling has index 1
    XPositionAscending = 2,
    XPositionDescending = 3,
    YPositionAscending = 4,
    YPositionDescending = 5,
};
ENUM_NAMES(ActivationOptions, SiblingIndexAscending, SiblingIndexDescending, XPositionAscending,
    XPositionDescending, YPositionAscending, YPositionDescending)

// Raises _onPlay after _activationDelay seconds for each sibling that comes before its node.
class DelayedActivatorSimple final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, DelayedActivatorSimple, _activationDelay, _overrideDelayIndex, _activationOrder);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _onPlay, _onDisable); }
    void OnEnabled() override {
        // With an _activationDelay of 0.5, the third sibling has index 2 and plays after 1 second.
        After(_activationDelay * float(GetDelayIndex()), [this] { _onPlay.Raise(); });
    }
    void OnDisabled() override { _onDisable.Raise(); }

    int GetDelayIndex() const {
        using enum ActivationOptions;
        if (_overrideDelayIndex > 0) return int(_overrideDelayIndex);
        const int siblingIndex = node->SiblingIndex();
        if (!node->Parent() || _activationOrder == SiblingIndexAscending) return siblingIndex;
        auto siblings = node->Parent()->Children();
        // Counts from 1: of four siblings the first gets 4 and the last gets 1, so even the last
        // one waits for one delay.
        if (_activationOrder == SiblingIndexDescending) return int(siblings.size()) - siblingIndex;
        const bool isHorizontal =
            _activationOrder == XPositionAscending || _activationOrder == XPositionDescending;
        const bool isDescending =
            _activationOrder == XPositionDescending || _activationOrder == YPositionDescending;
        auto sortKey = [&](Node* sibling) {
            const Vec3 position = sibling->Place().WorldPosition();
            // Negating the key, rather than reversing the list, keeps siblings at equal positions
            // in their own order in both directions. For x positions 30, 10 and 20, the first
            // sibling gets index 2 ascending and 0 descending.
            return (isHorizontal ? position.x : position.y) * (isDescending ? -1 : 1);
        };
        std::ranges::stable_sort(siblings, {}, sortKey);
        return int(std::ranges::find(siblings, node) - siblings.begin());
    }
    float _activationDelay = 1;        // seconds for each place in the order
    unsigned _overrideDelayIndex = 0;  // used instead of the node's place, unless it is 0
    ActivationOptions _activationOrder = ActivationOptions::SiblingIndexAscending;
    ObservableEvent _onPlay, _onDisable;
};

}

void RegisterDelayedActivators() {
    REGISTER_PARTS(DelayedActivator, DelayedActivatorContainer, DelayedActivatorSimple);
}

}
