/*
 * Keeps a switch in step with a server setting and stores each update locally, so that the next
 * start can fall back on it.
 */
#include "framework/shell/config_enable_setting.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

// _localSettingsKey must stay declared before _isEnabled, whose initialiser already reads the
// preference under that key.
ConfigEnableSetting::ConfigEnableSetting(const Setting<bool>& setting)
    : _setting(setting),
      _localSettingsKey(Concat("local-config-enabled-settings:", setting.Key)),
      _isEnabled(ReadSetting()) {
    _settingsConnection = DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) {
        _isEnabled = ReadSetting();
        PlayerPrefsProxy::PutBool(_localSettingsKey, _isEnabled);
    });
}

bool ConfigEnableSetting::ReadSetting() const {
    return _setting.Or(PlayerPrefsProxy::GetBool(_localSettingsKey, true));
}

}
