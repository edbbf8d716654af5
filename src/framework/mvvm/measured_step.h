// Measures how long a scope takes, also in a routine, and however the scope is left. Telemetry events report
// the beginning and the end.
//
//   const MeasuredStep step("IAPService.Purchase");
//   _games->Initialize(Measured("Games", std::move(done)));  // until `done` is called
#pragma once
#include "base/answer.h"
#include "framework/mvvm/telemetry_events.h"

namespace Harbix {

class MeasuredStep {
public:
    explicit MeasuredStep(Text name, Text tag = "service") : _name(std::move(name)) {
        StartTelemetryProcessEvent::Raise(_name, std::move(tag));
    }
    ~MeasuredStep() { EndTelemetryProcessEvent::Raise(_name); }
    MeasuredStep(const MeasuredStep&) = delete;

private:
    const Text _name;
};

template <class... Args>
Answer<Args...> Measured(Text name, Answer<Args...> done) {
    return [step = std::make_unique<MeasuredStep>(std::move(name)), done = std::move(done)](
               Args... args) mutable {
        step.reset();
        done(std::forward<Args>(args)...);
    };
}

}
