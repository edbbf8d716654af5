#include "platform/foundation/log.h"

#include "platform/foundation/log_output.h"

namespace Kindrel {

namespace {

SharedHolder& Installed() {
    static auto& service = *new SharedHolder;
    return service;
}
Ref<ILogService> Sinks() {
    return Ref<ILogService>(Installed().Get());
}

void WriteToSinks(const LogEntry& entry) {
    // While a logger writes, its own log entries aren't passed to the loggers.
    thread_local bool writing = false;
    auto service = Sinks();
    if (!service || writing) return;
    writing = true;
    struct Guard {
        ~Guard() { writing = false; }
    } guard;
    for (auto& sink : service->Loggers()) {
        try {
            sink->Write(entry);
        } catch (const std::exception& e) {
            Log::Error(Concat("A log sink failed: ", e.what()));
        }
    }
}

void Write(LogLevel level, std::string_view message, std::string_view exception,
    const LogDimensions& dimensions, std::source_location where) {
    std::string clean = LogOutput::Redacted(message);
    LogDimensions cleanDimensions = dimensions;
    for (auto& [key, value] : cleanDimensions) {
        if (!value.Empty()) value = LogOutput::IsSecretName(key) ? "***" : LogOutput::Redacted(value);
    }
    LogEntry entry{level, clean, exception, cleanDimensions, where};
    LogOutput::Write(entry);
    WriteToSinks(entry);
}

void Write(LogLevel level, const std::exception& failure, const LogDimensions& dimensions,
    std::source_location where) {
    Write(level, failure.what(), TypeName(typeid(failure)), dimensions, where);
}

}

void Log::Initialize(Ref<ILogService> service) {
    Installed().Exchange(std::move(service).Held());
}

bool Log::IsInfoEnabled() {
    auto service = Sinks();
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
    auto found = std::ranges::find(_dimensions, key, &LogDimension::key);
    if (found == _dimensions.end()) {
        _dimensions.emplace_back(key, value);
    } else {
        found->value = value.ToText();
    }
    return *this;
}

}
