// Replacements for the analytics services in tests. They ignore all events.
#pragma once
#include "sdk/analytics/api/analytics_module.h"

namespace Harbix {

struct QuietAnalytics : IAnalyticsEventApi {
    void TrackCustomEvent(
        const Text& /*name*/, const Value::Map& /*parameters*/, Corvane::EventPriority) override {}
    void TrackUI(const UIAnalyticsModel&) override {}
    void TrackPayment(const Value::Map&) override {}
    void TrackLevelUp(const Text& /*level*/) override {}
    void TrackAppOpen(const Text& /*deepLinkId*/) override {}
    void TrackFirstTimeExperienceFlow(const Value::Map& /*step*/) override {}
    void TrackDeviceProperty(const Text& /*name*/, const Value&) override {}
};

struct QuietScreenContext : IScreenContextService {
    void FillInScreens(UIAnalyticsModel&) const override {}
};

}
