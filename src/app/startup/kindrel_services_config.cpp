/*
 * Builds the configuration of the network services from the environment and from saved
 * preferences. The server's settings aren't read for it directly: the handler of
 * ConfigSettingsUpdatedEvent saves them as preferences, and the next call of
 * LexaroKindrelServicesConfig picks them up. The number of concurrent requests is also applied at
 * once.
 */
#include "app/startup/kindrel_services_config.h"

#include "app/startup/app_config.h"
#include "app/startup/environment_config.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/network_health_service.h"
#include "platform/services/device_info.h"

namespace Lexaro {

// The keys of the server's settings, and of the preferences in which they are saved.
static constexpr const char* MaxMbSizeKey = "kd-config-file-persistence-max-mb-size";
static constexpr const char* MaxRequestsKey = "kd-config-max-concurrent-api-requests";
static constexpr const char* OfflineKey = "kd-config-offline-enabled";
// Shared by the settings and the preferences, so that both fall back to the same values.
static constexpr int DefaultMaxMbSize = 10, DefaultMaxRequests = 5;
static const Setting<int> MaxMbSize{MaxMbSizeKey, DefaultMaxMbSize};
static const Setting<int> MaxRequests{MaxRequestsKey, DefaultMaxRequests};
static const Setting<bool> IsOffline{OfflineKey};

KindrelServicesConfiguration LexaroKindrelServicesConfig() {
    Service<DeviceInfo> device;
    // Besides returning the configuration, this function fills in the shared DeviceInfo.
    device->Game = AppConfig::GAME_ENUM;
    device->BuildType = EnvironmentConfig::IsDevelopment() ? BuildType::Debug : BuildType::Production;

    KindrelServicesConfiguration config;
    config.ServerUrl = EnvironmentConfig::ApiUrl.Str();
    // The default of 10 becomes 10 << 20 = 10,485,760 bytes. The conversion to size_t comes before
    // the shift, because 2048 << 20 would already be too large for a 32-bit int. Negative values
    // count as no limit, like 0.
    const int megabytes = PlayerPrefsProxy::GetInt(MaxMbSizeKey, DefaultMaxMbSize);
    // 0 means that there is no limit.
    config.FilePersistenceMaximumBytesSize =
        megabytes > 0 ? size_t(megabytes) << 20 : std::numeric_limits<size_t>::max();
    config.MaxConcurrentApiRequests = PlayerPrefsProxy::GetInt(MaxRequestsKey, DefaultMaxRequests);
    using enum Environment;
    const bool isLocal =
        EnvironmentConfig::Current == LOCAL_DEV_SERVER || EnvironmentConfig::Current == RAZEVEV_DEV_SERVER;
    // A developer may be stepping through the code of a local server.
    config.NetworkTimeoutSeconds = isLocal ? 60 : NetworkConfigManager::SavedTimeoutSeconds();
    config.Treat503AsOffline = NetworkConfigManager::IsError503TreatAsOffline();
    config.AllowNetworkRequestBatching = NetworkConfigManager::IsNetworkRequestBatchingAllowed();
    config.IsOfflineEnabled = PlayerPrefsProxy::GetBool(OfflineKey);
    return config;
}

// The caller has to keep the returned connection for as long as the settings should be followed.
Connection SubscribeToKindrelServicesSettings() {
    return DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [](const ConfigSettingsUpdatedEvent&) {
            // Read once, so that the saved number and the applied one are the same.
            const int requests = MaxRequests();
            PlayerPrefsProxy::PutInt(MaxMbSizeKey, MaxMbSize());
            PlayerPrefsProxy::PutInt(MaxRequestsKey, requests);
            PlayerPrefsProxy::PutBool(OfflineKey, IsOffline());
            Service<NetworkService>()->SetMaxNumberOfConcurrentApiRequests(requests);
        });
}

}
