// Tells whoever measures how long a scope takes, a routine's too, however it ends.
//
//   const MeasuredStep step("IAPService.Purchase");
#pragma once
#include "framework/mvvm/telemetry_events.h"

namespace Harbix {

class MeasuredStep {
public:
    explicit MeasuredStep(Text name, Text tag = "service") : _name(std::move(name)) { StartTelemetryProcessEvent::Raise(_name, std::move(tag)); }
    ~MeasuredStep() { EndTelemetryProcessEvent::Raise(_name); }
    MeasuredStep(const MeasuredStep&) = delete;

private:
    const Text _name;
};

}
