// A signal that costs no more than a pointer until somebody listens: most observables are never heard.
#pragma once
#include "base/signal.h"

namespace Harbix {
using namespace Base;

template <class... Args>
class Listeners {
public:
    Connection Add(Function<void(Args...)> handler) {
        if (!_signal) _signal = std::make_unique<Signal<Args...>>();
        return _signal->Connect(std::move(handler));
    }
    void Raise(const std::type_identity_t<Args>&... args) const {
        if (_signal) _signal->Raise(args...);
    }
    void Clear() { _signal = nullptr; }  // a raise under way goes on
    bool Empty() const { return !_signal || _signal->Empty(); }

private:
    std::unique_ptr<Signal<Args...>> _signal;
};

}
