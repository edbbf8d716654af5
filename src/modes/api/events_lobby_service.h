// The interface to the events lobby, which lists the events of all features.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {
struct AssetConfig;
}

namespace Lexaro {

class ILobbyEvent;
enum class LobbyEventId : int32_t;

// Raised when the badge of the events lobby, or the player's charms, may have changed.
struct EventsLobbyChangedEvent : SingletonEvent<EventsLobbyChangedEvent> {};

class IEventsLobbyService : public virtual IBaseService {
public:
    virtual bool FeatureEnabled() const = 0;
    virtual AssetConfig ViewAssetConfig() const = 0;
    // Adds an event to the lobby, which doesn't own it. Features call this in their Init, which also runs
    // after each restart of the client. The event should be a service, or a member of one.
    virtual void RegisterLobbyEventService(ILobbyEvent&) = 0;
    virtual ILobbyEvent* FindEvent(
        LobbyEventId id) const = 0;  // null until the feature has registered the event
    // From now on, INavigationService::BackNavigate leads to the events lobby.
    virtual void SaveBackNavigation() = 0;
    virtual bool HasPendingBadge() const = 0;  // the lobby is unlocked, and has something new
    virtual bool HasActiveCharm() const = 0;
};

}
