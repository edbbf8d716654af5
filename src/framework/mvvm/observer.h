// A view's link to one observable of a view model. Screen files set it: {"vm": "path:Type", "field": "_score"}. What the
// observable may be stands in the member's type; a file that ties it to any other is refused.
//
//   ObserverOf<Text, int> _text;
//   void OnEnabled() override {                                   // only the handler of the matching type is taken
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
    // its handlers stay its own
    Observer(const Observer& other) : Observer(other._target.Get(), other._propertyName) {}
    Observer& operator=(const Observer& other);

    ObservableBehaviour* Target() const { return _target.Get(); }
    const Text& PropertyName() const { return _propertyName; }
    bool HasObservable() const { return Find(); }

    // ---- Listening: one handler at a time, others are ignored until UnBind ----
    bool IsBound() const { return bool(_binding); }
    void UnBind() { _binding = {}; }

    void Bind(Function<void()> handler);  // an event
    template <class T, std::invocable<const T&> F>
    void Bind(F handler) {
        if (auto* value = Unbound<Observable<T>>()) _binding = value->AddListener(std::move(handler));
    }
    void BindEnum(Function<void(int)> handler);  // any enumeration
    // a number, an enumeration, a flag as 1 or 0
    void BindState(Function<void(int)> handler);
    void BindModel(Function<void(const Ref<Object>&)> handler);  // any value, as an object
    void BindList(Function<void(const ObservableListArgs<>&)> update);
    // First `bind` gets the list. `getView` is how others find an element's view.
    void BindList(Function<void(IObservableList&)> bind, Function<void(const ObservableListArgs<>&)> update,
        Function<ViewModel<>*(const Ref<Object>&)> getView, bool autoAdd);

    // ---- Reading and writing: nothing happens when the type is another ----
    template <class T>
    bool IsValue() const {
        return As<Observable<T>>();
    }
    template <class T>
    T GetValue() const {
        auto* value = As<Observable<T>>();
        return value ? value->Value() : T{};
    }
    Ref<Object> GetValue() const;
    template <class T>
    void Set(const T& value) {
        if (auto* observable = As<Observable<T>>()) observable->Set(value, true);
    }
    void InvokeAction();  // calls the action, raises the event
    template <class T>
    void InvokeAction(const T& value) {
        if (auto action = GetValue<Action<T>>()) action(value);
    }
    void Post(int value);  // calls, raises or sets what takes a number, a flag or an enumeration
    template <class T>
    void Post(const T& value) {
        InvokeAction(value);
        Set(value);
    }

    // A state as files write it: a number, a flag, or the name of a member of the observed enumeration. Throws FormatError.
    int StateOf(const Value& state) const;
    std::vector<int> StatesOf(const std::vector<Value>& states) const;

    static void Describe(PartFields& f);

protected:
    ObservableBase* Find() const;
    [[noreturn]] void Refuse(std::initializer_list<const std::type_info*> wanted) const;

private:
    void CheckLoaded() const;
    template <class O>
    O* As() const {
        return dynamic_cast<O*>(Find());
    }
    template <class O>
    O* Unbound() const {
        return _binding ? nullptr : As<O>();
    }

    Weak<ObservableBehaviour> _target;
    Text _propertyName;
    mutable Weak<ObservableBase> _observable;  // found at the first need
    Connection _binding;
};

// What an observer may be tied to, beside the types of values: ObservableEvent, IObservableList, ObservableValue for any
// value, and these.
struct AnyEnum {};
struct AnyPost {};  // what a view calls with a number, or with nothing: an event, an action, a flag, a number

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
    static bool Fits(ObservableBase& field) {
        if constexpr (std::same_as<T, AnyPost>) {
            return field.TakesPosts();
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
        auto* field = Find();
        if (field && !(Fits<Types>(*field) || ...)) Refuse({&typeid(Types)...});
    }
};

using StateObserver = ObserverOf<bool, int, AnyEnum>;  // for BindState
using ActionObserver = ObserverOf<Action<>, ObservableEvent>;  // for InvokeAction

}
