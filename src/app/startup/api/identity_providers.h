// Accounts of a phone's maker, by which the server can find a player on another device. A desktop has none.
#pragma once
#include "base/answer.h"
#include "base/enum_names.h"
#include "platform/foundation/api/records/sign_in.h"

namespace Lexaro {

// The phone's games service.
class IMobilePlatformService {
public:
    enum class PlatformType : int32_t { NONE = 0, GOOGLE_PLAY = 1, GAME_CENTER = 2, FACEBOOK = 3 };

    virtual ~IMobilePlatformService() = default;
    virtual PlatformType Platform() const { return PlatformType::NONE; }

    virtual void Login(Answer<bool>, bool /*forceUI*/) {}
    virtual void Logout() {}
    virtual bool IsConnected() const { return false; }
    virtual bool PlatformDisabledForUser() const { return false; }  // he has signed out of it himself

    virtual Text PlayerName() const { return nullptr; }
    virtual Text Token() const { return nullptr; }  // good for one request
    virtual void RefreshToken(Answer<Text>) {}
    virtual Ref<GameCenterAuthRequest> GCAuthRequest() const { return nullptr; }
};

class AppleSigninService {
public:
    bool IsServiceAvailable() const { return false; }
};

}
