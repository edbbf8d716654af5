#include "framework/shell/config_enable_setting.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

ConfigEnableSetting::ConfigEnableSetting(const Text& settingsKey)
    : _settingsKey(settingsKey), _localSettingsKey("local-config-enabled-settings:" + settingsKey), _isEnabled(Read()) {
    _updated = DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) {
        _isEnabled = Read();
        PlayerPrefsProxy::PutBool(_localSettingsKey, _isEnabled);
    });
}

bool ConfigEnableSetting::Read() const {
    return Service<IConfigSettingsService>()->GetSetting(_settingsKey, PlayerPrefsProxy::GetBool(_localSettingsKey, true));
}

}
