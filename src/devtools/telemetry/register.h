// The feature that measures and reports how the client runs.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature TelemetryFeature;

}
