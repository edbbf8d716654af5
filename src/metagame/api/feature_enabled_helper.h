// Whether a feature is there for the player: the server's switch, his level, its time, and whatever else its owner checks.
//
//   _gate.AddConfigEnabled("chat-enabled", "chat-min-client-version", {});
//   _gate.AddIsFeatureUnlockCheck(FeatureLocks::CHAT_ROOM);
//   _connections += _gate.EnabledStateChanged.Connect([this](bool enabled) { … });
//   _gate.RefreshAndNotify();
#pragma once
#include "metagame/api/feature_locks.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class FeatureEnabledHelper {
public:
    FeatureEnabledHelper();  // looks again when settings, locks or the player's level change

    void AddCheck(Function<bool()> check) { _checks.push_back(std::move(check)); }
    void AddIsNotStreamlineGameModeCheck();
    // Each of these replaces the one before.
    void AddConfigEnabled(Text configKey, Text minClientVersionKey, ClientVersion defaultClientVersion);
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
        Text key, minVersionKey;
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
