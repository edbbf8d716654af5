// Analytics events that this game doesn't report.
#pragma once
#include "base/signal.h"
#include "sdk/analytics/analytics.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

struct DailyRewardCollectedEvent : MarketingEvent {
    int CurrentPrizeIndex = 0;

    Text GetAnalyticsEventName() const override { return "daily_reward_collected"; }
    Value::Map ToEventSpec() const override { return {{"current_prize_index", CurrentPrizeIndex}}; }
    Value GetDefaultValue() const override { return CurrentPrizeIndex; }
};

struct PushNotificationSentEvent : AnalyticsEvent {
    Text TpsId, Type, ContentId;
    int SenderId = 0, RecipientId = 0;
    std::optional<int> BadgeCount;

    Text GetAnalyticsEventName() const override { return "push_notification_sent_event"; }
    Value::Map ToEventSpec() const override {
        return {{"tps_id", TpsId}, {"sender_id", SenderId}, {"type", Type}, {"content_id", ContentId},
            {"recipient_id", RecipientId}, {"badge_count", BadgeCount}};
    }
};

}

namespace Corvane {

// A sequence of numbered steps that leads the player through several screens.
class IFunnel {
public:
    virtual ~IFunnel() = default;
    virtual Text FlowName() const = 0;
    virtual void IncrementFunnelOrder() = 0;
};

// Advances a funnel by one step whenever a screen or a tap is reported that belongs to the funnel's flow.
class FunnelTrackingService {
public:
    explicit FunnelTrackingService(IFunnel& funnel) : _funnel(funnel) {}
    Text FunnelName() const { return _funnel.FlowName(); }
    void IncrementFunnelOrder() { _funnel.IncrementFunnelOrder(); }

private:
    IFunnel& _funnel;
    Connection _reports =
        SdkService<Analytics>()->OnEvent.Connect([this](const Text& name, const Value::Map& event) {
            const Text flow = event.Get("flow_name").ToText();
            if (name == "sys.ui" && !flow.Empty() && flow == FunnelName()) IncrementFunnelOrder();
        });
};

}
