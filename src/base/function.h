// A callable like std::function, but one that is moved and never copied, so that it may own what it needs.
// Calling an empty Function throws. A Function may be replaced or cleared while it runs: the old callable is
// destroyed when the call returns.
#pragma once
#include "base/holder.h"

namespace Base {

template <class Signature>
class Function;

// Whether an F can be called with Args and returns an R. The compiler checks this for every lambda, so the
// check that costs it least comes first.
template <class F, class R, class... Args>
concept CallableFor =
    (std::is_void_v<R> && requires(F& f, Args&&... args) { f(static_cast<Args&&>(args)...); }) ||
    std::is_invocable_r_v<R, F&, Args...>;

// The part of Function that doesn't depend on the signature.
class AnyFunction {
public:
    AnyFunction() = default;
    AnyFunction(AnyFunction&&) noexcept = default;
    AnyFunction& operator=(AnyFunction&&) noexcept = default;

    explicit operator bool() const { return _callable.Object(); }
    friend bool operator==(const AnyFunction& f, std::nullptr_t) { return !f; }

private:
    template <class Signature>
    friend class Function;
    [[noreturn]] static void ThrowEmpty();

    // Declared before _callable, so that a move assigns it first: assigning _callable destroys the old
    // callable, whose destructor may call this function.
    void (*_run)() = nullptr;
    Holder _callable;  // shared only with calls that are running
};

template <class R, class... Args>
class Function<R(Args...)> : public AnyFunction {
    using Runner = R(void* callable, Args... args);

    template <class F>
    static R RunAs(void* callable, Args... args) {
        F& f = *static_cast<F*>(callable);
        if constexpr (std::is_member_pointer_v<F>) {
            return static_cast<R>(std::invoke(f, std::forward<Args>(args)...));
        } else {
            return static_cast<R>(f(std::forward<Args>(args)...));
        }
    }

public:
    Function() = default;
    Function(std::nullptr_t) {}
    Function(Function&&) noexcept = default;
    Function& operator=(Function&&) noexcept = default;
    template <class F>
        requires(!std::same_as<std::decay_t<F>, Function> && CallableFor<std::decay_t<F>, R, Args...>)
    Function(F&& f) {
        using Callable = std::decay_t<F>;
        if constexpr (requires { f == nullptr; }) {
            if (f == nullptr) return;
        }
        void* callable = ::new (Detail::Counted{Detail::Destroyer<Callable>()}) Callable(std::forward<F>(f));
        _callable = Holder(callable, callable);
        _run = reinterpret_cast<void (*)()>(&RunAs<Callable>);
    }

    R operator()(Args... args) const {
        auto callable = _callable;
        return RunnerOf(*this)(callable.Object(), std::forward<Args>(args)...);
    }
    // Like operator(), but several times faster. The function must not be replaced or cleared while it runs.
    R Run(Args... args) const { return RunnerOf(*this)(_callable.Object(), std::forward<Args>(args)...); }
    // Calls a function that is stored without its signature. It must have been made as a
    // Function<R(Args...)>.
    static R RunAny(const AnyFunction& f, Args... args) {
        return RunnerOf(f)(f._callable.Object(), std::forward<Args>(args)...);
    }

private:
    static Runner* RunnerOf(const AnyFunction& f) {
        if (!f) ThrowEmpty();
        return reinterpret_cast<Runner*>(f._run);
    }
};

}
