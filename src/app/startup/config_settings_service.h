// Loads the server's settings and keeps a copy on this device. During the start, it also runs the other
// tasks without which the client can't go on.
#pragma once
#include "framework/mvvm/service_cache.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/config/api/config_settings_service.h"
#include "devtools/api/records/diagnostics.h"

namespace Kindrel {
class UserService;
}

namespace Lexaro {

class ConfigSettingsService : public CachedDataService<ConfigSettingsResponse>,
                              public IConfigSettingsService,
                              public ISettings,
                              public Tracked {
public:
    ConfigSettingsService();

    ServiceState State() const override { return _state; }
    std::vector<Text> GetStorefrontMappings() const override;
    Text FindSetting(const Text& key) const override;
    Text CountryCode() const override { return _settings ? _settings->CountryCode : nullptr; }

    // Tasks of the start, such as loading a manifest. LoadFromServer runs all of them at once, and
    // repeats a task once if it fails. Its answer is true if all tasks were successful.
    using StartupTask = Function<void(Answer<bool> done)>;
    void AddStartupTask(const Text& name, StartupTask load) {
        _startupTasks.emplace_back(name, std::move(load));
    }
    void LoadFromServer(Answer<bool> callback);

    void RefreshSettings(Answer<> callback, NetworkRequestPriority priority, bool forceRefresh) override;
    // Called when the player has signed in, because the server may have other settings for this player.
    // Only the player's first start on this device waits for them.
    void RefreshConfigsWithSegmentations(Answer<> callback);

protected:
    void Init() override;
    Ref<IDiskCacheProxy> MakeCacheProxy() override;
    using Store = Harbix::ServiceCache<ConfigSettingsResponse>::Store;
    void OnLoad(const HarbixResponse<Ref<ConfigSettingsResponse>>& response, Store store) override;

private:
    void RunStartupTask(size_t task, int attempts, Answer<bool> done);
    void LoadSettings(Answer<bool> done);
    int UserId() const;

    Ref<ConfigSettingsResponse> _settings;
    ServiceState _state = ServiceState::REQUESTING;
    bool _requestedWithSegmentation = false;  // whether the last request named the player
    Connection _command;
    std::vector<std::pair<Text, StartupTask>> _startupTasks;
    Service<Kindrel::UserService> _user;
};

}
