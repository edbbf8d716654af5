// A callback for the result of an operation. It is called at most once. If it is destroyed without a call,
// it reports a failure in the next frame, so that no caller waits forever.
//
//   void Shop::Buy(const Text& item, Answer<bool> bought) {
//       if (!CanAfford(item)) return bought(false);
//       _requests->SendNetworkRequest(Api::BuyItem(item),
//           [bought = std::move(bought)](const auto& answer) { bought(answer->IsSuccess); });
//   }
//   shop.Buy("Hat", [self = Weak(this)](bool isBought) { … });
#pragma once
#include "base/main_thread.h"

namespace Base {

// The value that reports a failure: false, null or empty. Can be specialised for types that need another.
template <class T>
struct FailedAnswer {
    static T Value() { return T{}; }
};

template <class... Args>
class Answer {
public:
    Answer() = default;  // calling it does nothing
    Answer(std::nullptr_t) {}
    template <class F>
        requires(!std::same_as<std::decay_t<F>, Answer> && CallableFor<std::decay_t<F>, void, Args...>)
    Answer(F&& f) : _function(std::forward<F>(f)) {}

    Answer(Answer&& other) noexcept : _function(std::exchange(other._function, nullptr)) {}
    Answer& operator=(Answer&& other) noexcept {
        Answer old(std::move(*this));
        _function = std::exchange(other._function, nullptr);
        return *this;
    }
    ~Answer() {
        if (_function) {
            MainThread::Post([f = std::move(_function)] { f(FailedAnswer<std::decay_t<Args>>::Value()...); });
        }
    }

    void operator()(Args... args) const {
        if (auto f = std::exchange(_function, nullptr)) f(std::forward<Args>(args)...);
    }

    explicit operator bool() const { return bool(_function); }
    void Forget() { _function = nullptr; }  // drops the callback without reporting a failure

private:
    mutable Function<void(Args...)> _function;
};

}
