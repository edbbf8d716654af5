/*
 * Restarts the client inside the running program. Requests come from console commands, from
 * callers and from long pauses, and gather in _reason, _clearDiskCache and _logout. Restart takes
 * them, shuts the popups, logs out or clears the cache if asked to, and finally sends the startup
 * service back to an early state. One restart runs at a time, and requests that arrive while it
 * waits for the popups' requests are merged into it.
 */
#include "app/startup/teardown_service.h"

#include "app/startup/api/records/settings.h"
#include "app/startup/clear_cache.h"
#include "app/startup/environment_config.h"
#include "app/startup/game_main.h"
#include "base/awaited.h"
#include "engine/app.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/asset_manifest.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/toast_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/kindrel_services.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

void TeardownService::Init() {
    // Registers a command that calls one of the two methods with the same parameters. The callback
    // runs long after Init has returned, so it copies what it needs.
    auto add = [this](const char* name, const char* description, auto method, bool clears) {
        _connections += GameConsole::AddCallback(
            name,
            [=, this] { (this->*method)(Concat("From command \"", name, '"'), clears, /*logout=*/false); },
            description);
    };
    add("teardown-immediate", "Runs teardown and restarts the app", &TeardownService::Teardown, false);
    add("teardown-immediate-clear-cache", "Runs teardown, clears the cache and restarts the app",
        &TeardownService::Teardown, true);
    add("teardown-queue", "Queues a teardown for the next app resume", &TeardownService::QueueTeardown,
        false);
    _connections += GameConsole::AddCallback(
        "clear-playerprefs-restart", [this](bool clears) { _clearPrefs = clears; },
        "Clear PlayersPrefs on restart when clear the cache");
    _connections += GameConsole::AddCallback(
        "background-teardown", [this](bool active, int seconds) { _background = {active, seconds}; },
        "Change the background tear down settings params bool (active) int (secondsToRestart)");
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { RefreshConfig(); });
    // The handler above runs only when the settings change, so the present values are read once
    // here.
    RefreshConfig();
}

// Overwrites what the console commands have set, each time the settings are updated.
void TeardownService::RefreshConfig() {
    _clearPrefs = Settings::ClearPlayerPrefsWhenRestart();
    _background = {Settings::ActiveBackgroundRestart(), Settings::RestartGameAfterBackgroundSeconds()};
}

// Requests add up: one that clears the cache isn't cancelled by a later one that doesn't. The
// reason is that of the latest request. A null reason is replaced, because a null _reason means
// that nothing is queued.
void TeardownService::QueueTeardown(const Text& reason, bool clearDiskCache, bool logout) {
    _reason = reason.Or("");
    _clearDiskCache |= clearDiskCache;
    _logout |= logout;
}

void TeardownService::Teardown(const Text& reason, bool clearDiskCache, bool logout) {
    QueueTeardown(reason, clearDiskCache, logout);
    // If a restart is already running, the request is only queued, and Restart looks for it again
    // after its wait.
    if (!_restarting.IsRunning()) _restarting = _routines.Start(Restart());
}

bool TeardownService::TryTeardownAfterPause(TimeSpan pause, bool isPausedByAd) {
    if (!_startup->IsComplete()) return false;
    // The cast drops fractions of a second. With a limit of 300, a pause of 300.9 seconds doesn't
    // cause a restart, but one of 301 does.
    if (_background.active && int64_t(pause.TotalSeconds()) > _background.secondsToRestart) {
        Teardown("Too long in background", /*clearDiskCache=*/false, /*logout=*/false);
        return true;
    }
    constexpr int minutesWithAd = 60;
    const int minutesWithoutAd = EnvironmentConfig::IsProduction() ? 5 : 1;
    // An advert can keep the player away for long, so such a pause counts only after an hour. In
    // production, a queued teardown runs after 6 minutes without an advert, but not after 6
    // minutes with one.
    const auto minPause = TimeSpan::FromMinutes(isPausedByAd ? minutesWithAd : minutesWithoutAd);
    const double minSessionHours = Settings::MinSessionDurationHoursForQueuedTeardowns();
    const double sessionHours = Time::SinceStart() / 3600;
    if (_reason == nullptr || pause <= minPause || sessionHours <= minSessionHours) return false;
    // Passing false loses nothing, because QueueTeardown only adds to the flags that were queued.
    Teardown(_reason, /*clearDiskCache=*/false, /*logout=*/false);
    return true;
}

// Runs a step of the restart. Failures are only reported, because the client must start again.
static void RunGuarded(const Function<void()>& step) {
    try {
        step();
    } catch (...) {
        MainThread::Report("A step of the teardown");
    }
}

Routine TeardownService::Restart() {
    auto place = Service<INavigationService>()->Current();
    // Taking the flags also resets them, so that a request made during the wait below can be told
    // from this one.
    bool clearsCache = std::exchange(_clearDiskCache, false);
    bool logout = std::exchange(_logout, false);
    Log::Warn("Starting teardown",
        {{"reason", std::exchange(_reason, nullptr)}, {"clear_cache", clearsCache}, {"logout", logout},
            {"navigation_view", place->View}});
    // Asked before OnTearDown, which may change the answer. Until the startup is complete, the
    // popups service isn't asked at all.
    const bool hasPopups = _startup->IsComplete() && Service<IPopupsService>()->IsPopupOpen();
    RunGuarded([] { Service<IToastService>()->SetPaused(true); });
    RunGuarded([] { Service<IPopupsService>()->OnTearDown(); });
    // A restart that clears the cache or logs out may follow a change of the account. The popups'
    // requests would then be sent for the wrong player.
    if (hasPopups && !clearsCache && !logout) co_await GameMain::SendPendingRequests();
    // Another restart may have been requested meanwhile. This one does its work, too.
    clearsCache |= std::exchange(_clearDiskCache, false);
    logout |= std::exchange(_logout, false);
    // Otherwise TryTeardownAfterPause would find a reason and restart the client a second time.
    _reason = nullptr;
    RunGuarded(GameMain::ShowLoadingScreen);
    TeardownStartEvent::Raise();
    if (logout) {
        RunGuarded([] { Service<IAccountService>()->DisconnectFacebook(); });
        RunGuarded([] { Service<IAccountService>()->LogUserOut(); });
        PlayerPrefsProxy::DeleteAll();
    }
    if (clearsCache) RunGuarded([&] { Service<ClearCacheService>()->Clear(_clearPrefs); });
    TeardownExitEvent::Raise();
    RunGuarded([] { Service<DiskBasedCache>()->ShutDown(); });

    if (Settings::ClearLocalStateOnTeardown()) {
        co_await ClearLocalState();
    } else {
        co_await NextFrame();
    }
    // Comes last, because it begins the new start, which must not meet the remains of the old
    // session.
    _startup->ChangeState(StartupState::INIT_ANONYMOUS_SERVICES_ENTER);
}

Routine TeardownService::ClearLocalState() {
    LogInfo().Message("Cleaning local state");
    RunGuarded([] { Service<IAssetService>()->UnloadAll(); });
    Awaited<void> drained;
    Service<KindrelServices>()->DrainAllPendingWork(drained.Callback());
    // Draining drops all requests, so the new start must wait for its end.
    co_await drained;
    Service<AssetBundleConfigManager>()->Reset();
}

}
