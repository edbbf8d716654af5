// A callable that is moved, never copied, so that it may own what it needs. Calling an empty one throws. One that is
// replaced or cleared while it runs goes when it returns.
#pragma once
#include "base/exception.h"

namespace Base {

namespace Detail {

// Shared only with calls under way. It counts its holders itself: a shared pointer for each lambda of the program would
// be a good part of the time that it takes to compile.
class HeldCall {
public:
    struct Call {
        virtual ~Call() = default;
        std::atomic<int> holders = 1;
    };

    explicit HeldCall(Call* call = nullptr) : _call(call) {}
    HeldCall(const HeldCall& other) : _call(other._call) {
        if (_call) _call->holders.fetch_add(1, std::memory_order_relaxed);
    }
    HeldCall(HeldCall&& other) noexcept : _call(std::exchange(other._call, nullptr)) {}
    HeldCall& operator=(HeldCall other) noexcept { return std::swap(_call, other._call), *this; }
    ~HeldCall() {
        if (_call) Release();
    }

    explicit operator bool() const { return _call != nullptr; }
    Call& operator*() const { return _call ? *_call : ThrowEmpty(); }

private:
    void Release();
    [[noreturn]] static Call& ThrowEmpty();
    Call* _call;
};

}

template <class Signature>
class Function;

template <class R, class... Args>
class Function<R(Args...)> {
    struct Call : Detail::HeldCall::Call {
        virtual R Run(Args... args) = 0;
    };
    template <class F>
    struct Of final : Call {
        F f;
        explicit Of(F&& from) : f(std::move(from)) {}
        explicit Of(const F& from) : f(from) {}
        R Run(Args... args) override {
            if constexpr (std::is_member_pointer_v<F>) return static_cast<R>(std::invoke(f, std::forward<Args>(args)...));
            else return static_cast<R>(f(std::forward<Args>(args)...));
        }
    };
    Detail::HeldCall _call;

public:
    Function() = default;
    Function(std::nullptr_t) {}
    Function(Function&&) noexcept = default;
    Function& operator=(Function&&) noexcept = default;
    template <class F>
        requires(!std::same_as<std::decay_t<F>, Function> && std::is_invocable_r_v<R, std::decay_t<F>&, Args...>)
    Function(F&& f) {
        if constexpr (requires { f == nullptr; }) {
            if (f == nullptr) return;
        }
        _call = Detail::HeldCall(new Of<std::decay_t<F>>(std::forward<F>(f)));
    }

    R operator()(Args... args) const {
        auto call = _call;
        return static_cast<Call&>(*call).Run(std::forward<Args>(args)...);
    }
    // The same for a caller that keeps the function as it is meanwhile: several times faster.
    R Run(Args... args) const { return static_cast<Call&>(*_call).Run(std::forward<Args>(args)...); }
    explicit operator bool() const { return bool(_call); }
    friend bool operator==(const Function& f, std::nullptr_t) { return !f._call; }
};

}
