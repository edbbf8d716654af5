/*
 * Empties the client's storage, either through console commands or when starts keep failing.
 * LoginAttemptsController keeps its count in preferences: Increase adds one at the beginning of a
 * start, and LoginComplete deletes the count at the end of a good one, so what remains is the
 * number of starts in a row that didn't finish. Once it reaches the limit, the server is asked,
 * and ClearCacheService clears if the answer says so. The limit and the other settings are read
 * from preferences too, as LoginComplete left them.
 */
#include "app/startup/clear_cache.h"

#include "base/json.h"
#include "engine/http.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/asset_manifest.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/log_output.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/disk_service.h"

namespace Lexaro {

using Prefs = PlayerPrefsProxy;

void ClearCacheService::Init() {
    _connections += GameConsole::AddCallback("clear-cache", [this] { Clear(true); }, "");
    _connections += GameConsole::AddCallback("clear-cache-except-player-prefs", [this] { Clear(false); }, "");
    _connections += GameConsole::AddCallback("clear-cache-disk", [this] { ClearDisk(); }, "");
    _connections += GameConsole::AddCallback("clear-cache-player-prefs", [] { Prefs::DeleteAll(); }, "");
    _connections += GameConsole::AddCallback("clear-cache-bundles", [this] { ClearBundles(); }, "");
}

void ClearCacheService::Clear(bool playerPrefsToo) {
    Log().Warn(playerPrefsToo ? "Clear cache" : "Clear cache Except PlayerPrefs");
    ClearDisk();
    if (playerPrefsToo) Prefs::DeleteAll();
    ClearBundles();
    // Raised last, so handlers find the storage already emptied.
    ClearCacheEvent::Raise();
}

void ClearCacheService::ClearDisk() {
    Service<DiskBasedCache>()->Flush({CacheKey::AppNamespace});
}

void ClearCacheService::ClearBundles() {
    // Archives are unloaded before their files are deleted, so that none is in use when the folder
    // goes.
    Service<IAssetService>()->UnloadAll();
    Service<DiskService>()->DeleteFile(AssetBundleConfigManager::DownloadsFolder);
}

// ---- Starts that fail ----

// The keys of preferences. Those from TrackKey on are also the keys of settings.
static constexpr const char* AttemptsKey = "login-attempts";
static constexpr const char* ExceptionKey = "prev-session-exception";
static constexpr const char* TrackKey = "track-login-cleanup";
static constexpr const char* EnabledKey = "login-cache-cleanup-enabled";
static constexpr const char* MaxAttemptsKey = "cleanup-max-login-attempts";
static constexpr const char* RequestTimeoutKey = "cleanup-request-time-out";
static constexpr const char* ClearsPrefsTooKey = "clear-playerprefs-when-login-attempts";
static constexpr int DefaultMaxAttempts = 100;
static constexpr int DefaultTimeoutSeconds = 5;

// The server's settings. LoginComplete saves them as preferences, which count from the next start on.
static const Setting<bool> TracksCleanup{TrackKey};
static const Setting<bool> IsCleanupEnabled{EnabledKey, true};
static const Setting<bool> ClearsPrefsToo{ClearsPrefsTooKey};
static const Setting<int> MaxLoginAttempts{MaxAttemptsKey, DefaultMaxAttempts};
static const Setting<int> TimeOut{RequestTimeoutKey, DefaultTimeoutSeconds};

void LoginAttemptsController::Increase(const Text& apiUrl, Answer<> onContinue) {
    _routines.StopAll();
    _routines.Start(SaveFirstError());
    // With 99 saved attempts, this start is number 100, which meets the default limit of 100, so
    // the server is asked; with 98 saved, it isn't.
    _routines.Start(ClearCacheIfServerAgrees(apiUrl, Prefs::GetInt(AttemptsKey) + 1, std::move(onContinue)));
}

// Saves that an error was logged during this start. A later start tells the server when it asks whether to
// clear the caches.
Routine LoginAttemptsController::SaveFirstError() {
    // The count when the routine begins is the baseline, so errors logged earlier don't matter.
    co_await Until([before = LogOutput::ErrorCount()] { return LogOutput::ErrorCount() > before; });
    Prefs::PutBool(ExceptionKey, true);
    Prefs::Save();
}

// Goes on to onContinue whether the server agrees or refuses, since the start waits for it.
Routine LoginAttemptsController::ClearCacheIfServerAgrees(Text apiUrl, int attempts, Answer<> onContinue) {
    if (Prefs::GetBool(EnabledKey, true) && attempts >= Prefs::GetInt(MaxAttemptsKey, DefaultMaxAttempts)) {
        bool hadException = Prefs::GetBool(ExceptionKey);
        // The timeout is at least one second, even if the saved setting is 0 or negative.
        auto answer = co_await Http::Send({.url = Concat(apiUrl, "/device/CanCleanCache/",
                                               hadException ? "True" : "False"),
            .timeoutSeconds = double(std::max(1, Prefs::GetInt(RequestTimeoutKey, DefaultTimeoutSeconds)))});
        try {
            bool clears = answer.Ok() && ParseJson(answer.Text())["Data"].ToText() == "clear-cache";
            if (clears) Service<ClearCacheService>()->Clear(Prefs::GetBool(ClearsPrefsTooKey));
            // Clear may have deleted the preferences.
            Prefs::PutBool(ExceptionKey, hadException);
            Prefs::PutBool(TrackKey, clears);
        } catch (const Exception& failure) {
            Log::Error("Exception caught while clearing the cache", {{"exception", failure.what()}});
        }
    }
    // Written after a possible Clear, which would otherwise delete the new count. With the default
    // limit, a start that fails again after clearing leads to another question: 100 becomes 101,
    // which is still enough.
    Prefs::PutInt(AttemptsKey, attempts);
    Prefs::Save();
    onContinue();
}

void LoginAttemptsController::LoginComplete(int userId) {
    // Stops SaveFirstError before anything else, so an error logged from here on isn't saved as
    // one of a failed start.
    _routines.StopAll();
    // Both must be true: the preference says that the last question to the server led to clearing,
    // and the setting of the same name says that this is to be reported.
    if (Prefs::GetBool(TrackKey) && TracksCleanup()) {
        Log::Error("Cache cleaned during startup",
            {{"user_id", userId}, {"had_exception", Prefs::GetBool(ExceptionKey)}});
    }
    for (auto* key : {AttemptsKey, TrackKey, ExceptionKey}) Prefs::DeleteKey(key);
    Prefs::PutInt(RequestTimeoutKey, TimeOut());
    Prefs::PutInt(MaxAttemptsKey, MaxLoginAttempts());
    Prefs::PutBool(EnabledKey, IsCleanupEnabled());
    Prefs::PutBool(ClearsPrefsTooKey, ClearsPrefsToo());
    Prefs::Save();
}

}
