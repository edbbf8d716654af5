// Reports to analytics how a new player signs in and answers the first popups. This base class reports
// nothing.
#pragma once
#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class IOnboardingAnalyticsController {
public:
    virtual ~IOnboardingAnalyticsController() = default;
    virtual void TrackAbtestAssignment(int /*userId*/, int /*caseNumber*/) {}

    // ---- The sign-in gate ----
    virtual void TrackAuthGateFacebookFriendsClick() {}
    virtual void TrackAuthGateFacebookFriendsClickFromConfirmationPopup() {}
    virtual void TrackAuthGateFacebookGuestClick() {}
    virtual void TrackAuthGateFacebookGuestClickFromConfirmationPopup() {}
    virtual void TrackFacebookPopupClose() {}
    virtual void TrackFacebookPopupAccept() {}

    // ---- The popup that starts several games at once ----
    virtual void TrackStartGamesPopup() {}
    virtual void TrackStartGamesPopupWithFacebook() {}
    virtual void TrackStartGamesPopupClose() {}
    virtual void TrackStartGamesPopupLater() {}
    virtual void TrackStartGamesPopupWithFacebookClose() {}
    virtual void TrackStartGamesPopupAccept(int /*count*/, const Text& /*positions*/) {}
    virtual void TrackStartGamesPopupWithFacebookAccept(int /*count*/) {}
    virtual void TrackStartGamesPopupWithFacebookConnect() {}

    // ---- The popup that suggests notifications, and the system's question ----
    virtual void TrackDontMissATurnPopup() {}
    virtual void TrackDontMissATurnPopupClose() {}
    virtual void TrackDontMissATurnPopupAccept() {}
    virtual void TrackNotificationsPopup() {}
    virtual void TrackNotificationsPopupClose() {}
    virtual void TrackNotificationsPopupAccept() {}
};

}
