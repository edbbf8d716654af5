// The requests about arenas, leagues and masters.
#pragma once
#include "metagame/api/records/metagame_objects.h"
#include "metagame/api/records/progression.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/api/endpoint.h"

namespace Lexaro::Api {

inline constexpr Endpoint<void, SitAndGoTiersResponse> ListArenas{Get, "sitandgo/tiers"};
inline constexpr Endpoint<TierWithLeaderboardRequest, TierWithLeaderboardResponse> GetArenaStandings{
    Post, "sitandgo/tiers/{}/rooms/{}/tier_leaderboard"};
inline constexpr Endpoint<> HideArenaEntry{Post, "sitandgo/me/entries/{}/hide"};
inline constexpr Endpoint<void, SitAndGoEntriesResponse> ListArenaEntries{Get, "sitandgo/me/entries"};
inline constexpr Endpoint<void, SitAndGoEntriesResponse> GetArenaEntry{Get, "sitandgo/me/entries/{}"};
inline constexpr Endpoint<LeaderboardRequest, LeaderboardResponse> GetArenaLeaderboard{
    Post, "sitandgo/rooms/{}/leaderboard"};
inline constexpr Endpoint<void, LeaderboardResponse> GetArenaFacebookLeaderboard{
    Get, "sitandgo/games/{}/leaderboard/friends/facebook"};
inline constexpr Endpoint<> EnableArenaNotification{Get, "sitandgo/rooms/{}/notification"};

inline constexpr Endpoint<void, LeagueTiersManifest> ListLeagueTiers{Get, "leagues"};
inline constexpr Endpoint<void, LeagueLeaderboardResponse> GetLeagueStandings{Get, "leagues/leaderboard"};
inline constexpr Endpoint<void, LeagueProgressionDto> GetLeagueStatus{Get, "leagues/status"};
inline constexpr Endpoint<void, LeagueRolloverResponse> RollLeagueOver{Post, "leagues/rollover"};
inline constexpr Endpoint<void, LeagueRolloverResponse> DebugLeagueRollover{Post, "leagues/debug/rollover"};
inline constexpr Endpoint<void, LeagueProgressionDto> DebugLeagueGrant{Put, "leagues/debug/grant"};
inline constexpr Endpoint<void, LeagueLeaderboardResponse> DebugLeagueFill{Put, "leagues/debug/fill"};

inline constexpr Endpoint<AutoExchangeRequest> ExchangeMastersTiles{Post, "masters/auto-exchange"};

}
