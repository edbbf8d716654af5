/*
 * Implements the parts of observables that don't need the value's type. Listeners are kept in
 * three signals, for the raw value, the enumeration's number and the value as an object, and one
 * change is raised through them in this order. Following another observable only means holding
 * connections to it, so dropping these ends it.
 */
#include "framework/mvvm/observable.h"

#include "base/text.h"

namespace Harbix {

void ObservableBase::BindAdapter(Connection binding, Connection back) {
    // Drops the old connections first, so that two sources never drive the same observable.
    UnBindAdapter();
    _adapter += std::move(binding);
    _adapter += std::move(back);
}

void ObservableBase::UnBindAdapter() {
    _adapter.Clear();
}

void ObservableBase::Dispose() {
    RemoveObservers();
    UnBindAdapter();
}

void ObservableBase::ThrowCannotFollow(const ObservableBase& source) const {
    throw InvalidArgument(Concat(TypeName(*this), " can't follow ", TypeName(source)));
}

// ---- Values ----

namespace {

// The handler is added before its first call, so that it is also called for what that call sets.
template <class A>
Connection AddAndCall(Signal<A>& listeners, Function<void(A)> handler, A now) {
    // The signal and this call share one handler, so it outlives its first call even if that call
    // removes all listeners.
    auto shared = Make<Function<void(A)>>(std::move(handler));
    auto connection = listeners.Connect([shared](A value) { (*shared)(value); });
    (*shared)(now);
    return connection;
}

}

Connection ObservableValue::AddValueListener(Function<void(const void*)> handler, const void* now) {
    return AddAndCall<const void*>(_valueListeners, std::move(handler), now);
}
Connection ObservableValue::AddEnumListener(Function<void(int)> handler) {
    return AddAndCall<int>(_enumListeners, std::move(handler), EnumNumber());
}
Connection ObservableValue::AddModelListener(Function<void(const Ref<Object>&)> handler) {
    return AddAndCall<const Ref<Object>&>(_modelListeners, std::move(handler), GetValue());
}

void ObservableValue::NotifyListeners(const void* now) {
    // With only value listeners, nothing of this object is used after the raise, so the weak
    // reference can be spared.
    if (_enumListeners.Empty() && _modelListeners.Empty()) return _valueListeners.Raise(now);
    Weak<ObservableValue> alive(this);  // a listener may destroy this observable
    _valueListeners.Raise(now);
    // Reads the current value, not `now`: if a value listener has set 8 during a change to 7,
    // these listeners get 8.
    if (alive && !_enumListeners.Empty()) _enumListeners.Raise(EnumNumber());
    if (alive && !_modelListeners.Empty()) _modelListeners.Raise(GetValue());
}

// The header declares these as extern, so their code is generated only here.
template class Observable<bool>;
template class Observable<int>;
template class Observable<float>;
template class Observable<Action<>>;

// ---- Events ----

void ObservableEvent::BindAdapter(ObservableBase& source) {
    auto* event = dynamic_cast<ObservableEvent*>(&source);
    if (!event) ThrowCannotFollow(source);
    ObservableEventAdapter::Bind(*this, *event);
}

}
