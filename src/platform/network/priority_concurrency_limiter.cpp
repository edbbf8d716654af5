#include "platform/network/priority_concurrency_limiter.h"

namespace Kindrel {

struct PriorityConcurrencyLimiter::Line {
    int max;
    int running = 0;
    std::vector<std::shared_ptr<Place>> waiting;  // in the order of their arrival

    void NotifyWaiters() {
        while (running < max && !waiting.empty()) {
            auto next = std::ranges::min_element(waiting, {}, &Place::urgency);
            (*next)->running = true;
            waiting.erase(next);
            ++running;
        }
    }
};

PriorityConcurrencyLimiter::PriorityConcurrencyLimiter(int maxConcurrency)
    : _line(std::make_shared<Line>(maxConcurrency)) {}

PriorityConcurrencyLimiter::Slot PriorityConcurrencyLimiter::Enter(int urgency) {
    auto place = std::make_shared<Place>(urgency, /*isRunning=*/false);
    _line->waiting.push_back(place);
    _line->NotifyWaiters();
    return Slot(_line, std::move(place));
}

PriorityConcurrencyLimiter::Slot::~Slot() {
    if (!_place) return;
    if (_place->running) {
        --_line->running;
    } else {
        std::erase(_line->waiting, _place);
    }
    _line->NotifyWaiters();
}

int PriorityConcurrencyLimiter::MaxConcurrency() const {
    return _line->max;
}
int PriorityConcurrencyLimiter::CurrentCount() const {
    return _line->running;
}

void PriorityConcurrencyLimiter::SetMaxConcurrency(int value) {
    // The server sets the limit. With 0, no request could be sent any more, not even the one for a new limit.
    _line->max = std::max(1, value);
    _line->NotifyWaiters();
}

}
