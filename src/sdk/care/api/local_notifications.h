// Plans reminders, which appear on the desktop while the game's window isn't in front.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class ILocalNotificationService : public virtual IBaseService {
public:
    // Replaces the reminder with the same key. If `when` has passed, there is no new one. A computer that was
    // asleep shows the reminder late, but not after `end`.
    virtual void Set(const Text& key, DateTime when, const Text& message, const Text& deepLink,
        std::optional<DateTime> end = {}) = 0;
    virtual void Clear(const Text& key) = 0;
    virtual bool IsPlanned(const Text& key) const = 0;  // false after the reminder was shown
    virtual void ClearAll() = 0;
};

}
