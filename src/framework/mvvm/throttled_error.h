// Errors that would come again in every frame.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"

namespace Harbix::LoggerExtension {

// Logs the message once for each key while the program runs.
void ThrottledError(LogBuilder errorLog, const Text& message, const Text& key);

}
