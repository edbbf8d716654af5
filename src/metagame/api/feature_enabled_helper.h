// Whether a feature is there for the player: the server's switch, his level, its time, and whatever else its owner checks.
//
//   _gate.AddConfigEnabled(Settings::ChatRoomEnabled, "chatroom", {});   // and "chatroom-min-client-version"
//   _gate.AddIsFeatureUnlockCheck(FeatureLocks::CHAT_ROOM);
//   _connections += _gate.EnabledStateChanged.Connect([this](bool enabled) { … });
//   _gate.RefreshAndNotify();
#pragma once
#include "metagame/api/feature_locks.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class FeatureEnabledHelper {
public:
    FeatureEnabledHelper();  // looks again when settings, locks or the player's level change

    void AddCheck(Function<bool()> check) { _checks.push_back(std::move(check)); }
    void AddIsNotStreamlineGameModeCheck();
    // Each of these replaces the one before.
    void AddConfigEnabled(const Setting<bool>& setting, Text feature, ClientVersion defaultClientVersion);
    void AddIsFeatureUnlockCheck(FeatureLocks lock) { _lock = lock; }
    void SetExpireTime(DateTime expireTime);

    void RefreshAndNotify();
    bool FeatureEnabled() const { return _isEnabled; }  // false until the first refresh
    Signal<bool> EnabledStateChanged;

    bool FeatureLocked() const;  // also while the locks are not known yet
    bool IsConfigEnabled() const;
    bool IsEnabled() const;  // now, and apart from its lock

private:
    struct Config {
        const Setting<bool>* isOn;
        Text feature;
        ClientVersion defaultMinVersion;
    };
    bool HasExpired() const;

    std::vector<Function<bool()>> _checks;
    std::optional<Config> _config;
    std::optional<FeatureLocks> _lock;
    std::optional<DateTime> _expireTime;
    Connection _untilExpired;
    bool _isEnabled = false;
    Connections _connections;
};

}
