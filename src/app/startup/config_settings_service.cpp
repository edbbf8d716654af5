/*
 * Loads the server's settings, from this device or over the network, and answers lookups from the
 * copy in _settings. LoadFromServer runs the startup tasks, of which LoadSettings is one; it picks
 * the source by the age of the saved answer. Either way the answer goes through OnLoad, where
 * _settings and the SUCCESS state are set, and LoadSettings reads that state to report the result.
 * Once a player is known, RefreshConfigsWithSegmentations asks again, this time with the player's
 * id, and may hold up the start for it.
 */
#include "app/startup/config_settings_service.h"

#include "app/startup/api/records/startup_routes.h"
#include "base/strings.h"
#include "engine/display.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/measured_step.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/api/records/inventory.h"
#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/clock.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/disk_cache_proxy.h"
#include "platform/services/user_service.h"
#include "rules/triggers/api/rule_engine_service.h"

namespace Lexaro {

static constexpr const char* LastRefreshKey = "config-settings-last-refresh-date";
static constexpr const char* ExpirationKey = "config-settings-cache-expiration-days";
static constexpr const char* BlockStartupKey = "startup-block-config-settings";
static constexpr int DefaultExpirationDays = 14;
static const Setting<int> ExpirationDays{ExpirationKey, DefaultExpirationDays};
static const Setting<bool> BlocksStartup{BlockStartupKey, true};

// Keeps LoadSettings from reporting an earlier start's success as its own. _settings isn't
// touched, so lookups still work in the meantime.
void ConfigSettingsService::Init() {
    _state = ServiceState::REQUESTING;
}

Text ConfigSettingsService::FindSetting(const Text& key) const {
    return _settings ? _settings->Settings.Get(key) : nullptr;
}

// Gives the mappings whose rules hold for the current player, in the manifest's order. An entry
// whose rules throw is skipped, so it doesn't cost the player the others. Without settings or a
// manifest, the list is empty.
std::vector<Text> ConfigSettingsService::GetStorefrontMappings() const {
    std::vector<Text> mappings;
    const auto manifest = _settings ? _settings->StorefrontMappingManifest : nullptr;
    if (!manifest) return mappings;
    for (auto& entry : manifest->EligibilityManifest) {
        try {
            if (Service<IRuleEngineService>()->Eval(entry->Rules, UserId())) {
                mappings.push_back(entry->Mapping);
            }
        } catch (const std::exception& failure) {
            Log()
                .WithDimension("mapping", entry->Mapping)
                .WithDimension("exception", failure.what())
                .Warn("A storefront's rules can't be read");
        }
    }
    return mappings;
}

int ConfigSettingsService::UserId() const {
    // 0 stands for nobody signed in; the request for settings is then made without an id.
    return _user->User ? _user->User->Id : 0;
}

// ---- Start-up ----

ConfigSettingsService::ConfigSettingsService() {
    // Added here and not in Init, which runs again after a retry and would add the task a second
    // time.
    AddStartupTask("LoadConfigSettings", [this](Answer<bool> done) { LoadSettings(std::move(done)); });
    _command = GameConsole::AddCallback(
        "log-config-settings-list",
        [this] {
            std::string list(GameConsole::UncutPrefix);
            if (_settings) {
                for (auto& [key, value] : _settings->Settings) list += Concat(key, " = ", value, '\n');
            }
            Log().Info(list);
        },
        "The server's settings");
}

void ConfigSettingsService::LoadFromServer(Answer<bool> callback) {
    struct Progress {
        Answer<bool> callback;
        size_t remainingTasks;
        std::vector<Text> failedTasks;
    };
    auto progress = std::make_shared<Progress>(std::move(callback), _startupTasks.size());
    for (size_t i = 0; i < _startupTasks.size(); ++i) {
        const Text name = _startupTasks[i].first;
        Answer<bool> done = [progress, name](bool success) {
            if (!success) progress->failedTasks.push_back(name);
            // With three tasks, the first two answers bring the counter to 2 and 1, and the third
            // reports. A failed task counts down too, so the callback also learns of failures.
            --progress->remainingTasks;
            if (progress->remainingTasks > 0) return;
            if (!progress->failedTasks.empty()) {
                Log::Error("Start-up lacks what it needs", {{"failed", Join(progress->failedTasks, ", ")}});
            }
            progress->callback(progress->failedTasks.empty());
        };
        RunStartupTask(i, /*attempts=*/2, Measured(Concat("ConfigSettings.", name), std::move(done)));
    }
    Service<NetworkService>()->Flush();
}

void ConfigSettingsService::RunStartupTask(size_t task, int attempts, Answer<bool> done) {
    auto& run = _startupTasks[task].second;
    run([self = Weak(this), task, attempts, done = std::move(done)](bool success) mutable {
        // The first failure leads to a retry with `attempts` at 1, and the second is passed on. If
        // the service is gone, the failure is passed on at once.
        if (success || attempts == 1 || !self) {
            done(success);
        } else {
            self->RunStartupTask(task, attempts - 1, std::move(done));
        }
    });
}

// The settings that were saved on this device can be used for some days.
void ConfigSettingsService::LoadSettings(Answer<bool> done) {
    // Without a saved date, DateTime::Min makes the age enormous, so the settings count as
    // expired. With the default of 14 days, an answer saved 13 days ago is still used, and one
    // from 15 days ago isn't.
    auto age =
        Clock::Instance()->ServerTime() - PlayerPrefsProxy::GetDateTime(LastRefreshKey, DateTime::Min());
    bool isExpired = age > TimeSpan::FromDays(PlayerPrefsProxy::GetInt(ExpirationKey, DefaultExpirationDays));
    // The outcome is judged by _state and not by the response, because OnLoad also refuses an
    // answer that came but has no settings.
    auto finish = [this, done = std::move(done)](const auto&) { done(_state == ServiceState::SUCCESS); };
    if (isExpired) return ServiceCache().Refresh(std::move(finish), NetworkRequestPriority::Alone);
    ServiceCache().GetOrCreateAsync(
        [this, finish = std::move(finish)](const auto& response) mutable {
            // If the saved settings are damaged, the server is asked.
            const bool isDamaged = _state != ServiceState::SUCCESS && response.IsCache();
            if (isDamaged) {
                ServiceCache().Refresh(std::move(finish), NetworkRequestPriority::Alone);
            } else {
                finish(response);
            }
        },
        /*lazyLoadOnCache=*/false, NetworkRequestPriority::Alone);
}

// ---- Later ----

void ConfigSettingsService::RefreshSettings(
    Answer<> callback, NetworkRequestPriority priority, bool forceRefresh) {
    if (_state == ServiceState::SUCCESS && !forceRefresh) return;
    ServiceCache().Refresh(
        [this, callback = std::move(callback)](const auto& response) {
            // A failed refresh is an error only if there are no older settings to go on with.
            if (!response.IsSuccess() && !_settings) _state = ServiceState::ERROR;
            callback();
        },
        priority);
}

void ConfigSettingsService::RefreshConfigsWithSegmentations(Answer<> callback) {
    if (_requestedWithSegmentation) return callback();
    Text key = Concat(BlockStartupKey, UserId());
    // The preference is kept per player id. Until it is first written, the server's setting
    // decides, which is true by default. After the first refresh it is false, so later starts
    // don't wait. Without a network, the start doesn't wait either.
    bool blocksStartup = PlayerPrefsProxy::GetBool(key, BlocksStartup()) &&
        Service<NetworkService>()->HasNetworkConnectivity();
    if (!blocksStartup) {
        RefreshSettings(/*callback=*/nullptr, NetworkRequestPriority::Background, /*forceRefresh=*/true);
        return callback();
    }
    RefreshSettings(
        [key, callback = Measured("ConfigSettings.FirstRefresh", std::move(callback))] {
            PlayerPrefsProxy::PutBool(key, false);
            callback();
        },
        NetworkRequestPriority::Alone, /*forceRefresh=*/true);
}

// ---- From the server, or from this device ----

Ref<IDiskCacheProxy> ConfigSettingsService::MakeCacheProxy() {
    return Make<DiskCacheProxy<ConfigSettingsResponse>>(
        CacheKey("ConfigSettingsCache", 4), [this](NetworkRequestPriority priority) {
            const auto screen = Screen::Size();
            auto request = Api::GetSettings()
                               .At(priority)
                               .With("screen_width", Concat(int(screen.x)))
                               .With("screen_height", Concat(int(screen.y)));
            request.AddParameter("screen_dpi", Concat(Screen::Dpi()));
            // Set for each request, so one made before signing in leaves it false, and
            // RefreshConfigsWithSegmentations asks again.
            _requestedWithSegmentation = UserId() > 0;
            if (UserId()) request.AddParameter(CommonConstants::Api::SessionTokenUserIdKey, Concat(UserId()));
            return request;
        });
}

// An answer without settings counts as a failure. `store` isn't called, so callers of Refresh get an error.
void ConfigSettingsService::OnLoad(const HarbixResponse<Ref<ConfigSettingsResponse>>& response, Store store) {
    if (!response.IsSuccess() || !response.Data || response.Data->Settings.Empty()) {
        Log().WithDimension("response", response.ToString()).Error("No settings came");
        return;
    }
    const MeasuredStep step("ConfigSettings.ProcessConfigSettings");
    // Assigned before the event is raised, so that its handlers can look up the new values.
    _settings = response.Data;
    _state = ServiceState::SUCCESS;
    ConfigSettingsUpdatedEvent::Raise();
    // Only an answer from the server renews the date. If a saved one did, the copy would seem new
    // again at each start and might not expire.
    if (!response.IsCache()) {
        PlayerPrefsProxy::PutDateTime(LastRefreshKey, Clock::Instance()->ServerTime());
        // Kept as a preference because LoadSettings needs it before any settings are loaded.
        PlayerPrefsProxy::PutInt(ExpirationKey, ExpirationDays());
    }
    if (store) store(response.Data);
}

}
