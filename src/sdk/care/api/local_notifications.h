// Reminders that a phone shows while the game is not running. A desktop has none.
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ILocalNotificationService {
public:
    virtual ~ILocalNotificationService() = default;
    virtual void Set(const Text& /*key*/, DateTime /*when*/, const Text& /*message*/, const Text& /*deepLink*/) {}  // one for each key
    virtual void Clear(const Text& /*key*/) {}
};

}
