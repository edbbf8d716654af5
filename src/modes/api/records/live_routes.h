// The requests about live matches.
#pragma once
#include "modes/api/records/live_pvp.h"
#include "platform/foundation/api/endpoint.h"
#include "rules/play/api/records/game.h"

namespace Lexaro::Api {

// Invites the opponent to a live match, or accepts the opponent's invitation.
inline constexpr Endpoint<LivePVPOpenSessionRequest, LivePVPOpenSessionResponse> OpenLiveMatch{
    Post, "livepvp"};
inline constexpr Endpoint<LivePVPInviteAnswerRequest> AnswerLiveInvitation{Post, "livepvp/answer"};
inline constexpr Endpoint<LivePVPLeaveSessionRequest> LeaveLiveMatch{Post, "livepvp/leave"};
inline constexpr Endpoint<LivePVPStateRequest, LivePVPStateResponse> ListLiveMatches{Post, "livepvp/state"};
// Searches for an opponent, which can take several seconds.
inline constexpr Endpoint<LivePVPMatchMeRequest, GameDetailDto> FindLiveMatch{Post, "livepvp/match-me"};

}
