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

// a start is over, and somebody is signed in
struct AuthenticationCompleteEvent : SingletonEvent<AuthenticationCompleteEvent> {};

// Finds out, step by step, whose account this device plays with.
class IAuthService : public virtual IBaseService {
public:
    // a preference: he has signed in there on this device
    static constexpr const char* FacebookActiveKey = "IsFacebookActive";

    virtual AuthStatus Status() const = 0;
    virtual bool HasConnectedToFB() const = 0;
};

}
