// The request that tells the server what the player has done offline.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/client_actions.h"

namespace Lexaro::Api {

inline constexpr Endpoint<ClientActionsRequest, ClientActionsResponse> SendClientActions{
    Post, "clientactions"};

}
