// Tells whether a feature is available to the player. That depends on the server's setting, the player's
// level, the time when the feature ends, and any checks that its owner adds.
//
//   FeatureEnabledHelper _gate{
//       {.IsOn = Settings::ChatRoomEnabled, .Name = "chatroom", .Lock = FeatureLocks::CHAT_ROOM}};
//   _connections += _gate.EnabledStateChanged.Connect([this](bool enabled) { … });
//   _gate.RefreshAndNotify();
#pragma once
#include "metagame/api/feature_locks.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct FeatureGate {
    const Setting<bool>& IsOn;
    // The server can require a newer client with the setting "NAME-min-client-version".
    const char* Name;
    const char* MinClientVersion = "0.0.0";  // used if the server has no such setting
    // If set, even to NONE, the feature is locked until the locks are known.
    std::optional<FeatureLocks> Lock = {};
    bool InStreamline = false;
};

class FeatureEnabledHelper {
public:
    // Checks the feature again whenever the settings, the locks or the player's level change.
    explicit FeatureEnabledHelper(const FeatureGate& gate);

    void AddCheck(Function<bool()> check) { _checks.push_back(std::move(check)); }
    void SetExpireTime(DateTime expireTime);  // replaces an earlier time

    void RefreshAndNotify();
    bool FeatureEnabled() const { return _isAvailable; }  // false until the first refresh
    Signal<bool> EnabledStateChanged;

    bool FeatureLocked() const;  // also true until the locks are known
    bool IsConfigEnabled() const;
    bool IsEnabled() const;  // checks everything but the lock

private:
    bool HasExpired() const;

    const FeatureGate _gate;
    std::vector<Function<bool()>> _checks;
    std::optional<DateTime> _expireTime;
    Connection _expiryConnection;
    bool _isAvailable = false;
    Connections _connections;
};

}
