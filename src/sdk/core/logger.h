// Writes the log entries of the SDK's packages, such as "[CORVANE-SDK] [Ads] No connection".
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"

namespace Corvane {

class QDLogger {
public:
    using Where = std::source_location;

    static void Log(std::string_view message, std::string_view tag = {}, Where where = Where::current()) {
        if (!message.empty() && Kindrel::Log::IsInfoEnabled()) {
            Kindrel::Log::Info(Line(message, tag), {}, where);
        }
    }
    static void LogWarning(
        std::string_view message, std::string_view tag = {}, Where where = Where::current()) {
        if (!message.empty()) Kindrel::Log::Warn(Line(message, tag), {}, where);
    }
    static void LogError(
        std::string_view message, std::string_view tag = {}, Where where = Where::current()) {
        if (!message.empty()) Kindrel::Log::Error(Line(message, tag), {}, where);
    }

private:
    static std::string Line(std::string_view message, std::string_view tag) {
        return tag.empty() ? Concat("[CORVANE-SDK] ", message)
                           : Concat("[CORVANE-SDK] [", tag, "] ", message);
    }
};

}
