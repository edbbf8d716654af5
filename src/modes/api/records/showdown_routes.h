// The requests about showdowns.
#pragma once
#include "modes/api/records/showdown.h"
#include "platform/foundation/api/endpoint.h"

namespace Lexaro::Api {

// The first type is what the request sends and the second what comes back; void stands where
// nothing is sent. Each {} in a path is a place that the caller's values fill.
inline constexpr Endpoint<void, ShowdownOverviewResponse> ListShowdowns{Get, "showdown"};
inline constexpr Endpoint<ShowdownUpdatePreferencesRequest> SetShowdownPreferences{
    Post, "showdown/player/preferences"};
// Unlike the other paths under showdown/events, this one has no {}: the event is named by EventId
// in the body.
inline constexpr Endpoint<ShowdownStartRequest, ShowdownPlayerEventResponse> JoinShowdown{
    Post, "showdown/events/join"};
inline constexpr Endpoint<> AcknowledgeShowdown{Post, "showdown/events/{}/ack"};
inline constexpr Endpoint<void, ShowdownPlayerEventResponse> GetMyShowdown{Get, "showdown/events/{}/me"};
inline constexpr Endpoint<void, ShowdownEventStatusResponse> GetShowdownStatus{
    Get, "showdown/events/{}/status"};
// Has two places to fill, so the order of the values matters: first the one after events, then the
// one after reaction.
inline constexpr Endpoint<> ReactInShowdown{Post, "showdown/events/{}/reaction/{}"};
inline constexpr Endpoint<> DeclineShowdownBuyback{Post, "showdown/events/{}/decline-buyback"};
inline constexpr Endpoint<ShowdownClaimRewardsRequest, ShowdownClaimRewardsResponse> ClaimShowdownPrizes{
    Post, "showdown/events/{}/claim"};
inline constexpr Endpoint<> DebugShowdownStart{Post, "showdown/debug/{}/start"};
inline constexpr Endpoint<> DebugShowdownReset{Post, "showdown/debug/{}/reset"};
inline constexpr Endpoint<ShowdownDebugOpponentsScoreRequest> DebugShowdownScore{
    Post, "showdown/debug/{}/opponents-score"};

}
