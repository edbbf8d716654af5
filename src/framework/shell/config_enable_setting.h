// A switch that the server sets. Until the server's settings have arrived, the switch keeps its last known
// state. On the first start, it is on.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/setting.h"

namespace Harbix {

class ConfigEnableSetting {
public:
    explicit ConfigEnableSetting(const Setting<bool>& setting);
    ConfigEnableSetting(const ConfigEnableSetting&) = delete;
    bool IsEnabled() const { return _isEnabled; }

private:
    bool ReadSetting() const;

    const Setting<bool>& _setting;
    const Text _localSettingsKey;
    bool _isEnabled;
    Connection _settingsConnection;
};

}
