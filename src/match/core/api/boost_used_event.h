// The analytics events for the use of a booster.
#pragma once
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

struct BoostUsedEvent : GameAnalyticsEvent {
    Text BoostType;

    BoostUsedEvent(::Lexaro::GameType gameType, ::Lexaro::GameMode mode, Text boostType)
        : GameAnalyticsEvent(gameType, mode), BoostType(std::move(boostType)) {}
    Text GetAnalyticsEventName() const override { return "boost_used"; }
    Value::Map ToEventSpec() const override;
    std::vector<Text> GetEventIndices() const override;
    Value GetDefaultValue() const override { return BoostType; }
};

// The same event under the name that older collectors expect.
struct BoostUsedEventOld : BoostUsedEvent {
    using BoostUsedEvent::BoostUsedEvent;
    Text GetAnalyticsEventName() const override;
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName()}; }
};

}
