// The service that signs the player in during the start.
#pragma once
#include "base/enum_names.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

enum class AuthStatus : int32_t {
    ERROR = -1,
    RESOLVING = 0,
    FOUND = 7,
    COMPLETE = 13,
};
ENUM_NAMES(AuthStatus, ERROR, RESOLVING, FOUND, COMPLETE)

// Raised at the end of a start, when the player is signed in.
struct AuthenticationCompleteEvent : SingletonEvent<AuthenticationCompleteEvent> {};

// Finds the account with which this device plays, or creates one.
class IAuthService : public virtual IBaseService {
public:
    // The preference that tells whether the player has connected to Facebook on this device.
    static constexpr const char* FacebookActiveKey = "IsFacebookActive";

    virtual AuthStatus Status() const = 0;
    virtual bool HasConnectedToFB() const = 0;
};

}
