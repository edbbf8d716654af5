// Writes the log entries that clients send to the server's own log. JSON keeps each in one line.
#include "base/json.h"
#include "base/unicode.h"
#include "platform/foundation/log.h"
#include "server/core/call.h"
#include "devtools/api/records/diagnostic_routes.h"

namespace Lexaro::Server {

static Ref<Response> StoreClientLogs(Call& call) {
    constexpr size_t maxLines = 200, maxLineLength = 2000;
    const auto request = call.Body<KibanaLogRequest>();
    for (auto& line : request->Logs | std::views::take(maxLines)) {
        Log::Warn(
            Concat("Client of ", call.userId, ": ", ToJson(Value(Truncate(line.View(), maxLineLength)))));
    }
    return Response::Success();
}

Routes ClientLogRoutes() {
    return {{Api::SendLog, StoreClientLogs}};
}

}
