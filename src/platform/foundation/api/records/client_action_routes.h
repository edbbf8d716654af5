// How the server hears of what was done without it.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/client_actions.h"

namespace Lexaro::Api {

inline constexpr Endpoint<ClientActionsRequest, ClientActionsResponse> SendClientActions{
    Post, "clientactions"};

}
