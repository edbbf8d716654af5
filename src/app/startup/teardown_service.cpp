#include "app/startup/teardown_service.h"

#include "app/startup/api/config_settings_service.h"
#include "app/startup/environment_config.h"
#include "app/startup/game_main.h"
#include "engine/app.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/kindrel_services.h"

namespace Lexaro {

static constexpr double DrainSeconds = 5;

void TeardownService::QueueTeardown(const Text& reason, bool clearDiskCache) {
    _reason = reason.Or("");
    _clearDiskCache |= clearDiskCache;
}

void TeardownService::Teardown(const Text& reason, bool clearDiskCache) {
    QueueTeardown(reason, clearDiskCache);
    if (!_restarting.Running()) _restarting = _routines.Start(Restart());
}

bool TeardownService::TryTeardownAfterPause(TimeSpan pause, bool isPausedByAd) {
    if (!_startup->IsComplete()) return false;
    auto settings = CommonServiceFactory::GetService<IConfigSettingsService>();
    int longest = settings->GetSetting("restart-game-after-background-seconds", 3600);
    if (settings->GetSetting("active-background-restart", false) && int64_t(pause.TotalSeconds()) > longest) {
        Teardown("Too long in background", false);
        return true;
    }
    auto minimum = TimeSpan::FromMinutes(isPausedByAd ? 60 : EnvironmentConfig::IsProduction() ? 5 : 1);
    double hours = settings->GetSetting("min-session-duration-hours-for-queued-teardowns", 0.f);
    if (_reason == nullptr || pause <= minimum || Time::SinceStart() / 3600 <= hours) return false;
    Teardown(_reason, false);
    return true;
}

Routine TeardownService::Restart() {
    bool clears = std::exchange(_clearDiskCache, false);
    Log::Warn("Starting teardown", {{"reason", std::exchange(_reason, nullptr)}, {"clear_cache", clears}});
    TeardownStartEvent::Raise();
    if (clears) {
        if (CommonServiceFactory::GetService<IConfigSettingsService>()->GetSetting("clear-playerprefs-when-restart", false)) PlayerPrefsProxy::DeleteAll();
        CommonServiceFactory::GetService<DiskBasedCache>()->Flush({CacheKey::AppNamespace});
        ClearCacheEvent::Raise();
    }
    TeardownExitEvent::Raise();

    auto drained = std::make_shared<bool>();
    CommonServiceFactory::GetService<KindrelServices>()->DrainAllPendingWork([drained] { *drained = true; });
    co_await Until([drained] { return *drained; }, DrainSeconds);
    GameMain::ShowLoadingScreen();
    _startup->ChangeState(StartupState::INIT_ANONYMOUS_SERVICES_ENTER);
}

}
