// Lets several callers share one request: the first caller sends it, and the others wait for its result.
//
//   if (_lock.Acquire(callback)) Fetch([this](Ref<Thing> thing) { _lock.Release(thing); });
#pragma once
#include "base/date_time.h"
#include "base/function.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

template <class T>
class NetworkRequestLock {
public:
    static inline TimeSpan DefaultTimeout{0, 0, 30};

    // Returns true if the caller must fetch the result. If another caller has been fetching it for longer
    // than `timeout`, this one must do so, too.
    bool Acquire(Function<void(const T&)> callback, TimeSpan timeout = DefaultTimeout) {
        if (callback) _callbacks.push_back(std::move(callback));
        const bool isHeld = _acquiredAt && *_acquiredAt + timeout > DateTime::UtcNow();
        if (!isHeld) _acquiredAt = DateTime::UtcNow();
        return !isHeld;
    }
    // Restarts the timeout. Returns false if no caller is fetching the result.
    bool Extend() {
        if (_acquiredAt) _acquiredAt = DateTime::UtcNow();
        return _acquiredAt.has_value();
    }
    void Release(const T& result) {
        _acquiredAt.reset();
        for (auto& callback : std::exchange(_callbacks, {})) callback(result);
    }

private:
    std::optional<DateTime> _acquiredAt;
    std::vector<Function<void(const T&)>> _callbacks;
};

}
