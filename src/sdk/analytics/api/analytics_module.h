// Through which features report what the player sees and does.
//
//   _analytics.TrackUIEvent({.InteractionType = UIInteractionType::Tap, .InteractionObject = "back_button"});
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/event_priority.h"

namespace Harbix {

namespace UIScreenType {
inline constexpr std::string_view Screen = "screen", Popup = "pop-up";
}
namespace UIInteractionType {
inline constexpr std::string_view Load = "load", Tap = "tap", Scroll = "scroll";
}
namespace UIInteractionObjectCategory {
inline constexpr std::string_view Display = "display", Social = "social";
}

// A screen that was shown, or a control that was touched.
struct UIAnalyticsModel {
    Text ScreenId{}, ScreenName{}, ScreenType{}, ScreenCategory{}, ScreenSubcategory{};
    Text InteractionType{}, InteractionObject{};
    Text PreviousScreenId{}, PreviousScreenName{}, PreviousScreenCategory{};
    Text InteractionObjectCategory{};
    Text FlowName{};
    std::optional<int> FlowOrder{};
    Value::Map Parameters{};
    Text ScreenContent{}, ScreenSection{};
};

// Events for the collector. Parameters may be numbers, texts, dates, enumerations and bytes.
class IAnalyticsEventApi {
public:
    virtual ~IAnalyticsEventApi() = default;
    virtual void TrackCustomEvent(const Text& name, const Value::Map& parameters,
        Corvane::EventPriority = Corvane::EventPriority::High) = 0;
    virtual void TrackUI(const UIAnalyticsModel&) = 0;
    virtual void TrackPayment(const Value::Map&) = 0;
    virtual void TrackLevelUp(const Text& level) = 0;
    virtual void TrackAppOpen(const Text& deepLinkId) = 0;  // absent when no link opened it
    virtual void TrackFirstTimeExperienceFlow(const Value::Map& step) = 0;  // of a tutorial
    virtual void TrackDeviceProperty(const Text& name, const Value&) = 0;
};

class IScreenContextService : public virtual IBaseService {
public:
    virtual void FillInScreens(UIAnalyticsModel&) const = 0;  // the present one and the one before
};

class AnalyticsModule {
public:
    void Publish(const Object& dataEvent) const { _dataEvents->Publish(dataEvent); }
    void Publish(const UIAnalyticsModel& evt) const { _api->TrackUI(evt); }
    void TrackUIEvent(UIAnalyticsModel evt) const {  // wherever the player is
        _screens->FillInScreens(evt);
        Publish(evt);
    }

private:
    Service<IDataEventService> _dataEvents;
    Service<IAnalyticsEventApi> _api;
    Service<IScreenContextService> _screens;
};

}
