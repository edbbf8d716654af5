// The program's log.
//
//   Log::Warn("No such game", {{"game_id", id}});
//   Log::Error(exception);
//   Log::Info().WithDimension("moves", moves).Message("Moves found");  // does nothing while info is off
//
// Each entry is written to stderr and a file (log_output.h), and passed to the loggers of the installed log
// service. Entries of the level Info are written only if this service has enabled them. Secrets, tokens and
// e-mail addresses are masked before. Any thread may write to the log.
#pragma once
#include <source_location>

#include "base/value.h"

namespace Kindrel {
using namespace Base;

enum class LogLevel : uint8_t { Info, Warn, Error };
ENUM_NAMES(LogLevel, Info, Warn, Error)

// A named value that is logged with a message. The constructor converts it to text.
struct LogDimension {
    std::string key;
    Text value;  // absent if the value is an empty reference or optional

    LogDimension(std::string key, const Value& value) : key(std::move(key)), value(value.ToText()) {}
};
using LogDimensions = std::vector<LogDimension>;

struct LogEntry {
    LogLevel level;
    std::string_view message;    // if an exception is logged, its own message
    std::string_view exception;  // the type of the exception, or empty
    const LogDimensions& dimensions;
    std::source_location where;  // the place in the code that logs
};

class ILog {
public:
    virtual ~ILog() = default;
    virtual void Write(const LogEntry& entry) = 0;  // called on the thread that logs
};

class ILogService {
public:
    virtual ~ILogService() = default;
    virtual bool IsInfoEnabled() const = 0;
    virtual std::vector<Ref<ILog>> Loggers() const = 0;
};

// A logger that follows the server's settings. The log service calls ApplySettings when they have changed.
class ILogConfigurable {
public:
    virtual ~ILogConfigurable() = default;
    virtual void ApplySettings() = 0;
};

// Collects dimensions, and logs messages with them.
class LogBuilder {
public:
    using Where = std::source_location;

    LogBuilder& WithDimension(const std::string& key, const Value& value);
    void Info(std::string_view message, Where where = Where::current()) const;
    void Warn(std::string_view message, Where where = Where::current()) const;
    void Warn(const std::exception& failure, Where where = Where::current()) const;
    void Error(std::string_view message, Where where = Where::current()) const;
    void Error(const std::exception& failure, Where where = Where::current()) const;

private:
    LogDimensions _dimensions;
};

// The same for messages of the level Info. It does nothing while they are off.
class LogInfoBuilder {
public:
    explicit LogInfoBuilder(bool enabled) {
        if (enabled) _builder.emplace();
    }
    template <class V>
    LogInfoBuilder& WithDimension(const std::string& key, const V& value) {
        if (_builder) _builder->WithDimension(key, value);
        return *this;
    }
    void Message(
        std::string_view message, std::source_location where = std::source_location::current()) const {
        if (_builder) _builder->Info(message, where);
    }

private:
    std::optional<LogBuilder> _builder;
};

class Log {
public:
    using Where = std::source_location;

    static void Initialize(Ref<ILogService> service);  // replaces the installed service; null removes it
    static bool IsInfoEnabled();

    // A function that logs on behalf of its caller should pass the caller's place as `where`.
    static void Info(
        std::string_view message, const LogDimensions& dimensions = {}, Where where = Where::current());
    static void Warn(
        std::string_view message, const LogDimensions& dimensions = {}, Where where = Where::current());
    static void Warn(
        const std::exception& failure, const LogDimensions& dimensions = {}, Where where = Where::current());
    static void Error(
        std::string_view message, const LogDimensions& dimensions = {}, Where where = Where::current());
    static void Error(
        const std::exception& failure, const LogDimensions& dimensions = {}, Where where = Where::current());

    static LogInfoBuilder Info() { return LogInfoBuilder(IsInfoEnabled()); }
    static LogBuilder WithDimension(const std::string& key, const Value& value) {
        return LogBuilder().WithDimension(key, value);
    }
};

}
