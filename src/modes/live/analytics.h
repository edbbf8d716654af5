// Reports live matches to analytics: each step between the two players, such as an invitation, and what the
// player taps on the way into a match.
#pragma once
#include "base/guid.h"
#include "base/ordered_map.h"
#include "modes/api/live_pvp_service.h"

namespace Lexaro {

class LiveMatches;
enum class LivePVPEndSessionContext : int32_t;
struct LivePVPInviteDto;
struct LivePVPInviteModel;
struct LivePVPSocialInteractionEvent;

class LiveAnalytics {
public:
    explicit LiveAnalytics(LiveMatches& live);

    // Reports a tap. If the tap leads into a match, it also counts as an invitation.
    void Publish(LivePVPUIAnalytics event);
    Text LastFunnel;  // the name of the last tap that led into a match

    void OnInviteSent();
    // Each session is only reported once, even if the program is restarted.
    void OnInviteReceived(const LivePVPInviteDto& invite, bool isPlayerAvailable);
    void OnInviteAnswered(const char* action, const LivePVPInviteModel& invite);
    void OnSessionStarted();
    void OnSessionEnded(
        LivePVPEndSessionContext reason, Guid sessionId = {});  // by default the current session

private:
    LivePVPSocialInteractionEvent CreateEvent(const char* action) const;

    LiveMatches& _live;
    LivePVPUIAnalytics _lastTap{}, _previousTap{};
    OrderedMap<Text, DateTime> _reportedInvites;  // when the reported invitations expire, by the session's id
};

}
