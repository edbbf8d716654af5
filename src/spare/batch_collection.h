// Things that are to be sent together: so many at a time, or whatever has come within a while. A batch that did not arrive goes
// back to the front, and waits.
//
//   _events.Add(event);
//   if (auto batch = _events.Take(now)) Send(*batch);   // failed: _events.Revert(now)
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

template <class T>
class BatchCollection {
public:
    std::optional<TimeSpan> Period;  // one is due so long after the last
    size_t Amount = 0;  // one is due with so many; 0: any number will do
    TimeSpan RevertDelay;

    void Add(T element) { _waiting.push_back(std::move(element)); }

    std::optional<std::vector<T>> Take(DateTime now) {
        if (Period && !_lastTime) _lastTime = now;  // the first begins to wait
        const bool isTime = Period && now - *_lastTime >= *Period,
                   isEnough = Amount ? _waiting.size() >= Amount : !Period;
        if (_waiting.empty() || now < _delayedUntil || !(isTime || isEnough)) return std::nullopt;
        return TakeAll(now);
    }
    std::vector<T> TakeAll(DateTime now) {
        _lastTime = now;
        return _last = std::exchange(_waiting, {});
    }
    void Revert(DateTime now) {
        if (_last.empty()) return;
        _delayedUntil = now + RevertDelay;
        _waiting.insert(_waiting.begin(), _last.begin(), _last.end());
        _last.clear();
    }

private:
    std::vector<T> _waiting, _last;
    std::optional<DateTime> _lastTime;
    DateTime _delayedUntil;
};

}
