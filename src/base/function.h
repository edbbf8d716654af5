// A callable that is moved, never copied, so that it may own what it needs. Calling an empty one throws. One that is
// replaced or cleared while it runs goes when it returns.
#pragma once
#include "base/exception.h"

namespace Base {

template <class Signature>
class Function;

template <class R, class... Args>
class Function<R(Args...)> {
    struct Call {
        virtual ~Call() = default;
        virtual R Run(Args... args) = 0;
    };
    template <class F>
    struct Of final : Call {
        F f;
        explicit Of(F&& from) : f(std::move(from)) {}
        explicit Of(const F& from) : f(from) {}
        R Run(Args... args) override {
            if constexpr (std::is_void_v<R>) {
                std::invoke(f, std::forward<Args>(args)...);
            } else {
                return std::invoke(f, std::forward<Args>(args)...);
            }
        }
    };
    std::shared_ptr<Call> _call;  // shared only with calls under way

public:
    Function() = default;
    Function(std::nullptr_t) {}
    Function(Function&&) noexcept = default;
    Function& operator=(Function&&) noexcept = default;
    template <class F>
        requires(!std::same_as<std::decay_t<F>, Function> && std::is_invocable_r_v<R, std::decay_t<F>&, Args...>)
    Function(F&& f) {
        using D = std::decay_t<F>;
        if constexpr (requires { f == nullptr; }) {
            if (f == nullptr) return;
        }
        _call = std::make_shared<Of<D>>(std::forward<F>(f));
    }

    R operator()(Args... args) const {
        if (!_call) throw NullReference("An empty function was called");
        auto call = _call;
        return call->Run(std::forward<Args>(args)...);
    }
    // The same for a caller that keeps the function as it is meanwhile: several times faster.
    R Run(Args... args) const {
        if (!_call) throw NullReference("An empty function was called");
        return _call->Run(std::forward<Args>(args)...);
    }
    explicit operator bool() const { return _call != nullptr; }
    friend bool operator==(const Function& f, std::nullptr_t) { return !f._call; }
};

}
