// The request that sends entries of the log to the server.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "devtools/api/records/diagnostics.h"

namespace Lexaro::Api {

inline constexpr Endpoint<KibanaLogRequest> SendLog{Post, "log/log"};

}
