// Reports the steps of new players to analytics.
#pragma once
#include "education/api/onboarding_analytics.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

// LexaroOnboardingService makes a new one in Init(). The screens have to share that object, since
// it holds the order of the connect taps; a second one would begin at 1 again.
class OnboardingAnalyticsController final : public IOnboardingAnalyticsController {
public:
    // caseNumber is the index of the variant and is reported as variant_id.
    void TrackAbtestAssignment(int userId, int caseNumber) override;

    void TrackAuthGateFacebookFriendsClick() override;
    void TrackAuthGateFacebookFriendsClickFromConfirmationPopup() override;
    void TrackAuthGateFacebookGuestClick() override;
    void TrackAuthGateFacebookGuestClickFromConfirmationPopup() override;
    void TrackFacebookPopupClose() override;
    void TrackFacebookPopupAccept() override;

    void TrackStartGamesPopup() override;
    void TrackStartGamesPopupWithFacebook() override;
    void TrackStartGamesPopupClose() override;
    void TrackStartGamesPopupLater() override;
    void TrackStartGamesPopupWithFacebookClose() override;
    // positions is reported unchanged, as the content of the screen.
    void TrackStartGamesPopupAccept(int count, const Text& positions) override;
    void TrackStartGamesPopupWithFacebookAccept(int count) override;
    void TrackStartGamesPopupWithFacebookConnect() override;

    void TrackDontMissATurnPopup() override;
    void TrackDontMissATurnPopupClose() override;
    void TrackDontMissATurnPopupAccept() override;
    void TrackNotificationsPopup() override;
    void TrackNotificationsPopupClose() override;
    void TrackNotificationsPopupAccept() override;

private:
    // Describes a tap on the way to a connected account. Each of these taps gets the next flow order.
    UIAnalyticsModel DescribeNextConnectTap(Text object, Text content = "");

    // The order of the latest connect tap, or 0 before the first. Nothing resets it, so the
    // numbers grow across screens for as long as this object lives.
    int _facebookConnectFlowOrder = 0;
    AnalyticsModule _analytics;
};

}
