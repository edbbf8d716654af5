// Who plays, in which language and over which network: facts that an SDK's packages share, and that this game tells nobody.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

struct UserData {
    Text Username, Email, FirstName, LastName;
};

class UserDataProvider {
public:
    const UserData& GetUserData() const { return _data; }
    bool ExistsUserEmail() const { return !_data.Email.Empty(); }
    void UserDataChanged(UserData data) {
        _data = std::move(data);
        OnUserDataChanged.Raise(_data);
    }
    Signal<const UserData&> OnUserDataChanged;

private:
    UserData _data;
};

class GameLocaleProvider {
public:
    Text GameLocale() const { return _locale; }  // "en_US"; absent until it is told
    // anything but two letters, "_" and two letters is refused, in the log
    void GameLocaleChanged(const Text& locale);
    Signal<const Text&> OnGameLocaleChanged;  // also for the same one again

private:
    Text _locale;
};

// By what the device reaches the network: "wifi".
class TelephonyStatusProvider {
public:
    Text TelephonyStatus() const { return _status; }
    void TelephonyStatusChanged(const Text& status) {
        if (status.Empty() || status == _status) return;
        _status = status;
        OnTelephonyStatusChanged.Raise(_status);
    }
    Signal<const Text&> OnTelephonyStatusChanged;

private:
    Text _status;
};

}
