// AnalyticsModule, with which features report what the player sees and does.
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

// Describes a screen that was shown, or a control that the player has used.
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

// Sends events to the collector. Parameters may be numbers, texts, dates, enumerations and bytes.
class IAnalyticsEventApi {
public:
    virtual ~IAnalyticsEventApi() = default;
    virtual void TrackCustomEvent(const Text& name, const Value::Map& parameters,
        Corvane::EventPriority = Corvane::EventPriority::High) = 0;
    virtual void TrackUI(const UIAnalyticsModel&) = 0;
    virtual void TrackPayment(const Value::Map&) = 0;
    virtual void TrackLevelUp(const Text& level) = 0;
    virtual void TrackAppOpen(const Text& deepLinkId) = 0;  // absent if the program wasn't opened by a link
    virtual void TrackFirstTimeExperienceFlow(const Value::Map& step) = 0;  // a step of a tutorial
    virtual void TrackDeviceProperty(const Text& name, const Value&) = 0;
};

class IScreenContextService : public virtual IBaseService {
public:
    virtual void FillInScreens(UIAnalyticsModel&) const = 0;  // the current screen and the previous one
};

class AnalyticsModule {
public:
    void Publish(const Object& dataEvent) { _dataEvents->Publish(dataEvent); }
    void Publish(const UIAnalyticsModel& evt) { _api->TrackUI(evt); }
    // Adds the screen that the player is on.
    void TrackUIEvent(UIAnalyticsModel evt) {
        _screens->FillInScreens(evt);
        Publish(evt);
    }

private:
    Service<IDataEventService> _dataEvents;
    Service<IAnalyticsEventApi> _api;
    Service<IScreenContextService> _screens;
};

}
