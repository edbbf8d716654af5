// What is reported of live matches: each step between two players, and what the player touches on the way into one.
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

    void Publish(LivePVPUIAnalytics event);  // those that lead into a match are an invitation, too
    Text LastFunnel;  // the last of these ways

    void OnInviteSent();
    // once for each session, on this device
    void OnInviteReceived(const LivePVPInviteDto& invite, bool isPlayerAvailable);
    void OnInviteAnswered(const char* action, const LivePVPInviteModel& invite);
    void OnSessionStarted();
    void OnSessionEnded(LivePVPEndSessionContext why, Guid sessionId = {});  // without an id, the current one

private:
    LivePVPSocialInteractionEvent Event(const char* action) const;

    LiveMatches& _live;
    LivePVPUIAnalytics _last{}, _before{};
    OrderedMap<Text, DateTime> _received;  // sessions, and when their invitations lapse
};

}
