// Reports the steps of signing in.
#pragma once
#include "base/unicode.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// The event reports these names in lower case, so renaming an enumerator changes the reported
// data.
enum class LoginType : int32_t { Guest = 0, Siwa = 1, Facebook = 2 };
ENUM_NAMES(LoginType, Guest, Siwa, Facebook)

struct LoginFlowEvent : AnalyticsEvent {
    static constexpr const char *ACTION_SUCCESFUL = "login_successful", *ACTION_FAILED = "login_failed",
                                *ACTION_PRESS_BUTTON = "press_button";
    static constexpr const char *LOCATION_INITIAL_SCREEN = "initial_screen",
                                *LOCATION_CONFIRMATION_POPUP = "confirmation_popup",
                                *LOCATION_START_GAMES_POPUP = "start_multi_games_popup";
    // Action and Location accept any text. The constants above are the values offered for them,
    // but nothing here checks that one of them is used.
    Text Type, Action, Location;
    bool IsFirstLogin, FromConfirmationPopup;
    int ErrorCode;

    // The type is turned into its name at once, so Siwa is kept as "siwa". Without an error code,
    // the event carries 0.
    LoginFlowEvent(LoginType type, Text action, bool isFirstLogin, bool fromConfirmationPopup, Text location,
        int error = 0)
        : Type(ToLower(EnumName(type))),
          Action(std::move(action)),
          Location(std::move(location)),
          IsFirstLogin(isFirstLogin),
          FromConfirmationPopup(fromConfirmationPopup),
          ErrorCode(error) {}
    Text GetAnalyticsEventName() const override { return "login_flow"; }
    int GetPriority() const override { return PRIORITY_MEDIUM; }
    // Some keys differ from the field names: IsFirstLogin is sent as "initial_login". The error
    // code is included even when it is 0.
    Value::Map ToEventSpec() const override {
        return {{"login_type", Type}, {"action", Action}, {"initial_login", IsFirstLogin},
            {"from_confirmation_popup", FromConfirmationPopup}, {"error_code", ErrorCode},
            {"location", Location}};
    }
};

}
