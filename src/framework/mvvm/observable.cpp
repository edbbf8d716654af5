#include "framework/mvvm/observable.h"

#include "base/text.h"

namespace Harbix {

void ObservableBase::BindAdapter(Connection binding, Connection back) {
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

void ObservableBase::FailToFollow(const ObservableBase& source) const {
    throw InvalidArgument(Concat(TypeName(*this), " can't follow ", TypeName(source)));
}

// ---- Values ----

namespace {

// The handler is added before its first call, so that it is also called for what that call sets.
template <class A>
Connection AddAndCall(Signal<A>& listeners, Function<void(A)> handler, A now) {
    auto shared = Make<Function<void(A)>>(std::move(handler));
    auto connection = listeners.Connect([shared](A value) { (*shared)(value); });
    (*shared)(now);
    return connection;
}

}

Connection ObservableValue::Add(Function<void(const void*)> handler, const void* now) {
    return AddAndCall<const void*>(_values, std::move(handler), now);
}
Connection ObservableValue::AddEnumListener(Function<void(int)> handler) {
    return AddAndCall<int>(_numbers, std::move(handler), Number());
}
Connection ObservableValue::AddModelListener(Function<void(const Ref<Object>&)> handler) {
    return AddAndCall<const Ref<Object>&>(_objects, std::move(handler), GetValue());
}

void ObservableValue::Tell(const void* now) {
    if (_numbers.Empty() && _objects.Empty()) return _values.Raise(now);
    Weak<ObservableValue> alive(this);  // a listener may destroy this observable
    _values.Raise(now);
    if (alive && !_numbers.Empty()) _numbers.Raise(Number());
    if (alive && !_objects.Empty()) _objects.Raise(GetValue());
}

template class Observable<bool>;
template class Observable<int>;
template class Observable<float>;
template class Observable<Action<>>;

// ---- Events ----

void ObservableEvent::BindAdapter(ObservableBase& source) {
    auto* event = dynamic_cast<ObservableEvent*>(&source);
    if (!event) FailToFollow(source);
    ObservableEventAdapter::Bind(*this, *event);
}

}
