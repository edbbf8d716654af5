// A function that an observable can hold, for example what a button does. Copies share the function.
//
//   _buy.Set({this, &ShopVM::Buy});                  // does nothing after the view model has been destroyed
//   _choose.Set([this](int index) { Choose(index); });
#pragma once
#include "base/function.h"
#include "base/object.h"

namespace Harbix {
using namespace Base;

template <class... Args>
class Action {
public:
    Action() = default;
    Action(std::nullptr_t) {}
    template <class F>
        requires(!std::same_as<std::decay_t<F>, Action> && CallableFor<std::decay_t<F>, void, Args...>)
    Action(F&& call) : _call(Make<Function<void(Args...)>>(std::forward<F>(call))) {}
    template <class C, class D>
        requires std::derived_from<C, D>
    Action(C* owner, void (D::*method)(Args...))
        : Action([owner = Weak<C>(owner), method](Args... args) {
              if (C* alive = owner.Get()) (alive->*method)(std::forward<Args>(args)...);
          }) {}

    explicit operator bool() const { return _call != nullptr; }
    // With this, an empty action also becomes an empty Function.
    friend bool operator==(const Action& action, std::nullptr_t) { return !action; }
    void operator()(Args... args) const {
        if (!_call) throw NullReference("An empty action was called");
        auto function = _call;  // keeps the function alive if the call replaces this action
        (*function)(std::forward<Args>(args)...);
    }

    // For views that only have a number. The action is called if it has no parameter, or one that can take
    // the number: a bool, an int or an enumeration.
    void CallWith(int number) const {
        if (!_call) return;
        if constexpr (sizeof...(Args) == 0) {
            (*this)();
        } else if constexpr (sizeof...(Args) == 1) {
            CallWithOne<std::decay_t<Args>...>(number);
        }
    }

private:
    template <class A>
    void CallWithOne(int number) const {
        if constexpr (std::same_as<A, bool>) {
            (*this)(number != 0);
        } else if constexpr (std::same_as<A, int> || std::is_enum_v<A>) {
            (*this)(A(number));
        }
    }
    Ref<Function<void(Args...)>> _call;
};

}
