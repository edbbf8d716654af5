// A callable that is moved, never copied, so that it may own what it needs. Calling an empty one throws. One that is
// replaced or cleared while it runs goes when it returns.
#pragma once
#include "base/holder.h"

namespace Base {

template <class Signature>
class Function;

// Whether an F can be called with Args, for an R. It's asked of each lambda: the plain call first, which costs the compiler least.
template <class F, class R, class... Args>
concept CallableFor =
    (std::is_void_v<R> && requires(F& f, Args&&... args) { f(static_cast<Args&&>(args)...); }) ||
    std::is_invocable_r_v<R, F&, Args...>;

// What functions of all signatures have in common.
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

    // before the callable: what that one's predecessor does as it goes may call this function
    void (*_run)() = nullptr;
    Holder _callable;  // shared only with calls under way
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
    // The same for a caller that keeps the function as it is meanwhile: several times faster.
    R Run(Args... args) const { return RunnerOf(*this)(_callable.Object(), std::forward<Args>(args)...); }
    // For whoever keeps functions without their signature, which must be this one.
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
