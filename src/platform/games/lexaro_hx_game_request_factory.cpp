/*
 * Builds the requests for creating, reading and playing one game, and leaves the queueing to the
 * caller. The methods pick a route and a body and pass them to the shared
 * LexaroNetworkRequestFactory, whose type argument decides what record the callback gets.
 */
#include "platform/games/lexaro_hx_game_request_factory.h"

#include "rules/board/api/constants/metadata_keys.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

using Factory = LexaroHxGameRequestFactory;
using Config = NetworkRequestConfig;

// Anybody who is in a room is looked for there.
static Text CreationRoute(const LexaroGameCreateRequest& request) {
    constexpr int anybody = -1;
    // Both conditions must hold for the room's route: a GameRoom start with opponent -1 and room
    // 12 gives "game_room/12/match", but with opponent 7 it gives "hxgame".
    if (request.StartContext != StartContext::GameRoom || request.OpponentUserId() != anybody) return "hxgame";
    return Concat("game_room/", request.Metadata.Get("GameRoomId", "-1"), "/match");
}

Factory::Request Factory::CreateGameCreationRequest(Ref<LexaroGameCreateRequest> request, GameCallback callback) {
    // The route is read from the request itself, so the request can't be null.
    return _requests->CreateNetworkRequest<GameDetailDto>(Config::Post(CreationRoute(*request), request), std::move(callback));
}
Factory::Request Factory::GetOrCreateGameRequest(const Text& endPoint, Ref<LexaroGameCreateRequest> request, ResponseCallbackOf<GetOrCreateGameResponse> callback) {
    return _requests->CreateNetworkRequest<GetOrCreateGameResponse>(Config::Post(endPoint, request), std::move(callback));
}
Factory::Request Factory::GetGameRequest(const Text& endPoint, GameCallback callback) {
    return _requests->CreateNetworkRequest<GameDetailDto>(Config::Get(endPoint), std::move(callback));
}

Factory::Request Factory::CreateGetGameRequest(const Text& gameId, GameCallback callback, bool fromGameUpdate) {
    auto config = Config::Get("hxgame/" + gameId);
    // The parameter is left out when false, not sent as "false".
    if (fromGameUpdate) config.AddParameter("fromGameUpdate", "true");
    return _requests->CreateNetworkRequest<GameDetailDto>(std::move(config), std::move(callback));
}
Factory::Request Factory::CreatePlayTurnRequest(const Text& gameId, Ref<ProcessEventsRequest> turn, GameCallback callback) {
    // CreateGetGameRequest uses the same path; Post with a body is what makes this a turn.
    return _requests->CreateNetworkRequest<GameDetailDto>(Config::Post("hxgame/" + gameId, turn), std::move(callback));
}
Factory::Request Factory::CreateShowGameResultsRequest(const Text& gameId, GameCallback callback) {
    return _requests->CreateNetworkRequest<GameDetailDto>(Config::Get(Concat("hxgame/", gameId, "/showgameresults")), std::move(callback));
}
Factory::Request Factory::CreateNudgeRequest(const Text& gameId, ResponseCallback callback) {
    return _requests->CreateNetworkRequest(Config::Get(Concat("hxgame/", gameId, "/nudge")), std::move(callback));
}

}
