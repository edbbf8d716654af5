/*
 * Holds the loggers and two switches, for info entries and for call stacks, which are kept in the
 * player prefs. When the config settings are updated, ReadSettings lets the loggers apply theirs
 * and then stores the server's value for info, which replaces one set by hand. A console command
 * uses a flag of its own, so the stored value stays as it was.
 */
#include "sdk/care/log_service.h"

#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log_output.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

static constexpr const char* InfoLevelKey = "LoggingSystemInfoLevel";
static constexpr const char* CallStackKey = "LoggingSystemEngineStackConfig";
static const Setting<bool> IsInfoOn{"logging-level-info"};

Ref<LogService> LogService::Instance() {
    if (auto existing = CommonServiceFactory::GetServiceIfExists<LogService>()) return existing;
    auto service = Make<LogService>();
    CommonServiceFactory::Register<LogService>(service);
    Log::Initialize(service);
    return service;
}

LogService::LogService() : _isInfoEnabled(PlayerPrefsProxy::GetBool(InfoLevelKey)) {
    LogOutput::logsCallStack = LogsCallStack();
    _settingsUpdates = DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { ReadSettings(); });
}

// Returns a copy, so that callers such as ReadSettings can go through it without holding the lock,
// which isn't recursive.
std::vector<Ref<ILog>> LogService::Loggers() const {
    std::lock_guard hold(_lock);
    return _loggers;
}
void LogService::AddLogger(Ref<ILog> logger) {
    std::lock_guard hold(_lock);
    _loggers.push_back(std::move(logger));
}
void LogService::RemoveLogger(const Ref<ILog>& logger) {
    std::lock_guard hold(_lock);
    std::erase(_loggers, logger);
}

void LogService::SetInfoEnabled(bool enabled) {
    _isInfoEnabled = enabled;
    // Without this check, each update of the settings would log the warning again.
    if (PlayerPrefsProxy::GetBool(InfoLevelKey) == enabled) return;
    PlayerPrefsProxy::PutBool(InfoLevelKey, enabled);
    Log::Warn("Logging configuration changed", {{std::string(IsInfoOn.Key), enabled}});
}

void LogService::EnableInfoForCommand() {
    // Commands at 0 and 3 seconds keep info on until 8. If the first routine went on, it would
    // switch info off at 5.
    _commandRoutines.StopAll();
    _commandRoutines.Start(EnableInfoBriefly());
}
Routine LogService::EnableInfoBriefly() {
    _isEnabledForCommand = true;
    co_await RealSeconds(5);
    _isEnabledForCommand = false;
}

bool LogService::LogsCallStack() {
    return PlayerPrefsProxy::GetBool(CallStackKey);
}
void LogService::SetLogsCallStack(bool enabled) {
    PlayerPrefsProxy::PutBool(CallStackKey, enabled);
    LogOutput::logsCallStack = enabled;
}

void LogService::ReadSettings() {
    for (auto& logger : Loggers()) {
        if (auto configurable = logger.As<ILogConfigurable>()) configurable->ApplySettings();
    }
    SetInfoEnabled(IsInfoOn());
}

}
