/*
 * Turns each call of Log or LogBuilder into one masked LogEntry, writes it through LogOutput and
 * then passes it to the loggers of the installed service. The service sits in one shared holder,
 * which Initialize exchanges. Without a service, warnings and errors still reach LogOutput, but
 * Info entries are dropped.
 */
#include "platform/foundation/log.h"

#include "platform/foundation/log_output.h"

namespace Kindrel {

namespace {

// The holder is never destroyed, so that code that runs while the program exits can still log.
SharedHolder& ServiceHolder() {
    static auto& service = *new SharedHolder;
    return service;
}
Ref<ILogService> InstalledService() {
    return Ref<ILogService>(ServiceHolder().Get());
}

void PassToLoggers(const LogEntry& entry) {
    // While a logger writes, its own log entries aren't passed to the loggers.
    thread_local bool isWriting = false;
    auto service = InstalledService();
    if (!service || isWriting) return;
    isWriting = true;
    // Resets the flag on every way out, also by an exception. If it stayed set, this thread's
    // later entries would no longer reach the loggers.
    struct Guard {
        ~Guard() { isWriting = false; }
    } guard;
    for (auto& logger : service->Loggers()) {
        try {
            logger->Write(entry);
        } catch (const std::exception& e) {
            // `isWriting` is still set here, so this entry goes to LogOutput but not to the
            // loggers. Otherwise, a logger that fails each time would cause endless recursion.
            Log::Error(Concat("A log sink failed: ", e.what()));
        }
    }
}

void Write(LogLevel level, std::string_view message, std::string_view exception,
    const LogDimensions& dimensions, std::source_location where) {
    // LogEntry only refers to its text and dimensions, so the masked copies must live until
    // PassToLoggers has returned.
    std::string maskedMessage = LogOutput::Redacted(message);
    LogDimensions maskedDimensions = dimensions;
    for (auto& [key, value] : maskedDimensions) {
        if (!value.Empty()) value = LogOutput::IsSecretName(key) ? "***" : LogOutput::Redacted(value);
    }
    LogEntry entry{level, maskedMessage, exception, maskedDimensions, where};
    LogOutput::Write(entry);
    PassToLoggers(entry);
}

void Write(LogLevel level, const std::exception& failure, const LogDimensions& dimensions,
    std::source_location where) {
    Write(level, failure.what(), TypeName(typeid(failure)), dimensions, where);
}

}

void Log::Initialize(Ref<ILogService> service) {
    ServiceHolder().Exchange(std::move(service).Held());
}

bool Log::IsInfoEnabled() {
    auto service = InstalledService();
    return service && service->IsInfoEnabled();
}

void Log::Info(std::string_view message, const LogDimensions& dimensions, Where where) {
    if (IsInfoEnabled()) Write(LogLevel::Info, message, {}, dimensions, where);
}
void Log::Warn(std::string_view message, const LogDimensions& dimensions, Where where) {
    Write(LogLevel::Warn, message, {}, dimensions, where);
}
void Log::Warn(const std::exception& failure, const LogDimensions& dimensions, Where where) {
    Write(LogLevel::Warn, failure, dimensions, where);
}
void Log::Error(std::string_view message, const LogDimensions& dimensions, Where where) {
    Write(LogLevel::Error, message, {}, dimensions, where);
}
void Log::Error(const std::exception& failure, const LogDimensions& dimensions, Where where) {
    Write(LogLevel::Error, failure, dimensions, where);
}

void LogBuilder::Info(std::string_view message, Where where) const {
    Log::Info(message, _dimensions, where);
}
void LogBuilder::Warn(std::string_view message, Where where) const {
    Log::Warn(message, _dimensions, where);
}
void LogBuilder::Warn(const std::exception& failure, Where where) const {
    Log::Warn(failure, _dimensions, where);
}
void LogBuilder::Error(std::string_view message, Where where) const {
    Log::Error(message, _dimensions, where);
}
void LogBuilder::Error(const std::exception& failure, Where where) const {
    Log::Error(failure, _dimensions, where);
}

LogBuilder& LogBuilder::WithDimension(const std::string& key, const Value& value) {
    // A repeated key replaces the value in its old position: "moves" set to 3 and then to 5 is
    // logged once, as 5.
    auto found = std::ranges::find(_dimensions, key, &LogDimension::key);
    if (found == _dimensions.end()) {
        _dimensions.emplace_back(key, value);
    } else {
        found->value = value.ToText();
    }
    return *this;
}

}
