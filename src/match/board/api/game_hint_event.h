// An analytics event: a hint about the laid tiles has appeared or disappeared.
#pragma once
#include "match/core/api/enums/turns.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/domain_events.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

struct GameHintDataEvent : AnalyticsEvent {
    enum class VisualStates : int32_t { HIDE = 0, SHOW = 1 };

    PlayWordStatus TurnState{};
    VisualStates VisualState{};
    double DeltaSeconds = 0;  // since the first event of this kind

    static void Raise(PlayWordStatus turnState, VisualStates visualState) {
        const DateTime now = Clock::Instance()->ServerTime();
        // Set once, by the first call, and then kept for the life of the process, across matches
        // and for both SHOW and HIDE. If calls come at 10 s, 14.5 s and 20 s, they report 0, 4.5
        // and 10. Copying `now` makes the first difference exactly zero.
        static const DateTime first = now;
        GameHintDataEvent event;
        event.TurnState = turnState;
        event.VisualState = visualState;
        event.DeltaSeconds = (now - first).TotalSeconds();
        DomainEvents::Raise(event);
    }

    Text GetAnalyticsEventName() const override { return "game_hint"; }
    Value::Map ToEventSpec() const override {
        // The states are sent as text, so renaming an enumerator of PlayWordStatus changes the
        // data that is reported.
        return {{"turn_state", EnumName(TurnState)},
            {"visual_state", VisualState == VisualStates::SHOW ? "SHOW" : "HIDE"},
            {"delta_seconds", DeltaSeconds}};
    }
};

}
