// Logging for errors that could otherwise be logged in every frame.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"

namespace Harbix::LoggerExtension {

// Logs the message only once for each key until the program ends.
void ThrottledError(LogBuilder errorLog, const Text& message, const Text& key);

}
