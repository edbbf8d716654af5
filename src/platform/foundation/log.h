// The program's log.
//
//   Log::Warn("No such game", {{"game_id", id}});
//   Log::Error(exception);
//   Log::Info().WithDimension("moves", moves).Message("Moves found");   // costs nothing while info is off
//
// Each entry goes to the program's own output (log_output.h) and to the sinks of the installed log service; info only when
// that service wants it. Secrets, tokens and e-mail addresses are blotted out on the way. Any thread.
#pragma once
#include <source_location>

#include "base/value.h"

namespace Kindrel {
using namespace Base;

enum class LogLevel : uint8_t { Info, Warn, Error };
ENUM_NAMES(LogLevel, Info, Warn, Error)

// A named value beside a message. It becomes text at once.
struct LogDimension {
    std::string key;
    Text value;  // absent for an empty reference or optional

    LogDimension(std::string key, const Value& value) : key(std::move(key)), value(value.ToText()) {}
};
using LogDimensions = std::vector<LogDimension>;

struct LogEntry {
    LogLevel level;
    std::string_view message;
    std::string_view exception;  // its type, when one was logged; then the message is its own
    const LogDimensions& dimensions;
    std::source_location where;  // who logged
};

class ILog {
public:
    virtual ~ILog() = default;
    virtual void Write(const LogEntry& entry) = 0;  // on the thread that logs
};

class ILogService {
public:
    virtual ~ILogService() = default;
    virtual bool IsInfoEnabled() const = 0;
    virtual std::vector<Ref<ILog>> Loggers() const = 0;
};

// Sinks that follow the server's settings: the log service tells them whenever those change.
class ILogConfigurable {
public:
    virtual ~ILogConfigurable() = default;
    virtual void FollowSettings() = 0;
};

// Collects dimensions, then writes. It may write several messages.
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

// The same for one info message; does nothing while info is off.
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

    static void Initialize(Ref<ILogService> service);  // replaces the one before; null for none
    static bool IsInfoEnabled();

    // A function that logs for another passes on whom it logs for: `where`.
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
