// Accounts that a phone's maker gives to its users. The server can recognise players by them on other
// devices. On a desktop, they aren't available.
#pragma once
#include "base/answer.h"
#include "base/enum_names.h"
#include "platform/foundation/api/records/sign_in.h"

namespace Lexaro {

// The service for games that comes with the phone's system.
class IMobilePlatformService {
public:
    enum class PlatformType : int32_t { NONE = 0, GOOGLE_PLAY = 1, GAME_CENTER = 2, FACEBOOK = 3 };

    virtual ~IMobilePlatformService() = default;
    virtual PlatformType Platform() const = 0;

    virtual void Login(Answer<bool>, bool forceUI) = 0;
    virtual void Logout() = 0;
    virtual bool IsConnected() const = 0;
    virtual bool PlatformDisabledForUser() const = 0;  // true if the player has signed out of it

    virtual Text PlayerName() const = 0;
    virtual Text Token() const = 0;  // can be used for one request
    virtual void RefreshToken(Answer<Text>) = 0;
    virtual Ref<GameCenterAuthRequest> GCAuthRequest() const = 0;
};

class AppleSigninService {
public:
    bool IsServiceAvailable() const { return false; }
};

}
