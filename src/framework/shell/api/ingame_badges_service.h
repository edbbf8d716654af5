// Badges for items that the player hasn't looked at yet. An item has a category and an id. It is unknown at
// first, then pending (it has a badge), and then seen.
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

    // An item that has already been seen becomes pending only with `force`.
    virtual void AddPending(const Text& category, const Text& id, bool force = false) = 0;
    // An item that isn't pending becomes seen only with `force`.
    virtual void AddSeen(const Text& category, const Text& id, bool force = false) = 0;
    virtual void RemovePending(const Text& category, const Text& id) = 0;  // raises no event
};

}
