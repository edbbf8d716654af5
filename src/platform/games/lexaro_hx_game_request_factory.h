// The requests about one game.
#pragma once
#include "platform/games/lexaro_network_request_factory.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

// Methods with an endPoint take the whole route from the caller; those with a gameId build it
// around the id. The callbacks get the game as the server returns it, except in
// GetOrCreateGameRequest, which has its own answer record, and in the nudge, which has no typed
// one.
class LexaroHxGameRequestFactory {
public:
    using Request = Ref<NetworkRequest>;
    using GameCallback = ResponseCallbackOf<GameDetailDto>;

    // The request must not be null.
    Request CreateGameCreationRequest(Ref<LexaroGameCreateRequest> request, GameCallback callback);
    Request GetOrCreateGameRequest(const Text& endPoint, Ref<LexaroGameCreateRequest> request, ResponseCallbackOf<GetOrCreateGameResponse> callback);
    Request GetGameRequest(const Text& endPoint, GameCallback callback);

    Request CreateGetGameRequest(const Text& gameId, GameCallback callback, bool fromGameUpdate);
    Request CreatePlayTurnRequest(const Text& gameId, Ref<ProcessEventsRequest> turn, GameCallback callback);
    Request CreateShowGameResultsRequest(const Text& gameId, GameCallback callback);
    Request CreateNudgeRequest(const Text& gameId, ResponseCallback callback);

private:
    Service<LexaroNetworkRequestFactory> _requests;
};

}
