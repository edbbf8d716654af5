/*
 * Keeps each pair of message and key in a set that is never freed, and logs only new pairs.
 */
#include "framework/mvvm/log_error_once.h"

namespace Harbix {

void LoggerExtension::ThrottledError(LogBuilder errorLog, const Text& message, const Text& key) {
    static auto& logged = *new std::set<std::pair<Text, Text>>;
    const bool isNew = logged.emplace(message, key).second;
    if (isNew) errorLog.WithDimension("throttled_error", "true").Error(message);
}

}
