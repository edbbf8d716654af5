/*
 * Combines the server's setting, the client version, the end time, the added checks and the level
 * lock into one flag, and raises a signal when that flag changes. Four domain events and the
 * expiry timer all lead to RefreshAndNotify, which works everything out anew. The constructor
 * doesn't refresh, so the owner makes the first call after it has added its checks.
 */
#include "metagame/api/feature_enabled_helper.h"

#include "app/startup/api/records/settings.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_model.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/device_info.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

FeatureEnabledHelper::FeatureEnabledHelper(const FeatureGate& gate) : _gate(gate) {
    auto refresh = [this](auto&) { RefreshAndNotify(); };
    _connections += DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>(refresh);
    _connections += DomainEvents::RegisterDomainEventHandler<FeatureLockDeltaEvent>(refresh);
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>(refresh);
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(refresh);
}

void FeatureEnabledHelper::SetExpireTime(DateTime expireTime) {
    _expireTime = expireTime;
    // The ticker is needed because none of the events fires when time runs out. A time that has
    // already passed takes effect at the next tick, not in this call.
    _expiryConnection = Clock::Instance()->SecondTicker.Connect([this] {
        if (!HasExpired()) return;
        _expiryConnection.End();
        RefreshAndNotify();
    });
}

bool FeatureEnabledHelper::HasExpired() const {
    return _expireTime && Clock::Instance()->ServerTime() >= *_expireTime;
}

bool FeatureEnabledHelper::FeatureLocked() const {
    if (!_gate.Lock) return false;
    Service<ILevelUpService> levels;
    return !levels->ReadyToCheck() || levels->CheckFeatureLocked(*_gate.Lock);
}

bool FeatureEnabledHelper::IsConfigEnabled() const {
    return _gate.IsOn() &&
        Service<DeviceInfo>()->ClientVersion() >=
        Settings::MinClientVersion.Or(ClientVersion(_gate.MinClientVersion), _gate.Name);
}

bool FeatureEnabledHelper::IsEnabled() const {
    bool enabled = !HasExpired() && IsConfigEnabled() &&
        (_gate.InStreamline || !Service<IStreamlineGameModeService>()->IsGameStreamlineMode());
    // `&=` doesn't short-circuit, so each check runs even if the result is already false.
    for (auto& check : _checks) enabled &= check();
    return enabled;
}

void FeatureEnabledHelper::RefreshAndNotify() {
    const bool enabled = IsEnabled() && !FeatureLocked();
    if (_isAvailable == enabled) return;
    // Stored before the signal, so that a listener that calls FeatureEnabled sees the new value.
    _isAvailable = enabled;
    EnabledStateChanged.Raise(enabled);
}

}
