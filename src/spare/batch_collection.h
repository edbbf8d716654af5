// Collects elements that are sent together in batches. A batch that couldn't be sent goes back to the front,
// and is sent again after a delay.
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
    // A batch is due when there are Amount elements, or when Period has passed since the last one. If neither
    // is set, a batch is always due.
    std::optional<TimeSpan> Period;
    size_t Amount = 0;
    TimeSpan RevertDelay;

    void Add(T element) { _waiting.push_back(std::move(element)); }

    // Returns the next batch if one is due.
    std::optional<std::vector<T>> Take(DateTime now) {
        if (Period && !_lastTime) _lastTime = now;  // the first period begins
        const bool isTime = Period && now - *_lastTime >= *Period;
        const bool isEnough = Amount ? _waiting.size() >= Amount : !Period;
        if (_waiting.empty() || now < _delayedUntil || !(isTime || isEnough)) return std::nullopt;
        return TakeAll(now);
    }
    std::vector<T> TakeAll(DateTime now) {
        _lastTime = now;
        _last = std::exchange(_waiting, {});
        return _last;
    }
    // Puts the last batch back.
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
