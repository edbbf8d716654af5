// Loads the server's settings, and with them whatever else start-up must have before anybody can sign in.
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
                              public ISettings {
public:
    ConfigSettingsService();

    ServiceState State() const override { return _state; }
    std::vector<Text> GetStorefrontMappings() const override;
    Text FindSetting(const Text& key) const override;
    Text CountryCode() const override { return _settings ? _settings->CountryCode : nullptr; }

    // Manifests of other rooms, the check of the version: whoever starts the client enters them. Each may fail once.
    using StartupTask = Function<void(Answer<bool> done)>;
    void AddStartupTask(const Text& name, StartupTask load) {
        _startupTasks.emplace_back(name, std::move(load));
    }
    void LoadFromServer(Answer<bool> callback);  // all at once; true when everything is there

    void RefreshSettings(Answer<> callback, NetworkRequestPriority priority, bool forceRefresh) override;
    // Once it is known who plays: the server has other settings for him. A player's first start waits for them.
    void RefreshConfigsWithSegmentations(Answer<> callback);

protected:
    void Init() override;
    Ref<IDiskCacheProxy> MakeCacheProxy() override;
    using Store = Harbix::ServiceCache<ConfigSettingsResponse>::Store;
    void OnLoad(const HarbixResponse<Ref<ConfigSettingsResponse>>& response, Store store) override;

private:
    void Attempt(size_t task, int attempts, Answer<bool> done);
    void LoadSettings(Answer<bool> done);
    int UserId() const;

    Ref<ConfigSettingsResponse> _settings;
    ServiceState _state = ServiceState::REQUESTING;
    bool _requestedWithSegmentation = false;
    Connection _command;
    std::vector<std::pair<Text, StartupTask>> _startupTasks;
    Service<Kindrel::UserService> _user;
};

}
