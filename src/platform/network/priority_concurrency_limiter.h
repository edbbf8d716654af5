// How many run at once, and who is next when one ends: the most urgent, of those the first that came.
//
//   auto slot = co_await _limiter.Enter(urgency);   // given back when it goes
#pragma once
#include "base/exception.h"

namespace Kindrel {

class PriorityConcurrencyLimiter {
    struct Line;
    struct Place {
        int urgency;  // 0 goes first
        bool running;
    };

public:
    explicit PriorityConcurrencyLimiter(int maxConcurrency);

    // First a place in the line, then a slot.
    class Slot {
    public:
        Slot(Slot&&) = default;
        ~Slot();
        bool Ready() const { return _place->running; }
        Slot Result() { return std::move(*this); }

    private:
        friend PriorityConcurrencyLimiter;
        Slot(std::shared_ptr<Line> line, std::shared_ptr<Place> place)
            : _line(std::move(line)), _place(std::move(place)) {}
        std::shared_ptr<Line> _line;
        std::shared_ptr<Place> _place;
    };
    Slot Enter(int urgency);

    int MaxConcurrency() const;
    void SetMaxConcurrency(int value);  // what runs goes on
    int CurrentCount() const;

private:
    std::shared_ptr<Line> _line;  // a slot may outlive the limiter
};

}
