// What the server tells about single arena rooms. LexaroArenaService has their list, and the standings with their tier.
#pragma once
#include "modes/api/records/arena.h"
#include "modes/api/records/leagues.h"
#include "platform/network/network_request_factory.h"

namespace Lexaro::ArenaRequests {

void EnableNotification(const Text& roomId, CallbackFor<void> callback);  // of the room's start

// The caller's rooms, with what he has reached in them.
void ListMyEntries(CallbackFor<SitAndGoEntriesResponse> callback,
    NetworkRequestPriority priority = NetworkRequestPriority::High);
void MyRoomEntry(const Text& roomId, CallbackFor<SitAndGoEntriesResponse> callback);

void GetLeaderboard(
    const Text& roomId, const Ref<LeaderboardRequest>& request, CallbackFor<LeaderboardResponse> callback);
void GetLeaderboard(
    const Text& roomId, int pageSize, LeaderboardLoadType type, CallbackFor<LeaderboardResponse> callback);
void GetFacebookFriendLeaderboard(GameType gameType, CallbackFor<LeaderboardResponse> callback);

}
