// Tells analytics that a new player has reached a step of a tutorial.
#pragma once
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// Fills its parameters once, in the constructor, so the game mode that counts is the one at the
// time the event is made, and ToEventSpec returns a copy of what was stored then.
struct FteFlowEvent : AnalyticsEvent {
    Value::Map parameters;

    // The mode decides only the tutorial's name. The flags for skipped, optional, branching and
    // already completed start as false whatever the caller passes.
    FteFlowEvent(
        int fteId, const Text& fteName, int step, const Text& stepName, int64_t seconds, bool complete)
        : parameters{{"tutorial_version", ""},
              {"tutorial_name",
                  Service<IStreamlineGameModeService>()->IsGameStreamlineMode() ? "ftue_streamline"
                                                                                : "ftue_modern"},
              {"step", step}, {"step_name", stepName}, {"duration", seconds}, {"skipped", false},
              {"is_optional", false}, {"is_branching", false}, {"fte_complete", complete},
              {"already_completed", false}, {"fte_id", fteId}, {"fte_name", fteName}} {}
    Text GetAnalyticsEventName() const override { return "sys.fte_flow"; }
    int GetPriority() const override { return PRIORITY_MEDIUM; }
    Value::Map ToEventSpec() const override { return parameters; }
};

}
