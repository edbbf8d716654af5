// Values that report their changes. Models and view models keep their state in observables, and views find
// these by field name.
//
//   Observable<int> _score;
//   _score.Set(7);
//   // Called at once with 7, and then for each change.
//   _connections += _score.AddListener([this](int score) { … });
//
// Numbers, bools and enumerations report a Set only if the value has changed, all other types report every
// Set. Observables may be used only on the main thread.
#pragma once
#include "base/enum_names.h"
#include "base/signal.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/boxed.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// What a view model offers by name: a value, an event or a list.
class ObservableBase : public Object, public Tracked {
public:
    ObservableBase(const ObservableBase&) = delete;

    // An observable follows at most one other, until UnBindAdapter is called or the observable is destroyed.
    // The source must have the same type, otherwise this throws InvalidArgument.
    virtual void BindAdapter(ObservableBase& source) = 0;
    // Keeps connections that make this observable follow another one in some other way.
    void BindAdapter(Connection binding, Connection back = {});
    virtual void UnBindAdapter();
    bool HasAdapter() const { return !_adapter.Empty(); }

    virtual void RemoveObservers() = 0;
    virtual void Dispose();  // removes all listeners and stops following; the observable stays usable

    virtual Ref<Object> GetValue() const { return nullptr; }
    // For views that only have a number: sets the value, calls the action or raises the event.
    virtual void Post(int number) { (void)number; }
    virtual bool CanPost() const { return false; }  // whether Post has an effect

protected:
    ObservableBase() = default;
    [[noreturn]] void ThrowCannotFollow(const ObservableBase& source) const;

private:
    Connections _adapter;
};

// The part of an Observable that doesn't depend on the type of its value.
class ObservableValue : public ObservableBase {
public:
    // Like Observable::AddListener, for callers who don't know the type. The first one passes an enumeration
    // as its number, the second one passes any value as an object.
    Connection AddEnumListener(Function<void(int)> handler);
    Connection AddModelListener(Function<void(const Ref<Object>&)> handler);
    virtual bool IsEnum() const = 0;
    virtual const EnumTable* EnumNames() const { return nullptr; }  // null if the value has no named members

    void RemoveObservers() override {
        _valueListeners.Clear();
    }  // only those added by Observable::AddListener

protected:
    virtual int EnumNumber() const = 0;
    // `now` and what the handler receives point to a value whose type only Observable<T> knows.
    Connection AddValueListener(Function<void(const void*)> handler, const void* now);
    void NotifyListeners(const void* now);
    bool HasListeners() const {
        return !_valueListeners.Empty() || !_enumListeners.Empty() || !_modelListeners.Empty();
    }

private:
    Signal<const void*> _valueListeners;
    Signal<int> _enumListeners;
    Signal<const Ref<Object>&> _modelListeners;
};

template <class T>
class Observable : public ObservableValue {
public:
    Observable() = default;
    explicit Observable(T value) : _value(std::move(value)) {}

    const T& Value() const { return _value; }
    operator const T&() const { return _value; }

    void Set(T value, bool forceSet = false) {
        bool changed = true;
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
            changed = forceSet || !Same(_value, value);
        }
        _value = std::move(value);
        if (changed) RaiseChange();
    }
    // Each listener gets the value from the beginning of this call. If a listener sets another value, all
    // listeners get that value first.
    void RaiseChange() {
        if (!HasListeners()) return;
        const T now = _value;
        NotifyListeners(&now);
    }

    template <class F>
        requires std::invocable<F&, const T&>
    Connection AddListener(F handler) {
        const T now = _value;
        return AddValueListener([handler = std::move(handler)](
                                    const void* value) mutable { handler(*static_cast<const T*>(value)); },
            &now);
    }

    using ObservableBase::BindAdapter;
    void BindAdapter(ObservableBase& source) override;
    bool IsEnum() const override { return std::is_enum_v<T>; }
    const EnumTable* EnumNames() const override {
        if constexpr (NamedEnum<T>) {
            return &EnumNamesOf(T{});
        } else {
            return nullptr;
        }
    }
    Ref<Object> GetValue() const override { return Boxing<T>::Box(_value); }
    void Post(int number) override {
        if constexpr (std::is_enum_v<T>) {
            Set(T(number));
        } else if constexpr (std::same_as<T, bool>) {
            Set(number != 0, true);
        } else if constexpr (std::same_as<T, int>) {
            Set(number, true);
        } else if constexpr (requires { _value.CallWith(number); }) {
            _value.CallWith(number);
        }
    }
    bool CanPost() const override {
        return std::is_enum_v<T> || std::same_as<T, bool> || std::same_as<T, int> ||
            requires(T value) { value.CallWith(0); };
    }

protected:
    int EnumNumber() const override {
        if constexpr (std::is_enum_v<T>) {
            return int(_value);
        } else {
            return 0;
        }
    }

private:
    T _value{};
};

// An event without a value. Its listeners are called when it is raised, but not when they are added.
class ObservableEvent : public ObservableBase {
public:
    void Raise() const { _listeners.Raise(); }
    Connection AddListener(Function<void()> handler) { return _listeners.Connect(std::move(handler)); }
    bool HasObservers() const { return !_listeners.Empty(); }

    using ObservableBase::BindAdapter;
    void BindAdapter(ObservableBase& source) override;
    void RemoveObservers() override { _listeners.Clear(); }
    void Post(int) override { Raise(); }
    bool CanPost() const override { return true; }

private:
    Signal<> _listeners;
};

// ---- One observable follows another ----
// The listener follows the source until it is unbound, bound to another source or destroyed.

namespace ObservableTAdapter {

// The listener reports whenever the source does, even if the value is the same.
template <class T>
void Bind(Observable<T>& listener, Observable<T>& source) {
    // Otherwise an old source that also follows the listener would take over the new source's value.
    listener.UnBindAdapter();
    listener.BindAdapter(source.AddListener([&listener](const T& value) { listener.Set(value, true); }));
}

// Both follow each other. The source reports each of its changes twice, because the listener sets the value
// back.
template <class T>
void BindTwoWay(Observable<T>& listener, Observable<T>& source) {
    listener.UnBindAdapter();
    auto forward = source.AddListener([&listener](const T& value) {
        if (!Same(listener.Value(), value)) listener.Set(value, true);
    });
    auto backward = listener.AddListener([source = Weak<Observable<T>>(&source)](const T& value) {
        if (source) source->Set(value, true);
    });
    listener.BindAdapter(std::move(forward), std::move(backward));
}

}

namespace ObservableTConverter {

template <class T, class S, std::invocable<const S&> F>
void Bind(Observable<T>& listener, Observable<S>& source, F converter) {
    listener.UnBindAdapter();
    listener.BindAdapter(source.AddListener(
        [&listener, converter = std::move(converter)](const S& value) { listener.Set(converter(value)); }));
}

}

namespace ObservableEventAdapter {

inline void Bind(ObservableEvent& listener, ObservableEvent& source) {
    listener.BindAdapter(source.AddListener([&listener] { listener.Raise(); }));
}

}

template <class T>
void Observable<T>::BindAdapter(ObservableBase& source) {
    auto* typedSource = dynamic_cast<Observable*>(&source);
    if (!typedSource) ThrowCannotFollow(source);
    ObservableTAdapter::Bind(*this, *typedSource);
}

extern template class Observable<bool>;
extern template class Observable<int>;
extern template class Observable<float>;
extern template class Observable<Action<>>;

}
