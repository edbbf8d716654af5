// Whether a feature is there for the player: the server's switch, his level, its time, and whatever else its owner checks.
//
//   FeatureEnabledHelper _gate{{.IsOn = Settings::ChatRoomEnabled, .Name = "chatroom", .Lock = FeatureLocks::CHAT_ROOM}};
//   _connections += _gate.EnabledStateChanged.Connect([this](bool enabled) { … });
//   _gate.RefreshAndNotify();
#pragma once
#include "metagame/api/feature_locks.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct FeatureGate {
    const Setting<bool>& IsOn;
    // the server may ask for a client of at least "NAME-min-client-version"
    const char* Name;
    const char* MinClientVersion = "0.0.0";  // where it doesn't say
    std::optional<FeatureLocks> Lock = {};  // with any, also NONE, it is closed until the locks are known
    bool InStreamline = false;
};

class FeatureEnabledHelper {
public:
    // looks again when settings, locks or the player's level change
    explicit FeatureEnabledHelper(const FeatureGate& gate);

    void AddCheck(Function<bool()> check) { _checks.push_back(std::move(check)); }
    void SetExpireTime(DateTime expireTime);  // instead of the one before

    void RefreshAndNotify();
    bool FeatureEnabled() const { return _isEnabled; }  // false until the first refresh
    Signal<bool> EnabledStateChanged;

    bool FeatureLocked() const;  // also while the locks are not known yet
    bool IsConfigEnabled() const;
    bool IsEnabled() const;  // now, and apart from its lock

private:
    bool HasExpired() const;

    const FeatureGate _gate;
    std::vector<Function<bool()>> _checks;
    std::optional<DateTime> _expireTime;
    Connection _untilExpired;
    bool _isEnabled = false;
    Connections _connections;
};

}
