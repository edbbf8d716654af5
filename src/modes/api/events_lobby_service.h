// Events that run for a while, and the lobby's panel that lists them.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct EventsLobbyChangedEvent : SingletonEvent<EventsLobbyChangedEvent> {};  // its badge, or the player's charms

class IEventsLobbyService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const { return false; }
    virtual bool HasPendingBadge() const { return false; }  // it is unlocked, and has something new
    virtual bool HasActiveCharm() const { return false; }
    virtual std::vector<Text> EventCardIds() const { return {}; }  // of the home panel's carousel, in its order
};

class ILexaroMastersService : public virtual IBaseService {
public:
    virtual bool IsReady() const { return false; }
};

}
