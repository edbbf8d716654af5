/*
 * Registers the fields common to all answers; ResponseOf adds its own from 101.
 */
#include "platform/foundation/api/records/response.h"

#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

RECORD(Response, Error = 1, IsSuccess = 2, Trace = 3, AutoConfigGitHash = 4);

}
