#include "platform/foundation/api/records/response.h"

#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

const RecordType Response::record = RecordType::Of<Response>("Response", nullptr, {
    {1, "Error", &Response::Error},
    {2, "IsSuccess", &Response::IsSuccess},
    {3, "Trace", &Response::Trace},
    {4, "AutoConfigGitHash", &Response::AutoConfigGitHash},
});

}
