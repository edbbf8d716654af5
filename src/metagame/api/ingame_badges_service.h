// Marks what the player has not seen yet.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct IngameBadgeChangeEvent : SingletonEvent<IngameBadgeChangeEvent> {};

class IIngameBadgesService : public virtual IBaseService {
public:
    virtual bool IsSeen(const Text& /*category*/, const Text& /*id*/) const { return true; }
    virtual void AddSeen(const Text& /*category*/, const Text& /*id*/, bool /*force*/ = false) {}
};

}
