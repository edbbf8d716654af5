// What the server is asked about matches in which both players are there.
#pragma once
#include "modes/api/records/live_pvp.h"
#include "platform/foundation/api/endpoint.h"
#include "rules/play/api/records/game.h"

namespace Lexaro::Api {

// invites the other, or joins him
inline constexpr Endpoint<LivePVPOpenSessionRequest, LivePVPOpenSessionResponse> OpenLiveMatch{
    Post, "livepvp"};
inline constexpr Endpoint<LivePVPInviteAnswerRequest> AnswerLiveInvitation{Post, "livepvp/answer"};
inline constexpr Endpoint<LivePVPLeaveSessionRequest> LeaveLiveMatch{Post, "livepvp/leave"};
inline constexpr Endpoint<LivePVPStateRequest, LivePVPStateResponse> ListLiveMatches{Post, "livepvp/state"};
// takes a few seconds
inline constexpr Endpoint<LivePVPMatchMeRequest, GameDetailDto> FindLiveMatch{Post, "livepvp/match-me"};

}
