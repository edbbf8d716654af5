/*
 * Sends the server requests about arena rooms. Each function builds a route from Api and passes it
 * to INetworkRequestService with the caller's callback, which is moved along. Nothing is returned
 * or stored here, so a result reaches the caller only through that callback.
 */
#include "modes/arenas/requests.h"

#include "modes/api/records/arena_routes.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro::ArenaRequests {

void EnableNotification(const Text& roomId, CallbackFor<void> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::EnableArenaNotification(roomId), std::move(callback));
}

// The only request here whose priority the caller can choose; At puts it on the route before
// sending.
void ListMyEntries(CallbackFor<SitAndGoEntriesResponse> callback, NetworkRequestPriority priority) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListArenaEntries().At(priority), std::move(callback));
}

void MyRoomEntry(const Text& roomId, CallbackFor<SitAndGoEntriesResponse> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(Api::GetArenaEntry(roomId), std::move(callback));
}

void GetLeaderboard(
    const Text& roomId, const Ref<LeaderboardRequest>& request, CallbackFor<LeaderboardResponse> callback) {
    // The route takes the request first and the room id second, the reverse of this function's own
    // order.
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetArenaLeaderboard(request, roomId), std::move(callback));
}

void GetLeaderboard(
    const Text& roomId, int pageSize, LeaderboardLoadType type, CallbackFor<LeaderboardResponse> callback) {
    // Fills in just these two fields, so the rest of the request keeps its defaults, then sends it
    // through the overload above.
    auto request = Make<LeaderboardRequest>();
    request->PageSize = pageSize;
    request->LoadType = type;
    GetLeaderboard(roomId, request, std::move(callback));
}

void GetFacebookFriendLeaderboard(GameType gameType, CallbackFor<LeaderboardResponse> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetArenaFacebookLeaderboard(int(gameType)), std::move(callback));
}

}
