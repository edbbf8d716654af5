// Marks what the player has not looked at yet. An id of a category is unknown, then pending (it has a badge), then seen.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct IngameBadgeChangeEvent : SingletonEvent<IngameBadgeChangeEvent> {
    enum ChangeType : int32_t { ADD_SEEN = 0, ADD_PENDING = 1 };
    Text Category{};
    ChangeType ChangesType = ADD_SEEN;
};

class IIngameBadgesService : public virtual IBaseService {
public:
    virtual bool IsPending(const Text& category, const Text& id) const = 0;
    virtual bool IsSeen(const Text& category, const Text& id) const = 0;

    // one that was seen only by force
    virtual void AddPending(const Text& category, const Text& id, bool force = false) = 0;
    // one that is not pending only by force
    virtual void AddSeen(const Text& category, const Text& id, bool force = false) = 0;
    virtual void RemovePending(const Text& category, const Text& id) = 0;  // nobody is told
};

}
