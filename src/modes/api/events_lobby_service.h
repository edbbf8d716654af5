// Events that run for a while, and the lobby's panel that lists them.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

class ILobbyEvent;
enum class LobbyEventId : int32_t;

// its badge, or the player's charms
struct EventsLobbyChangedEvent : SingletonEvent<EventsLobbyChangedEvent> {};

class IEventsLobbyService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const = 0;
    virtual AssetConfig ViewAssetConfig() const = 0;
    // in the feature's Init, at every start; it is a service or a member of one
    virtual void RegisterLobbyEventService(ILobbyEvent&) = 0;
    virtual ILobbyEvent* Find(LobbyEventId id) const = 0;      // null until its feature has registered it
    virtual void SaveBackNavigation() = 0;                     // the way back from a feature leads here
    virtual bool HasPendingBadge() const = 0;                  // it is unlocked, and has something new
    virtual bool HasActiveCharm() const = 0;
};

}
