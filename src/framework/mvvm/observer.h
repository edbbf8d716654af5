// A view's link to one observable of a view model. The type of the member says which types the observable
// may have. Screen files set the link, and a link to an observable of another type is refused:
//
//   "_text": {"vm": "path:Type", "field": "_score"}
//
//   ObserverOf<Text, int> _text;
//   void OnEnabled() override {
//       // Only the handler that matches the observable's type is bound.
//       _text.Bind<Text>([this](const Text& text) { Show(text); });
//       _text.Bind<int>([this](int number) { Show(Concat(number)); });
//   }
//   void OnDisabled() override { _text.UnBind(); }
#pragma once
#include "base/value.h"
#include "engine/parts.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/mvvm/observable_list.h"

namespace Harbix {

class Observer {
public:
    Observer() = default;
    Observer(ObservableBehaviour* target, Text propertyName)
        : _target(target), _propertyName(std::move(propertyName)) {}
    // The copy refers to the same observable, but has no handler.
    Observer(const Observer& other) : Observer(other._target.Get(), other._propertyName) {}
    Observer& operator=(const Observer& other);

    ObservableBehaviour* Target() const { return _target.Get(); }
    const Text& PropertyName() const { return _propertyName; }
    bool HasObservable() const { return FindObservable(); }

    // ---- Listening ----
    // An Observer has at most one handler. Until UnBind, further Bind calls do nothing.
    bool IsBound() const { return bool(_binding); }
    void UnBind() { _binding = {}; }

    void Bind(Function<void()> handler);  // for an ObservableEvent
    template <class T, std::invocable<const T&> F>
    void Bind(F handler) {
        if (auto* value = UnboundAs<Observable<T>>()) _binding = value->AddListener(std::move(handler));
    }
    void BindEnum(Function<void(int)> handler);  // for a value of any enumeration
    // For an int, an enumeration, or a bool, which the handler gets as 1 or 0.
    void BindState(Function<void(int)> handler);
    void BindModel(Function<void(const Ref<Object>&)> handler);  // for any value, passed as an object
    void BindList(Function<void(const ObservableListArgs<>&)> update);
    // Calls `bind` once with the list, before any `update`. `getView` becomes
    // the list's ViewFinder, so that others can find an element's view. With
    // autoAdd, `update` is called at once with an INSERT for each element.
    void BindList(Function<void(IObservableList&)> bind, Function<void(const ObservableListArgs<>&)> update,
        Function<ViewModel<>*(const Ref<Object>&)> getView, bool autoAdd);

    // ---- Reading and writing ----
    // If the observable has another type, these do nothing, or return an empty value.
    template <class T>
    bool IsValue() const {
        return As<Observable<T>>();
    }
    template <class T>
    T GetValue() const {
        auto* value = As<Observable<T>>();
        return value ? value->Value() : T{};
    }
    // The value, or `otherwise` if the observer isn't linked to a value of this type.
    template <class T>
    T GetValueOr(T otherwise) const {
        return IsValue<T>() ? GetValue<T>() : otherwise;
    }
    Ref<Object> GetValue() const;
    template <class T>
    void Set(const T& value) {
        if (auto* observable = As<Observable<T>>()) observable->Set(value, true);
    }
    void InvokeAction();  // calls an Action<>, or raises an ObservableEvent
    template <class T>
    void InvokeAction(const T& value) {
        if (auto action = GetValue<Action<T>>()) action(value);
    }
    // Passes a number to the observable: sets a bool, an int or
    // an enumeration, calls an action, or raises an event.
    void Post(int value);
    template <class T>
    void Post(const T& value) {
        InvokeAction(value);
        Set(value);
    }

    // Converts a state from a screen file: a number, a bool, or the name of a member of the observed
    // enumeration. Throws FormatError if there is no such member.
    int StateOf(const Value& state) const;
    std::vector<int> StatesOf(const std::vector<Value>& states) const;

    static void Describe(PartFields& f);

protected:
    ObservableBase* FindObservable() const;
    [[noreturn]] void ThrowWrongType(std::initializer_list<const std::type_info*> expectedTypes) const;

private:
    void CheckLoaded() const;
    template <class O>
    O* As() const {
        return dynamic_cast<O*>(FindObservable());
    }
    // Null if a handler is bound already, or if the observable has another type.
    template <class O>
    O* UnboundAs() const {
        return _binding ? nullptr : As<O>();
    }

    Weak<ObservableBehaviour> _target;
    Text _propertyName;
    mutable Weak<ObservableBase> _observable;  // cached by Find
    Connection _binding;
};

// The types that an ObserverOf accepts besides the types of values: ObservableEvent, IObservableList,
// ObservableValue (for a value of any type), and these two.
struct AnyEnum {};
struct AnyPost {};  // whatever Post(int) can use: an event, an action, a bool, an int or an enumeration

// An Observer that can only be linked to an observable of one of these types.
template <class... Types>
class ObserverOf : public Observer {
public:
    using Observer::Observer;
    static void Describe(PartFields& f) {
        Observer::Describe(f);
        f.Check(&ObserverOf::CheckType);
    }

private:
    template <class T>
    static bool IsOfType(ObservableBase& field) {
        if constexpr (std::same_as<T, AnyPost>) {
            return field.CanPost();
        } else if constexpr (std::same_as<T, AnyEnum>) {
            auto* value = dynamic_cast<ObservableValue*>(&field);
            return value && value->IsEnum();
        } else if constexpr (std::derived_from<T, ObservableBase>) {
            return dynamic_cast<T*>(&field);
        } else {
            return dynamic_cast<Observable<T>*>(&field);
        }
    }
    void CheckType() const {
        auto* field = FindObservable();
        if (field && !(IsOfType<Types>(*field) || ...)) ThrowWrongType({&typeid(Types)...});
    }
};

using StateObserver = ObserverOf<bool, int, AnyEnum>;  // for BindState
using ActionObserver = ObserverOf<Action<>, ObservableEvent>;  // for InvokeAction

}
