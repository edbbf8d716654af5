// Requests to the server about single arena rooms. LexaroArenaService itself requests the list of rooms, and
// the standings of a room together with its tier.
#pragma once
#include "modes/api/records/arena.h"
#include "modes/api/records/leagues.h"
#include "platform/network/network_request_factory.h"

namespace Lexaro::ArenaRequests {

// Asks the server to notify the player when the room opens.
void EnableNotification(const Text& roomId, CallbackFor<void> callback);

// The rooms that the player has entered, with the player's score and rank in each.
void ListMyEntries(CallbackFor<SitAndGoEntriesResponse> callback,
    NetworkRequestPriority priority = NetworkRequestPriority::High);
void MyRoomEntry(const Text& roomId, CallbackFor<SitAndGoEntriesResponse> callback);

void GetLeaderboard(
    const Text& roomId, const Ref<LeaderboardRequest>& request, CallbackFor<LeaderboardResponse> callback);
void GetLeaderboard(
    const Text& roomId, int pageSize, LeaderboardLoadType type, CallbackFor<LeaderboardResponse> callback);
void GetFacebookFriendLeaderboard(GameType gameType, CallbackFor<LeaderboardResponse> callback);

}
