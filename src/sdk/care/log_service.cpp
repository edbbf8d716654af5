#include "sdk/care/log_service.h"

#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log_output.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

static constexpr const char* infoPreference = "LoggingSystemInfoLevel";
static constexpr const char* stackPreference = "LoggingSystemEngineStackConfig";
static const Setting<bool> IsInfoOn{"logging-level-info"};

Ref<LogService> LogService::Instance() {
    if (auto there = CommonServiceFactory::GetServiceIfExists<LogService>()) return there;
    auto service = Make<LogService>();
    CommonServiceFactory::Register<LogService>(service);
    Log::Initialize(service);
    return service;
}

LogService::LogService() : _info(PlayerPrefsProxy::GetBool(infoPreference)) {
    LogOutput::tellsStack = TellsStack();
    _settings = DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { ReadSettings(); });
}

std::vector<Ref<ILog>> LogService::Loggers() const {
    std::lock_guard hold(_lock);
    return _loggers;
}
void LogService::Add(Ref<ILog> logger) {
    std::lock_guard hold(_lock);
    _loggers.push_back(std::move(logger));
}
void LogService::Remove(const Ref<ILog>& logger) {
    std::lock_guard hold(_lock);
    std::erase(_loggers, logger);
}

void LogService::SetInfo(bool enabled) {
    _info = enabled;
    if (PlayerPrefsProxy::GetBool(infoPreference) == enabled) return;
    PlayerPrefsProxy::PutBool(infoPreference, enabled);
    Log::Warn("Logging configuration changed", {{std::string(IsInfoOn.Key), enabled}});
}

void LogService::SetInfoForCommand() {
    _command.StopAll();
    _command.Start(AwaitAnswer());
}
Routine LogService::AwaitAnswer() {
    _forCommand = true;
    co_await RealSeconds(5);
    _forCommand = false;
}

bool LogService::TellsStack() {
    return PlayerPrefsProxy::GetBool(stackPreference);
}
void LogService::TellStack(bool enabled) {
    PlayerPrefsProxy::PutBool(stackPreference, enabled);
    LogOutput::tellsStack = enabled;
}

void LogService::ReadSettings() {
    for (auto& logger : Loggers()) {
        if (auto configurable = logger.As<ILogConfigurable>()) configurable->FollowSettings();
    }
    SetInfo(IsInfoOn());
}

}
