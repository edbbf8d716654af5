// A switch that the server sets. Until its settings are known, it stands as they had it last; at first, on.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ConfigEnableSetting {
public:
    explicit ConfigEnableSetting(const Text& settingsKey);
    ConfigEnableSetting(const ConfigEnableSetting&) = delete;
    bool IsEnabled() const { return _isEnabled; }

private:
    bool Read() const;

    Text _settingsKey, _localSettingsKey;
    bool _isEnabled;
    Connection _updated;
};

}
