// Reports to analytics what the player does in the home lobby, in the friends list, in the new-game popup and
// in the tray at the end of a turn.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

class HomeLobbyAnalyticsModule : public IHomeLobbyAnalyticsModule {
public:
    void TrackPromotions(bool follow);  // starts or stops reporting taps on promotions

    void PublishButtonPressedEvent(
        const Text& interactionObject, const Text& flowName, const Text& screenSection) override;
    void TrackFriendsListShown() override;
    void TrackFriendsListClose() override;
    void TrackFriendsListOrderBy() override;
    void TrackFriendsListClickInviteFriends() override;
    void TrackNewGamesPopupShown() override;
    void TrackEottClosed() override;
    void TrackOpenFriendsListFromNewGamePopup() override;
    void TrackGameCardInteraction(
        const Text& flowName, const Text& cardType, const Text& sectionName, int position) override;

private:
    void Track(Text type, Text object, int flowOrder, Text flowName, Text section);

    int _friendsListFlowOrder = 0;  // number of the next event in this visit to the friends list
    AnalyticsModule _module;
    Connections _connections;
};

}
