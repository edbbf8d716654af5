// Facts that the SDK's packages share: who the player is, the game's language and the type of network. This
// game doesn't share them.
#pragma once
#include "base/signal.h"
#include "base/text.h"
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
    Text GameLocale() const { return _locale; }  // such as "en_US"; null until it has been set
    // Logs an error and keeps the old locale if the new one hasn't the form "en_US".
    void GameLocaleChanged(const Text& locale);
    Signal<const Text&> OnGameLocaleChanged;  // raised even if the new locale is the same

private:
    Text _locale;
};

// How the device is connected to the network, such as "wifi".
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
