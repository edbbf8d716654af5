// Reminders that appear while the player does something else.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class ILocalNotificationService : public virtual IBaseService {
public:
    // one for each key
    virtual void Set(const Text& key, DateTime when, const Text& message, const Text& deepLink) = 0;
    virtual void Clear(const Text& key) = 0;
    virtual bool IsPlanned(const Text& key) const = 0;  // set, and yet to be shown
    virtual void ClearAll() = 0;
};

}
